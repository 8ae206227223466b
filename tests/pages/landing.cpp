// The ground operations in moments of play.
#include "kit/PhoneSizes.h"
#include "platform/layout/Containers.h"
#include "rules/core/Sim.h"
#include "rules/planetary_ops/Worlds.h"
#include "screens/planetary_ops/BuildOrders.h"
#include "screens/planetary_ops/ConstructionCamera.h"
#include "screens/planetary_ops/DossierPage.h"
#include "screens/planetary_ops/FieldScreen.h"
#include "screens/planetary_ops/ReportPage.h"
#include "tests/pages/pages.h"
#include "tests/pages/stagecraft.h"

namespace {

using namespace Landing;

// The same view on every kind of world. A phone has room for two of them.
Page worlds("landing_weather", [](Node& root) {
    auto& rows = root.add<Column>(6).cover();
    Row* row = nullptr;
    const int worlds = UiKit::is_handheld() ? 2 : 7;
    for (int biome = 0; biome < worlds; ++biome) {
        auto play = std::make_shared<Field>();
        play->biome = biome;
        play->relay_done = biome != 0;
        play->guard_target = {0.6f, 0.5f};
        if (biome == 0 || biome == 3) row = &rows.add<Row>(6).expand();
        auto& map = row->add<FieldMap>(*play).expand();
        play_on(root, play, map, 4);
    }
}, 3);

FieldScreen& play(Node& root, float seconds, const std::function<void(Field& f)>& arrange) {
    auto field = std::make_shared<Field>();
    arrange(*field);
    auto& screen = root.add<FieldScreen>(*field).cover();
    play_on(root, field, screen.map(), seconds);
    root.after_frames(3, [&screen] { screen.refresh(); });
    return screen;
}

// The first minute: the harvester comes home, the engineer's drones raise the relay, the escort looks ahead.
Page first("landing_first_minute", [](Node& root) { play(root, 1.9f, [](Field& f) {
    f.elapsed = 34;
    f.selection = Unit::Guard;
    f.mining = f.laden = true;
    f.shipment = 9;
    f.balance = 13;
    f.carrier = {0.335f, 0.32f};
    f.guard = {0.46f, 0.56f};
    f.guard_target = {0.865f, 0.27f};
    f.engineer_target = {0.655f, 0.555f};
    f.engineer = {0.47f, 0.66f};
    f.job = Building::Relay;
    f.drone_state = Drones::Building;
    f.drone_site = Field::RELAY;
    f.drone_trip = f.construction_site_prep = 1;
    f.job_progress = 6.3f;
}); }, 1);

// A raid at night: three kinds of raiders come at once, turret and escort fire, the headquarters is hurt.
Page night("landing_night_raid", [](Node& root) { play(root, 0.9f, [](Field& f) {
    f.biome = 3;
    f.mission = Mission::Hold;
    f.elapsed = 96;
    f.selection = Unit::Reserve;
    f.turret_done = f.relay_done = f.workshop_done = f.reserve_ready = f.mining = true;
    f.reserve_role = Vehicle::Support;
    f.reserve = {0.44f, 0.80f};
    f.reserve_target = {0.60f, 0.70f};
    f.balance = 21;
    f.base_hp = 84;
    f.captured = 5.4f;
    f.carrier = {0.29f, 0.42f};
    f.guard = {0.52f, 0.47f};
    f.guard_target = {0.585f, 0.475f};
    f.hostiles = {{{0.80f, 0.50f}, 9}, {{0.86f, 0.60f}}, {{0.745f, 0.63f}, 3, Raider::Supply}, {{0.93f, 0.46f}, 15, Raider::Jammer}};
    f.raid_announced = true;
    f.raids_launched = 5;
    f.wave_timer = 4.2f;
}); }, 1);

// The relay lies under a jammer and does not answer; the escort is on its way back.
Page lost("landing_lost_relay", [](Node& root) { play(root, 2.3f, [](Field& f) {
    f.biome = 1;
    f.mission = Mission::Accord;
    f.elapsed = 71;
    f.selection = Unit::Guard;
    f.relay_done = f.turret_done = f.mining = f.specialist_hired = true;
    f.unloads = 1;
    f.captured = 3.2f;
    f.balance = 9;
    f.base_hp = 61;
    f.wave_timer = 9;
    f.carrier = {0.31f, 0.36f};
    f.specialist = {0.36f, 0.52f};
    f.specialist_target = {0.40f, 0.42f};
    f.guard = {0.30f, 0.61f};
    f.guard_target = {0.745f, 0.43f};
    f.hostiles = {{{0.86f, 0.60f}, 15, Raider::Jammer}, {{0.92f, 0.34f}, 12, Raider::Assault}, {{0.88f, 0.44f}, 15, Raider::Jammer}};
}); }, 1);

// The rival's lane: a loaded collector on its road, seen by a scout in hiding.
Page lane("landing_rival_lane", [](Node& root) { play(root, 5.5f, [](Field& f) {
    f.biome = 4;
    f.mission = Mission::Supply;
    f.elapsed = 52;
    f.selection = Unit::Reserve;
    f.reserve_ready = f.workshop_done = f.mining = true;
    f.reserve_role = Vehicle::Scout;
    f.reserve = {0.36f, 0.56f};
    f.reserve_target = {0.665f, 0.27f};
    f.guard = {0.40f, 0.60f};
    f.guard_target = {0.58f, 0.33f};
    f.carrier = {0.27f, 0.58f};
    f.balance = 17;
    f.supply.emplace().node_hp = 0.78f * SupplyLane::NODE_HP;
}); }, 1);

// What the first minute looks like with the camera on the site.
Page camera("landing_camera", [](Node& root) {
    first.fill(root);
    auto* screen = root.find<FieldScreen>();
    Field& field = *root.attached<std::vector<std::shared_ptr<Field>>>().back();
    field.selection = Unit::Engineer;
    root.after_frames(4, [screen, &field] { screen->add<ConstructionCamera>(field, screen->map()); });
}, 1);

void catalogue(Node& root, bool vehicles) {
    auto& screen = play(root, 2.4f, [](Field& f) {
        f.biome = 2;
        f.selection = Unit::Engineer;
        f.balance = 19;
        f.elapsed = 20;
        f.mining = f.workshop_done = true;
        f.army_units = {Vehicle::Scout, Vehicle::Standard, Vehicle::Support, Vehicle::Veil};
        f.carrier = {0.3f, 0.42f};
        f.guard_target = {0.5f, 0.5f};
        f.engineer_target = {0.36f, 0.66f};
    });
    const Field& field = *root.attached<std::vector<std::shared_ptr<Field>>>().back();
    root.after_frames(4, [&, vehicles] { screen.add<BuildOrders>(field, vehicles, vehicles ? "support" : "turret"); });
}

Page structures("landing_build", [](Node& root) { catalogue(root, false); }, 1);
Page vehicles("landing_vehicles", [](Node& root) { catalogue(root, true); }, 1);

// A real world of a new game, dressed for the picture.
Dossier dossier(int biome, const char* name, const char* body) {
    Sim::new_game(7);
    Dossier d = Worlds::describe({0, std::max<int64_t>(Worlds::available_planet(0), 0)});
    d.name = name;
    d.body_id = body;
    d.biome = biome;
    return d;
}

Page briefing("landing_dossier", [](Node& root) {
    Dossier d = dossier(1, "Marea", "b_ice");
    d.population_ids = List::of("ice_humans", "augmented");
    d.council = "long_water";
    d.controller = d.opponent = "quorum";
    d.contested = d.supply_available = true;
    d.chapter = d.intel = 3;
    d.ranks = {1, 2, 0, 3};
    d.preview_trophy = "cryo_anchor";
    d.preview_rewards = Record{{"water", 70}};
    d.preview_blueprint = "quorum";
    root.add<DossierPage>(d, Choices{"ice_humans"});
}, 1);

Page supply("landing_supply", [](Node& root) {
    Dossier d = dossier(2, "Lantern Delta", "b_delta_ocean");
    d.population_ids = List::of("delta_humans", "imprints");
    d.council = "open_ports";
    d.controller = d.opponent = "cutoff";
    d.contested = true;
    d.chapter = d.intel = 1;
    d.preview_trophy = "council_protocol";
    root.add<DossierPage>(d, Choices{.partner = "imprints", .loadout = Kit::Cargo, .supply_focus = true});
}, 1);

Page victory("landing_victory", [](Node& root) {
    Dossier d = dossier(1, "Marea", "b_ice");
    d.won = true;
    Report report = {.outcome = Outcome::Victory, .delivered = 46, .structures = 3, .interceptions = 17, .supply_losses = 1};
    report.partner = "ice_humans";
    report.settled = report.first_win = report.new_trophy = true;
    report.controller = "long_water";
    report.trophy = "cryo_anchor";
    report.blueprint = "quorum";
    report.blueprint_source = "salvage";
    report.rewards = Record{{"water", 70}};
    report.aftermath = Aftermath::Stocked;
    report.intel_gained = 3;
    report.vessa_d2 = 4;
    report.pending_d2 = 2;
    root.add<ReportPage>(d, report);
}, 1);

Page defeat("landing_defeat", [](Node& root) {
    Report report = {.outcome = Outcome::Defeat, .elapsed = 97, .delivered = 9, .structures = 1, .interceptions = 4, .supply_losses = 2,
                     .relay_disruptions = 3, .reserved_d2 = 5};
    report.partner = "shaft_humans";
    report.settled = true;
    report.controller = "vein_guild";
    report.aftermath = Aftermath::Damaged;
    root.add<ReportPage>(dossier(6, "Paper Moon", "b_carbon"), report);
}, 1);

// The landing: three moments of its two and a half seconds.
void touchdown(Node& root, float seconds) {
    play(root, seconds, [](Field& f) {
        f.biome = 5;
        f.mission = Mission::Convoy;
    });
}

Page falling("landing_touchdown_1", [](Node& root) { touchdown(root, 0.55f); }, 0.3);
Page burning("landing_touchdown_2", [](Node& root) { touchdown(root, 1.25f); }, 0.3);
Page settled("landing_touchdown_3", [](Node& root) { touchdown(root, 1.85f); }, 0.3);

// The hostile station under siege, on the dark side of a carbon world.
Page siege("landing_siege", [](Node& root) { play(root, 2.5f, [](Field& f) {
    f.biome = 6;
    f.mission = Mission::Siege;
    f.elapsed = 120;
    f.selection = Unit::Reserve;
    f.workshop_done = f.turret_done = f.reserve_ready = f.mining = f.laden = true;
    f.shipment = 11;
    f.reserve_role = Vehicle::Quorum;
    f.reserve = {0.66f, 0.40f};
    f.reserve_target = {0.835f, 0.36f};
    f.guard = {0.60f, 0.28f};
    f.guard_target = {0.83f, 0.24f};
    f.carrier = {0.31f, 0.42f};
    f.station_hp = 0.66f * Field::STATION_HP;
    f.balance = 26;
    f.base_hp = 92;
    f.hostiles = {{{0.82f, 0.47f}, 8, Raider::Assault}};
}); }, 1);

}
