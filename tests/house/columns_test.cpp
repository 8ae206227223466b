#include "base/files.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

// Two files fit side by side.
TEST(House, LinesHaveAtMost140Columns) {
    for (const char* room : {"src", "tests"})
        for (auto& entry : std::filesystem::recursive_directory_iterator(packaged::path(room))) {
            const std::string kind = entry.path().extension();
            if (kind != ".cpp" && kind != ".h") continue;
            std::ifstream file(entry.path());
            int number = 0;
            for (std::string line; std::getline(file, line);) {
                const auto begins_letter = [](char c) { return (c & 0xC0) != 0x80; };
                EXPECT_LE(std::count_if(line.begin(), line.end(), begins_letter), 140) << entry.path().string() << ":" << number + 1;
                ++number;
            }
        }
}
