// Runs the tests of one room. Each test starts with fresh caches and preferences, its own empty folder for saved games
// and English texts; a refused write to a value fails it.
#include "base/catalogue.h"
#include "base/clock.h"
#include "base/files.h"
#include "base/log.h"
#include "base/preferences.h"
#include "base/translate.h"
#include "base/values.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace {

class FreshStart : public testing::EmptyTestEventListener {
public:
    explicit FreshStart(std::filesystem::path folder) : folder_(std::move(folder)) {}

private:
    void OnTestStart(const testing::TestInfo&) override {
        std::filesystem::remove_all(folder_);
        packaged::set_root(SOURCE_FOLDER);
        user::set_root(folder_.string());
        on_refused_write = [](const char* what) { ADD_FAILURE() << "refused write: " << what; };
        wall::back_to_real();
        translations::set_locale("en");
        preferences::reload();
        reset_catalogues();
        logged::forget();
    }

    void OnTestProgramEnd(const testing::UnitTest&) override {
        std::filesystem::remove_all(folder_);
    }

    std::filesystem::path folder_;
};

}


int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);

    auto folder = std::filesystem::temp_directory_path() / ("vantor-vessa-test-" + std::to_string(getpid()));
    testing::UnitTest::GetInstance()->listeners().Append(new FreshStart(folder));
    return RUN_ALL_TESTS();
}
