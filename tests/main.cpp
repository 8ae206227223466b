// Runs the tests of one room.
#include "base/files.h"

#include <gtest/gtest.h>

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    packaged::set_root(SOURCE_FOLDER);
    return RUN_ALL_TESTS();
}
