// The raiders' bases, and the strikes that answer a beaten raid.
#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/terms.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/ResearchLogic.h"

#include <algorithm>
#include <array>
#include <map>

namespace ThreatLogic {

namespace {

constexpr double ASSAULT_SECONDS = 3600;   // added to the flight
constexpr std::array PAID_DIRECTLY = {"metal", "energy", "he3", "ancient_knowledge", "tech_core", "biomodule"};


// The nearest system where the faction is present; -1 when it has none.
int64_t find_home(const Text& fid) {
    List systems = GalaxyGen::ensure();
    const int64_t count = int64_t(systems.size());
    if (count < 2) return -1;

    Record here = systems.at(GalaxyLogic::current_index());
    std::vector<std::pair<double, int64_t>> by_distance;
    for (int64_t i = 1; i < count; ++i) by_distance.push_back({GalaxyGen::distance_ly(here, systems.at(i)), i});
    std::sort(by_distance.begin(), by_distance.end());
    for (auto& [distance, system] : by_distance)
        if (!FactionLogic::present(system, fid).empty()) return system;
    return -1;
}


// Searching the whole galaxy in vain is remembered for an hour: the panels ask several times a second.
std::map<Text, double> homeless_until;
const OnReset hook([] { homeless_until.clear(); });

int64_t home_of(const Text& fid) {
    const double now = Clock::base_seconds();
    auto known = homeless_until.find(fid);
    if (known != homeless_until.end() && now < known->second && now > known->second - HOUR) return -1;

    const int64_t system = find_home(fid);
    if (system < 0) homeless_until[fid] = now + HOUR;
    return system;
}


bool is_alive(const Record& base) { return base.real("respawn_at") <= Clock::base_seconds(); }


Battle::Report fight(const Record& group, const Text& fid, int64_t level) {
    const int64_t seed = hash_value(List::of(Sim::seed(), fid, level, to_whole(Clock::base_seconds())));
    Battle::Report result = BattleLogic::resolve(group, garrison_side(fid, level),
                                                 BattleLogic::player_opts(group, Battle::ATTACKER, Battle::Kind::Siege), seed);
    BattleLogic::apply_losses(result);
    BattleLogic::annotate_last({{"source", "strike"}, {"faction", fid}, {"level", level}});
    return result;
}


// Of a strike that is won at `moment`.
Record loot_at(double moment, const Text& fid, int64_t level) {
    const FactionLogic::Faction& faction = FactionLogic::faction(fid);
    const bool cyborgs = faction.kind == FactionLogic::Kind::Cyborg, pirates = faction.kind == FactionLogic::Kind::Pirate;
    const double square = double(level * level);
    Record loot{{"metal", 1500 * square}, {"energy", 800 * square}, {"he3", 60 * square}};
    loot.add(faction.material, 10 * level);

    if (level >= 3) {
        loot.set("ancient_knowledge", (cyborgs ? 6 : 2) * level);
        const double chance = double(level) * (cyborgs ? 0.15 : pirates ? 0.05 : 0);
        if (FactionLogic::seeded(7 * level + to_whole(moment / HOUR), 4242) < chance) loot.set("tech_core", 1);
    }
    if (faction.kind == FactionLogic::Kind::Biomorph) loot.set("biomodule", 4 * level);
    return loot;
}


void pay(const Record& loot) {
    Record materials;
    for (auto [id, amount] : loot) {
        if (!is_one_of(id, PAID_DIRECTLY)) {
            materials.set(id, amount);
            continue;
        }
        Sim::add_resource(id, amount.real());
        AncientLogic::note(id, amount.real(), "retaliation");
    }
    BattleLogic::annotate_last({{"rewards", loot.copy()}});
    MaterialsLogic::grant(materials);
}


void destroy(const Text& fid) {
    bases().record(fid).set("respawn_at", Clock::base_seconds() + cfg().real("base_respawn_h", 72) * HOUR);
    ts().record("quiet").set(fid, Clock::base_seconds() + cfg().real("quiet_h", 36) * HOUR);
    ts().record("retal").erase(fid);
    FactionLogic::please_enemies(fid, 5);
    FactionLogic::note_kill(fid);
}

int64_t base_level_for_day(int64_t d) {
    for (List row : cfg().list("base_levels"))
        if (d >= row.at(0).whole() && d <= row.at(1).whole()) return row.at(2).whole(1);
    return 5;
}

double garrison_power(const Text& fid, int64_t level) {
    return std::max(1.3 * ts().record("last_R").real(fid), 150.0 * double(level) * double(level));
}

Text level_tech(int64_t level) {
    return level >= 5 ? "mil_aegis" : level >= 3 ? "mil_fortress" : level == 2 ? "mil_orbital_def" : "";
}

double retaliation_left(const Text& fid) {
    return std::max(ts().record("retal").record(fid).real("until") - Clock::base_seconds(), 0.0);
}

}


std::vector<Text> base_factions() {
    std::vector<Text> found;
    for (const FactionLogic::Faction& faction : FactionLogic::factions())
        if (faction.has_base()) found.push_back(faction.id);
    return found;
}


Record bases() {
    if (!Sim::started()) return {};

    Record bases = FactionLogic::st().record("bases");
    const int64_t level = base_level_for_day(day());
    for (const Text& fid : base_factions()) {
        if (bases.record(fid).missing()) {
            const int64_t system = home_of(fid);
            if (system < 0) continue;
            bases.set(fid, Record{{"system", system}, {"level", level}, {"respawn_at", 0.0}});
        }
        Record base = bases.record(fid);
        if (is_alive(base) && base.whole("level") != level) base.set("level", level);
    }
    return bases;
}


Base base_info(const Text& fid) {
    const Record base = bases().record(fid);
    if (base.missing()) return {};
    const int64_t level = base.whole("level");
    const double respawn_left = std::max(base.real("respawn_at") - Clock::base_seconds(), 0.0);
    return {fid, base.whole("system"), level, is_alive(base), garrison_power(fid, level), respawn_left, retaliation_left(fid),
            quiet_left(fid), level_tech(level)};
}


Record garrison_side(const Text& fid, int64_t level) {
    return compose(fid, level, garrison_power(fid, level)).stacks;
}


double strike_seconds(const Text& fid) {
    const Base base = base_info(fid);
    if (base.empty()) return ASSAULT_SECONDS;

    const SystemEntries systems = GalaxyGen::ensure();
    const double distance = GalaxyGen::distance_ly(systems.at(GalaxyLogic::current_index()), systems.at(base.system));
    return std::max(GalaxyLogic::travel_duration(distance), 60.0) + ASSAULT_SECONDS;
}


Battle::Forecast strike_preview(const Text& fid, double fraction) {
    const Base base = base_info(fid);
    if (base.empty()) return {};
    const Record group = FleetLogic::strike_group(fraction);
    return BattleLogic::forecast(group, garrison_side(fid, base.level),
                                 BattleLogic::player_opts(group, Battle::ATTACKER, Battle::Kind::Siege), BattleLogic::RUNS, hash_text(fid));
}


Text check_strike(const Text& fid, double fraction) {
    if (!Sim::started()) return "no_game";
    if (!FactionLogic::faction(fid).has_base()) return "unknown";
    const Base base = base_info(fid);
    if (base.empty()) return "no_base";
    if (!base.alive) return "dead";
    if (base.window_left <= 0) return "window";
    if (!base.tech.empty() && !ResearchLogic::is_done(base.tech)) return "tech";
    if (!FactionLogic::active_task(FactionLogic::KIND_STRIKE, -1, fid).empty()) return "busy";
    return FleetLogic::strike_group(fraction).empty() ? "no_fleet" : "";
}


Clock::Task start_strike(const Text& fid, double fraction) {
    if (!check_strike(fid, fraction).empty()) return {};

    const Base base = base_info(fid);
    const Record group = FleetLogic::strike_group(fraction);
    const double seconds = strike_seconds(fid);
    if (!FleetLogic::send_away(group)) return {};
    return FactionLogic::start_task(FactionLogic::KIND_STRIKE,
                                    {{"kind", FactionLogic::KIND_STRIKE}, {"system", base.system}, {"faction", fid},
                                     {"group", group}, {"level", base.level}},
                                    seconds);
}


void finish_strike(const Record& payload) {
    const Text fid = payload.text("faction");
    FleetLogic::return_away(payload.record("group"));   // whatever follows, the ships are home

    const Base base = base_info(fid);
    const Record group = FleetLogic::still_active(payload.record("group"));
    if (!base.alive || group.empty()) return FactionLogic::tell("log.threat.strike_void", fid);

    if (fight(group, fid, base.level).winner() != Battle::ATTACKER) {
        FactionLogic::tell("log.threat.strike_lost", fid, {{"system", base.system}, {"level", base.level}});
        return Sim::state_changed("factions");
    }

    const Record loot = loot_at(Clock::base_seconds(), fid, base.level);
    pay(loot);
    destroy(fid);
    FactionLogic::tell("log.threat.strike_won", fid, {{"system", base.system}, {"level", base.level}, {"metal", loot.whole("metal")}});
    Sim::state_changed("factions");
}


Record strike_loot(const Text& fid, int64_t level) {
    const Clock::Task task = FactionLogic::active_task(FactionLogic::KIND_STRIKE, -1, fid);
    return loot_at(task.empty() ? Clock::base_seconds() + strike_seconds(fid) : task.ends_at(), fid, level);
}

}
