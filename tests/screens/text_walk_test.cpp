// The walk through every screen and room of a far developed game, in languages with long words and in those without
// blanks: nothing is cut and nothing lies on anything else. `./check --long` takes all sizes and languages.
#include "base/clock.h"
#include "kit/Motion.h"
#include "platform/input/Robot.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Loc.h"
#include "rules/core/Sim.h"
#include "screens/hub/HubScreen.h"
#include "screens/main/MainScreen.h"
#include "screens/main/Screens.h"
#include "screens/npc/FirstContactDialog.h"
#include "screens/npc/NpcEventDialog.h"
#include "tests/late_game/late_game.h"
#include "tests/samples.h"
#include "tests/pages/text_walk.h"

#include <gtest/gtest.h>

namespace {

struct View {
    const char* language;
    Vec2 window;
};
constexpr View VIEWS[] = {{"tr", {390, 844}}, {"de", {1280, 720}}, {"ja", {844, 390}}, {"de", {390, 844}}, {"tr", {1280, 720}}, {"de", {844, 390}},
                          {"ja", {390, 844}}, {"ja", {1280, 720}}, {"tr", {844, 390}}, {"tr", {2560, 1440}}, {"de", {2560, 1440}}, {"ja", {2560, 1440}}};

const List PREVIEWS = List::of("chat", "hub npc");      // where letters and memories begin in a list and go on when opened

class Walk {
public:
    explicit Walk(const View& view) : robot_(stage_), name_(fmt("%s %dx%d", view.language, int(view.window.x), int(view.window.y))) {
        Loc::set_locale(view.language);
        stage_.resize(view.window);
        main_ = &stage_.root().add<MainScreen>(nullptr);
        robot_.seconds(1);
    }

    Text findings() {
        List screens = Screens::stations();
        for (const char* other : {"body", "united"}) screens.append(other);
        for (Text screen : screens) {
            main_->show_screen(screen, false);
            read(screen);
        }
        main_->show_screen("hub", false);
        auto* hub = dynamic_cast<HubScreen*>(main_->screen("hub"));
        for (Text section : hub->sections()) {
            hub->show_section(section, false);
            read("hub " + section);
        }
        return found_;
    }

private:
    void read(const Text& where) {
        robot_.seconds(1);
        for (Node* visitor : {static_cast<Node*>(stage_.first_visible<FirstContactDialog>()), static_cast<Node*>(stage_.first_visible<NpcEventDialog>())})
            if (visitor) visitor->free();
        robot_.frames(2);
        for (const Text& finding : unreadable_texts(stage_))
            if (!(text::starts(finding, "cut") && PREVIEWS.has(where))) found_ = found_ + name_ + ", " + where + ": " + finding + "\n";
    }

    Stage stage_;
    Robot robot_;
    Text name_, found_;
    Handle<MainScreen> main_;
};

}


TEST(TextWalk, EveryTextCanBeRead) {
    wall::pretend(1.9e9);
    UiKit::debug_reduce_motion(1);
    DebugArgs::set(List::of("--no-start", "--shot=walk"));
    late_game::build();
    Text found;
    for (int64_t i = 0; i < samples(3, std::size(VIEWS)); ++i) found = found + Walk(VIEWS[i]).findings();
    EXPECT_TRUE(found.empty()) << found.c_str();
    Loc::set_locale("en");
    DebugArgs::set({});
    UiKit::debug_reduce_motion(-1);
}
