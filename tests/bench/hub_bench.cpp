// The headquarters of a late game: opening it, turning to a section, its look at the game each second, and rest.
#include "platform/graphics/Graphics.h"
#include "platform/tree/Stage.h"
#include "screens/hub/Dashboard.h"
#include "screens/hub/HubScreen.h"
#include "tests/bench/bench.h"
#include "tests/late_game/late_game.h"

namespace {

constexpr double FRAME = 1.0 / 60;

struct Headquarters {
    Headquarters() {
        graphics::mute(true);
        late_game::build();
        stage.resize({1920, 1080});
        open();
    }
    ~Headquarters() { graphics::mute(false); }

    void open() {
        if (screen) screen->free();
        screen = &stage.root().add<HubScreen>();
        screen->cover();
        frame();
    }
    void frame() { stage.frame(FRAME, &compositor); }

    Stage stage;
    Compositor compositor{false};
    Handle<HubScreen> screen;
};

double opening() {
    Headquarters hub;
    return bench::milliseconds([&] { hub.open(); });
}

double turning() {
    Headquarters hub;
    bool power = false;
    return bench::milliseconds([&] {
        power = !power;
        hub.screen->show_section(power ? "power" : "dash");
        hub.frame();
    });
}

double looking() {
    Headquarters hub;
    hub.screen->show_section("dash");
    hub.frame();
    auto& dash = *hub.screen->find<Dashboard>();
    return bench::milliseconds([&] {
        dash.refresh();
        hub.frame();
    });
}

double resting() {
    Headquarters hub;
    for (int i = 0; i < 60; ++i) hub.frame();
    return bench::milliseconds([&] { hub.frame(); });
}

// What a frame still allocates when nobody touches anything; the page itself looks at the game each second.
double allocating() {
    Headquarters hub;
    for (int i = 0; i < 90; ++i) hub.frame();
    int64_t least = bench::allocations();
    for (int i = 0; i < 30; ++i) {
        const int64_t before = bench::allocations();
        hub.frame();
        least = std::min(least, bench::allocations() - before);
    }
    return double(least);
}

double drawing() {
    Headquarters hub;
    return hub.compositor.cost().draws;
}

bench::Measure open("hub_open_ms", "ms", opening);
bench::Measure turn("hub_section_ms", "ms", turning);
bench::Measure look("hub_refresh_ms", "ms", looking);
bench::Measure rest("hub_resting_ms", "ms", resting);
bench::Measure allocations("hub_resting_allocations", "calls", allocating);
bench::Measure draws("hub_draw_calls", "calls", drawing);

}
