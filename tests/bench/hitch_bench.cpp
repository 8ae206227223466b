// Single frames that a player would feel: the picture stands still while something is read or reckoned.
#include "base/clock.h"
#include "platform/graphics/Graphics.h"
#include "platform/window/Device.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/system/SystemLogic.h"
#include "screens/hub/HubScreen.h"
#include "screens/main/Screens.h"
#include "screens/shop/ShopPanel.h"
#include "tests/bench/bench.h"
#include "tests/bench/running.h"
#include "tests/late_game/late_game.h"
#include "tests/late_game/playing.h"

namespace {

constexpr double WARM_UP = 5;                          // seconds in the lobby

// Begins in the lobby, as the player does. The driver is silent, so that only our own work counts.
struct Watched : Running {
    Window window{stage, {"", {1920, 1080}, Display::Offscreen}};
    Compositor compositor;
    std::vector<double> frames;

    Watched() {
        graphics::mute(true);
        device::set_headless(false);
        DebugArgs::set({});                            // with the lobby
        wall::pretend(wall::now());
        stage.service_step.connect([](double dt) { Clock::step(dt); });
        open();
        pass(WARM_UP);
        frames.clear();
    }

    void pass(double seconds) {
        constexpr double FRAME = 1.0 / 60;
        for (; seconds > 0; seconds -= FRAME) {
            wall::advance(FRAME);
            const double before = bench::thread_ms();
            stage.frame(FRAME, &compositor);
            frames.push_back(bench::thread_ms() - before);
        }
    }
};

std::vector<double> after_continue() {
    Watched game;
    game.robot.press("Play");
    game.pass(5);
    return game.frames;
}

std::vector<double> first_visits() {
    Watched game;
    game.robot.press("Play");
    game.pass(5);
    game.frames.clear();
    for (Text station : Screens::stations()) {
        game.main->show_screen(station);
        game.pass(1);
    }
    return game.frames;
}

// After a year of play, in the dark: then every colony asks how far the energy of all goes round.
std::vector<double> visits_in_an_empire() {
    late_game::colonies = 95;
    Watched game;
    game.robot.press("Play");
    game.pass(5);
    game.frames.clear();
    auto look_around = [&] {
        Sim::spend({{"energy", Sim::get_resource("energy")}});
        game.pass(1.5);
    };
    for (Text station : Screens::stations()) {
        game.main->show_screen(station);
        look_around();
    }
    game.main->show_screen("hub");
    for (Text room : dynamic_cast<HubScreen&>(*game.main->screen("hub")).sections()) {
        Navigator::open_hub(room);
        look_around();
        if (room != "shop") continue;
        game.main->find<ShopPanel>()->find<NeonButton>("resources")->pressed();        // priced by what comes in
        look_around();
    }
    return game.frames;
}

// With all systems known.
double save_late_ms() {
    constexpr int SAVES = 20;
    wall::pretend(wall::now());
    Running game;
    const int64_t systems = int64_t(GalaxyGen::ensure_extras().size());
    for (int64_t i = 0; i < systems; ++i) SystemLogic::debug_mark_scanned(i);
    double least = INFINITY;
    for (int i = 0; i < SAVES; ++i) {
        let_time_pass(15, 5);
        const double before = bench::thread_ms();
        Sim::save();
        least = std::min(least, bench::thread_ms() - before);
    }
    return least;
}

const bench::Measure visit("hitch_visit_ms", "ms", [] { return bench::slowest_frame(first_visits); });
const bench::Measure empire("hitch_empire_ms", "ms", [] { return bench::slowest_frame(visits_in_an_empire); });
const bench::Measure start("hitch_start_ms", "ms", [] { return bench::slowest_frame(after_continue); });
const bench::Measure save("save_late_ms", "ms", save_late_ms);

}
