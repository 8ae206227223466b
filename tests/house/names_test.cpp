// Two classes of one name in one namespace, in different files, are merged by the linker without a word, and one of
// them then runs the other's code.
#include "base/files.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <map>

namespace {

// The line without comments and quoted text, so that braces can be counted.
std::string bare(const std::string& line) {
    std::string kept;
    for (size_t i = 0; i < line.size() && line.compare(i, 2, "//") != 0; ++i) {
        char quote = line[i];
        if (quote != '"' && quote != '\'') {
            kept += quote;
            continue;
        }
        for (++i; i < line.size() && line[i] != quote; ++i) i += line[i] == '\\';
    }
    return kept;
}

// The name after "class " or "struct " when the line begins its definition.
std::string defined(const std::string& line) {
    size_t start = line.starts_with("class ") ? 6 : line.starts_with("struct ") ? 7 : 0;
    if (start == 0 || line.find('{') == line.npos) return {};
    std::string rest = line.substr(start), name = rest.substr(0, rest.find_first_of(" :{<"));
    return rest.compare(name.size(), 2, "::") == 0 || rest.compare(name.size(), 1, "<") == 0 ? "" : name;
}

struct Names {
    std::map<std::string, std::string> files;

    void read(const std::filesystem::path& path) {
        std::ifstream file(path);
        std::vector<std::string> spaces;                // that are open; "{" inside anything else
        for (std::string raw; std::getline(file, raw);) {
            std::string line = bare(raw), space;
            if (line.starts_with("namespace ")) space = line.substr(10, line.find_first_of(" {", 10) - 10) + "::";
            std::string name = defined(line);
            bool hidden = std::find(spaces.begin(), spaces.end(), "::") != spaces.end();
            bool inside = std::find(spaces.begin(), spaces.end(), "{") != spaces.end();
            if (!name.empty() && !hidden && !inside) add(spaces, name, path.string());
            for (char c : line) {
                if (c == '{') spaces.push_back(space.empty() ? "{" : std::exchange(space, {}));
                if (c == '}' && !spaces.empty()) spaces.pop_back();
            }
        }
    }

    void add(const std::vector<std::string>& spaces, const std::string& name, const std::string& file) {
        std::string full;
        for (const std::string& space : spaces) full += space;
        auto [known, fresh] = files.emplace(full + name, file);
        EXPECT_TRUE(fresh || known->second == file) << full + name << " stands in " << known->second << " and in " << file;
    }
};

}


TEST(House, ClassesHaveNamesOfTheirOwn) {
    Names names;
    for (auto& entry : std::filesystem::recursive_directory_iterator(packaged::path("src")))
        if (entry.path().extension() != ".md" && entry.is_regular_file()) names.read(entry.path());
    EXPECT_GT(names.files.size(), 100u);
}
