// Whoever plays by keys gets everywhere: Tab comes to each button that a mouse could press, on all screens and in all
// windows that their buttons open, and never to one that is hidden or lies below something else.
#include "base/text.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/RadialMenu.h"
#include "platform/widgets/Choice.h"
#include "tests/screens/walk.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <string>

namespace {

constexpr int MOST_STOPS = 400;                        // on one page
const List LETTERS = List::of("chat");                 // Tab would take all day to pass them

class WithoutMouse : walk::Walker {
public:
    WithoutMouse() : Walker({"en", {1280, 720}}) {}

    Text findings() {
        greet_all();
        each_room([this](const Text& room, auto come_back) { visit(room, come_back); });
        visit("lobby", [this] { main_->open_lobby(); });
        return found_;
    }

private:
    template <class Return> void visit(const Text& page, Return come_back) {
        come_back();
        robot_.seconds(0.5);
        if (!LETTERS.has(page)) walk_round(page);
        press_all(page, come_back, [this](const Text& where, const Text&) {
            robot_.seconds(0.5);
            const bool is_list = stage_.first_visible<Menu>() || stage_.first_visible<RadialMenu>();   // the next press closes these
            if (stage_.focus_kept() && !is_list) walk_round(where);
        });
    }

    // Views that are filled anew meanwhile have other buttons under the same names.
    void walk_round(const Text& where) {
        std::set<std::string> met;
        auto note = [&](const char* what, const Node& node) {
            found_ = found_ + where + ": " + what + " " + name_of(node) + "\n";
        };
        const Node* first = nullptr;
        for (int stops = 0; stops < MOST_STOPS; ++stops) {
            robot_.key(Keys::Tab);
            robot_.frames(1);
            const Node* at = stage_.focused();
            if (!at) continue;                         // a view was filled anew in this moment: Tab goes on from there
            if (at == first) break;
            if (!first) first = at;
            if (const Node* top = under(*at); !top || (!at->contains(*top) && !top->contains(*at))) note("the keys come to hidden", *at);
            met.insert(std::string(name_of(*at).view()));
        }
        for (const Button* button : stage_.all<Button>())
            if (button->visible_in_tree() && button->enabled() && under(*button) && button->contains(*under(*button)) &&
                !met.count(std::string(name_of(*button).view())))
                note("no key reaches", *button);
    }

    // What a mouse would press in the middle of what can be seen of it.
    Node* under(const Node& node) {
        const Rect seen = node.rect_on_screen();
        return seen.w < 4 || seen.h < 4 ? nullptr : stage_.node_at(seen.center());
    }
};

}


TEST(KeysWalk, GetsEverywhere) {
    walk::LateGame game;
    const Text found = WithoutMouse().findings();
    EXPECT_TRUE(found.empty()) << found.c_str();
}
