#include "rules/core/places.h"

#include <charconv>


Place Place::of(std::string_view key) {
    const size_t colon = key.find(':');
    if (colon == std::string_view::npos) return {system_index(key), -1};
    return {system_index(key.substr(0, colon)), system_index(key.substr(colon + 1))};
}

Text Place::key() const {
    if (empty()) return {};
    char key[48] = {};
    char* colon = std::to_chars(key, key + 20, system).ptr;
    *colon = ':';
    return std::string_view(key, size_t(std::to_chars(colon + 1, colon + 21, body).ptr - key));
}


int64_t system_index(std::string_view key) {
    int64_t index = -1;
    return text::read_whole(key, index) ? index : -1;
}
