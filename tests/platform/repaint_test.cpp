// Only what has changed is painted anew. Whatever happens to a picture, it must end like one that was painted at once.
#include "base/random.h"
#include "tests/platform/pixels.h"

#include <cstdlib>
#include <gtest/gtest.h>

namespace {

constexpr Vec2 SIZE = {640, 405};

class RandomPicture {
public:
    explicit RandomPicture(int64_t seed) : random_(seed) {
        for (int i = 0; i < 8; ++i) nodes.push_back(node());
        Drawn marker;
        marker.backdrop = true;
        nodes.insert(nodes.begin() + 6, marker);
        nodes.insert(nodes.begin() + 3, marker);
    }

    std::vector<Drawn> nodes;

    void change() {
        const size_t at = size_t(random_.whole(0, int64_t(nodes.size()) - 1));
        Drawn& one = nodes[at];
        switch (random_.whole(0, 8)) {
            case 0: one.transform.at = place(); break;
            case 1: one.tint.a = float(random_.real()); break;
            case 2: one.clip = Rect(place(), {60, 50}); break;
            case 3: one.recording = node().recording; break;
            case 4: one.transform = one.transform * Transform::of({}, 0.1f, {1.1f, 0.9f}); break;
            case 5: nodes.insert(nodes.begin() + long(at), node()); break;
            case 6: if (nodes.size() > 4) nodes.erase(nodes.begin() + long(at)); break;
            case 7: std::swap(one, nodes.back()); break;
            case 8: screen_.update(Image(8, 8, colour())); break;
        }
    }

private:
    Vec2 place() { return {float(random_.real(-40, 610)), float(random_.real(-40, 380))}; }

    Colour colour() { return Colour::hsv(float(random_.real()), 0.7f, 1).with_alpha(float(random_.real(0.3, 1))); }

    Drawn node() {
        const Colour colour = this->colour();
        const Vec2 zigzag[] = {{0, 0}, {30, 20}, {5, 30}, {50, 50}};
        StyleBox box;
        box.border = box.glow = colour;
        box.glow_size = 12;
        Canvas canvas;
        Drawn made;
        switch (random_.whole(0, 6)) {
            case 0: canvas.rect({0, 0, 50, 30}, colour); break;
            case 1: canvas.glow_line(zigzag, colour, {{2, 6, 12, 20}, {1, 0.4f, 0.2f, 0.1f}}); break;
            case 2: canvas.box(box.all_borders(2).all_radii(9), {0, 0, 60, 40}); break;
            case 3: canvas.text({}, {0, 20}, "Колония 42", 18, colour); break;
            case 4: canvas.disc({20, 20}, 20, colour, colour.with_alpha(0)); break;
            case 5:
                made.live = screen_;
                made.live_rect = {0, 0, 40, 30};
                break;
            default:
                canvas.rect({0, 0, 70, 50}, {1, 1, 1, 1});
                made.material = Material::of("rovideze_glass");
                made.material->set("panel_size", Vec2{70, 50});
                made.material->set("strength", 1.0f);
        }
        made.recording = canvas.take();
        made.transform.at = place();
        return made;
    }

    Random random_;
    Texture screen_ = Texture::from(Image(8, 8, {1, 1, 1, 1}));   // changes by itself
};

int worst_difference(const Image& a, const Image& b) {
    int worst = 0;
    for (int y = 0; y < a.height(); ++y)
        for (int x = 0; x < a.width(); ++x)
            for (int channel = 0; channel < 3; ++channel) worst = std::max(worst, std::abs(a.at(x, y)[channel] - b.at(x, y)[channel]));
    return worst;
}

void settle(Compositor& compositor, const std::vector<Drawn>& nodes) {
    do compositor.draw(nodes, SIZE, 1);
    while (compositor.restless());
}

}


TEST(Repaint, ends_like_a_picture_that_was_painted_at_once) {
    if (!graphics::start_offscreen()) GTEST_SKIP() << "no software renderer";
    const int64_t pictures = std::getenv("LONG_TESTS") ? 200 : 8;
    for (int64_t seed = 1; seed <= pictures; ++seed) {
        Compositor::smooth(seed % 2 == 0);             // weak devices begin with what they kept of the picture below glass
        RandomPicture picture(seed);
        Compositor kept;
        for (int step = 0; step < 25; ++step) {
            picture.change();
            if (step % 3 == 0) kept.draw(picture.nodes, SIZE, 1);
            if (step % 3 != 2) continue;
            settle(kept, picture.nodes);
            Compositor fresh;
            settle(fresh, picture.nodes);
            ASSERT_LE(worst_difference(kept.image(), fresh.image()), 1) << "seed " << seed << ", step " << step;
        }
    }
    Compositor::smooth(true);
}

// It comes to rest on whole pixels, but only once it has stopped for good.
TEST(Repaint, what_moves_in_steps_is_not_painted_between_them) {
    if (!graphics::start_offscreen()) GTEST_SKIP() << "no software renderer";
    Canvas canvas;
    canvas.disc({20, 20}, 20, {1, 1, 1, 1});
    std::vector<Drawn> world(1);
    world[0].recording = canvas.take();
    Compositor compositor;
    settle(compositor, world);
    auto pictures = [&](int frames) {
        int painted = 0;
        for (int i = 0; i < frames; ++i) painted += compositor.draw(world, SIZE, 1);
        return painted;
    };
    for (int step = 0; step < 3; ++step) {
        world[0].transform.at += Vec2{3.4f, 0};
        EXPECT_EQ(pictures(6), 1);
    }
    EXPECT_EQ(pictures(60), 1);
}
