// The walk through every screen and room of a far developed game, in languages with long words and in those without
// blanks: nothing is cut and nothing lies on anything else. `./check --long` takes all sizes and languages.
#include "rules/core/Sim.h"
#include "tests/pages/text_walk.h"
#include "tests/samples.h"
#include "tests/screens/walk.h"

#include <gtest/gtest.h>

namespace {

constexpr walk::View VIEWS[] = {{"tr", {390, 844}}, {"de", {1280, 720}}, {"ja", {844, 390}}, {"de", {390, 844}}, {"tr", {1280, 720}},
                                {"de", {844, 390}},
                          {"ja", {390, 844}}, {"ja", {1280, 720}}, {"tr", {844, 390}}, {"tr", {2560, 1440}}, {"de", {2560, 1440}},
                          {"ja", {2560, 1440}}};

const List PREVIEWS = List::of("chat", "hub npc");      // where letters and memories begin in a list and go on when opened

class Walk : walk::Walker {
public:
    explicit Walk(const walk::View& view) : Walker(view) {}

    Text findings() {
        each_room([this](const Text& room, auto go_there) {
            go_there();
            read(room);
        });
        return found_;
    }

private:
    void read(const Text& where) {
        robot_.seconds(1);
        send_visitors_away();
        for (const Text& finding : unreadable_texts(stage_))
            if (!(text::starts(finding, "cut") && PREVIEWS.has(where))) found_ = found_ + name_ + ", " + where + ": " + finding + "\n";
    }
};

}


TEST(TextWalk, EveryTextCanBeRead) {
    walk::LateGame game;
    Text found;
    for (int64_t i = 0; i < samples(3, std::size(VIEWS)); ++i) found = found + Walk(VIEWS[i]).findings();
    EXPECT_TRUE(found.empty()) << found.c_str();
}
