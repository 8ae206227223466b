#include "screens/galaxy/GalaxySwitches.h"

#include "base/numbers.h"
#include "base/text.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/mega/NexusLogic.h"
#include "screens/galaxy/GalaxyScreen.h"

#include <optional>

namespace {

constexpr double ASSAULT_SECONDS = 4 * 3600;
constexpr size_t HANDED_OVER = 5;

std::optional<int64_t> number(const char* prefix) {
    int64_t value = 0;
    if (!text::read_whole(DebugArgs::value(prefix), value)) return {};
    return value;
}

std::optional<double> share(const char* prefix) {
    double value = 0;
    if (!text::read_real(DebugArgs::value(prefix), value)) return {};
    return clamp(value, 0.0, 0.99);
}

void take_shape(const Text& shape) {
    Record galaxy = Sim::state().record("galaxy");
    galaxy.set("shape", shape);
    galaxy.erase("systems");
    Sim::state().erase("systems");
    GalaxyGen::ensure();
}

void know_all() {
    List known;
    for (int64_t i = 0; i < int64_t(GalaxyGen::ensure().size()); ++i) known.append(i);
    Sim::state().record("galaxy").set("known", known);
}

// Moves the task back in time, as if so much of it had passed.
void skip(double part) {
    Record trip = GalaxyLogic::active_travel().task;
    if (trip.empty()) return;
    double seconds = (trip.real("ends_at") - trip.real("started_at")) * part;
    trip.add("started_at", -seconds);
    trip.add("ends_at", -seconds);
}

// Structures in the hands of the player and four rivals, one of them under assault.
int64_t show_owners() {
    std::vector<Text> owners = {MegaLogic::PLAYER};
    for (Text rival : MegaLogic::rival_ids()) owners.push_back(rival);
    const std::vector<MegaLogic::Structure> objects = MegaLogic::objects();
    size_t handed = 0;
    for (const MegaLogic::Structure& object : objects) {
        if (object.core || handed >= std::min(HANDED_OVER, owners.size())) continue;
        MegaLogic::holder(object.id).set("owner", owners[handed++]);
    }
    const MegaLogic::Structure& attacked = objects[objects.size() - 3];
    Clock::start_task(MegaLogic::ASSAULT_KIND, ASSAULT_SECONDS, {{"id", attacked.id}});
    return attacked.system;
}

void show_structures(GalaxyScreen& screen, const Text& mode) {
    MegaLogic::reveal_all();
    NexusLogic::reveal_all();
    const std::vector<NexusLogic::Site> sites = NexusLogic::sites();
    if (sites.empty() || !(mode == "nexus" || mode == "demo")) return;

    NexusLogic::debug_capture(sites.back().id, 7);
    screen.focus_system(mode == "demo" ? show_owners() : sites[0].system);
}

void fly(GalaxyScreen& screen, int64_t to) {
    GalaxyLogic::start_travel(to);
    screen.focus_system(to);
}

}

namespace GalaxySwitches {

void before_load() {
    if (!DebugArgs::enabled() || !Sim::started()) return;
    if (auto level = number("--nav=")) GalaxyLogic::debug_nav = *level;
    if (Text shape = DebugArgs::value("--galaxy-shape="); !shape.empty()) take_shape(shape);
    GalaxyGen::ensure();
    if (DebugArgs::has("--galaxy-known=")) know_all();
}

void after_load(GalaxyScreen& screen) {
    if (!DebugArgs::enabled() || !Sim::started()) return;
    if (Text galaxy = DebugArgs::value("--galaxy-view="); !galaxy.empty()) {
        GalaxyGen::ensure_extras();
        screen.show_galaxy(galaxy);
    }
    if (Text mode = DebugArgs::value("--galaxy-mega="); !mode.empty()) show_structures(screen, mode);
    for (const char* prefix : {"--galaxy-focus=", "--galaxy-select="})
        if (auto system = number(prefix)) screen.focus_system(*system);
    if (auto to = number("--galaxy-travel=")) fly(screen, *to);
    if (auto part = share("--galaxy-warp=")) {
        Sim::add_resource("plasma", 10000);
        if (!GalaxyLogic::is_traveling()) fly(screen, GalaxyLogic::current_index() + 1);
        skip(*part);
    }
    if (auto part = share("--galaxy-progress=")) skip(*part);
    if (DebugArgs::has("--galaxy-universe")) screen.show_universe();
}

}
