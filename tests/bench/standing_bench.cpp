// The achievements opened with all badges new, and a leaderboard of five worlds that nobody has looked at yet.
#include "base/catalogue.h"
#include "base/files.h"
#include "platform/graphics/Graphics.h"
#include "platform/tree/Stage.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/rating/BoardsLogic.h"
#include "screens/achievements/AchievementPanel.h"
#include "tests/bench/bench.h"
#include "tests/late_game/late_game.h"

namespace {

double opening_achievements() {
    graphics::mute(true);
    late_game::build();
    double took = 0;
    {
        Stage stage;
        Compositor compositor{false};
        stage.resize({1920, 1080});
        Handle<Node> panel;
        took = bench::milliseconds([&] {
            if (panel) panel->free();
            panel = &stage.root().add<AchievementPanel>().cover();
            for (int frame = 0; frame < 10; ++frame) stage.frame(1.0 / 60, &compositor);
        });
    }
    graphics::mute(false);
    return took;
}

double making_a_board() {
    user::make_folder("five_worlds/data");
    user::write("five_worlds/data/servers.json",
                R"([{"id": "andante", "open": true}, {"id": "largo"}, {"id": "vivace"}, {"id": "presto"}, {"id": "lento"}])");
    packaged::mount(user::root() + "/five_worlds");
    reset_catalogues();
    Sim::new_game(7);
    return bench::milliseconds([] {
        Clock::skip(60);                               // the captains' scores are kept for a minute of the game
        bench::keep(BoardsLogic::full("colonies_pop", BoardsLogic::Scope::AllWorlds));
    });
}

bench::Measure achievements("achievements_ms", "ms", opening_achievements);
bench::Measure boards("boards_ms", "ms", making_a_board);

}
