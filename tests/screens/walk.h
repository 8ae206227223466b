// What the walks through the running game share: a far developed game, and its screens in one language and size.
#pragma once
#include "base/clock.h"
#include "base/files.h"
#include "base/preferences.h"
#include "kit/Motion.h"
#include "kit/widgets/NeonDialog.h"
#include "platform/input/Robot.h"
#include "platform/widgets/Button.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Loc.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/npc/FirstContactLogic.h"
#include "screens/hub/HubScreen.h"
#include "screens/main/MainScreen.h"
#include "screens/main/Screens.h"
#include "screens/npc/FirstContactDialog.h"
#include "screens/npc/NpcEventDialog.h"
#include "tests/late_game/late_game.h"

#include <set>
#include <string>

namespace walk {

struct View {
    const char* language;
    Vec2 window;
};

// As long as it lives, the game rests and opens nothing by itself.
class LateGame {
public:
    LateGame() {
        wall::pretend(1.9e9);
        UiKit::debug_reduce_motion(1);
        DebugArgs::set(List::of("--no-start", "--shot=walk"));
        late_game::build();
        CyberLogic::set_told();
    }
    ~LateGame() {
        Loc::set_locale("en");
        DebugArgs::set({});
        UiKit::debug_reduce_motion(-1);
        for (const char* file : {"ui_prefs.cfg", "ui_prefs.cfg.bak"}) user::remove(file);      // what was folded and chosen on the way
        preferences::reload();
    }
};

class Walker {
protected:
    explicit Walker(const View& view) : robot_(stage_), name_(fmt("%s %dx%d", view.language, int(view.window.x), int(view.window.y))) {
        Loc::set_locale(view.language);
        stage_.resize(view.window);
        main_ = &stage_.root().add<MainScreen>(nullptr);
        robot_.seconds(1);
    }

    // All screens, and all rooms of headquarters ("hub shop"), each with the way there, or back.
    template <class Visit> void each_room(Visit visit) {
        auto go_to = [this](const Text& screen) {
            if (main_->current_screen() != screen) main_->show_screen(screen, false);
        };
        List screens = Screens::stations();
        for (const char* other : {"body", "united"}) screens.append(other);
        for (Text screen : screens) visit(screen, [=] { go_to(screen); });

        go_to("hub");
        auto hub = [this] { return dynamic_cast<HubScreen*>(main_->screen("hub")); };          // another one in another size
        for (Text section : hub()->sections())
            visit("hub " + section, [=] {
                go_to("hub");
                hub()->show_section(section, false);
            });
    }

    // Presses every button that can be seen there, once. `look` hears where it is and which one was pressed.
    template <class Return, class Look> void press_all(const Text& page, Return come_back, Look look) {
        constexpr int MOST_PRESSES = 60;
        for (int presses = 0; presses < MOST_PRESSES; ++presses) {
            come_back();
            robot_.frames(4);
            send_visitors_away();
            Button* next = untouched();
            if (!next) return;

            const Text name = next->name(), where = page + ", " + name_of(*next);
            robot_.press(*next);
            look(where, name);
            close_all();
        }
    }

    // A button in sight that this never answered before; null when all have been.
    Button* untouched() {
        for (Button* button : stage_.all<Button>())
            if (button->visible_in_tree() && button->enabled() && pressed_.insert(std::string(name_of(*button).view())).second)
                return button;
        return nullptr;
    }

    static Text name_of(const Node& node) {
        auto* button = dynamic_cast<const Button*>(&node);
        return node.name() + "/" + node.accessible_name() + "/" + (button ? button->text() : Text());
    }

    void close_all() {
        for (int windows = 0; windows < 3; ++windows) {
            if (auto* question = stage_.first_visible<NeonDialog>()) question->close("cancel");
            robot_.key(Keys::Escape);
            robot_.frames(2);
        }
    }

    void send_visitors_away() {
        for (Node* visitor :
             {static_cast<Node*>(stage_.first_visible<FirstContactDialog>()), static_cast<Node*>(stage_.first_visible<NpcEventDialog>())})
            if (visitor) visitor->free();
        robot_.frames(2);
    }

    // Nobody else comes by.
    static void greet_all() {
        for (Text id = FirstContactLogic::next_candidate(); !id.empty(); id = FirstContactLogic::next_candidate()) {
            bool answered = false;
            for (const FirstContactLogic::Option& option : FirstContactLogic::options(id))
                answered = answered || FirstContactLogic::choose(option.id, id).ok;
            if (!answered) return;
        }
    }

    Stage stage_;
    Robot robot_;
    Text name_, found_;
    Handle<MainScreen> main_;

private:
    std::set<std::string> pressed_;
};

}
