#include "base/files.h"
#include "base/log.h"
#include "kit/pictures/IconLib.h"

#include <gtest/gtest.h>

namespace {

constexpr std::string_view ONE_PIXEL{"RIFF\x1a\0\0\0WEBPVP8L\x0d\0\0\0\x2f\0\0\0\x10\x07\x10\x11\x11\x88\x88\xfe\x07\0", 34};

class Icons : public testing::Test {
protected:
    Icons() {
        user::write("data/icons.json", R"({"dir": "art", "icons": {"res.metal": "metal", "tech.alloys": "metal", "ach.crown": "crown"},
                                           "emoji": {"star": "star", "gone": "gone"}})");
        for (const char* file : {"assets/art/metal.webp", "assets/art/crown.webp", "assets/art/star.webp"}) user::write(file, ONE_PIXEL);
        packaged::set_root(user::root());
        IconLib::reload();
    }
};

}


TEST_F(Icons, LoadOnceWhenAskedAndNeverWhileDrawing) {
    EXPECT_FALSE(IconLib::peek_file("metal"));
    EXPECT_TRUE(IconLib::texture("tech.alloys"));
    EXPECT_EQ(IconLib::peek_file("metal"), IconLib::texture("tech.alloys"));
    EXPECT_FALSE(IconLib::peek_file("crown"));
    EXPECT_FALSE(IconLib::texture("unheard.of"));
    EXPECT_EQ(IconLib::path_of("metal"), "art/metal.webp");
}


TEST_F(Icons, EmojiComeAllAtOnce) {
    EXPECT_FALSE(IconLib::peek_emoji("star"));
    IconLib::preload_all();
    EXPECT_TRUE(IconLib::peek_emoji("star"));
    EXPECT_TRUE(IconLib::has_emoji("gone"));
    EXPECT_FALSE(IconLib::peek_emoji("gone"));
    IconLib::reload();
    EXPECT_FALSE(IconLib::peek_emoji("star"));
}


TEST_F(Icons, WithoutATableThereAreNone) {
    user::write("data/icons.json", "[]");
    IconLib::reload();
    EXPECT_FALSE(IconLib::has("res.metal"));
    EXPECT_EQ(IconLib::file_of("res.metal"), "");
    EXPECT_EQ(logged::lines().size(), 1u);
}
