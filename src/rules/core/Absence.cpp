#include "rules/core/Absence.h"

#include "rules/battle/BattleLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/places.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/NexusLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/rating/RatingLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/stats/StatsLogic.h"

#include "base/catalogue.h"
#include "base/clock.h"
#include "base/short_texts.h"
#include "base/terms.h"
#include "base/translate.h"

#include <algorithm>
#include <cmath>

namespace Absence {

namespace {

constexpr size_t NAMED = 3;                            // of several things of one kind
constexpr std::string_view RAID_LOST = "fac.raid_lost";
constexpr double NEARLY = 10;                          // minutes
constexpr double DRY = 0.01;                           // of what a store holds
constexpr size_t MOST_LINES = 8;                       // of the log; the rest stays there

// What one line tells about: entries of the log, without "log.".
struct Kind {
    std::vector<std::string_view> keys;
    const char* icon;
    Destination to;
    bool lost = false;
};
const Destination FACTIONS = {"hub", "section", "factions"}, STORY = {"hub", "section", "story"}, ROCKS = {"fleet", "part", "asteroids"},
                  TRIP = {"fleet", "part", "report"};

// The worst first.
const std::vector<Kind>& kinds() {
    static const std::vector<Kind> all = {
        {{"renew.evacuated"}, "base", {"system"}, true},
        {{"nexus_lost"}, "megastructure", {"galaxy"}, true},
        {{"mega_lost"}, "megastructure", {"galaxy"}, true},
        {{RAID_LOST}, "pirate", FACTIONS, true},
        {{"pirate.evac"}, "pirate", FACTIONS, true},
        {{"fleet_disabled"}, "warning", {"fleet"}, true},
        {{"natives_uprising"}, "fist", {"system"}, true},
        {{"renew.impact"}, "warning", {"system"}, true},
        {{"nexus_failed", "mega_failed"}, "megastructure", {"galaxy"}, true},
        {{"threat.strike_lost", "pirate.lair_lost"}, "sword", FACTIONS, true},
        {{"pirate.ambush_lost"}, "pirate", FACTIONS, true},
        {{"harvest_intercepted"}, "pirate", ROCKS, true},
        {{"recon_lost", "recon_lost_at"}, "scan", FACTIONS, true},
        {{"capture_lost_orbit"}, "flag", {"system"}, true},
        {{"capture_failed"}, "flag", {"system"}, true},
        {{"expedition_done"}, "expedition", TRIP, true},
        {{"cyber.cleared"}, "robot", {"system"}},
        {{"cyber.wave"}, "robot", {"system"}},
        {{"renew.comet"}, "comet", {"system"}},
        {{"story_chapter"}, "book", STORY},
        {{"nexus_control", "nexus_open", "nexus_fort_done", "nexus_stage"}, "megastructure", {"galaxy"}},
        {{"nexus_won", "mega_won"}, "megastructure", {"galaxy"}},
        {{"story_ending"}, "book", STORY},
        {{"capture_done"}, "flag", {"colony"}},
        {{"threat.strike_won", "pirate.lair_cleared"}, "sword", FACTIONS},
        {{"pirate.lair_retreat", "threat.strike_void", "cyber.void"}, "sword", FACTIONS},
        {{"fac.raid_won"}, "shield", FACTIONS},
        {{"pirate.ambush_won", "fac.hunt_done", "fac.cleanse_done", "fac.quest_done"}, "sword", FACTIONS},
        {{"pirate.shield", "threat.shield"}, "shield", FACTIONS},
        {{"research_done"}, "research", {"research"}},
        {{"biocode_stage"}, "dna", {"research", "section", "biocode"}},
        {{"vessa_level_done", "vessa_constructed", "vessa_home"}, "crown", {"ship"}},
        {{"vessa_orbit"}, "orbit", {"system"}},
        {{"arrived"}, "orbit", {"system"}},
        {{"natives_contact", "natives_collaboration", "natives_protectorate", "natives_assimilated", "natives_enslaved", "natives_emptied",
          "natives_destroyed", "natives_digital_mind", "natives_studied"}, "handshake", {"system"}},
        {{"devourer_evolved"}, "rocket", {"fleet"}},
        {{"expedition_result"}, "expedition", TRIP},
        {{"vantorium_found", "cos.wormhole_found"}, "star", {"galaxy"}},
        {{"colony_built", "colony_upgraded"}, "build", {"colony"}},
        {{"vessa_built", "vessa_upgraded"}, "build", {"ship", "part", "deck"}},
        {{"district_done"}, "build", {"ship", "part", "districts"}},
        {{"moon_built", "orbital_built"}, "build", {"system"}},
        {{"space_built", "ring_built", "arc_built", "moon_terminal"}, "build", {"system"}},
        {{"fleet_built"}, "rocket", {"fleet"}},
        {{"layer.scan_done"}, "telescope", {"colony"}},
        {{"renew.reborn"}, "base", {"system"}},
        {{"harvest_done", "asteroid_harvested"}, "crate", ROCKS},
        {{"devoured", "devoured_part"}, "moon", {"system"}},
        {{"survey_deep"}, "telescope", {"system"}},
        {{"survey_bio", "survey_orbit", "moon_surveyed", "system_scanned", "scout_arrived"}, "telescope", {"system"}},
        {{"recon_done", "recon_done_at"}, "telescope", FACTIONS},
        {{"material_crafted"}, "crate", {"ship"}},
        {{"nexus_repelled", "mega_repelled"}, "shield", {"galaxy"}}};
    return all;
}

Record stock_on_return;                                // empty while somebody looks
const OnReset hook([] { stock_on_return = {}; });

Record section() { return Sim::state().ensure_record("away"); }

Record stores() { return stock_on_return.empty() ? Sim::state().record("resources") : stock_on_return; }

double seen_at() {
    if (!section().has("at")) see();                   // a game counts from its first look
    return section().real("at");
}

bool tells(const Kind& kind, const Sim::LogEntry& entry) {
    constexpr std::string_view LOG = "log.";
    const Text key = entry.key();
    return text::starts(key, LOG) && std::find(kind.keys.begin(), kind.keys.end(), key.view().substr(LOG.size())) != kind.keys.end();
}

// Of an expedition the log tells the outcome and the result: the one counts when it was a disaster, else the other.
bool matters(const Sim::LogEntry& entry) {
    const Text key = entry.key();
    const Record params = entry.params();
    if (key == "log.expedition_done") return params.text("outcome") == "disaster";
    if (key == "log.expedition_result") return params.text("result_tr") != "p3.exp.res.full";
    if (key == "log.renew.comet") return Clock::base_seconds() < params.real("at");       // it hasn't struck yet
    return key != "log.cyber.wave" || CyberLogic::info().live;
}

List since_seen() {
    List fresh;
    for (Sim::LogEntry entry : Sim::log())
        if (entry.time() > seen_at() && matters(entry)) fresh.append(entry);
    return fresh;
}

List of_kind(const Kind& kind, const List& entries) {
    List found;
    for (Sim::LogEntry entry : entries)
        if (tells(kind, entry)) found.append(entry);
    return found;
}

Text tech_of(const Sim::LogEntry& entry) { return entry.params().text("tech"); }

// Techs by their names, all else as the log tells it; how often, or the sum where the log itself has a number. Ships that are
// switched off again with the energy don't count anew.
Record counted(const List& entries) {
    const int64_t off_now = FleetLogic::total_of(FleetLogic::DISABLED);
    Record times;
    for (int64_t i = int64_t(entries.size()) - 1; i >= 0; --i) {
        const Sim::LogEntry entry = entries.at(i);
        const Text tech = tech_of(entry);
        Record params = Sim::log_params(entry);
        const int64_t n = params.whole("n", 1) * entry.times();
        params.erase("n");
        const Text what = tech.empty() ? fill(Sim::log_pattern(entry), params) : tr("tech." + tech + ".name");
        if (entry.key() == "log.fleet_disabled") times.set(what, std::max({times.whole(what), n, off_now}));
        else times.add(what, n);
    }
    return times;
}

// News know worlds and stars only by their names, which another galaxy may have, too: a colony is meant, or what is near.
Place place_named_in(const Record& news, bool colony) {
    Text name;                                         // "a": where a wormhole begins
    for (const char* as : {"name", "planet", "moon", "body", "colony", "system", "a"}) name = name.empty() ? tr(news.text(as)) : name;
    Place found;
    auto is_meant = [&](Place at) {
        return colony ? !ColonyLogic::get_colony(at).empty() : GalaxyGen::galaxy_of_index(at.system) == GalaxyLogic::current_galaxy();
    };
    auto meet = [&](const Text& called, Place at) {
        if (called == name && (found.empty() || is_meant(at))) found = at;
    };
    std::vector<int64_t> known;
    for (auto [key, system] : name.empty() ? Record() : Sim::state().record("systems"))
        if (const int64_t index = system_index(key); index >= 0) known.push_back(index);
    for (const int64_t index : known) {                // asked for one by one, they are called as the player reads them now
        const StarSystem system = SystemGen::ensure(index);
        int64_t number = 0;
        for (const Body body : system.bodies()) meet(body.name(), {index, number++});
        meet(system.name(), {index, -1});
    }
    return found;
}

// To the very thing, wherever the player is; to the world of a colony that is no more.
Destination way_to(const Kind& kind, const Record& news) {
    const Text screen = kind.to.screen, tech = news.text("tech"), material = news.text("material");
    if (!tech.empty()) return {"research", "tech", tech};
    if (!material.empty()) return {"ship", "workshop", material};
    const int64_t star = NexusLogic::star_of(news.text("id"));
    if (star >= 0) return {"galaxy", "system", text::number(star)};
    const bool on_map = kind.to.card.empty() && is_one_of(screen, {"system", "colony", "galaxy"});
    const Place place = on_map ? place_named_in(news, screen == "colony") : Place();
    if (place.empty()) return kind.to;
    if (screen == "galaxy") return {"galaxy", "system", text::number(place.system)};
    const bool colony = screen == "colony" && !ColonyLogic::get_colony(place).empty();
    return {colony ? "colony" : "system", colony ? "colony" : "body", place.key()};
}

// The newest ones.
Text told(const List& entries) {
    const Record times = counted(entries);
    List parts;
    for (auto [what, n] : times) {
        if (parts.size() == NAMED) break;
        const bool has_number = text::has(what, "{n}");
        parts.append(has_number ? fill(what, {{"n", n}}) : n.whole() > 1 ? fmt("%s ×%d", what, n) : what);
    }
    if (times.size() > NAMED) parts.append(fmt("+%d", int64_t(times.size() - NAMED)));
    const Sim::LogEntry first = entries.at(0);
    const Text line = text::join(parts, " · ");
    return tech_of(first).empty() ? line : labelled(tr(first.key()), line);
}

std::vector<Line>::iterator first_good(std::vector<Line>& lines) {
    return std::find_if(lines.begin(), lines.end(), [](const Line& line) { return !line.lost; });
}

// What is used each minute keeps a store just below its limit, although all that comes beyond that is lost.
bool is_full(const Text& id, double per_hour) {
    const double minutes = StorageLogic::minutes_to_full(id, per_hour);
    return StorageLogic::fill(id) >= 1 || (minutes > 0 && minutes <= NEARLY);
}

// The map of its star shows the report.
void add_battle(std::vector<Line>& lines, const Battle::Report& battle) {
    if (battle.at() <= seen_at()) return;

    const bool drawn = battle.winner() == Battle::NOBODY, lost = !drawn && battle.winner() != battle.player();
    const Text outcome = tr(drawn ? "log.battle_draw" : lost ? "log.battle_lose" : "log.battle_win");
    const Place star = {battle.whole("system", -1), -1};
    lines.insert(first_good(lines), {"sword", BattleLogic::source_text(battle) + " · " + outcome, {"system", "body", star.key()}, lost});
}

// Those that the player began, unless the log tells what came of them.
void add_battles(std::vector<Line>& lines, const List& entries) {
    const List waves = of_kind({{"cyber.cleared"}}, entries),
               lairs = of_kind({{"pirate.lair_cleared", "pirate.lair_lost", "pirate.lair_retreat"}}, entries);
    if (waves.empty()) add_battle(lines, CyberLogic::peek().list("pending_reports").last());
    if (lairs.empty()) add_battle(lines, PirateLogic::replay().battle());
}

int64_t ships_lost() { return std::max<int64_t>(StatsLogic::counter(StatsLogic::Counter::ShipsLost), 0); }

// In battles and on expeditions; of harvesters the log tells.
void add_ships(std::vector<Line>& lines, const List& entries) {
    int64_t lost = ships_lost() - section().whole("ships_lost", ships_lost());
    for (Sim::LogEntry entry : entries)
        if (entry.key() == "log.harvest_intercepted") lost -= entry.params().whole("n", 1) * entry.times();
    const Text told = labelled(tr("stats.row.ships_lost"), fmt("%d", lost));
    const Battle::Report battle = BattleLogic::last();                 // it may have cost nothing
    const bool fought = battle.at() > seen_at() && !battle.destroyed(battle.player()).empty();
    if (lost > 0) lines.insert(first_good(lines), {"rocket", told, fought ? Destination{"fleet", "part", "battle"} : TRIP, true});
}

// A colony takes what it needs in a minute, or nothing of it: in a dry store there is up to twice as much. One that is filled and
// emptied each minute was as dry before.
List dry_stores() {
    const Record now = stores();
    Record needs;
    for (const ColonyLogic::Stats& colony : ColonyLogic::all_stats())
        for (auto [id, amount] : colony.consumes) needs.add(id, amount.real());
    List dry;
    for (auto [id, amount] : section().record("stock")) {
        const double least = std::max(1.0, 2 * needs.real(id));
        if (amount.real() >= std::max(least, DRY * StorageLogic::cap(id)) && now.real(id) < least) dry.append(StorageLogic::name_of(id));
    }
    return dry;
}

void add_stores(std::vector<Line>& lines) {
    const Record before = section().record("stock"), rates = StorageLogic::income_all();
    const List dry = dry_stores();
    List income, full;
    for (auto [id, amount] : stores()) {
        const double more = amount.real() - before.real(id);
        if (before.has(id) && more >= 1) income.append(paired("+" + fmt_num(std::floor(more)), StorageLogic::name_of(id)));
        if (is_full(id, rates.real(id))) full.append(StorageLogic::name_of(id));
    }
    if (!income.empty()) lines.push_back({"crate", fmt(tr("away.income"), listed(income)), {"colony"}});
    if (!full.empty()) lines.push_back({"warning", fmt(tr("away.full"), listed(full)), {"storage"}});
    if (!dry.empty()) lines.insert(first_good(lines), {"warning", fmt(tr("away.dry"), listed(dry)), {"storage"}, true});
}

// Whoever was announced turns back from a shield.
bool is_open_to_raids(double at) { return !ThreatLogic::eligible_colonies(true, at).empty(); }

// Its raid is still to come.
bool missed_an_alarm() {
    const std::vector<PirateLogic::Raid> raids = PirateLogic::inbound();
    return std::any_of(raids.begin(), raids.end(), [](const PirateLogic::Raid& raid) {
        return raid.alarmed && raid.alarm_at > seen_at() && raid.left > 0 && is_open_to_raids(raid.arrive_at);
    });
}

// What keeps raiders away for a while: truces by their faction.
List protections() {
    List all;
    for (auto [faction, until] : FactionLogic::peek().record("truce"))
        if (FactionLogic::is_truce(faction)) all.append(faction);
    if (FactionLogic::merc_defense() > 0) all.append("crews");
    if (ShopLogic::shield_active()) all.append("shutters");
    return all;
}

void add_ended(std::vector<Line>& lines) {
    const List still = protections();
    List ended;
    for (Text what : section().list("protected")) {
        const Text key = "away." + what;
        if (!still.has(what)) ended.append(has_tr(key) ? tr(key) : fmt(tr("away.truce"), FactionLogic::name_of(what)));
    }
    if (!ended.empty()) lines.push_back({"shield", fmt(tr("away.ended"), listed(ended)), FACTIONS});
}

// What waits for the player now.
void add_prospects(std::vector<Line>& lines) {
    const double now = Clock::base_seconds();
    for (const ThreatLogic::Threat& raid : ThreatLogic::upcoming(1)) {
        const bool comes = !raid.faction.empty() && is_open_to_raids(raid.at);
        if (comes && raid.warn_at <= now && raid.at > now)
            lines.insert(first_good(lines), {"pirate", tr("away.raid"), FACTIONS, true, raid.at});
    }
    if (RatingLogic::check_claim().empty()) lines.push_back({"gift", tr("away.league"), {"hub", "section", "rating"}});
}

}


void see() {
    if (!Sim::started()) return;

    Record now = section();
    now.set("at", Clock::base_seconds());
    now.set("wall", wall::now());
    now.set("stock", Sim::state().record("resources").copy());
    now.set("protected", protections());
    now.set("ships_lost", ships_lost());
    stock_on_return = {};
}

void expect_back() {
    if (Sim::started()) stock_on_return = Sim::state().record("resources").copy();
}

Text Line::told() const { return comes_at > 0 ? fmt(text, Clock::format_duration(comes_at - Clock::base_seconds())) : text; }

// The game lives through a week of it at most.
double away() {
    if (!Sim::started()) return 0;
    return std::max({Clock::base_seconds() - seen_at(), wall::now() - section().real("wall", wall::now()), 0.0});
}

bool is_due() {
    if (!Sim::started() || away() >= LEAST) return Sim::started();
    const bool missed_notices = away() >= BREAK;
    if (missed_notices && (!dry_stores().empty() || missed_an_alarm())) return true;
    const List entries = since_seen();
    return std::any_of(kinds().begin(), kinds().end(), [&](const Kind& kind) {
        return kind.lost && (missed_notices || kind.keys[0] == RAID_LOST) && !of_kind(kind, entries).empty();
    });
}

std::vector<Line> lines() {
    std::vector<Line> found;
    const List entries = since_seen();
    for (const Kind& kind : kinds())
        if (const List told_of = of_kind(kind, entries); !told_of.empty())
            found.push_back({kind.icon, told(told_of), way_to(kind, Sim::LogEntry(told_of.last()).params()), kind.lost});
    if (found.size() > MOST_LINES) {
        found.resize(MOST_LINES);
        found.push_back({"book", tr("ui.notify.see_log"), {"chat", "channel", "system"}});
    }
    add_battles(found, entries);
    add_ships(found, entries);
    add_stores(found);
    add_prospects(found);
    add_ended(found);
    return found;
}

double still_away() { return std::max(Clock::back_at() - Clock::base_seconds(), 0.0); }

bool is_old_news() { return still_away() >= LEAST; }

}
