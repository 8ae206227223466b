// Pictures in memory and as files.
#include "base/files.h"
#include "base/text.h"
#include "platform/graphics/Graphics.h"
#include "platform/textures/Image.h"
#include "platform/textures/TextureSource.h"
#include "platform/tree/Snapshot.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"
#include "platform/window/Device.h"
#include "tests/platform/pixels.h"

#include <gtest/gtest.h>

namespace {

const Colour RED = {1, 0, 0, 1}, CLEAR = {0, 0, 0, 0}, SOFT = {0.2f, 0.4f, 0.6f, 0.6f};

Image pattern() {
    Image image(5, 3, CLEAR);
    image.set(0, 0, RED);
    image.set(4, 2, SOFT);
    return image;
}

}


TEST(Image, comes_back_from_its_files) {
    const Image image = pattern();
    for (const std::string& bytes : {image.to_png(), image.to_webp()}) {
        EXPECT_EQ(Image::size_of(bytes), (Vec2{5, 3}));
        const Image back = Image::decode(bytes);
        ASSERT_EQ(back.width(), 5);
        EXPECT_EQ(back.get(0, 0), RED);
        EXPECT_EQ(back.get(4, 2), SOFT);
        EXPECT_EQ(back.get(2, 1).a, 0);
        for (size_t cut : {size_t(0), size_t(12), bytes.size() / 2, bytes.size() - 1})
            EXPECT_FALSE(bool(Image::decode(std::string_view(bytes).substr(0, cut)))) << cut;
    }
    EXPECT_FALSE(bool(Image::decode("this is no picture at all, though long enough")));
}

TEST(Image, shrinks_without_dark_rims) {
    Image image(8, 8, CLEAR);
    for (int y = 0; y < 8; ++y)
        for (int x = 0; x < 4; ++x) image.set(x, y, RED);
    const Image small = image.resized(3, 3);
    EXPECT_EQ(small.get(1, 1).r, 1);
    EXPECT_NEAR(small.get(1, 1).a, 0.5f, 0.1f);
    EXPECT_EQ(image.part({2, 0, 4, 2}).get(1, 0), RED);
    EXPECT_EQ(image.part({2, 0, 4, 2}).get(2, 0).a, 0);
    EXPECT_EQ(image.part({6, 6, 9, 9}).width(), 2);
}

TEST(Texture, is_found_as_soon_as_a_pack_brings_it) {
    const char* file = "assets/from_a_pack.webp";
    EXPECT_FALSE(bool(Texture::load(file)));
    user::make_folder("pack/assets");
    ASSERT_TRUE(user::write(Text("pack/") + file, pattern().to_webp()));
    packaged::mount(user::root() + "/pack");
    const Texture texture = Texture::load(file);
    EXPECT_EQ(texture.size(), (Vec2{5, 3}));
    EXPECT_TRUE(texture.cell({1, 1, 9, 9}).same_atlas(Texture::load(file)));
    EXPECT_EQ(texture.cell({1, 1, 9, 9}).cell({1, 0, 1, 1}).region(), Rect(2, 1, 1, 1));
}

TEST(Texture, leaves_the_card_when_long_unseen_and_comes_back) {
    if (!graphics::start_offscreen()) GTEST_SKIP() << "no software renderer";
    Compositor compositor;
    auto seen = [&](int number) {
        Canvas canvas;
        canvas.texture(Texture::load(fmt("assets/art/keyart/load_0%d.webp", number)), {0, 0, 96, 54});
        Drawn node;
        node.recording = canvas.take();
        compositor.draw({node}, {96, 54}, 1);
        return compositor.image().to_png();
    };
    const std::string first = seen(1);
    const int64_t one = graphics::counts().held;
    for (int number = 2; number <= 8; ++number) EXPECT_NE(seen(number), first);
    EXPECT_LT(graphics::counts().held - one, 7 * 1920 * 1080 * 4);
    EXPECT_EQ(seen(1), first);
}

TEST(Texture, stays_on_the_card_while_it_is_seen_at_rest) {
    if (!graphics::start_offscreen()) GTEST_SKIP() << "no software renderer";
    auto art = [](int number) { return Texture::load(fmt("assets/art/keyart/load_0%d.webp", number)); };
    Stage stage;
    Compositor compositor;
    stage.resize({960, 540}, {960, 540});
    stage.root().add<TextureRect>(art(1)).rect({0, 0, 96, 54});
    auto& changing = stage.root().add<TextureRect>(art(2)).rect({640, 320, 96, 54});
    changing.backdrop(true);
    for (int number = 2; number <= 8; ++number) {
        changing.texture(art(number));
        stage.frame(0.01, &compositor);
    }
    EXPECT_FALSE(art(1).source()->lost());
}

// Where a player watches, no frame waits for a large picture. It comes whole, and in the end all looks as if it had been there
// at once.
TEST(Texture, is_read_in_steps_for_a_player) {
    if (!graphics::start_offscreen()) GTEST_SKIP() << "no software renderer";
    const Texture left = Texture::load("assets/art/keyart/load_02.webp"), right = Texture::load("assets/art/keyart/load_03.webp");
    Stage stage;
    stage.resize({384, 108}, {384, 108});
    stage.root().add<TextureRect>(left, PictureFit::Stretch).rect({0, 0, 192, 108});
    stage.root().add<Snapshot>(Vec2{192, 108}).rect({192, 0, 192, 108}).add<TextureRect>(right, PictureFit::Stretch).cover();
    auto& lamp = stage.root().add<ColourRect>(Colour{1, 1, 1, 1}).rect({40, 20, 4, 4});      // only round it all is painted again
    auto picture = [&](Compositor& compositor) {
        for (Snapshot* snapshot : stage.all<Snapshot>()) snapshot->render();
        for (int frames = 0; frames == 0 || (Texture::Source::reading() && frames < 1000); ++frames) {
            lamp.opacity(frames % 2 ? 1 : 0.5f);
            stage.frame(0.01, &compositor);
            const Image seen = compositor.image();
            auto painted = [&](int x) { return seen.at(x, 50)[2] > 0; };
            EXPECT_EQ(painted(10), painted(160)) << "frame " << frames;
        }
        lamp.opacity(1);
        stage.frame(0.01, &compositor);
        return compositor.image().to_png();
    };
    Compositor at_once, in_steps;
    const std::string whole = picture(at_once);
    for (const Texture& texture : {left, right}) {
        texture.source()->leave_card();
        ++texture.source()->version;
    }
    device::set_headless(false);
    const std::string pieces = picture(in_steps);
    device::set_headless(true);
    EXPECT_EQ(pieces, whole);
}
