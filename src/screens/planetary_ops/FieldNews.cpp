#include "screens/planetary_ops/FieldNews.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "platform/window/Device.h"
#include "rules/planetary_ops/FieldCombat.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/FieldSim.h"
#include "rules/planetary_ops/WorldKinds.h"
#include "rules/planetary_ops/Worlds.h"
#include "screens/planetary_ops/FieldBrush.h"

using namespace FieldColours;

namespace FieldNews {

namespace {

using namespace Landing;

Goal relay_goal(const Field& f) {
    const FieldSim::Goal& asked = FieldSim::goal_of(f.mission);
    const int hold = asked.seconds, held = std::min(int(f.captured), hold), loads = std::min(f.unloads, asked.loads);
    const int price = FieldOrders::plan_of(Building::Relay)->price;
    const float share = f.captured / float(hold);
    if (f.supply && (f.supply->collector_alive || f.supply->intercepts > 0)) {      // else only the signal is left
        const float node = f.supply->node_hp / Field::Lane::NODE_HP;
        return {fmt(tr("surface.field.supply"), held, hold, whole_up(100 * node)), std::max(share, 1 - node), LIME};
    }
    if (f.job == Building::Relay) return {tr("surface.field.relay_rising"), f.construction_fraction(), CYAN};
    if (!f.relay_done) return {fmt(tr("surface.field.relay_needed"), price), float(std::min(f.balance, price)) / float(price), GOLD};
    const Colour colour = f.relay_delay > 0 ? RED : LIME;
    if (asked.loads > 0) return {fmt(tr("surface.ui.accord_goal"), held, hold, loads, asked.loads), share, colour};
    return {fmt(tr("surface.field.relay"), held, hold), share, colour};
}

Message raid(const Field& f) {
    const Raider kind = f.raid_kind();
    const bool relay = kind == Raider::Jammer && f.has(Building::Relay), harvester = kind == Raider::Supply && f.mining;
    const Text target = tr(harvester ? "surface.unit.harvester" : relay ? "surface.item.relay" : "surface.mark.hq");
    const int left = whole_up(std::max(f.wave_timer, 0.0f));
    return {fmt(tr("surface.field.raid"), tr("surface.threat." + word_of(kind)), target, left), RED, true};
}

Text construction(const Field& f) {
    const int stage = f.construction_stage();
    return stage > 0 ? fmt(tr("surface.cam.stage"), stage) : fmt(tr("surface.cam.prep"), int(std::round(100 * f.construction_site_prep)));
}

Text hint(const Field& f) {
    const Unit unit = f.selection;
    if (unit == Unit::Specialist) return name(f, unit) + " · " + fmt(of_world("effect", f), WorldKinds::of(f.biome).aid);
    const bool touched = UiKit::is_handheld() || device::phone(), made = unit == Unit::Reserve;
    if (!touched && (made || unit == Unit::Guard)) return tr("surface.hint.right_click");
    const bool special = made && (f.reserve_role == Vehicle::Scout || f.reserve_role == Vehicle::Support);
    return tr("surface.hint." + (special ? word_of(f.reserve_role) : word_of(unit)));
}

}

int whole_up(float value) { return int(std::ceil(value)); }

Text of_world(const char* family, const Field& f) { return tr(fmt("surface.%s.%s", family, WorldKinds::of(f.biome).id)); }

Text name(const Field& f, Unit unit) {
    if (unit == Unit::Specialist) return of_world("specialist", f);
    const bool special = unit == Unit::Reserve && f.reserve_role != Vehicle::Standard;
    return tr(special ? "surface.item." + word_of(f.reserve_role) : "surface.unit." + word_of(unit));
}

Text supply_order(const Field& f) { return tr(f.supply->convoy_runs() ? "surface.order.convoy" : "surface.order.node"); }

Goal goal(const Field& f) {
    if (f.evacuating) return {tr("surface.field.leaving"), 0, GOLD};
    const FieldSim::Goal& asked = FieldSim::goal_of(f.mission);
    const int loads = std::min(f.unloads, asked.loads), built = std::min(f.structures, asked.structures);
    const float share = float(loads + built) / float(std::max(asked.loads + asked.structures, 1));
    if (f.mission == Mission::Convoy) return {fmt(tr("surface.ui.convoy_goal"), loads, asked.loads), share, LIME};
    if (f.mission == Mission::Relief) return {fmt(tr("surface.ui.relief_goal"), loads, asked.loads, built, asked.structures), share, LIME};
    if (f.mission != Mission::Siege) return relay_goal(f);
    const float left = f.station_hp / Field::STATION_HP;
    return {fmt(tr("surface.field.siege"), whole_up(100 * left)), 1 - left, LIME};
}

Message latest(const Field& f) {
    if (FieldCombat::under_pressure(f)) return {tr("surface.field.shelled"), RED, true};
    if (f.raid_announced) return raid(f);
    if (f.haul_delay > 0) return {fmt(tr("surface.field.repair"), whole_up(f.haul_delay)), GOLD};
    if (f.relay_delay > 0) return {fmt(tr("surface.field.jammed"), whole_up(f.relay_delay)), RED, true};
    if (f.selection == Unit::Engineer && f.job != Building::None) return {construction(f), CYAN};
    if (f.selection == Unit::Engineer && f.drone_state == Drones::Return) return {tr("surface.cam.return"), CYAN};
    if (f.selection == Unit::Rival) return {tr("surface.rival.name") + " · " + tr("surface.rival." + word_of(f.supply->phase)), PLUM};
    if (f.note_ttl > 0) return {fmt(tr("surface.field." + f.note), Worlds::VESSA_RESERVE_LIMIT), LIME};
    const Unit fighter = f.selection == Unit::Harvester ? Unit::Guard : f.selection;
    if (f.supply && (fighter == Unit::Guard || fighter == Unit::Reserve)) return {name(f, fighter) + " · " + supply_order(f)};
    return {hint(f)};
}

}
