#include "base/files.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <set>

namespace {

// Which rooms a room may include.
const std::map<std::string, std::set<std::string>> ALLOWED = {
    {"base", {"base"}},
    {"platform", {"platform", "base"}},
    {"rules", {"rules", "base"}},
    {"minds", {"minds", "rules", "base"}},
    {"later", {"later", "platform", "rules", "base"}},
    {"kit", {"kit", "platform", "rules", "base"}},
    {"screens", {"screens", "kit", "platform", "rules", "base"}},
    {"app", {"app", "screens", "kit", "platform", "rules", "base"}},
};

// The room in `#include "room/..."`; empty for other lines.
std::string included_room(const std::string& line) {
    constexpr std::string_view START = "#include \"";
    if (!line.starts_with(START)) return {};
    return line.substr(START.size(), line.find('/') - START.size());
}

}


TEST(House, IncludesRunDownward) {
    std::filesystem::path sources = packaged::path("src");
    int read = 0;
    for (auto& entry : std::filesystem::recursive_directory_iterator(sources)) {
        if (!entry.is_regular_file()) continue;
        std::string room = entry.path().lexically_relative(sources).begin()->string();
        ASSERT_TRUE(ALLOWED.contains(room)) << "a room that the house does not have: " << entry.path();

        std::ifstream file(entry.path());
        for (std::string line; std::getline(file, line);) {
            std::string used = included_room(line);
            bool fits = !ALLOWED.contains(used) || ALLOWED.at(room).contains(used);
            EXPECT_TRUE(fits) << entry.path() << ": " << line;
        }
        ++read;
    }
    EXPECT_GT(read, 10);
}
