// The pages that players see, read like the screens: nothing is cut, nothing lies on anything else, and everything can be
// reached, also once the window was turned. `./check --long` takes all sizes and languages, otherwise each page has two.
#include "base/clock.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/core/Loc.h"
#include "tests/pages/pages.h"
#include "tests/pages/text_walk.h"
#include "tests/samples.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

struct View {
    const char* language;
    Vec2 window;
};
// Read to the end, and reached; in the others only reached. Each of these is also turned.
constexpr View READ[] = {{"tr", {390, 844}}, {"de", {844, 390}}, {"ja", {1280, 720}}, {"de", {390, 844}}, {"tr", {844, 390}},
                         {"de", {1280, 720}}, {"ja", {390, 844}}, {"ja", {844, 390}}, {"tr", {1280, 720}}, {"de", {2560, 1440}}};
constexpr View REACHED[] = {{"ru", {667, 375}}, {"de", {844, 340}}, {"de", {360, 640}}, {"ru", {768, 1024}}, {"de", {1024, 600}},
                            {"de", {960, 1080}}, {"de", {667, 375}}, {"ru", {360, 640}}, {"ru", {844, 340}}, {"ru", {1920, 1080}},
                            {"de", {960, 540}}};
constexpr int QUARTERS = 4;

// Widgets shown for their own sake, and maps crowded on purpose.
constexpr std::string_view STUDIES[] = {"kit", "hub_kit", "platform", "view3d", "sectors_roofs", "map_"};
// Lists in which letters and memories begin, to go on when opened.
constexpr std::string_view PREVIEWS[] = {"chat", "people", "clan", "shell_hub"};
// Notices that go by themselves, and a part of a card that scrolls only there.
constexpr std::string_view PASSING[] = {"achievement_toasts", "throne_panel"};
constexpr Vec2 UPRIGHT = {390, 844}, LOWEST = {844, 340};              // the browser of a phone, held either way

template <size_t N> bool begins_with_any(std::string_view name, const std::string_view (&heads)[N]) {
    return std::any_of(std::begin(heads), std::end(heads), [&](std::string_view head) { return text::starts(name, head); });
}

void pass(Stage& stage, double seconds) {
    for (double time = 0; time < seconds; time += 1.0 / 60) {
        wall::advance(1.0 / 60);
        stage.frame(1.0 / 60);
    }
}

Text findings(const Page& page, const View& view, bool read) {
    constexpr double SETTLES = 0.5;
    wall::pretend(1.9e9);
    decoration() = Random(7);
    Loc::set_locale(view.language);
    Stage stage;
    stage.resize(view.window);
    page.fill(stage.root());
    pass(stage, page.seconds);
    Text found;
    auto add = [&](const char* when, const std::vector<Text>& findings) {
        for (const Text& one : findings)
            found = found + fmt("%s %dx%d%s, %s: %s\n", view.language, int(view.window.x), int(view.window.y), when, page.name, one);
    };
    if (read) {
        std::vector<Text> unreadable = unreadable_texts_to_the_end(stage);
        if (begins_with_any(page.name, PREVIEWS)) std::erase_if(unreadable, [](const Text& one) { return text::starts(one, "cut"); });
        add("", unreadable);
    }
    if (begins_with_any(page.name, PASSING)) return found;

    add("", out_of_reach(stage));
    stage.resize(view.window.x < view.window.y ? LOWEST : UPRIGHT);
    pass(stage, SETTLES);
    add(" turned", out_of_reach(stage));
    return found;
}

class PagesWalk : public testing::TestWithParam<int> {};

}


TEST_P(PagesWalk, EverythingCanBeReadAndReached) {
    std::vector<Page*> pages = Page::all();
    std::erase_if(pages, [](Page* page) { return begins_with_any(page->name, STUDIES); });
    std::sort(pages.begin(), pages.end(), [](Page* a, Page* b) { return std::string_view(a->name) < b->name; });
    Text found;
    for (size_t view = 0; view < size_t(samples(1, std::size(READ))); ++view)
        for (size_t i = size_t(GetParam()); i < pages.size(); i += QUARTERS) {
            found = found + findings(*pages[i], READ[(view + size_t(GetParam())) % std::size(READ)], true);
            found = found + findings(*pages[i], REACHED[(view + i) % std::size(REACHED)], false);
        }
    EXPECT_TRUE(found.empty()) << found.c_str();
    wall::back_to_real();
    Loc::set_locale("en");
}

INSTANTIATE_TEST_SUITE_P(Quarters, PagesWalk, testing::Range(0, QUARTERS));
