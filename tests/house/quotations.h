// What the game says between quotes, in code and in catalogues: names that tests hold against each other.
#pragma once
#include "base/files.h"

#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <string>

// `before`: the text up to the quote.
using Quotation = std::function<void(const std::string& said, std::string_view before)>;

inline void each_quotation(const std::filesystem::path& path, const Quotation& tell) {
    std::ifstream file(path);
    const std::string all(std::istreambuf_iterator<char>(file), {});
    for (size_t from = 0; (from = all.find('"', from)) != all.npos; ++from) {
        if (from > 0 && all[from - 1] == '\'') continue;                  // the letter
        size_t to = from + 1;
        while (to < all.size() && all[to] != '"' && all[to] != '\n') to += all[to] == '\\' ? 2 : 1;
        if (to >= all.size()) return;
        if (all[to] == '"') tell(all.substr(from + 1, to - from - 1), std::string_view(all).substr(0, from));
        from = to;
    }
}

// Of all files below these folders that hold names.
inline void each_quotation(std::initializer_list<const char*> folders, const Quotation& tell) {
    for (const char* folder : folders)
        for (auto& entry : std::filesystem::recursive_directory_iterator(packaged::path(folder))) {
            const std::string kind = entry.path().extension().string();
            if (kind == ".cpp" || kind == ".h" || kind == ".json" || kind == ".js" || kind == ".html") each_quotation(entry.path(), tell);
        }
}
