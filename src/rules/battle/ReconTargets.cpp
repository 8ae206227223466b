// Targets as they are, and what the player knows of them.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/battle/ReconLogic.h"
#include "rules/battle/recon_config.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/pirates/PirateLogic.h"

#include <algorithm>
#include <map>

namespace ReconLogic {

namespace {

constexpr double LY_PER_DISTANCE = 3, NEAREST = 1, FARTHEST = 6;
constexpr size_t MAX_REPORT_BYTES = 16384, MAX_NAME = 60;   // of a report from elsewhere
constexpr double MAX_NUMBER = 1e12;
constexpr int64_t MAX_TIER = 5;

std::map<Text, Truth>& registry() {
    static std::map<Text, Truth> known;
    return known;
}

double capped_counter(double counter) { return clamp(counter, 0.0, setting("counter", "cap")); }

double distance_to(int64_t system) {
    List systems = GalaxyGen::ensure();
    if (systems.empty()) return NEAREST;

    int64_t last = int64_t(systems.size()) - 1, here = GalaxyLogic::here();
    double ly =
        GalaxyGen::distance_ly(systems.at(clamp<int64_t>(here, 0, last)), systems.at(clamp<int64_t>(system, 0, last)));
    return clamp(ly / LY_PER_DISTANCE, NEAREST, FARTHEST);
}

// The pirates on the way to one of today's targets.
Target expedition_truth(const Text& id) {
    for (const ExpeditionLogic::Goal& goal : ExpeditionLogic::targets()) {
        if (goal.id != id) continue;

        Record pirates = ExpeditionLogic::pirate_fleet(goal.distance);
        return {.there = true,
                .me = Battle::DEFENDER,
                .side = pirates,
                .power = BattleLogic::strength(pirates),
                .counter = capped_counter(setting("counter", "exp_per_dist") * double(goal.distance)),
                .dist = double(goal.distance),
                .name = goal.code};
    }
    return {};
}

Target base_truth(const Text& faction) {
    const ThreatLogic::Base base = ThreatLogic::base_info(faction);
    if (!base.alive) return {};

    const Record garrison = ThreatLogic::garrison_side(faction, base.level);
    return {.there = true,
            .kind = Battle::Kind::Siege,
            .side = garrison,
            .loot = ThreatLogic::strike_loot(faction, base.level),
            .power = BattleLogic::strength(garrison, Battle::Kind::Siege, Battle::DEFENDER),
            .counter = capped_counter(setting("counter", "base_per_level") * double(base.level)),
            .dist = distance_to(base.system),
            .name = FactionLogic::name_of(faction),
            .name_key = FactionLogic::name_key(faction),
            .system = base.system};
}

Target mega_truth(const Text& id) {
    const MegaLogic::Structure& object = MegaLogic::get_object(id);
    if (object.empty() || !MegaLogic::is_known(id) || MegaLogic::owner(id) == MegaLogic::PLAYER) return {};

    double counter = setting("counter", "mega") + (object.core ? setting("counter", "mega_core") : 0);
    return {.there = true,
            .counts_power = true,
            .power = MegaLogic::holder_strength(id),
            .counter = capped_counter(counter),
            .dist = distance_to(object.system),
            .name = MegaLogic::display_name(id),
            .name_key = "mega." + id + ".name"};
}


// --- reports from elsewhere

bool sane(const Value& number) { return number.is_number() && std::fabs(number.real()) < MAX_NUMBER; }

bool sane_amounts(const Record& amounts) {
    for (auto [id, amount] : amounts)
        if (!sane(amount) || amount.real() < 0) return false;
    return true;
}

bool sane_stack(const Value& value) {
    if (value.kind() != Kind::Record) return sane(value) && value.real() >= 0;

    Record stack = value;
    for (const char* key : {"n", "atk", "siege", "def", "hull", "shield"})
        if (stack.has(key) && (!sane(stack.get(key)) || stack.real(key) < 0)) return false;
    return sane_amounts(stack.record("loot"));
}

bool sane_side(const Record& side) {
    for (auto [key, value] : side)
        if (!sane_stack(value)) return false;
    return true;
}

bool sane_report(const Record& report) {
    if (report.text("tid").empty() || report.whole("v") != 1 || write_json(report).size() > MAX_REPORT_BYTES)
        return false;

    for (const char* key : {"at", "expires_at", "accuracy", "power"})
        if (!sane(report.get(key)) || report.real(key) < 0) return false;
    return sane_side(report.record("side")) && sane_amounts(report.record("lines")) &&
           sane_amounts(report.record("loot"));
}

Text kind_prefix(const Text& tid) { return text::split(tid, ":")[0]; }

// As it would stand had the player's own scouts brought it: no better and no longer valid than they could.
Record trimmed(const Record& foreign) {
    Record report = foreign.copy();
    double at = std::min(report.real("at"), now()),
           accuracy = std::min(report.real("accuracy"), setting("accuracy", "cap"));
    int64_t tier = clamp<int64_t>(report.whole("tier"), 0, MAX_TIER);
    double ttl = clamp(report.real("expires_at") - at, 0.0, ttl_of(kind_prefix(report.text("tid")), tier));
    report.set("name", text::clean(report.text("name", report.text("tid")), MAX_NAME));
    report.set("tier", tier);
    report.set("at", at);
    report.set("ttl", ttl);
    report.set("expires_at", at + ttl);
    report.set("accuracy", accuracy);
    report.set("rel_err", rel_err(accuracy));
    for (const char* part : {"side", "lines", "loot"}) report.ensure_record(part);
    return report;
}

Record report_of(const Text& tid) {
    reconcile();
    return state().record("reports").record(tid);
}

}


Target truth(const Text& tid) {
    Text kind = kind_prefix(tid), key = tid.view().substr(std::min(kind.view().size() + 1, tid.view().size()));
    if (auto known = registry().find(tid); known != registry().end()) return known->second();
    if (!Sim::started() || Sim::state().empty()) return {};
    if (kind == "raid") return PirateLogic::truth_of_raid(key);
    if (kind == "lair") return PirateLogic::truth_of_lair(key);
    if (kind == "exp") return expedition_truth(key);
    if (kind == "base") return base_truth(key);
    return kind == "mega" ? mega_truth(key) : Target();
}

void register_truth(const Text& tid, Truth truth) { registry()[tid] = std::move(truth); }

void unregister_truth(const Text& tid) { registry().erase(tid); }


Record report_fresh(const Text& tid) {
    Record report = report_of(tid);
    return is_fresh(report, now()) ? report : Record();
}

// The better report stays; between equals the newer one does.
bool store_report(const Record& report) {
    Record reports = state().record("reports"), known = reports.record(report.text("tid"));
    if (is_fresh(known, now()) && known.real("accuracy") > report.real("accuracy")) return false;

    reports.set(report.text("tid"), report);
    return true;
}

bool import_report(const Record& foreign) {
    if (state().empty() || !sane_report(foreign)) return false;

    Record report = trimmed(foreign);
    if (!is_fresh(report, now()) || !store_report(report)) return false;
    note_change();
    return true;
}

Knowledge knowledge(const Text& tid) {
    const Record report = report_of(tid);
    if (!is_fresh(report, now())) return {.stale = !report.empty(), .report = report, .accuracy = report.real("accuracy")};
    return {true, false, report, report.real("accuracy"), report.real("expires_at") - now(), report.real("rel_err")};
}

Text ui_sig() {
    if (state().empty()) return {};

    reconcile();
    List parts = List::of(text::number(state().whole("rev")));
    for (auto [tid, report] : state().record("reports"))
        parts.append(fmt("%s:%d", tid, is_fresh(report, now()) ? 1 : 0));
    return text::join(parts, "|");
}

Result last_result(const Text& tid) {
    Record last = state().record("last");
    return last.text("tid") == tid ? Result{last.whole("lost"), last.whole("alive"), last.real("at")} : Result();
}

}
