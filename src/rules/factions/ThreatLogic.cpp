// When raids come: so many a day, at hours when the player is awake, announced some hours ahead.
#include "rules/factions/ThreatLogic.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/text.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/core/settlement.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"

#include <algorithm>

namespace ThreatLogic {

double force_strength = -1, force_defense = -1, force_sod = -1;

namespace {

constexpr int64_t MAX_PER_CALL = 6;   // raids fought in one tick
constexpr int64_t DAYS_KEPT = 3;
constexpr int64_t MOST_RAIDS = 24;    // a day, whatever the catalogue says

const Record FRESH = frozen({{"done", Record()}, {"warned", Record()}, {"plans", Record()}, {"last_col", Record()},
                             {"last_R", Record()}, {"retal", Record()}, {"quiet", Record()}, {"grace_until", 0.0},
                             {"stats", Record{{"won", 0}, {"lost", 0}}}});


void warn(const Slot& slot) {
    const Plan plan = plan_for(slot);
    if (plan.faction.empty() || plan.colony.empty()) return;   // yet

    ts().record("warned").set(slot.key, true);
    ts().record("plans").set(slot.key, Record{{"fid", plan.faction}, {"colony", plan.colony.key()}});
    if (PirateLogic::handles(plan.faction)) PirateLogic::announce_raid(slot, plan);
    const int64_t minutes = Clock::left_until(slot.at, MINUTE);
    if (minutes == 0) return;                          // it comes while the game is closed: there is nothing to warn of
    FactionLogic::tell("log.threat.warn", plan.faction,
                       {{"system", plan.system}, {"min", minutes}, {"at", slot.at}, {"power", nearest_whole(plan.strength)}});
}


Plan announced_for(const Slot& slot) {
    const Record plan = ts().record("plans").record(slot.key);
    return {plan.text("fid"), Place::of(plan.text("colony"))};
}


enum class Settled { Done, Deferred, Fired };

Settled execute(const Slot& slot) {
    if (ColonyLogic::keys().empty()) return Settled::Done;

    const Plan announced = announced_for(slot);
    const Text raider = raider_for(slot, announced.faction);
    if (raider.empty()) {
        Sim::log_event("log.threat.truce");
        return Settled::Done;
    }
    const Place colony = target_for(slot, announced.colony);
    if (colony.empty()) {
        if (!eligible_colonies(true).empty()) {
            if (PirateLogic::handles(raider)) PirateLogic::delay_raid(slot, plan_for(slot), rest_until());
            return Settled::Deferred;
        }
        FactionLogic::tell("log.threat.shield", raider);
        return Settled::Done;
    }
    const bool fired = PirateLogic::handles(raider) ? PirateLogic::resolve_raid(slot, raider, colony)
                                                    : !fire(colony, raider, slot).empty();
    return fired ? Settled::Fired : Settled::Done;
}


// Fights, announces or forgets one slot; true when a raid was fought.
bool settle_slot(const Slot& slot, double quiet_until, bool may_fight) {
    Record done = ts().record("done");
    if (done.has(slot.key)) return false;

    const double now = Clock::base_seconds();
    if (now < slot.at) {
        const bool due = now >= slot.warn_at && slot.at >= quiet_until;
        if (due && !ts().record("warned").has(slot.key)) warn(slot);
        return false;
    }
    if (slot.at < quiet_until || slot.at < std::max(now, Clock::back_at()) - DAY) {
        done.set(slot.key, 0);
        return false;
    }
    if (!may_fight) return false;
    const Settled settled = execute(slot);
    if (settled != Settled::Deferred) done.set(slot.key, 1);
    return settled == Settled::Fired;
}


void forget_before(int64_t day) {
    for (const char* name : {"done", "warned", "plans"}) {
        Record slots = ts().record(name);
        for (auto [key, value] : slots) {
            int64_t of = 0;
            const auto colon = key.view().find(':');
            if (!text::read_whole(key.view().substr(0, colon), of) || of < day) slots.erase(key);
        }
    }
}


int64_t raids_per_day(int64_t d) {
    const Band band = ThreatLogic::band(band_day(d));
    return std::min(band.fewest + FactionLogic::choice(band.most - band.fewest + 1, d, 77), MOST_RAIDS);
}

double warn_minutes(int64_t d) { return band(band_day(d)).warning + ResearchLogic::effect("raid_warning"); }

// The player's time of day when the game began.
double sod0() {
    if (force_sod >= 0) return force_sod;
    Record threat = ts();
    if (!threat.get("sod0").is_number())
        threat.set("sod0", posmod(wall::now() - Clock::base_seconds() + double(wall::zone_minutes()) * MINUTE, DAY));
    return threat.real("sod0");
}

}


void reset_hooks() { force_strength = force_defense = force_sod = -1; }


Record cfg() { return FactionLogic::threat_cfg(); }


int64_t day() { return Clock::day() + 1; }


void migrate(Record section, bool legacy) {
    const double now = Clock::base_seconds();
    section.set("threat_v", 1);
    section.set("raid_at", now);
    if (legacy || now >= DAY) ts().set("grace_until", now + cfg().real("grace_h", 48) * HOUR);
}


Record ts() {
    Record section = FactionLogic::st();
    if (section.empty()) return {};
    Record threat = healed(section, "threat", FRESH);
    heal(threat.record("stats"), FRESH.record("stats"));
    for (const char* mark : {"seen_at", "tick_at"})
        if (!threat.get(mark).is_number()) threat.set(mark, Clock::base_seconds());
    return threat;
}


double grace_left() { return Sim::started() ? std::max(ts().real("grace_until") - Clock::base_seconds(), 0.0) : 0; }


bool in_grace() { return grace_left() > 0; }


// --- bands of days

int64_t band_day(int64_t d) { return in_grace() ? std::min(d, cfg().whole("grace_cap_day", 7)) : d; }


static Band read_band(const Record& row) {
    const List per = row.list("per"), tiers = row.list("tiers");
    return {false, per.at(0).whole(), per.at(1).whole(), row.real("warn"), row.real("k"), row.real("rmin"), row.real("rmax"),
            row.real("loss", 0.05), tiers.at(0).whole(1), tiers.at(1).whole(1), row.text("fac", "pirate")};
}

Band band(int64_t d) {
    if (d <= 1) return {};
    for (Record row : cfg().list("bands"))
        if (d >= row.whole("d0") && d <= row.whole("d1")) return read_band(row);

    const Record tail = cfg().record("tail");          // the rest of the game: a little more each day
    if (tail.missing()) return {};
    Band band = read_band(tail);
    const double over = double(std::max<int64_t>(d - 30, 0));
    band.weakest += tail.real("rmin_step") * over;
    band.strongest += tail.real("rmax_step") * over;
    return band;
}


std::vector<Slot> schedule(int64_t d) {
    const int64_t raids = raids_per_day(d);
    if (raids <= 0) return {};

    List window = cfg().list("window");
    const double from = window.at(0).real(8) * HOUR, to = window.at(1).real(23) * HOUR;
    const double share = (to - from) / double(raids), lead = warn_minutes(d) * MINUTE;
    const bool elite = cfg().list("elite_days").has(d);

    // The player's day, turned into a day of the game that began when the game did.
    std::vector<Slot> slots;
    for (int64_t i = 0; i < raids; ++i) {
        const double local = from + share * (double(i) + 0.15 + 0.7 * FactionLogic::seeded(d * 13 + i, 31));
        const double t = double(d - 1) * DAY + posmod(local - sod0(), DAY);
        slots.push_back({d, i, fmt("%d:%d", d, i), t, t - lead, elite && i == raids - 1});
    }
    std::stable_sort(slots.begin(), slots.end(), [](const Slot& a, const Slot& b) { return a.at < b.at; });
    return slots;
}


Slot unplanned() { return {.day = day(), .at = Clock::base_seconds()}; }


// --- plans

Text raider_for(const Slot& slot, const Text& announced) {
    if (!announced.empty() && may_raid(announced, slot.at)) return announced;
    return pick_faction(band(band_day(slot.day)), slot.salt(), slot.at);
}


Place target_for(const Slot& slot, Place planned) {
    const Places open = eligible_colonies(false, slot.at);
    return std::find(open.begin(), open.end(), planned) != open.end() ? planned : pick_colony(slot.salt(), false, slot.at);
}


Plan plan_for(const Slot& slot) {
    Plan plan = announced_for(slot);
    plan.faction = raider_for(slot, plan.faction);
    if (ColonyLogic::get_colony(plan.colony).empty()) plan.colony = pick_colony(slot.salt(), true, slot.at);
    if (!plan.colony.empty()) plan.system = ColonyLogic::get_colony(plan.colony).whole("system", -1);

    const double threat = plan.system >= 0 ? FactionLogic::threat(plan.system, slot.at) : 1;
    const double defence = defense_power(plan.colony, slot.at);
    plan.strength = strength_from(defence, band(band_day(slot.day)), threat, slot.elite, offline_at(slot.at));
    if (PirateLogic::handles(plan.faction)) plan.strength = std::min(plan.strength, PirateLogic::raid_cap(defence));
    return plan;
}


int64_t advance() {
    if (!Sim::started()) return 0;

    Record section = FactionLogic::st();
    section.set("raid_at", std::min(section.real("raid_at"), Clock::base_seconds()));   // the clock may have begun anew
    const double quiet_until = section.real("raid_at") + cfg().real("start_quiet_s", 600);

    int64_t fired = 0;
    const int64_t today = day();
    for (int64_t d = std::max<int64_t>(2, today - 1); d <= today + 1; ++d)
        for (const Slot& slot : schedule(d)) fired += settle_slot(slot, quiet_until, fired < MAX_PER_CALL);

    forget_before(today - DAYS_KEPT);
    if (Clock::catching_up() == 0) ts().set("seen_at", Clock::base_seconds());
    ts().set("tick_at", Clock::base_seconds());
    PirateLogic::advance();
    CyberLogic::advance();
    return fired;
}


std::vector<Threat> upcoming(size_t limit) {
    std::vector<Threat> coming;
    if (!Sim::started()) return coming;
    const double now = Clock::base_seconds();
    for (int64_t d = std::max<int64_t>(2, day() - 1); d <= day() + 2; ++d)
        for (Slot& slot : schedule(d)) {
            if (coming.size() >= limit) return coming;
            if (slot.at <= now && slot.at > now - DAY) slot.at = rest_until();   // they wait
            if (slot.at > now && !ts().record("done").has(slot.key)) coming.push_back({slot, plan_for(slot)});
        }
    return coming;
}


Outlook outlook() {
    if (!Sim::started()) return {};
    const std::vector<Threat> coming = upcoming(1);
    const Threat next = coming.empty() ? Threat() : coming.front();
    const Record stats = ts().record("stats");
    const Place colony = next.colony.empty() ? best_colony() : next.colony;
    return {.day = day(), .per_day = raids_per_day(day()), .calm = band(band_day(day())).calm,
            .fleet = FactionLogic::fleet_power(), .garrison = garrison_def(colony), .mercenaries = FactionLogic::merc_defense(),
            .power = defense_power(colony, next.at), .next = next, .won = stats.whole("won"), .lost = stats.whole("lost"),
            .shield = ShopLogic::shield_active()};
}

}
