// Who asked for less motion sees everything at rest: two looks at a page, two seconds apart, differ in words alone, and a
// hair's breadth where something tells how far it has come. `./check --long` looks at all pages.
#include "base/clock.h"
#include "base/random.h"
#include "base/text.h"
#include "kit/Motion.h"
#include "platform/canvas/Compositor.h"
#include "platform/canvas/Material.h"
#include "platform/canvas/Recording.h"
#include "tests/pages/pages.h"
#include "tests/samples.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

// Widgets shown for their own sake, fights, and ships on their way.
constexpr std::string_view LIVELY[] = {"kit", "hub_kit", "platform", "view3d", "landing", "map_", "system_sortie", "system_assault"};
constexpr size_t PARTS = 5;
constexpr float HAIR = 2, SHADE = 0.08f;               // units; of a colour

struct Seen {
    std::shared_ptr<const Recording> recording;
    Transform place;
    float opacity, time;
};

std::vector<Seen> look(Stage& stage) {
    std::vector<Seen> all;
    for (const Drawn& drawn : stage.drawn())
        all.push_back({drawn.recording, drawn.transform, drawn.tint.a, drawn.material ? drawn.material->get<float>("time") : 0});
    return all;
}

bool differs(const Transform& a, const Transform& b) {
    const Rect unit = {0, 0, 1, 1}, one = a.bounds(unit), other = b.bounds(unit);
    return one.position().distance(other.position()) > HAIR || std::abs(one.w - other.w) > 0.02f;
}

bool differs(const Colour& a, const Colour& b) {
    return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b), std::abs(a.a - b.a)}) > SHADE;
}

bool differs(const Recording& a, const Recording& b) {
    if (&a == &b || a.steps.size() != b.steps.size() || a.points.size() != b.points.size()) return false;      // other words
    for (size_t i = 0; i < a.steps.size(); ++i) {
        if (std::holds_alternative<Recording::Writing>(a.steps[i].shape)) continue;
        if (differs(a.steps[i].frame, b.steps[i].frame) || differs(a.steps[i].colour, b.steps[i].colour)) return true;
    }
    return !std::equal(a.points.begin(), a.points.end(), b.points.begin(), [](Vec2 p, Vec2 q) { return p.distance(q) <= HAIR; });
}

bool differs(const Seen& a, const Seen& b) {
    return differs(a.place, b.place) || std::abs(a.opacity - b.opacity) > SHADE || a.time != b.time ||
           (a.recording && b.recording && differs(*a.recording, *b.recording));
}

void pass(Stage& stage, double seconds) {
    for (double time = 0; time < seconds; time += 1.0 / 60) {
        wall::advance(1.0 / 60);
        stage.frame(1.0 / 60);
    }
}

Text findings(const Page& page) {
    wall::pretend(1.9e9);
    decoration() = Random(7);
    Stage stage;
    stage.resize({1280, 720});
    page.fill(stage.root());
    pass(stage, page.seconds + 1);
    stage.busiest();
    const std::vector<Seen> before = look(stage);
    pass(stage, 2);
    const std::vector<Seen> after = look(stage);
    auto rests = [](const Seen& a, const Seen& b) { return !differs(a, b); };
    if (before.size() != after.size() || std::equal(before.begin(), before.end(), after.begin(), rests)) return {};
    Text busy;
    for (const auto& [name, times] : stage.busiest()) busy = busy + " " + name;
    return fmt("%s:%s\n", page.name, busy);
}

}


TEST(LessMotion, HoldsStill) {
    UiKit::debug_reduce_motion(1);
    Text found;
    const std::vector<Page*>& pages = Page::all();
    for (size_t i = 0; i < pages.size(); i += size_t(samples(PARTS, 1))) {
        const auto begins = [&](std::string_view head) { return text::starts(pages[i]->name, head); };
        if (std::none_of(std::begin(LIVELY), std::end(LIVELY), begins)) found = found + findings(*pages[i]);
    }
    EXPECT_TRUE(found.empty()) << found.c_str();
    UiKit::debug_reduce_motion(-1);
    wall::back_to_real();
}
