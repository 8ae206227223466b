// Announced raids: sighted hours ahead, alarmed shortly before, met as the player chose.
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/ReconLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/economy/StorageLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/pirates/pirate_state.h"
#include "rules/shop/ShopLogic.h"

#include <algorithm>

namespace PirateLogic {

namespace {

constexpr double OVERDUE = 120;   // seconds after which nobody will settle a raid any more
constexpr double KEPT = 3 * DAY;

// Raids answer the defence that they meet.
double cap_for(Place colony, double at) { return raid_cap(ThreatLogic::defense_power(colony, at)); }


double alarm_before(double arrival) { return std::max(arrival - num("", "alarm_min", 20) * MINUTE, Clock::base_seconds()); }


// The raiders whose lair is nearest, unless they are dead or on another raid.
Text choose_group(int64_t target, int64_t salt) {
    Text best;
    double least = INFINITY;
    for (const Text& gid : group_ids()) {
        const Group group = group_def(gid);
        const Course course = group_state(gid);
        if (group.band != Band::Raiders || course.dead() || !course.mission().empty()) continue;
        const double score = distance(group.home, target) + FactionLogic::seeded(group_number(gid), salt) * 0.01;
        if (score >= least) continue;
        least = score;
        best = gid;
    }
    return best;
}


int64_t send_group(const Text& gid, const Text& raid, int64_t target, double arrive_at) {
    Course course = group_state(gid);
    const double now = Clock::base_seconds();
    const int64_t from = course.whole(now >= course.real("arr") ? "to" : "from");
    course.set("mission", Record{{"raid", raid}, {"from", from}, {"to", target}, {"dep", now}, {"arr", std::max(arrive_at, now + 1)}});
    return from;
}


void end_raid(SavedRaid raid, const char* outcome) {
    raid.set("status", "done");
    raid.set("outcome", outcome);
    raid.set("ended_at", Clock::base_seconds());
    if (const Course course = group_state(raid.group()); !course.mission().empty()) fly_home(course, raid.group());
    Sim::state_changed("pirates");
}


void end_shielded(const SavedRaid& raid) {
    count("shielded");
    note({{"kind", "shield"}, {"system", raid.system()}, {"faction", raid.faction()}});
    end_raid(raid, "shield");
}


ThreatLogic::Slot slot_of(const SavedRaid& raid) {
    return {.day = raid.whole("day"), .number = raid.whole("i"), .key = raid.text("key"), .at = raid.arrives(),
            .elite = raid.flag("elite")};
}


// Who would come as things stand; "" while all who could are at peace, or find nobody.
Text raider_of(const SavedRaid& raid) {
    if (ColonyLogic::keys().empty()) return {};
    const Text fid = ThreatLogic::raider_for(slot_of(raid), raid.faction());
    return handles(fid) ? fid : Text();
}


// Whose hoard the raid fills: the group's lair, else the nearest.
Text lair_behind(const SavedRaid& raid) {
    if (const Text lair = group_def(raid.group()).lair; !lair.empty()) return lair;

    Text nearest_lair;
    double least = INFINITY;
    for (const Lair& lair : lairs()) {
        const double away = distance(lair.system, raid.system());
        if (away >= least) continue;
        least = away;
        nearest_lair = lair.id;
    }
    return nearest_lair;
}


// Some of what was once stolen comes back with the wrecks.
Record take_trophy(Record hoard) {
    Record trophy;
    for (auto [id, amount] : hoard) {
        const double won_back = std::floor(amount.real() * num("raid", "win_hoard_take", 0.5));
        if (won_back <= 0) continue;
        Sim::add_resource(id, won_back);
        hoard.add(id, -won_back);
        trophy.set(id, won_back);
    }
    return trophy;
}


const char* settle_fought(const SavedRaid& raid, FactionLogic::PastRaid battle) {
    if (battle.evacuated()) {
        count("evaded");
        return "evac";
    }
    Record hoard = lair_state(lair_behind(raid)).hoard();
    if (battle.won()) {
        count("repelled");
        const Record trophy = take_trophy(hoard);
        battle.set("trophy", trophy);
        BattleLogic::annotate_last({{"trophy", trophy.copy()}});
        kill_group(raid.group(), Clock::base_seconds() + num("groups", "respawn_min", 120) * MINUTE);
        return "won";
    }
    count("missed");
    if (!hoard.missing())
        for (auto [id, amount] : battle.stolen()) hoard.add(id, std::floor(amount.real() * num("raid", "hoard_share", 0.5)));
    return "lost";
}


void sound_alarm(SavedRaid raid) {
    const Text raider = raider_of(raid);
    if (raider.empty()) return;
    raid.set("alarmed", true);
    const int64_t minutes = Clock::left_until(raid.arrives(), MINUTE);
    if (minutes == 0) return;
    FactionLogic::tell("log.pirate.alarm", raider,
                       {{"system", raid.system()}, {"min", minutes}, {"at", raid.arrives()}, {"power", nearest_whole(raid.real("power"))}});
    Sim::state_changed("pirates");
}


void set_course(SavedRaid raid, Place colony) {
    if (colony.empty() || colony == raid.colony()) return;
    const int64_t system = ColonyLogic::get_colony(colony).whole("system", -1);
    raid.set("colony", colony.key());
    raid.set("system", system);
    if (Record plan = ThreatLogic::ts().record("plans").record(raid.text("key")); !plan.missing()) plan.set("colony", colony.key());
    if (Record mission = group_state(raid.group()).mission(); !mission.empty()) mission.set("to", system);
    Sim::state_changed("pirates");
}


void advance_raid(const SavedRaid& raid) {
    set_course(raid, ThreatLogic::target_for(slot_of(raid), raid.colony()));   // who was just raided is left alone
    const double now = Clock::base_seconds();
    if (now < raid.arrives()) SavedRaid(raid).set("power", ThreatLogic::plan_for(slot_of(raid)).strength);
    const bool turned_back = now < raid.arrives() && ThreatLogic::ts().record("done").has(raid.text("key"));     // while it waited
    if (turned_back || now >= raid.arrives() + OVERDUE) {
        if (raid.stance() == Stance::Shield || ShopLogic::shield_active())
            end_shielded(raid);
        else
            end_raid(raid, "gone");
    } else if (now >= raid.alarm() && !raid.flag("alarmed"))
        sound_alarm(raid);
}


double shield_seconds(const Text& item) {
    const ShopLogic::Effect effect = ShopLogic::effect_of(item);
    return effect.of == ShopLogic::SHIELD_PLANET ? effect.seconds : 0;
}

// Behind its walls a colony also holds when nobody wins.
Battle::Forecast with_fortress(Battle::Forecast odds, Place colony) {
    if (odds.draw <= 0 || !ThreatLogic::has_building(colony, "fortress")) return odds;
    for (double* chance : {&odds.win, &odds.win_low, &odds.win_high}) *chance = std::min(*chance + odds.draw, 1.0);
    odds.draw = 0;
    return odds;
}

}


bool handles(const Text& fid) { return enabled && Sim::started() && FactionLogic::kind_of(fid) == FactionLogic::Kind::Pirate; }


double safe_amount(const Text& res) { return StorageLogic::protected_amount(res); }


Record raids() { return st().record("raids"); }


Record raid_rec(const Text& key) { return raids().record(key); }


Record announce_raid(const ThreatLogic::Slot& slot, const ThreatLogic::Plan& plan) {
    if (!Sim::started() || (is_protected() && slot.at < Clock::base_seconds() + protection_left())) return {};
    if (Record known = raid_rec(slot.key); !known.missing()) return known;

    const double t = Clock::base_seconds();
    const Text gid = choose_group(plan.system, slot.salt());
    const int64_t from = gid.empty() ? FactionLogic::choice(std::max<int64_t>(systems_in_play(), 1), slot.day, slot.number + 700)
                                     : send_group(gid, slot.key, plan.system, slot.at);

    raids().set(slot.key, Record{{"key", slot.key}, {"fid", plan.faction}, {"colony", plan.colony.key()}, {"system", plan.system},
                                 {"power", plan.strength}, {"arrive_at", slot.at},
                                 {"alarm_at", alarm_before(slot.at)}, {"announced_at", t},
                                 {"group", gid}, {"from", from}, {"stance", "fight"}, {"status", "inbound"}, {"alarmed", false},
                                 {"day", slot.day}, {"i", slot.number}, {"elite", slot.elite}});
    if (const int64_t minutes = Clock::left_until(slot.at, MINUTE))    // nobody saw those that came while the game was closed
        FactionLogic::tell("log.pirate.sighted", plan.faction, {{"system", plan.system}, {"min", minutes}, {"at", slot.at}});
    Sim::state_changed("pirates");
    return raid_rec(slot.key);
}


Places targets() {
    Places colonies;
    for (auto [key, value] : raids())
        if (const SavedRaid raid = value; raid.inbound()) colonies.push_back(raid.colony());
    return colonies;
}


std::vector<Raid> inbound() {
    std::vector<Raid> coming;
    for (auto [key, value] : raids()) {
        const SavedRaid raid = value;
        const Text raider = raid.inbound() ? raider_of(raid) : Text();
        if (raider.empty()) continue;
        const double left = raid.arrives() - Clock::base_seconds();
        coming.push_back({key, raider, raid.colony(), raid.group(), raid.system(), raid.whole("from", -1), raid.real("power"),
                          raid.arrives(), raid.alarm(), std::max(left, 0.0), raid.stance(),
                          raid.flag("elite"), Clock::base_seconds() >= raid.alarm()});
    }
    std::stable_sort(coming.begin(), coming.end(), [](auto& a, auto& b) { return a.arrive_at < b.arrive_at; });
    return coming;
}


void advance() {
    if (!Sim::started()) return;
    maybe_demo();
    advance_replay();                                  // who has arrived fights before the siege counts as abandoned
    settle_lairs();
    for (auto [key, value] : raids()) {
        const SavedRaid raid = value;
        if (raid.inbound())
            advance_raid(raid);
        else if (raid.has("ended_at") && Clock::base_seconds() - raid.real("ended_at") > KEPT)
            raids().erase(key);
    }
}


void delay_raid(ThreatLogic::Slot slot, const ThreatLogic::Plan& plan, double until) {
    slot.at = until;
    SavedRaid raid = announce_raid(slot, plan);        // those that came while the game was closed are seen only now
    if (!raid.inbound() || raid.arrives() >= until) return;
    raid.set("arrive_at", until);
    raid.set("alarm_at", alarm_before(until));
    raid.set("alarmed", false);
    Sim::state_changed("pirates");
}


// --- the player's answer

bool set_stance(const Text& key, Stance stance) {
    SavedRaid raid = raid_rec(key);
    if (!raid.inbound() || stance == Stance::Shield) return false;
    raid.set("stance", word_of(stance));
    Sim::state_changed("pirates");
    return true;
}


// The shortest shield that lasts long enough, else the longest there is.
Text shield_item(const Text& key) {
    const double needed = std::max(SavedRaid(raid_rec(key)).arrives() - Clock::base_seconds(), 0.0) + 60;
    Text enough, longest;
    double least = INFINITY, most = 0;
    for (const auto& [id, count] : ShopLogic::inventory_list()) {
        const double seconds = shield_seconds(id);
        if (seconds >= needed && seconds < least) {
            least = seconds;
            enough = id;
        }
        if (seconds > most) {
            most = seconds;
            longest = id;
        }
    }
    return enough.empty() ? longest : enough;
}


Text use_shield(const Text& key) {
    SavedRaid raid = raid_rec(key);
    if (!raid.inbound()) return "no_raid";
    const double needed = raid.arrives() - Clock::base_seconds();
    if (ShopLogic::shield_active() && ShopLogic::effect_remaining(ShopLogic::SHIELD_PLANET) > needed) return "active";
    const Text item = shield_item(key);
    if (item.empty() || !ShopLogic::use(item)) return "none";
    raid.set("stance", "shield");
    Sim::state_changed("pirates");
    return {};
}


Battle::Forecast raid_forecast(const Text& key, bool known) {
    const SavedRaid raid = raid_rec(key);
    const ThreatLogic::RaidPlan plan = raid.missing() ? ThreatLogic::RaidPlan() : raid_plan(raid);
    if (plan.empty()) return {};

    const Battle::Terms terms = BattleLogic::player_opts(plan.defenders, Battle::DEFENDER, Battle::Kind::Siege);
    Battle::Forecast odds;
    if (known) odds = ReconLogic::forecast_for("raid:" + key, plan.defenders, terms, BattleLogic::RUNS, hash_text(key));
    if (odds.empty()) odds = BattleLogic::forecast(plan.fleet.stacks, plan.defenders, terms, BattleLogic::RUNS, hash_text(key));
    return with_fortress(odds, raid.colony());
}


ThreatLogic::RaidPlan raid_plan(const SavedRaid& raid) {
    return ThreatLogic::raid_plan(raid.colony(), raider_of(raid), slot_of(raid), {.most = cap_for(raid.colony(), raid.arrives())});
}


// --- the raid itself

bool resolve_raid(const ThreatLogic::Slot& slot, const Text& fid, Place colony) {
    SavedRaid raid = raid_rec(slot.key);
    if (raid.missing()) {
        const int64_t system = ColonyLogic::get_colony(colony).whole("system", -1);
        raid = announce_raid(slot, {fid, colony, system, ThreatLogic::plan_for(slot).strength});
        if (raid.empty()) return false;
        raid.set("alarmed", true);
    }
    raid.set("fid", fid);                              // another one than was announced, if he has made peace
    set_course(raid, colony);
    if (is_protected()) {
        end_raid(raid, "gone");
        return false;
    }
    if (ShopLogic::shield_active()) {
        FactionLogic::tell("log.pirate.shield", fid, {{"system", raid.system()}});
        end_shielded(raid);
        return false;
    }

    const bool evacuated = raid.stance() == Stance::Evac;
    const FactionLogic::PastRaid battle =
        ThreatLogic::fire(colony, fid, slot, {.most = cap_for(colony, slot.at), .evacuated = evacuated, .spares = true});
    if (battle.empty()) {
        end_raid(raid, "gone");
        return false;
    }
    const char* outcome = settle_fought(raid, battle);
    note({{"kind", fmt("raid_%s", outcome)}, {"system", raid.system()}, {"faction", fid},
          {"power", nearest_whole(battle.real("strength"))}, {"stolen", battle.stolen().copy()},
          {"loot", battle.loot().copy()}, {"trophy", battle.record("trophy").copy()}});
    end_raid(raid, outcome);
    return true;
}

}
