// What the pixels cost: the running game at 1920×1080, painted without a graphics card.
#include "base/clock.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonToast.h"
#include "platform/graphics/Graphics.h"
#include "platform/tree/Layer.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/ModalQueue.h"
#include "rules/core/Perf.h"
#include "screens/achievements/AchievementToasts.h"
#include "screens/events/TaleWindow.h"
#include "screens/main/Screens.h"
#include "tests/bench/bench.h"
#include "tests/bench/running.h"

#include <fstream>
#include <unistd.h>

namespace {

constexpr double CORES = 8;
constexpr Vec2 SCREEN = {1920, 1080};

// As the game does by itself where it finds no card.
void go_light(bool light) {
    Perf::set_lite(light);
    Compositor::smooth(!light);
}

// Its time is pretended, so that it shows the same however long a picture takes.
struct Painted : Running {
    Window window{stage, {"", SCREEN, Display::Offscreen}};
    Compositor compositor;

    explicit Painted(const char* screen = "hub") {
        wall::pretend(wall::now());
        stage.service_step.connect([](double dt) { Clock::step(dt); });
        open();
        robot.frames(40, 0.1);                         // all screens are made by then
        main->show_screen(screen);
        Economy::encounters_due.disconnect(main);      // visitors would lie over the screen, and so would news
        ToastStack::of(*main).hide();
        main->add<AchievementToasts>().hide();
        for (int i = 0; i < 4; ++i) {                  // so would tales, which come one after the other
            pass(1, 8);
            close_windows();
        }
    }
    ~Painted() {
        wall::back_to_real();
        go_light(false);
    }

    void close_windows() {
        for (Layer* layer : stage.all<Layer>()) layer->hide();
        for (TaleWindow* window : stage.all<TaleWindow>()) window->hide();
        for (NeonDialog* dialog : stage.all<NeonDialog>()) dialog->hide();
        ModalQueue::clear();
    }
    void frame(double dt) {
        wall::advance(dt);
        stage.frame(dt, &compositor);
    }
    void pass(double seconds, int pace = Perf::FOREGROUND_FPS) {
        for (int i = 0; i < int(seconds * pace); ++i) frame(1.0 / pace);
    }
    void finish() { compositor.image(); }              // waits for the renderer
};

// Screens a second on the one that is repainted most, counted without the driver.
double most_painted(std::initializer_list<const char*> screens, double untouched) {
    constexpr double SECONDS = 30;                     // a comet that crosses the sky counts for as much as it is seen
    graphics::mute(true);
    double most = 0;
    {
        Painted game;
        for (const char* screen : screens) {
            game.main->show_screen(screen);
            game.robot.move(SCREEN / 2);
            game.pass(untouched);
            game.close_windows();
            const int64_t before = graphics::counts().painted;
            game.pass(SECONDS);
            most = std::max(most, double(graphics::counts().painted - before) / double(SCREEN.x * SCREEN.y) / SECONDS);
        }
    }
    graphics::mute(false);
    return most;
}

double background_cpu() {
    constexpr double SECONDS = 60;
    go_light(true);
    Painted game("system");
    game.stage.tell_all(Notice::WindowFocusOut);
    Perf::background();
    game.pass(2, Perf::BACKGROUND_FPS);
    game.finish();
    const double before = processor_seconds();
    game.pass(SECONDS, Perf::BACKGROUND_FPS);
    game.finish();
    const double spent = processor_seconds() - before;
    Perf::foreground();
    return spent / SECONDS * 100;
}

// A finger drags what the screen shows. Processor time of all cores, so that other programs don't count.
double dragged_ms(const char* screen) {
    constexpr int PICTURES = 24;
    go_light(true);
    Painted game(screen);
    if (Text(screen) == "hub") game.main->open_hub("factions");   // a long page
    const Vec2 from = SCREEN * Vec2{0.6f, 0.7f};
    auto drag = [&](int pictures) {
        for (int i = 0; i < pictures; ++i) {
            game.robot.touch(0, from + Vec2::from_angle(float(i) * 0.5f, 60));
            game.frame(1.0 / Perf::FOREGROUND_FPS);
        }
        game.finish();
    };
    drag(6);
    const double before = processor_seconds();
    drag(PICTURES);
    return (processor_seconds() - before) / PICTURES / CORES * 1000;
}

void tour(Painted& game) {
    for (Text name : Screens::stations()) {
        game.main->show_screen(name);
        game.pass(1, 5);
    }
}

double memory_gpu_mb() {
    Painted game;
    tour(game);
    return double(graphics::counts().held) / 1e6;
}

// Without a graphics card: its pictures lie here, too.
double memory_mb() {
    go_light(true);
    Painted game;
    tour(game);
    int64_t all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return double(resident) * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

const bench::Measure pages("rest_screens", "screens/s", [] { return most_painted({"ship", "fleet", "research", "hub"}, 5); });
const bench::Measure maps("rest_screens_map", "screens/s", [] { return most_painted({"galaxy", "system", "colony", "body"}, 5); });
const bench::Measure asleep("rest_screens_asleep", "screens/s", [] {
    return most_painted({"galaxy", "system", "colony", "ship", "research", "hub"}, 62);
});
const bench::Measure background("background_cpu", "%", background_cpu);
const bench::Measure map_frame("software_frame_ms", "ms", [] { return dragged_ms("system"); });
const bench::Measure hub_frame("software_frame_hub_ms", "ms", [] { return dragged_ms("hub"); });
const bench::Measure colony_frame("software_frame_colony_ms", "ms", [] { return dragged_ms("colony"); });
const bench::Measure body_frame("software_frame_body_ms", "ms", [] { return dragged_ms("body"); });
const bench::Measure memory("memory_mb", "MB", memory_mb);
const bench::Measure memory_on_card("memory_gpu_mb", "MB", memory_gpu_mb);

}
