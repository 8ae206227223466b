#include "base/log.h"

#include <cstdio>
#include <set>

namespace {

constexpr size_t KEPT = 200;

// Never destroyed: statics of other files may still log while the program ends.
std::vector<Text>& kept() {
    static auto& lines = *new std::vector<Text>;
    return lines;
}

std::set<Text>& said_once() {
    static auto& lines = *new std::set<Text>;
    return lines;
}

void say(const char* kind, const Text& line) {
    auto& lines = kept();
    if (lines.size() == KEPT) lines.erase(lines.begin());
    lines.push_back(line);

    auto text = line.view();
    std::fprintf(stderr, "%s: %.*s\n", kind, int(text.size()), text.data());
}

}


void log_warning(const Text& line) {
    say("warning", line);
}


void log_error(const Text& line) {
    say("error", line);
}


void log_error_once(const Text& line) {
    if (said_once().insert(line).second) log_error(line);
}


namespace logged {

const std::vector<Text>& lines() {
    return kept();
}


bool has(std::string_view part) {
    for (const Text& line : kept())
        if (line.view().find(part) != std::string_view::npos) return true;
    return false;
}


void forget() {
    kept().clear();
    said_once().clear();
}

}
