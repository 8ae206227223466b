// A saved game with numbers that no game would write: it goes on, is drawn, and nobody is in debt for it.
#include "base/clock.h"
#include "base/files.h"
#include "base/text.h"
#include "platform/input/Robot.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "screens/hub/HubScreen.h"
#include "screens/main/MainScreen.h"
#include "screens/main/Screens.h"
#include "tests/late_game/late_game.h"
#include "tests/samples.h"

#include <gtest/gtest.h>
#include <map>

namespace {

// A number in the game, or one that it could hold.
struct Spot {
    Record owner;
    Text name;
};

using Spots = std::map<Text, std::vector<Spot>>;       // by the way to them, places and ids left out

void collect(const Value& value, const Text& way, Spots& spots) {
    for (const Value& item : value.list()) collect(item, way, spots);
    Record record = value.record();
    for (auto [name, inner] : record) {
        const bool is_place = name.view()[0] >= '0' && name.view()[0] <= '9';
        const Text here = way + "." + (is_place ? Text("*") : name);
        if (inner.is_number()) spots[here].push_back({record, name});
        else collect(inner, here, spots);
    }
}

const Value NONSENSE[] = {1e300, -1e300, int64_t(1) << 62, -(int64_t(1) << 62), 1e9, -1e9, 1'000'000, -1, 0, 0.5, {}};

Text damage(const Spots& spots, Random& random) {
    const auto& [way, there] = *std::next(spots.begin(), random.whole(0, int64_t(spots.size()) - 1));
    Spot spot = there[size_t(random.whole(0, int64_t(there.size()) - 1))];
    const Value& value = NONSENSE[random.whole(0, std::size(NONSENSE) - 1)];
    if (value.kind() == Kind::Nil) spot.owner.erase(spot.name);
    else spot.owner.set(spot.name, value);
    return fmt("%s = %s\n", way, value.kind() == Kind::Nil ? Text("nothing") : canonical(value));
}

void play() {
    for (double pause : {5.0, 5.0, 60.0, 3600.0, 7 * 86400.0, 5.0}) {
        wall::advance(pause);
        Clock::advance_to_now();
        Economy::tick();
    }
}

void look_at_everything(MainScreen& main, Robot& robot) {
    List screens = Screens::stations();
    for (const char* other : {"body", "united"}) screens.append(other);
    for (Text screen : screens) {
        main.show_screen(screen, false);
        robot.frames(2);
    }
    auto* hub = dynamic_cast<HubScreen*>(main.screen("hub"));
    main.show_screen("hub", false);
    for (Text section : hub->sections()) {
        hub->show_section(section, false);
        robot.frames(2);
    }
}

}


TEST(DamagedGames, GoOnAndAreDrawn) {
    wall::pretend(1.9e9);
    late_game::build();
    const Record whole = Record{{"version", Sim::SAVE_VERSION}, {"state", Sim::state()}, {"clock", Clock::to_dict()}}.copy();

    DebugArgs::set(List::of("--no-start"));
    Stage stage;
    stage.resize({1280, 720});
    Robot robot(stage);
    auto& main = stage.root().add<MainScreen>(nullptr);
    robot.frames(30);

    Random random(1);
    for (int64_t game = 0; game < samples(12, 200); ++game) {
        Record document = whole.copy();
        Spots spots;
        collect(document.get("state"), "state", spots);
        collect(document.get("clock"), "clock", spots);
        std::string done;
        for (int64_t i = random.chance(0.5) ? 1 : 40; i > 0; --i) done += damage(spots, random).view();
        SCOPED_TRACE(done);

        user::write("save.json", write_json(document));
        ASSERT_TRUE(Sim::load());
        play();
        look_at_everything(main, robot);
        for (auto [id, amount] : Sim::state().record("resources")) ASSERT_GE(amount.real(), 0) << id.view();
        ASSERT_TRUE(Sim::save());
    }
    DebugArgs::set({});
}
