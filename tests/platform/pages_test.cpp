// The pages of tests/pages/platform as they come out of the renderer: a few telling pixels at several sizes of screen.
#include "platform/layout/Scroll.h"
#include "platform/window/Window.h"
#include "tests/pages/pages.h"

#include <gtest/gtest.h>

namespace {

// One window for all pages: a new one would have to compile all shaders again.
class Painted {
public:
    bool possible() const { return window_.display() != Display::None; }

    void open(std::string_view name, Vec2 pixels, Vec2 units) {
        window_.frame();
        stage_.root().free_children();
        stage_.resize(pixels, units);
        for (Page* page : Page::all())
            if (page->name == name) page->fill(stage_.root());
        for (int i = 0; i < 3; ++i) stage_.frame(0.1);
        picture_ = {};
    }

    // At a place in the node of this name, brought to sight before.
    Colour at(std::string_view node, Vec2 place) {
        Node* found = stage_.root().find(node);
        if (!found) return {};
        auto& page = *stage_.root().find<Scroll>();
        const Vec2 before = page.value();
        page.reveal(*found);
        if (!picture_ || !(page.value() == before)) take_picture();
        const Vec2 pixel = found->to_window()(place) * stage_.scale();
        return picture_.get(int(pixel.x), int(pixel.y));
    }

    bool is_lit(std::string_view node, Vec2 place) { return at(node, place).luminance() > 0.25f; }

    Node* find(std::string_view node) { return stage_.root().find(node); }

private:
    // Two frames: in the second one all that had moved is sharp again.
    void take_picture() {
        window_.frame();
        window_.frame();
        picture_ = window_.picture();
    }

    Stage stage_;
    Window window_{stage_, {"", {960, 640}, Display::Offscreen}};
    Image picture_;
};

struct Lit { const char* page; const char* node; Vec2 place; bool lit; };

const Lit PIXELS[] = {
    {"platform_strokes", "polyline", {55, 21}, true},
    {"platform_strokes", "tapered", {20, 65}, false},
    {"platform_strokes", "tapered", {125, 25}, true},
    {"platform_strokes", "glow_line, closed", {75, 40}, true},
    {"platform_strokes", "circle", {75, 70}, false},
    {"platform_surfaces", "disc, ellipse", {110, 20}, true},
    {"platform_surfaces", "polygon", {75, 65}, false},
    {"platform_surfaces", "polygon", {26, 65}, true},
    {"platform_surfaces", "texture", {30, 18}, true},
    {"platform_texts", "aligned in a width", {60, 16}, false},
    {"platform_texts", "outline", {12, 26}, true},
    {"platform_materials", "lit plate", {75, 45}, false},
    {"platform_materials", "tinted icon, cyan", {50, 30}, true},
    {"platform_materials", "halves over each other", {80, 45}, true},
    {"platform_widgets", "empty", {40, 4}, false},
    {"platform_widgets", "slider", {60, 8}, true},
    {"platform_widgets", "on", {6, 14}, true},
    {"platform_widgets", "cell", {15, 15}, true},
    {"platform_containers", "round", {60, 45}, true},
    {"platform_containers", "round", {4, 4}, false},
    {"platform_containers", "snapshot", {10, 100}, true},
};

struct Screen { const char* name; Vec2 pixels, units; };

const Screen SCREENS[] = {
    {"desktop", {960, 640}, {960, 640}},
    {"fine desktop", {960, 640}, {480, 320}},
    {"phone", {390, 844}, {640, 1385}},
};

}


TEST(Pages, show_what_they_name_on_every_screen) {
    Painted painted;
    if (!painted.possible()) GTEST_SKIP() << "no software renderer";
    for (const Screen& screen : SCREENS) {
        std::string_view page;
        for (const Lit& pixel : PIXELS) {
            if (std::exchange(page, pixel.page) != pixel.page) painted.open(page, screen.pixels, screen.units);
            EXPECT_EQ(painted.is_lit(pixel.node, pixel.place), pixel.lit) << screen.name << ", " << pixel.page << ": " << pixel.node;
        }
    }
}

// Measures that say whether a page is laid out as its wishes ask.
TEST(Pages, measures_follow_the_wishes) {
    Painted painted;
    painted.open("platform_widgets", {960, 640}, {960, 640});
    EXPECT_GT(painted.find("wrapped")->height(), 2 * painted.find("shortened")->height());
    EXPECT_GT(painted.find("wrapping")->height(), painted.find("normal")->height() + 10);
    painted.open("platform_containers", {960, 640}, {960, 640});
    EXPECT_NEAR(painted.find("centred")->rect().center().y, painted.find("centred")->parent()->height() / 2, 0.5f);
}
