// Announced raids: sighted hours ahead, alarmed shortly before, met as the player chose.
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/ReconLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/economy/StorageLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/pirates/pirate_state.h"
#include "rules/shop/ShopLogic.h"

#include <algorithm>

namespace PirateLogic {

namespace {

constexpr double OVERDUE = 120;   // seconds after which nobody will settle a raid any more
constexpr double KEPT = 3 * DAY;
constexpr int64_t FORECAST_RUNS = 16;

bool is_inbound(const Record& raid) { return raid.text("status") == "inbound"; }


double cap_for(const Text& colony) { return raid_cap(ThreatLogic::defense_power(colony)); }


// The raiders whose lair is nearest, unless they are dead or on another raid.
Text choose_group(int64_t target, int64_t salt) {
    Text best;
    double least = INFINITY;
    for (const Text& gid : group_ids()) {
        const Group group = group_def(gid);
        const Record cursor = group_state(gid);
        if (group.band != Band::Raiders || cursor.real("dead_until") > 0 || !cursor.record("mission").empty()) continue;
        const double score = distance(group.home, target) + FactionLogic::seeded(group_number(gid), salt) * 0.01;
        if (score >= least) continue;
        least = score;
        best = gid;
    }
    return best;
}


int64_t send_group(const Text& gid, const Text& raid, int64_t target, double arrive_at) {
    Record cursor = group_state(gid);
    const int64_t from = cursor.whole(now() >= cursor.real("arr") ? "to" : "from");
    cursor.set("mission", Record{{"raid", raid}, {"from", from}, {"to", target}, {"dep", now()}, {"arr", std::max(arrive_at, now() + 1)}});
    return from;
}


void end_raid(Record raid, const Text& outcome) {
    raid.set("status", "done");
    raid.set("outcome", outcome);
    raid.set("ended_at", now());
    const Text gid = raid.text("group");
    Record cursor = gid.empty() ? Record() : group_state(gid);
    if (!cursor.record("mission").empty()) fly_home(cursor, gid, now());
    Sim::state_changed("pirates");
}


void end_shielded(const Record& raid) {
    count("shielded");
    note({{"kind", "shield"}, {"system", raid.whole("system")}, {"faction", raid.text("fid")}});
    end_raid(raid, "shield");
}


ThreatLogic::Slot slot_of(const Record& raid) {
    return {.day = raid.whole("day"), .number = raid.whole("i"), .key = raid.text("key"), .at = raid.real("arrive_at"),
            .elite = raid.flag("elite")};
}


// Who would come as things stand; "" while all who could are at peace.
Text raider_of(const Record& raid) {
    const Text fid = ThreatLogic::raider_for(slot_of(raid), raid.text("fid"));
    return handles(fid) ? fid : Text();
}


// Whose hoard the raid fills: the group's lair, else the nearest.
Text lair_behind(const Record& raid) {
    if (const Text lair = group_def(raid.text("group")).lair; !lair.empty()) return lair;

    Text nearest_lair;
    double least = INFINITY;
    for (const Lair& lair : lairs()) {
        const double away = distance(lair.system, raid.whole("system"));
        if (away >= least) continue;
        least = away;
        nearest_lair = lair.id;
    }
    return nearest_lair;
}


// Some of what was once stolen comes back with the wrecks.
Record take_trophy(const Record& lair) {
    Record trophy, hoard = lair.record("hoard");
    for (auto [id, amount] : hoard) {
        const double won_back = std::floor(amount.real() * num("raid", "win_hoard_take", 0.5));
        if (won_back <= 0) continue;
        Sim::add_resource(id, won_back);
        hoard.add(id, -won_back);
        trophy.set(id, won_back);
    }
    return trophy;
}


Text settle_fought(const Record& raid, Record battle) {
    Record lair = lair_state(lair_behind(raid));
    if (battle.flag("evac")) {
        count("evaded");
        return "evac";
    }
    if (battle.flag("won")) {
        count("repelled");
        Record trophy = take_trophy(lair);
        battle.set("trophy", trophy);
        BattleLogic::annotate_last({{"trophy", trophy.copy()}});
        if (!raid.text("group").empty())
            kill_group(raid.text("group"), now() + num("groups", "respawn_min", 120) * MINUTE);
        return "won";
    }
    count("missed");
    if (!lair.empty())
        for (auto [id, amount] : battle.record("stolen"))
            lair.record("hoard").add(id, std::floor(amount.real() * num("raid", "hoard_share", 0.5)));
    return "lost";
}


void sound_alarm(Record raid) {
    const Text raider = raider_of(raid);
    if (raider.empty()) return;
    raid.set("alarmed", true);
    if (now() >= raid.real("arrive_at")) return;
    FactionLogic::tell("log.pirate.alarm", raider,
                       {{"system", raid.whole("system")},
                        {"min", std::max<int64_t>(nearest_whole((raid.real("arrive_at") - now()) / MINUTE), 1)},
                        {"power", nearest_whole(raid.real("power"))}});
    Sim::state_changed("pirates");
}


void set_course(Record raid, const Text& colony) {
    if (colony.empty() || colony == raid.text("colony")) return;
    const int64_t system = ColonyLogic::get_colony(colony).whole("system", -1);
    raid.set("colony", colony);
    raid.set("system", system);
    if (Record plan = ThreatLogic::ts().record("plans").record(raid.text("key")); !plan.missing()) plan.set("colony", colony);
    if (Record mission = group_state(raid.text("group")).record("mission"); !mission.empty()) mission.set("to", system);
    Sim::state_changed("pirates");
}


void advance_raid(Record raid) {
    set_course(raid, ThreatLogic::target_for(slot_of(raid), raid.text("colony")));   // who was just raided is left alone
    if (now() >= raid.real("arrive_at") + OVERDUE) {
        if (raid.text("stance") == "shield" || ShopLogic::shield_active())
            end_shielded(raid);
        else
            end_raid(raid, "gone");
    } else if (now() >= raid.real("alarm_at") && !raid.flag("alarmed"))
        sound_alarm(raid);
}


double shield_seconds(const Text& item) {
    const ShopLogic::Effect effect = ShopLogic::effect_of(item);
    return effect.rules.text("effect") == ShopLogic::SHIELD_PLANET ? effect.seconds : 0;
}

// Behind its walls a colony also holds when nobody wins.
Battle::Forecast with_fortress(Battle::Forecast odds, const Text& colony) {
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
    if (!Sim::started() || protected_()) return {};
    if (Record known = raid_rec(slot.key); !known.missing()) return known;

    const double t = now();
    const Text gid = choose_group(plan.system, slot.salt());
    const int64_t from = gid.empty() ? FactionLogic::choice(std::max<int64_t>(systems_in_play(), 1), slot.day, slot.number + 700)
                                     : send_group(gid, slot.key, plan.system, slot.at);

    raids().set(slot.key, Record{{"key", slot.key}, {"fid", plan.faction}, {"colony", plan.colony}, {"system", plan.system},
                                 {"power", std::min(plan.strength, cap_for(plan.colony))}, {"arrive_at", slot.at},
                                 {"alarm_at", std::max(slot.at - num("", "alarm_min", 20) * MINUTE, t)}, {"announced_at", t},
                                 {"group", gid}, {"from", from}, {"stance", "fight"}, {"status", "inbound"}, {"alarmed", false},
                                 {"day", slot.day}, {"i", slot.number}, {"elite", slot.elite}});
    if (slot.at > t)                                   // nobody saw those that came while the game was closed
        FactionLogic::tell("log.pirate.sighted", plan.faction,
                           {{"system", plan.system}, {"min", std::max<int64_t>(nearest_whole((slot.at - t) / MINUTE), 1)}});
    Sim::state_changed("pirates");
    return raid_rec(slot.key);
}


std::vector<Raid> inbound() {
    std::vector<Raid> coming;
    for (auto [key, value] : raids()) {
        const Record raid = value;
        const Text raider = is_inbound(raid) ? raider_of(raid) : Text();
        if (raider.empty()) continue;
        const double arrive_at = raid.real("arrive_at"), alarm_at = raid.real("alarm_at");
        coming.push_back({key, raider, raid.text("colony"), raid.text("group"), raid.whole("system", -1), raid.whole("from", -1),
                          raid.real("power"), arrive_at, alarm_at, std::max(arrive_at - now(), 0.0),
                          named(raid.text("stance"), Stance::Fight), raid.flag("elite"), now() >= alarm_at});
    }
    std::stable_sort(coming.begin(), coming.end(), [](auto& a, auto& b) { return a.arrive_at < b.arrive_at; });
    return coming;
}


void advance() {
    if (!Sim::started()) return;
    maybe_demo();
    advance_replay();
    for (auto [key, value] : raids()) {
        Record raid = value;
        if (is_inbound(raid))
            advance_raid(raid);
        else if (raid.has("ended_at") && now() - raid.real("ended_at") > KEPT)
            raids().erase(key);
    }
}


void delay_raid(ThreatLogic::Slot slot, const ThreatLogic::Plan& plan, double until) {
    slot.at = until;
    Record raid = announce_raid(slot, plan);              // those that came while the game was closed are seen only now
    if (!is_inbound(raid) || raid.real("arrive_at") >= until) return;
    raid.set("arrive_at", until);
    Sim::state_changed("pirates");
}


// --- the player's answer

bool set_stance(const Text& key, Stance stance) {
    Record raid = raid_rec(key);
    if (!is_inbound(raid) || stance == Stance::Shield) return false;
    raid.set("stance", word_of(stance));
    Sim::state_changed("pirates");
    return true;
}


// The shortest shield that lasts long enough, else the longest there is.
Text shield_item(const Text& key) {
    const double needed = std::max(raid_rec(key).real("arrive_at") - now(), 0.0) + 60;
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
    Record raid = raid_rec(key);
    if (!is_inbound(raid)) return "no_raid";
    if (ShopLogic::shield_active() &&
        ShopLogic::effect_remaining(ShopLogic::SHIELD_PLANET) > raid.real("arrive_at") - now())
        return "active";
    const Text item = shield_item(key);
    if (item.empty() || !ShopLogic::use(item)) return "none";
    raid.set("stance", "shield");
    Sim::state_changed("pirates");
    return {};
}


Battle::Forecast raid_forecast(const Text& key, bool known) {
    Record raid = raid_rec(key);
    if (raid.missing()) return {};
    const ThreatLogic::RaidPlan plan = raid_plan(raid);
    if (plan.empty()) return {};

    const Battle::Terms terms = BattleLogic::player_terms(plan.defenders, Battle::DEFENDER, Battle::Kind::Siege);
    if (known) {
        register_recon("raid:" + key);
        Battle::Forecast seen = ReconLogic::forecast_for("raid:" + key, plan.defenders, terms, FORECAST_RUNS, hash_text(key));
        if (!seen.empty()) return with_fortress(seen, raid.text("colony"));
    }
    return with_fortress(BattleLogic::forecast(plan.fleet.stacks, plan.defenders, terms, FORECAST_RUNS, hash_text(key)),
                         raid.text("colony"));
}


ThreatLogic::RaidPlan raid_plan(const Record& raid) {
    const Text colony = raid.text("colony");
    return ThreatLogic::raid_plan(colony, raider_of(raid), slot_of(raid), {.most = cap_for(colony)});
}


// --- the raid itself

bool resolve_raid(const ThreatLogic::Slot& slot, const Text& fid, const Text& colony_key) {
    Record raid = raid_rec(slot.key);
    if (raid.missing()) {
        const int64_t system = ColonyLogic::get_colony(colony_key).whole("system", -1);
        raid = announce_raid(slot, {fid, colony_key, system, ThreatLogic::plan_for(slot).strength});
        if (raid.empty()) return false;
        raid.set("alarmed", true);
    }
    raid.set("fid", fid);                              // another one than was announced, if he has made peace
    set_course(raid, colony_key);
    if (protected_()) {
        end_raid(raid, "gone");
        return false;
    }
    if (ShopLogic::shield_active()) {
        FactionLogic::tell("log.pirate.shield", fid, {{"system", raid.whole("system")}});
        end_shielded(raid);
        return false;
    }

    const bool evacuated = raid.text("stance") == "evac";
    Record battle = ThreatLogic::fire(colony_key, fid, slot, {.most = cap_for(colony_key), .evacuated = evacuated, .spares = true});
    if (battle.empty()) {
        end_raid(raid, "gone");
        return false;
    }
    const Text outcome = settle_fought(raid, battle);
    note({{"kind", "raid_" + outcome}, {"system", raid.whole("system")}, {"faction", raid.text("fid")},
          {"power", nearest_whole(battle.real("strength"))}, {"stolen", battle.record("stolen").copy()},
          {"loot", battle.record("loot").copy()}, {"trophy", battle.record("trophy").copy()}});
    end_raid(raid, outcome);
    return true;
}

}
