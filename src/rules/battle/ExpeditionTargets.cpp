// Where expeditions can go today, what waits there, and how likely it is to go wrong.
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/core/Answers.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"

#include <algorithm>

namespace ExpeditionLogic {

using FleetLogic::Role, FleetLogic::Ship;

namespace {

constexpr int64_t PARALLEL = 3, PARALLEL_CAP = 4, TARGETS = 3, TARGETS_CAP = 4;
constexpr int64_t FARTHEST = 5, MIN_HOURS = 2, MAX_HOURS = 12;
constexpr int64_t FAR = 3;                             // beyond it special navigation is needed
constexpr std::array KINDS = {"nebula", "derelict", "rogue", "void", "comet"};

constexpr double ESCORT_NEED = 40, ESCORT_GROWTH = 2.2;
constexpr double PIRATE_BASE = 20, PIRATE_DAY_GROWTH = 0.05, PIRATE_DAY_CAP = 3;
constexpr double PIRATE_FLEET_REF = 200, PIRATE_FLEET_CAP = 2, GROWN = 2;
constexpr const char* PIRATE_LINES[] = {"agile", "lance", "heavy"};              // the farther, the more of them
constexpr int64_t PIRATE_TIERS[] = {1, 1, 2, 3, 3};    // by distance

constexpr double MAX_RISK = 0.85, MAX_RISK_CUT = 0.8, LENS_CUT = 0.5;
constexpr double RECON_TIME = 0.9;                     // for a group with enough recon ships
constexpr int64_t RECON_FOR_TIME = 2;
constexpr size_t MAX_FORECASTS = 64;

bool playing() { return Sim::started() && !Sim::state().empty(); }

int64_t whole_effect(const char* key) { return to_whole(ResearchLogic::effect(key)); }

Record complete(Record section) {
    for (const char* key : {"active", "last"}) section.ensure_record(key);
    for (const char* key : {"targets", "sent", "discoveries"}) section.ensure_list(key);
    if (!section.has("day")) section.set("day", -1);
    if (!section.has("done")) section.set("done", 0);
    return section;
}

double base_risk(int64_t distance) {
    int64_t at = band(distance);
    return (weight("pirates", at) + weight("partial", at) + weight("full", at)) / 100;
}

Record draw_target(int64_t day, int64_t index) {
    Random random(fmt("expedition:%d:%d:%d", Sim::seed(), day, index));
    int64_t distance = clamp<int64_t>(index + 1 + random.whole(-1, 2), 1, FARTHEST);
    int64_t hours = clamp<int64_t>(2 + (distance - 1) * 2 + random.whole(0, 2), MIN_HOURS, MAX_HOURS);
    Text kind = KINDS[size_t(random.whole(0, int64_t(KINDS.size()) - 1))];
    random.whole(0, 0);                                // there were several kinds of stone once
    int64_t code = random.whole(100, 999);

    List loot = List::of("iridium", "neodymium", "titanium");
    if (distance >= 3) loot.append("ancient_knowledge");
    if (distance >= 4) loot.append("tech_core");
    return {{"id", fmt("x%d_%d", day, index)}, {"code", fmt("EX-%03d", code)},
            {"kind", kind},                    {"distance", distance},
            {"hours", hours},                  {"base_risk", snapped(base_risk(distance), 0.001)},
            {"loot", loot}};
}

double sum_of(const Record& group, double Ship::*effect) {
    double sum = 0;
    for (auto [id, n] : group) sum += FleetLogic::ship(id).*effect * n.real();
    return sum;
}

void shift(Record weights, const char* from, const char* to, double points) {
    weights.add(from, -points);
    weights.add(to, points);
}


// --- pirates

const Ship& pirate_ship(const char* line, int64_t tier) { return FleetLogic::ship(fmt("%s_%d", line, tier)); }

double agile_power(int64_t tier) { return std::max(pirate_ship("agile", tier).power, 1.0); }

int64_t group_recon(const Record& group) { return to_whole(sum_of(group, &Ship::recon)); }

int64_t today() { return Clock::day(); }

double pirate_growth() {
    if (!playing()) return 1;

    double by_day = clamp(1 + PIRATE_DAY_GROWTH * double(std::max<int64_t>(today(), 0)), 1.0, PIRATE_DAY_CAP);
    double by_fleet = clamp(std::sqrt(std::max(FleetLogic::power(), 0.0) / PIRATE_FLEET_REF), 1.0, PIRATE_FLEET_CAP);
    return snapped(by_day * by_fleet, 0.01);
}

double pirate_power(int64_t distance, double growth = -1) {
    double reach = double(clamp<int64_t>(distance, 1, FARTHEST));
    return PIRATE_BASE * reach * reach * (growth < 0 ? pirate_growth() : growth);
}

List rows_of_today() {
    Record own = section();
    int64_t day = today();
    if (own.whole("day") != day) {
        own.set("day", day);
        own.set("sent", List());
        own.set("targets", List());
    }
    List all = own.list("targets");
    for (int64_t wanted = target_count(); int64_t(all.size()) < wanted;)
        all.append(draw_target(day, int64_t(all.size())));
    return all;
}

bool recon_all_damaged() {
    bool any = false;
    for (Role role : {Role::Recon, Role::Scout})
        for (const Ship& ship : FleetLogic::ships_of(role)) {
            if (FleetLogic::active(ship.id) > 0) return false;
            any = any || FleetLogic::damaged(ship.id) > 0;
        }
    return any;
}

}


Goal Goal::of(const Record& saved) {
    return {saved.text("id"),         saved.text("code"),     saved.text("kind"), saved.whole("distance", 1),
            saved.whole("hours"),     saved.real("base_risk")};
}

Record section() {
    Record state = Sim::state();
    return complete(state.empty() ? Record() : state.ensure_record("expeditions"));
}

int64_t max_parallel() { return clamp(PARALLEL + whole_effect("expedition_slots"), PARALLEL, PARALLEL_CAP); }

int64_t target_count() {
    int64_t bonus = VessaLogic::expedition_targets_bonus();
    return clamp(TARGETS + whole_effect("expedition_targets") + bonus, TARGETS,
                 TARGETS_CAP + std::max<int64_t>(bonus, 0));
}

std::vector<Goal> targets() {
    std::vector<Goal> goals;
    for (const Record row : rows_of_today()) goals.push_back(Goal::of(row));
    return goals;
}

Goal target(int64_t index) { return Goal::of(rows_of_today().at(index)); }

int64_t recon_rank(const Record& group) {
    int64_t rank = 0;
    for (auto [id, n] : group)
        if (const Ship& ship = FleetLogic::ship(id); n.whole() > 0 && ship.role == Role::Recon) rank = std::max(rank, ship.tier);
    return rank;
}

int64_t band(int64_t distance) { return clamp<int64_t>(distance - 2, 0, 2); }

double weight(const Text& outcome, int64_t band) {
    for (const Outcome& each : OUTCOMES)
        if (outcome == each.id) return each.weights[size_t(clamp<int64_t>(band, 0, 2))];
    return 0;
}

// Whatever makes the way safer moves weight from one outcome to another, so the sum stays 100.
Record weights(int64_t distance, const Record& group, bool mods) {
    Record chances;
    for (const Outcome& each : OUTCOMES) chances.set(each.id, each.weights[size_t(band(distance))]);
    if (!mods) return chances;

    for (int64_t rank = recon_rank(group); rank > 0; --rank)
        for (const char* danger : {"pirates", "partial"})
            shift(chances, danger, "resources", std::min(1.0, chances.real(danger)));

    double cut = clamp(-ResearchLogic::effect("expedition_risk"), 0.0, MAX_RISK_CUT);
    double full_cut = FleetLogic::node_done("spc_gravlens") ? cut + LENS_CUT * (1 - cut) : cut;
    for (const char* danger : {"pirates", "partial"}) shift(chances, danger, "nothing", chances.real(danger) * cut);
    shift(chances, "full", "nothing", chances.real("full") * full_cut);
    shift(chances, "nothing", "fragment", clamp(ResearchLogic::effect("expedition_ak"), 0.0, chances.real("nothing")));
    return chances;
}

Text pick_outcome(const Record& weights, double r) {
    double left = r * 100;
    for (const Outcome& each : OUTCOMES) {
        left -= weights.real(each.id);
        if (left < 0) return each.id;
    }
    return "nothing";
}


Record pirate_fleet(int64_t distance, double growth) {
    distance = clamp<int64_t>(distance, 1, FARTHEST);
    if (growth < 0) growth = pirate_growth();
    double power = pirate_power(distance, growth);
    int64_t tier = PIRATE_TIERS[distance - 1] + (growth >= GROWN);
    while (tier > 1 && agile_power(tier) > power) --tier;

    Record fleet;
    int64_t ships = std::max<int64_t>(nearest_whole(power / agile_power(tier)), 1);
    const int64_t lines = clamp<int64_t>(distance - 1, 1, 3);
    for (int64_t i = 0; i < std::min(lines, ships); ++i) {
        const char* line = PIRATE_LINES[i];
        const Ship& ship = pirate_ship(line, tier);
        fleet.set(fmt("pirate_%s_%d", line, tier),
                  Record{{"n", ships / lines + (i < ships % lines)}, {"atk", ship.atk}, {"siege", ship.siege}, {"def", ship.def},
                         {"hull", ship.hull}, {"line", line}, {"loot", Record()}});
    }
    return fleet;
}

bool escort_ok(const Record& group, int64_t distance) {
    double need = ESCORT_NEED * pirate_growth();
    for (int64_t step = 1; step < distance; ++step) need *= ESCORT_GROWTH;
    return sum_of(group, &Ship::atk) >= need;
}

Record clean(const Record& group) {
    Record known;
    for (auto [id, n] : group)
        if (n.whole() > 0 && !FleetLogic::ship(id).empty()) known.add(FleetLogic::canonical(id), n.whole());
    return known;
}

Battle::Terms pirate_opts(const Record& group) {
    return playing() ? BattleLogic::player_opts(group, Battle::DEFENDER) : Battle::Terms{.player = Battle::DEFENDER};
}

Battle::Forecast pirate_forecast(const Record& group, int64_t distance) {
    Record own = clean(group);
    if (own.empty()) return {.win = 0, .no_fleet = true};
    if (escort_ok(own, distance)) return {.win = 1, .escort = true};

    double growth = pirate_growth();
    Battle::Terms terms = pirate_opts(own);
    Text key = fmt("%s|%d|%.2f|%s", canonical(own), distance, growth, terms.signature());
    static auto& known = *new Answers<Battle::Forecast>(MAX_FORECASTS);
    return known.get(key, [&] {
        return BattleLogic::forecast(pirate_fleet(distance, growth), own, terms, BattleLogic::RUNS, hash_text(fmt("pirates:%d", distance)));
    });
}


double risk(int64_t index, const Record& group) {
    const Goal goal = target(index);
    if (goal.empty()) return 0;

    int64_t distance = goal.distance;
    Record chances = weights(distance, group);
    double pirates = chances.real("pirates") * (1 - pirate_forecast(group, distance).win);
    return clamp((chances.real("partial") + chances.real("full") + pirates) / 100, 0.0, MAX_RISK);
}

double duration_raw(int64_t index, const Record& group) {
    double scouting = group_recon(group) >= RECON_FOR_TIME ? RECON_TIME : 1;
    return double(target(index).hours) * HOUR * scouting * ShopLogic::speed_factor(KIND);
}

static FuelLogic::Trip flight(int64_t index, const Record& group) {
    return FuelLogic::trip_preview("fleet", FuelLogic::expedition_units(duration_raw(index, group)));
}

double duration(int64_t index, const Record& group) { return duration_raw(index, group) * flight(index, group).time_mult; }

Record fuel(int64_t index, const Record& group) { return flight(index, group).fuel; }

bool nav_locked(int64_t index) { return target(index).distance > FAR && ResearchLogic::nav_level() < FAR_NAVIGATION; }

Text check_send(int64_t index, const Record& group) {
    if (!playing()) return "no_game";
    if (target(index).empty()) return "unknown";
    if (section().list("sent").has(target(index).id)) return "sent";
    if (nav_locked(index)) return "nav";
    if (int64_t(active().size()) >= max_parallel()) return "max";
    if (group.empty()) return recon_all_damaged() ? "recon_damaged" : "empty";

    bool scouts = false;
    for (auto [id, n] : group) {
        const Ship& ship = FleetLogic::ship(id);
        const bool looks = ship.role == Role::Scout || ship.role == Role::Recon;
        if (!(looks || ship.role == Role::Transport || ship.is_warship()) || n.whole() <= 0) return "bad_role";
        scouts = scouts || looks;
    }
    if (!scouts) return recon_all_damaged() ? "recon_damaged" : "no_recon";
    for (auto [id, n] : clean(group))
        if (FleetLogic::active(id) < n.whole()) return "ships";
    return {};
}

}
