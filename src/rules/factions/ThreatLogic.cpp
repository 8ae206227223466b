// When raids come: so many a day, at hours when the player is awake, announced some hours ahead.
#include "rules/factions/ThreatLogic.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/text.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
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

const Record FRESH = frozen({{"done", Record()},
                             {"warned", Record()},
                             {"plans", Record()},
                             {"last_col", Record()},
                             {"last_R", Record()},
                             {"retal", Record()},
                             {"quiet", Record()},
                             {"grace_until", 0.0},
                             {"stats", Record{{"won", 0}, {"lost", 0}}}});


double now() { return Clock::base_seconds(); }


int64_t salt_of(const Record& slot) { return slot.whole("day") * 131 + slot.whole("i"); }


void warn(const Record& slot) {
    const Text key = slot.text("key");
    ts().record("warned").set(key, true);
    Record plan = plan_for(slot);
    const Text fid = plan.text("fid");
    if (fid.empty() || plan.text("colony").empty()) return;

    ts().record("plans").set(key, Record{{"fid", fid}, {"colony", plan.text("colony")}});
    if (PirateLogic::handles(fid)) PirateLogic::announce_raid(slot, plan);
    if (slot.real("t") <= now()) return;               // it comes while the game is closed: there is nothing to warn of
    FactionLogic::tell("log.threat.warn", fid,
                       {{"system", plan.whole("system")},
                        {"min", nearest_whole((slot.real("t") - now()) / MINUTE)},
                        {"power", nearest_whole(plan.real("r"))}});
}


Text announced_for(const Record& slot) { return ts().record("plans").record(slot.text("key")).text("fid"); }


enum class Settled { Done, Deferred, Fired };

Settled execute(const Record& slot) {
    if (ColonyLogic::keys().empty()) return Settled::Done;

    const Text raider = raider_for(slot, announced_for(slot));
    if (raider.empty()) {
        Sim::log_event("log.threat.truce");
        return Settled::Done;
    }
    const Text colony = target_for(slot, ts().record("plans").record(slot.text("key")).text("colony"));
    if (colony.empty()) {
        if (!eligible_colonies(true).empty()) {
            if (PirateLogic::handles(raider)) PirateLogic::delay_raid(slot.copy(), plan_for(slot), rest_until());
            return Settled::Deferred;
        }
        FactionLogic::tell("log.threat.shield", raider);
        return Settled::Done;
    }
    const bool fired = PirateLogic::handles(raider) ? PirateLogic::resolve_raid(slot, raider, colony) == "fired"
                                                    : !fire(colony, raider, slot).empty();
    return fired ? Settled::Fired : Settled::Done;
}


// Fights, announces or forgets one slot; true when a raid was fought.
bool settle_slot(const Record& slot, double quiet_until, bool may_fight) {
    Record done = ts().record("done");
    const Text key = slot.text("key");
    const double t = slot.real("t");
    if (done.has(key)) return false;

    if (now() < t) {
        const bool due = now() >= slot.real("warn_t") && t >= quiet_until;
        if (due && !ts().record("warned").has(key)) warn(slot);
        return false;
    }
    if (t < quiet_until || t < now() - DAY) {
        done.set(key, 0);
        return false;
    }
    if (!may_fight) return false;
    const Settled settled = execute(slot);
    if (settled != Settled::Deferred) done.set(key, 1);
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


bool is_coming(const Record& slot) { return slot.real("t") > now() && !ts().record("done").has(slot.text("key")); }

int64_t raids_per_day(int64_t d) {
    List per = band(band_day(d)).list("per");
    if (per.size() < 2) return 0;
    const int64_t fewest = per.at(0).whole(), most = per.at(1).whole();
    return std::min(fewest + FactionLogic::choice(most - fewest + 1, d, 77), MOST_RAIDS);
}

bool is_elite_day(int64_t d) { return cfg().list("elite_days").has(d); }

double warn_minutes(int64_t d) {
    Record band = ThreatLogic::band(band_day(d));
    return band.empty() ? 0 : band.real("warn") + effect("raid_warning");
}

// The player's time of day when the game began.
double sod0() {
    if (force_sod >= 0) return force_sod;
    Record threat = ts();
    if (!threat.get("sod0").is_number())
        threat.set("sod0", posmod(wall::now() - now() + double(wall::zone_minutes()) * MINUTE, DAY));
    return threat.real("sod0");
}

}


void reset_hooks() { force_strength = force_defense = force_sod = -1; }


Record cfg() { return FactionLogic::threat_cfg(); }


int64_t day_of(double seconds) { return to_whole(std::floor(seconds / DAY)) + 1; }


int64_t day() { return day_of(now()); }


void migrate(const Record& section, bool legacy) {
    Record factions = section, threat = FRESH.copy();
    factions.set("threat_v", 1);
    factions.set("raid_at", now());
    factions.ensure_record("bases");

    threat.set("seen_at", now());
    threat.set("tick_at", now());
    if (legacy || now() >= DAY) threat.set("grace_until", now() + cfg().real("grace_h", 48) * HOUR);
    factions.set("threat", threat);
}


Record ts() {
    Record section = FactionLogic::st();
    if (section.empty()) return {};
    Record threat = healed(section, "threat", FRESH);
    heal(threat.record("stats"), FRESH.record("stats"));
    for (const char* mark : {"seen_at", "tick_at"})
        if (!threat.get(mark).is_number()) threat.set(mark, now());
    return threat;
}


double grace_left() { return Sim::started() ? std::max(ts().real("grace_until") - now(), 0.0) : 0; }


bool in_grace() { return grace_left() > 0; }


// --- bands of days

int64_t band_day(int64_t d) { return in_grace() ? std::min(d, cfg().whole("grace_cap_day", 7)) : d; }


Record band(int64_t d) {
    if (d <= 1) return {};
    for (Record band : cfg().list("bands")) {
        if (d < band.whole("d0") || d > band.whole("d1")) continue;
        Record copy = band.copy();
        copy.set("d", d);
        return copy;
    }
    if (!cfg().has("tail")) return {};

    Record tail = cfg().record("tail").copy();
    const double over = double(std::max<int64_t>(d - 30, 0));
    tail.set("rmin", tail.real("rmin", 2500) + tail.real("rmin_step", 300) * over);
    tail.set("rmax", tail.real("rmax", 12000) + tail.real("rmax_step", 1000) * over);
    tail.set("d", d);
    return tail;
}


List schedule(int64_t d) {
    const int64_t raids = raids_per_day(d);
    if (raids <= 0) return {};

    List window = cfg().list("window");
    const double from = window.at(0).real(8) * HOUR, to = window.at(1).real(23) * HOUR;
    const double share = (to - from) / double(raids), lead = warn_minutes(d) * MINUTE;
    const bool elite = is_elite_day(d);

    // The player's day, turned into a day of the game that began when the game did.
    std::vector<Record> slots;
    for (int64_t i = 0; i < raids; ++i) {
        const double local = from + share * (double(i) + 0.15 + 0.7 * FactionLogic::seeded(d * 13 + i, 31));
        const double t = double(d - 1) * DAY + posmod(local - sod0(), DAY);
        slots.push_back({{"day", d},
                         {"i", i},
                         {"key", fmt("%d:%d", d, i)},
                         {"t", t},
                         {"warn_t", t - lead},
                         {"elite", elite && i == raids - 1}});
    }
    std::stable_sort(slots.begin(), slots.end(),
                     [](const Record& a, const Record& b) { return a.real("t") < b.real("t"); });

    List schedule;
    for (const Record& slot : slots) schedule.append(slot);
    return schedule;
}


double effect(const Text& key) { return ResearchLogic::effect(key); }


bool tech_ok(const Text& id) { return ResearchLogic::is_done(id); }


// --- plans

Text raider_for(const Record& slot, const Text& announced) {
    if (!announced.empty() && FactionLogic::stance_of(announced) == "hostile" && quiet_left(announced) <= 0) return announced;
    return pick_faction(band(band_day(slot.whole("day"))), salt_of(slot));
}


Text target_for(const Record& slot, const Text& planned) {
    const double at = slot.real("t");
    return !planned.empty() && eligible_colonies(false, at).has(planned) ? planned : pick_colony(salt_of(slot), false, at);
}


Record plan_for(const Record& slot) {
    const Record band = ThreatLogic::band(band_day(slot.whole("day")));
    Text colony = ts().record("plans").record(slot.text("key")).text("colony");
    if (ColonyLogic::get_colony(colony).empty()) colony = pick_colony(salt_of(slot), true);

    const int64_t system = colony.empty() ? -1 : ColonyLogic::get_colony(colony).whole("system", -1);
    const double threat = system >= 0 ? FactionLogic::threat(system) : 1;
    return {{"fid", raider_for(slot, announced_for(slot))},
            {"colony", colony},
            {"system", system},
            {"r", strength_from(defense_power(colony), band, threat, slot.flag("elite"), offline_at(slot.real("t")))}};
}


int64_t advance() {
    if (!Sim::started()) return 0;

    Record section = FactionLogic::st();
    if (section.real("raid_at") > now()) section.set("raid_at", now());   // the clock began anew
    const double quiet_until = section.real("raid_at") + cfg().real("start_quiet_s", 600);

    int64_t fired = 0;
    const int64_t today = day();
    for (int64_t d = std::max<int64_t>(2, today - 1); d <= today + 1; ++d)
        for (Record slot : schedule(d)) fired += settle_slot(slot, quiet_until, fired < MAX_PER_CALL);

    forget_before(today - DAYS_KEPT);
    ts().set("seen_at", now());
    ts().set("tick_at", now());
    PirateLogic::advance();
    CyberLogic::advance();
    return fired;
}


List upcoming(int64_t limit) {
    List coming;
    if (!Sim::started()) return coming;
    for (int64_t d = std::max<int64_t>(2, day() - 1); d <= day() + 2; ++d)
        for (Record slot : schedule(d)) {
            if (int64_t(coming.size()) >= limit) return coming;
            if (slot.real("t") <= now() && slot.real("t") > now() - DAY) slot.set("t", rest_until());   // they wait
            if (!is_coming(slot)) continue;
            for (auto [name, value] : plan_for(slot)) slot.set(name, value);
            coming.append(slot);
        }
    return coming;
}


Outlook outlook() {
    if (!Sim::started()) return {};
    const Record next = upcoming(1).at(0).record(), stats = ts().record("stats");
    const Text colony = next.text("colony").empty() ? best_colony() : next.text("colony");
    return {.day = day(), .per_day = raids_per_day(day()), .calm = band(band_day(day())).empty(),
            .fleet = FactionLogic::fleet_power(), .garrison = garrison_def(colony), .mercenaries = FactionLogic::merc_defense(),
            .power = defense_power(colony), .next = next, .won = stats.whole("won"), .lost = stats.whole("lost"),
            .shield = ShopLogic::shield_active()};
}

}
