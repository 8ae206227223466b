#include "screens/planetary_ops/FieldNews.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "platform/window/Device.h"
#include "rules/planetary_ops/FieldCombat.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/FieldSim.h"
#include "rules/planetary_ops/Worlds.h"
#include "screens/planetary_ops/FieldBrush.h"

using namespace FieldColours;

namespace FieldNews {

namespace {

constexpr const char* WORLDS[] = {"mars", "ice", "earthlike", "vantor_planet", "iron", "eyeball", "diamond"};
constexpr int EFFECTS[] = {12, 0, 8, 14, 10, 0, 0};    // seconds, alloy or D₂ that the text of each specialist's effect names

Goal relay_goal(const Field& f) {
    const FieldSim::Goal& asked = FieldSim::goal_of(f.mission);
    const int hold = asked.seconds, held = std::min(int(f.captured), hold), price = FieldOrders::price("relay");
    const float share = f.captured / float(hold);
    if (f.supply && (f.supply->collector_alive || f.supply->intercepts > 0)) {      // else only the signal is left
        const float node = f.supply->node_hp / Field::Lane::NODE_HP;
        return {fmt(tr("surface.field.supply"), held, hold, whole_up(100 * node)), std::max(share, 1 - node), LIME};
    }
    if (f.job == "relay") return {tr("surface.field.relay_rising"), f.construction_fraction(), CYAN};
    if (!f.relay_done) return {fmt(tr("surface.field.relay_needed"), price), float(std::min(f.balance, price)) / float(price), GOLD};
    const Colour colour = f.relay_delay > 0 ? RED : LIME;
    if (f.mission == "accord") return {fmt(tr("surface.ui.accord_goal"), held, hold, std::min(f.unloads, asked.loads), asked.loads), share, colour};
    return {fmt(tr("surface.field.relay"), held, hold), share, colour};
}

Message raid(const Field& f) {
    const Text kind = f.raid_kind();
    const bool relay = kind == "jammer" && f.has("relay"), harvester = kind == "supply" && f.mining;
    const Text target = tr(harvester ? "surface.unit.harvester" : relay ? "surface.item.relay" : "surface.mark.hq");
    return {fmt(tr("surface.field.raid"), tr("surface.threat." + kind), target, whole_up(std::max(f.wave_timer, 0.0f))), RED, kind};
}

Text construction(const Field& f) {
    const int stage = f.construction_stage();
    return stage > 0 ? fmt(tr("surface.cam.stage"), stage) : fmt(tr("surface.cam.prep"), int(std::round(100 * f.construction_site_prep)));
}

Text hint(const Field& f) {
    if (f.selection == "specialist") return name(f, f.selection) + " · " + fmt(of_world("effect", f), EFFECTS[f.biome]);
    if (!UiKit::is_phone() && !device::phone() && (f.selection == "guard" || f.selection == "reserve")) return tr("surface.hint.right_click");
    const bool special = f.selection == "reserve" && (f.reserve_role == "scout" || f.reserve_role == "support");
    return tr("surface.hint." + (special ? f.reserve_role : f.selection));
}

}

int whole_up(float value) { return int(std::ceil(value)); }

Text of_world(const char* family, const Field& f) { return tr(fmt("surface.%s.%s", family, WORLDS[f.biome])); }

Text name(const Field& f, const Text& unit) {
    if (unit == "specialist") return of_world("specialist", f);
    return tr(unit == "reserve" && f.reserve_role != "standard" ? "surface.item." + f.reserve_role : "surface.unit." + unit);
}

Text supply_order(const Field& f) { return tr(f.supply->collector_alive && f.supply->intercepts < 1 ? "surface.order.convoy" : "surface.order.node"); }

Goal goal(const Field& f) {
    if (f.evacuating) return {tr("surface.field.leaving"), 0, GOLD};
    const FieldSim::Goal& asked = FieldSim::goal_of(f.mission);
    const int loads = std::min(f.unloads, asked.loads), built = std::min(f.structures, asked.structures);
    const float share = float(loads + built) / float(std::max(asked.loads + asked.structures, 1));
    if (f.mission == "convoy") return {fmt(tr("surface.ui.convoy_goal"), loads, asked.loads), share, LIME};
    if (f.mission == "relief") return {fmt(tr("surface.ui.relief_goal"), loads, asked.loads, built, asked.structures), share, LIME};
    if (f.mission != "siege") return relay_goal(f);
    const float left = f.station_hp / Field::STATION_HP;
    return {fmt(tr("surface.field.siege"), whole_up(100 * left)), 1 - left, LIME};
}

Message latest(const Field& f) {
    if (FieldCombat::under_pressure(f)) return {tr("surface.field.shelled"), RED, "assault"};
    if (f.raid_announced) return raid(f);
    if (f.note_ttl > 0) return {fmt(tr("surface.field." + f.note), int(Worlds::VESSA_RESERVE_LIMIT)), LIME};
    if (f.haul_delay > 0) return {fmt(tr("surface.field.repair"), whole_up(f.haul_delay)), GOLD};
    if (f.relay_delay > 0) return {fmt(tr("surface.field.jammed"), whole_up(f.relay_delay)), RED, "jammer"};
    if (f.selection == "engineer" && !f.job.empty()) return {construction(f), CYAN};
    if (f.selection == "engineer" && f.drone_state == "return") return {tr("surface.cam.return"), CYAN};
    if (f.selection == "rival" && f.supply) return {tr("surface.rival.name") + " · " + tr("surface.rival." + f.supply->phase), PLUM};
    const bool fights = f.selection == "guard" || f.selection == "reserve";
    if (f.supply && (fights || f.selection == "harvester")) return {name(f, fights ? f.selection : Text("guard")) + " · " + supply_order(f)};
    return {hint(f)};
}

}
