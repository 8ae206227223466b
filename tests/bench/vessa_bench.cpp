// The Vessa's screen in a late game: opening it, its deck drawn anew as it is twenty times a second, what each delivery and
// each tick of the clock costs, and the choice of modules for a deck that is nearly full.
#include "platform/graphics/Graphics.h"
#include "platform/tree/Stage.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "screens/vessa/DeckOrder.h"
#include "screens/vessa/ShipScreen.h"
#include "tests/bench/bench.h"
#include "tests/late_game/late_game.h"

namespace {

struct Aboard {
    Aboard() {
        graphics::mute(true);
        late_game::build();
        stage.resize({1920, 1080});
        open();
    }
    ~Aboard() { graphics::mute(false); }

    void open() {
        if (screen) screen->free();
        screen = &stage.root().add<ShipScreen>();
        screen->cover();
        frame(0.01);
    }
    void frame(double dt) { stage.frame(dt, &compositor); }

    Stage stage;
    Compositor compositor{false};
    Handle<ShipScreen> screen;
};

double opening() {
    Aboard ship;
    return bench::milliseconds([&] { ship.open(); });
}

double drawing() {
    Aboard ship;
    return bench::milliseconds([&] { ship.frame(0.05); });
}

double delivery() {
    Aboard ship;
    return bench::milliseconds([&] {
        Sim::resources_changed(Record());
        ship.frame(0.001);
    });
}

double ticking() {
    Aboard ship;
    return bench::milliseconds([&] {
        Clock::tick(0.25, 0.25);
        ship.frame(0.001);
    });
}

double choosing() {
    late_game::build();
    return bench::milliseconds([] { DeckOrder::items(Cell{}); });
}

const bench::Measure open("ship_open_ms", "ms", opening), frame("ship_frame_ms", "ms", drawing), change("ship_refresh_ms", "ms", delivery);
const bench::Measure tick("ship_tick_ms", "ms", ticking), choice("ship_modules_ms", "ms", choosing);

}
