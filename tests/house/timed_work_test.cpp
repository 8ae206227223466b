#include "base/files.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

// A task that a rule puts on the clock by itself may end without anybody who finishes the work: see rules/core/Orders.h.
TEST(House, RulesOrderTheirTimedWork) {
    int read = 0;
    for (auto& entry : std::filesystem::recursive_directory_iterator(packaged::path("src/rules"))) {
        const std::string name = entry.path().filename();
        if (!entry.is_regular_file() || name == "Orders.cpp" || name == "CyberSorties.cpp") continue;   // sorties watch the time themselves

        std::stringstream source;
        source << std::ifstream(entry.path()).rdbuf();
        EXPECT_EQ(source.str().find("Clock::start_task("), std::string::npos) << entry.path();
        ++read;
    }
    EXPECT_GT(read, 100);
}
