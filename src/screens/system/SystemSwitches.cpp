#include "screens/system/SystemSwitches.h"

#include "base/text.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/natives/NativesLogic.h"
#include "rules/system/SystemLogic.h"
#include "screens/system/SystemScreen.h"
#include "screens/system/cards/SystemHeader.h"
#include "screens/system/map/MapScene.h"
#include "screens/system/wheel/ObjectWheel.h"

namespace {

constexpr int64_t SEARCHED = 80;                       // systems
constexpr double SETTLED = 2.5, FOCUSED = 3;           // seconds after the start

int64_t number(const char* prefix) {
    int64_t value = -1;
    text::read_whole(DebugArgs::value(prefix), value);
    return value;
}

// The first planet with such natives.
void find_natives(SystemScreen& screen, const Text& kind) {
    for (int64_t system = 0; system < SEARCHED; ++system) {
        const int64_t bodies = int64_t(SystemGen::ensure(system).bodies().size());
        for (int64_t body = 0; body < bodies; ++body) {
            if (word_of(NativesLogic::kind({system, body})) != kind) continue;
            SystemLogic::debug_mark_scanned(system);
            screen.show_system(system);
            return screen.select(body);
        }
    }
}

void show_other_star(SystemScreen& screen, const Text& kind) {
    auto& map = *screen.find<SystemMap>();
    Star star = map.scene().star.copy();
    star.set("kind", kind);
    map.set_system(screen.system(), star, map.bodies());
}

void look(SystemScreen& screen) {
    auto& map = *screen.find<SystemMap>();
    double zoom = 0;
    if (text::read_real(DebugArgs::value("--sys-zoom="), zoom)) map.zoom_at(map.scene().camera.center(), float(zoom));
    if (DebugArgs::has("--no-radial")) {
        screen.find<PlanetRadial>()->close(true);
        map.auto_focus();
    }
}

void use_wheel(PlanetRadial& wheel) {
    if (Text id = DebugArgs::value("--radial-group="); !id.empty()) wheel.activate(id);
    if (Text id = DebugArgs::value("--radial-hover="); !id.empty()) wheel.focus_on(id);
    if (Text id = DebugArgs::value("--pmenu-press="); !id.empty()) wheel.activate(id);
}

void open_things(SystemScreen& screen) {
    auto& objects = *screen.find<ObjectWheel>();
    if (DebugArgs::has("--star-radial")) objects.open_star();
    for (const char* thing : {"vessa", "station", "comet", "mega", "pirate"})
        if (DebugArgs::has(fmt("--%s-radial", thing))) objects.open(thing);
    if (Text node = DebugArgs::value("--nexus-radial="); !node.empty()) objects.open("nexus:" + node);
    if (Text drawer = DebugArgs::value("--space-open="); !drawer.empty()) screen.show_works(drawer == "arc" ? Text("collector") : drawer);
}

}

namespace SystemSwitches {

void apply(SystemScreen& screen) {
    if (!DebugArgs::enabled() || !Sim::started()) return;

    if (int64_t system = number("--system-index="); system >= 0) screen.show_system(system);
    if (DebugArgs::has("--system-scan")) SystemLogic::debug_mark_scanned(screen.system());
    if (Text kind = DebugArgs::value("--system-star="); !kind.empty()) show_other_star(screen, kind);
    if (DebugArgs::has("--header-fold")) screen.find<SystemHeader>()->fold(true);
    screen.after_frames(2, [&screen] {
        if (int64_t body = number("--system-select="); body >= 0) screen.select(body);
        if (Text kind = DebugArgs::value("--pmenu-find="); !kind.empty()) find_natives(screen, kind);
        use_wheel(*screen.find<PlanetRadial>());
        look(screen);
    });
    screen.after(SETTLED, [&screen] { open_things(screen); });
    screen.after(FOCUSED, [&screen] {
        if (Text id = DebugArgs::value("--radial-focus="); !id.empty()) screen.find<ObjectWheel>()->find<PlanetRadial>()->focus_on(id);
    });
}

}
