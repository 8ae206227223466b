#include "screens/hub/HubDash.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/places.h"
#include "rules/core/settlement.h"
#include "rules/daily/DailyLogic.h"
#include "rules/daily/DailyWay.h"
#include "rules/economy/StorageLogic.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/journal/JournalLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/mega/NexusLogic.h"
#include "rules/missions/MissionAim.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/planetary_ops/Sortie.h"
#include "rules/planetary_ops/Worlds.h"
#include "rules/rating/RatingLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/story/StoryLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/space/SpaceTexts.h"

#include <algorithm>

namespace HubDash {

namespace {

constexpr double LEAST_RATE = 0.001;
constexpr size_t FLIGHT_ROWS = MAX_ROWS - 2, GOAL_ROWS = MAX_ROWS + 2, OPEN_TASKS = 2;

const Destination FACTIONS = {"hub", "section", "factions"}, ROCKS = {"fleet", "part", "asteroids"};
const Destination WORLD = {"system", "body"}, MOON = {"system", "moon"}, STRUCTURE = {"galaxy", "system"};      // that the order names

// What is known of a kind of work: its group, where it goes on, and what it is called if its order names nothing.
struct Work {
    const char *kind, *group;
    Destination to;
    const char* name = nullptr;
};
const Work WORKS[] = {
    {"travel", "flight", {"system"}, "ui.hubw.fl.travel"},
    {"travel_galaxy", "flight", {"galaxy"}, "ui.hubw.fl.travel"},
    {"scout_flight", "flight", {"system"}, "ui.hubw.fl.scout"},
    {"expedition", "flight", {"galaxy"}, "ui.hubw.fl.expedition"},
    {"planet_capture", "flight", {"system"}, "ui.hubw.fl.capture"},
    {"vessa_deploy", "flight", {"ship"}, "ui.hubw.fl.vessa"},
    {"vessa_orbit", "flight", {"ship"}, "ui.hubw.fl.vessa"},
    {"faction_hunt", "flight", FACTIONS, "ui.hubw.fl.faction"},
    {"faction_cleanse", "flight", FACTIONS, "ui.hubw.fl.faction"},
    {"faction_quest", "flight", FACTIONS, "ui.hubw.fl.faction"},
    {"faction_strike", "flight", FACTIONS, "ui.hubw.fl.faction"},

    {"colony_build", "build", {"colony"}},
    {"space_build", "build", {"system"}},
    {"moon_build", "build", MOON},
    {"moon_terminal", "other", MOON, "moon.b.moon_terminal.name"},
    {"star_arc", "other", {"system"}, "space.collector.title"},
    {"vessa_build", "build", {"ship", "part", "deck"}},
    {"district", "build", {"ship", "part", "districts"}},
    {"vessa_construct", "build", {"ship"}},
    {"vessa_level", "other", {"ship"}},
    {"material_craft", "other", {"ship"}},
    {"fleet_build", "build", {"fleet"}},
    {"fleet_repair", "repair", {"fleet"}, "fleet5.count.repairing"},
    {"harvester_build", "build", {"fleet"}},
    {"devourer_evolve", "other", {"fleet"}, "p3.src.devour"},

    {"research", "research", {"research"}},
    {"research_singularity", "research", {"research"}},
    {"biocode_research", "research", {"research", "section", "biocode"}, "bc.title"},
    {"ancient_chain", "research", {"fleet", "part", "expedition"}, "p3.src.object"},
    {"scan", "research", {"system"}, "ui.body.scanning"},
    {"scan_system", "research", {"system"}, "ui.body.scanning"},
    {"survey_deep", "research", WORLD, "ui.pmenu.deep"},
    {"survey_bio", "research", WORLD, "p3.src.survey_bio"},
    {"survey_orbit", "research", WORLD, "ui.orbs.title"},
    {"moon_survey", "research", MOON, "ui.moons.survey"},

    {"natives_policy", "other", WORLD, "ui.pmenu.policy"},
    {"natives_study", "other", WORLD, "ui.pmenu.ruins"},
    {"natives_contact", "other", WORLD, "ui.pmenu.policy"},
    {"natives_attack", "other", WORLD, "ui.pmenu.policy"},
    {"devour", "other", WORLD, "p3.src.devour"},
    {"harvest", "other", ROCKS, "ui.asteroids.title"},
    {"asteroid_harvest", "other", ROCKS, "ui.asteroids.title"},
    {"mega_assault", "other", STRUCTURE, "mega.assault"},
    {"nexus_assault", "other", STRUCTURE, "mega.assault"},
    {"cyber_strike", "other", FACTIONS, "cyber.sortie"},
};

const Work& work_of(const Text& kind) {
    static const Work other = {"", "other", {"colony"}};
    const auto known = std::find_if(std::begin(WORKS), std::end(WORKS), [&](const Work& work) { return kind == work.kind; });
    return known != std::end(WORKS) ? *known : other;
}

struct Waiting {
    Clock::Task task;
    Record order;                                      // what was ordered
    Text kind;
    double left = 0;
};

// Running tasks, those that end first at the front.
std::vector<Waiting> running(bool flights) {
    std::vector<Waiting> found;
    for (Clock::Task task : Clock::tasks()) {
        const Text kind = task.kind();
        if ((group_of(kind) == "flight") == flights) found.push_back({task, task.payload(), kind, Clock::task_remaining(task)});
    }
    std::stable_sort(found.begin(), found.end(), [](const Waiting& a, const Waiting& b) { return a.left < b.left; });
    return found;
}

Text per_hour(double rate) { return fmt(tr("ui.hubw.per_hour"), (rate < 0 ? "−" : "+") + fmt_num(std::fabs(rate))); }

// --- the queue

// What rises where.
Line colony_work(const Record& order, Line line) {
    const Place at = Place::of(order.text("colony"));
    line.text = joined({ColonyLogic::colony(at).name, ColonyTexts::order(BuildWork(order))});
    line.to = {"colony", "colony", at.key()};
    return line;
}

Place place_of(const Record& order) {
    if (order.has("key")) return Place::of(order.text("key"));
    return {order.whole("system", -1), order.whole("body", order.whole("index", -1))};
}

// To the star that the order names: the Vessa may be elsewhere. To the very mothership that moves or grows.
Destination way_to(const Waiting& item) {
    if (const Text vessa = item.order.text("vessa"); !vessa.empty()) return {"ship", "vessa", vessa};
    const Destination& to = work_of(item.kind).to;
    const Place at = place_of(item.order);
    return to == Destination{"system"} && !at.empty() ? Destination{"system", "body", at.key()} : to;
}

Line work_at_world(const Record& order, Line line) {
    const Place world = place_of(order);
    line.text = joined({SystemGen::body(world).name(), line.text});
    line.to.id = world.key();
    return line;
}

Line work_at_structure(const Text& id, Line line) {
    line.text = labelled(line.text, MegaLogic::get_object(id).empty() ? NexusLogic::node_name(id) : MegaLogic::display_name(id));
    line.to.id = text::number(NexusLogic::star_of(id));
    return line;
}

Line queue_line(const Waiting& item) {
    static const Record icons = {{"build", "build"}, {"repair", "gear"}, {"research", "research"}, {"other", "bolt"}};
    const Work& work = work_of(item.kind);
    const Text tech = item.order.text("tech"), material = item.order.text("material");
    Line line;
    line.icon = icons.text(work.group);
    line.right = Clock::format_duration(item.left);
    line.ratio = Clock::task_progress(item.task);
    line.text = tr(work.name ? work.name : fmt("ui.hubw.grp.%s", work.group));
    line.to = way_to(item);
    line.task = item.task.id();
    if (!tech.empty()) line.text = tr_or("tech." + tech + ".name", line.text);
    if (item.kind == "colony_build") return colony_work(item.order, line);
    if (work.to == WORLD || work.to == MOON) return work_at_world(item.order, line);
    if (work.to == STRUCTURE) return work_at_structure(item.order.text("id"), line);
    if (item.kind == "space_build") line.text = labelled(tr("shop.grp.build"), tr("space.st." + item.order.text("id") + ".name"));
    else if (const Text name = ShopLogic::subject_of(item.task);
             tech.empty() && !name.empty() && !ShopLogic::group_of(item.kind).empty())
        line.text = work.name ? joined({name, line.text}) : name;
    if (!material.empty()) {
        line.text = tr("mat." + material);
        line.to = {"ship", "workshop", material};
    }
    return line;
}

// --- flights

Line flight_line(const Waiting& item) {
    const Work& work = work_of(item.kind);
    return {.icon = "rocket", .text = tr(work.name), .right = Clock::format_duration(item.left),
            .ratio = Clock::task_progress(item.task), .to = way_to(item)};
}

void add_fleet_lines(Content& content) {
    if (int64_t ships = FleetLogic::total_of(FleetLogic::OWNED); ships > 0) {
        int64_t damaged = FleetLogic::total_of(FleetLogic::DAMAGED);
        Text text = fmt(tr("ui.hubw.ships"), ships, FleetLogic::total_of(FleetLogic::AWAY), damaged);
        content.lines.push_back({.icon = "rocket", .text = text, .tone = damaged > 0 ? "warn" : "", .to = {"fleet"}});
    }
    if (int64_t dark = FleetLogic::total_of(FleetLogic::DISABLED); dark > 0) {
        Text text = fill(tr("log.fleet_disabled"), {{"n", dark}});
        content.lines.push_back({.icon = "energy", .text = text, .tone = "danger", .to = {"fleet"}});
    }
    const int64_t at_home = ScoutLogic::free_count();  // first: it settles missions, which can cost scouts
    if (int64_t scouts = ScoutLogic::total(); scouts > 0) {
        Text text = fmt(tr("ui.hubw.scouts"), scouts, scouts - at_home);
        content.lines.push_back({.icon = "telescope", .text = text, .to = {"fleet"}});
    }
}

// Empty when the game knows none there: nothing is made for it.
Body body_at(Place place) {
    return StarSystem(Sim::state().record("systems").record(fmt("%d", place.system))).bodies().at(place.body);
}

// --- goals

void add_mission(Content& content) {
    const MissionLogic::Mission& mission = MissionLogic::active_mission();
    if (mission.empty()) return;

    const auto [step, steps] = MissionLogic::progress();
    const int64_t total = std::max<int64_t>(steps, 1);
    content.lines.push_back({.icon = "flag", .text = tr(mission.name_key), .right = fmt("%d/%d", step, total),
                             .ratio = double(step - 1) / double(total)});
    if (const MissionLogic::Step now = MissionLogic::active_step(); !now.empty())
        content.lines.push_back({.text = tr(now.title_key), .to = MissionAim::now()});
}

void add_daily(Content& content) {
    const DailyLogic::Progress today = DailyLogic::progress();
    int64_t done = 0;
    std::vector<Line> open;
    for (const DailyLogic::Block& block : today.blocks) {
        for (const DailyLogic::Task& task : block.tasks) {
            if (task.done) ++done;
            else if (open.size() < OPEN_TASKS)
                open.push_back({.text = task.text, .right = fmt_num(task.value) + "/" + fmt_num(task.target),
                                .ratio = task.value / std::max(task.target, 0.0001), .to = DailyWay::of(task)});
        }
    }
    if (today.total == 0) return;
    content.lines.push_back({.icon = "flag", .text = tr("ui.hubw.daily"),
                             .right = today.claimable > 0 ? fmt(tr("ui.hubw.claim"), today.claimable) : fmt("%d/%d", done, today.total),
                             .ratio = double(done) / double(today.total), .tone = today.claimable > 0 ? "lit" : "",
                             .to = {"hub", "section", "daily"}});
    content.lines.insert(content.lines.end(), open.begin(), open.end());
}

void add_story(Content& content) {
    const StoryLogic::Chapter& chapter = StoryLogic::next_chapter();
    if (chapter.empty()) return;

    int64_t unclaimed = StoryLogic::unclaimed_count();
    content.lines.push_back({.icon = "book", .text = fmt(tr("ui.hubw.story"), tr(chapter.title_key)),
                             .right = unclaimed > 0 ? fmt(tr("ui.hubw.claim"), unclaimed) : Text(),
                             .tone = unclaimed > 0 ? "lit" : "", .to = {"hub", "section", "story"}});
    for (const Text& wanted : text::split(StoryLogic::objective_hint(), "\n"))
        if (!wanted.empty()) content.lines.push_back({.text = wanted, .to = {"hub", "section", "story"}});
}

// --- stores

struct Flow {
    Text id;
    double rate = 0, stock = 0;
    double empty_in() const { return rate < 0 ? std::max(stock, 0.0) / -rate * HOUR : DAY; }
    bool runs_out() const { return empty_in() < DAY; }
};

std::vector<Flow> flows() {
    Record rates = StorageLogic::income_all();
    std::vector<Flow> found;
    for (auto [id, rate] : rates)
        if (std::fabs(rate.real()) >= LEAST_RATE) found.push_back({id, rate.real(), Sim::get_resource(id)});
    std::stable_sort(found.begin(), found.end(), [](const Flow& a, const Flow& b) {
        if (a.runs_out() != b.runs_out()) return a.runs_out();
        return a.runs_out() ? a.empty_in() < b.empty_in() : std::fabs(a.rate) > std::fabs(b.rate);
    });
    return found;
}

Line flow_line(const Flow& flow) {
    const Text name = StorageLogic::name_of(flow.id);
    const Place station = OrbitalLogic::source_of(flow.id);
    Line line;
    line.icon = flow.id;
    line.to = station.empty() ? Destination{"colony"} : Destination{"system", "orbital", station.key()};
    if (flow.runs_out()) {
        line.text = fmt(tr("ui.hubw.runout"), name);
        line.right = Clock::format_duration(flow.empty_in());
        line.tone = flow.empty_in() < HOUR ? "danger" : "warn";
        return line;
    }
    line.text = name;
    line.right = per_hour(flow.rate);
    if (double cap = StorageLogic::cap(flow.id); cap > 0) line.ratio = clamp(flow.stock / cap, 0.0, 1.0);
    return line;
}

// --- what to do next

struct Yield {
    Text id;
    double rate = 0;
};

Yield lead_of(const Record& rates) {
    if (rates.has("he3")) return {"he3", rates.real("he3")};
    Yield best;
    for (auto [id, rate] : rates)
        if (best.id.empty() || rate.real() > best.rate) best = {id, rate.real()};
    return best;
}

Line scan_line(int64_t system) {
    Clock::Task scan = SystemLogic::active_scan(system);
    const Destination to = {"system", "scan", fmt("%d", system)};
    if (scan.empty()) return {.icon = "scan", .text = tr("orb.err.scan"), .tone = "warn", .to = to};
    return {.icon = "scan", .text = tr("ui.body.scanning"), .right = Clock::format_duration(Clock::task_remaining(scan)),
            .ratio = Clock::task_progress(scan), .to = to};
}

int64_t score_of(int64_t system, Place at) {
    Record rates = OrbitalLogic::rate_per_hour(at);
    if (rates.empty() && !OrbitalLogic::is_new_build(at)) return 0;

    int64_t body = at.body;
    return (rates.empty() ? 100 : 1000) + (OrbitalLogic::is_gas({system, body}) ? 20 : 0) + (VessaOrbit::body_in(system) == body ? 40 : 0) +
           (rates.has("he3") ? 10 : 0);
}

// The world of this system that a station is or should be at; -1 when there is none.
int64_t station_body(int64_t system) {
    int64_t found = -1, best = 0;
    int64_t bodies = int64_t(SystemGen::ensure(system).bodies().size());
    for (int64_t body = 0; body < bodies && found < 0; ++body)
        if (OrbitalLogic::is_gas({system, body})) found = body;
    for (Place at : OrbitalLogic::keys()) {
        if (at.system != system) continue;
        int64_t score = score_of(system, at);
        if (score <= best) continue;
        best = score;
        found = at.body;
    }
    return found;
}

Line station_line(Place at, const Text& name) {
    const Destination to = {"system", "orbital", at.key()};
    if (const OrbitalLogic::Work work = OrbitalLogic::work_at(at); work.is_building())
        return {.icon = "build", .text = tr("colony.ui.building") + " · " + name,
                .right = Clock::format_duration(work.build_remaining), .ratio = work.build_progress, .to = to};
    Record rates = OrbitalLogic::rate_per_hour(at);
    if (rates.empty()) return {};
    Yield lead = lead_of(rates);
    Text text = StorageLogic::name_of(lead.id) + " · " + name;
    return {.icon = "bolt", .text = text, .right = per_hour(lead.rate), .tone = "lit", .to = to};
}

Line new_station_line(int64_t system, int64_t body, const Destination& to) {
    if (Text refusal = OrbitalLogic::check_build({system, body}); !refusal.empty())
        return {.icon = "build", .text = SpaceTexts::orbital_refusal(refusal, 1).text, .tone = "warn", .to = to};

    Line line = {.icon = "build", .text = tr("orb.build"), .tone = "lit", .to = to};
    Yield lead = lead_of(OrbitalLogic::open_resources({system, body}));
    if (!lead.id.empty()) line.right = StorageLogic::name_of(lead.id) + " " + per_hour(lead.rate);
    return line;
}

// A landing that can be taken up again, else how the last one ended.
Line surface_row() {
    constexpr const char* ENDS[] = {"p2.battle.win", "pirates.stance.evac", "p2.battle.lose"};         // by outcome
    Sortie::Trace landing = Sortie::latest();
    const bool underway = !landing.key.empty();
    const char* status = "ui.start.continue";
    if (!underway) {
        const auto [key, report] = Worlds::latest_report();
        if (!report) return {};
        landing = {key, report->body_name, report->body_id};
        status = ENDS[size_t(report->outcome)];
    }
    const Place place = Place::of(landing.key);
    const Body body = body_at(place);
    const bool same = landing.body_id.empty() || landing.body_id == body.id();
    const Text name = same && !body.empty() ? body.name() : landing.body_name;               // in the language of now
    if (place.body < 0 || name.empty()) return {};

    const bool open = !body.empty() && same && SystemLogic::is_scanned(place.system) && !body.devoured();
    return {.icon = "flag", .text = tr("ui.hubw.fl.expedition") + " · " + name, .right = tr(status), .tone = underway ? "lit" : "",
            .to = open ? Destination{"system", "surface", landing.key} : Destination()};
}

}

Text fmt_left(double seconds) {
    int64_t whole = std::max<int64_t>(to_whole(std::ceil(seconds)), 0);
    if (whole < to_whole(DAY)) return Clock::format_duration(double(whole));

    int64_t rest = whole % to_whole(DAY);
    return fmt("%s %d:%02d:%02d", Clock::days_text(whole / to_whole(DAY)), rest / 3600, rest / 60 % 60, rest % 60);
}

Text week_left() {
    const int64_t minutes = int64_t(WeeklyEvents::time_left()) / 60, hours = minutes / 60, days = hours / 24;
    return days > 0 ? fmt("%s %d:%02d", Clock::days_text(days), hours % 24, minutes % 60) : fmt("%d:%02d", hours, minutes % 60);
}

Text short_left(double seconds) {
    int64_t minutes = std::max<int64_t>(to_whole(seconds / 60), 0), hours = minutes / 60;
    if (hours >= 24) return Clock::days_text(hours / 24);
    return hours > 0 ? fmt("%d%s", hours, tr("ui.v5hub.week.h")) : fmt("%d%s", minutes, tr("ui.v5hub.week.m"));
}

Record badges() {
    if (!Sim::started()) return {};
    return {{"daily", DailyLogic::claimable_count()},
            {"weekly", WeeklyEvents::claimable_count()},
            {"story", StoryLogic::unclaimed_count()},
            {"shop", ShopLogic::check_daily().empty() ? 1 : 0},
            {"inventory", ShopLogic::unopened_packs()},
            {"journal", JournalLogic::summary().unread},
            {"rating", RatingLogic::check_claim().empty() ? 1 : 0}};
}

Text group_of(const Text& kind) { return work_of(kind).group; }

bool phone_keeps(const Text& id, const Record& badges, const Text& current, bool expanded) {
    return expanded || id == "dash" || id == current || badges.whole(id) > 0;
}

Content queue_data() {
    if (!Sim::started()) return {};

    Content content;
    for (Clock::Task task : Clock::tasks())
        content.boostable = content.boostable || (!ShopLogic::group_of(task.kind()).empty() && Clock::task_remaining(task) > 0);
    auto items = running(false);
    for (size_t i = 0; i < std::min(items.size(), MAX_ROWS); ++i) content.lines.push_back(queue_line(items[i]));
    if (!items.empty()) content.summary = fmt(tr("ui.hubw.q.sum"), int64_t(items.size()), Clock::format_duration(items.front().left));
    return content;
}

Content fleet_data() {
    if (!Sim::started()) return {};

    Content content;
    Line ground = surface_row();
    if (!ground.empty()) content.lines.push_back(ground);
    auto flights = running(true);
    for (size_t i = 0; i < flights.size() && content.lines.size() < FLIGHT_ROWS; ++i) content.lines.push_back(flight_line(flights[i]));
    add_fleet_lines(content);

    int64_t ships = FleetLogic::total_of(FleetLogic::OWNED);
    if (!flights.empty() || ships > 0) content.summary = fmt(tr("ui.hubw.fl.sum"), int64_t(flights.size()), ships);
    if (!ground.empty() && (content.summary.empty() || ground.tone == "lit")) content.summary = ground.text + " · " + ground.right;
    return content;
}

Line threat_data() {
    if (!Sim::started() || FactionLogic::st().missing() || ColonyLogic::keys().empty()) return {};

    Line line = {.icon = "pirate", .to = {"hub", "section", "factions"}};
    if (double grace = ThreatLogic::grace_left(); grace > 0) {
        line.text = tr("ui.hubw.grace");
        line.right = Clock::format_duration(grace);
        return line;
    }
    const std::vector<ThreatLogic::Threat> raids = ThreatLogic::upcoming(1);
    if (raids.empty() || raids[0].faction.empty()) return {};    // nobody is left who would come
    line.text = fmt(tr("ui.hubw.raid"), FactionLogic::name_of(raids[0].faction));
    line.right = Clock::format_duration(raids[0].at - Clock::base_seconds());
    line.tone = Clock::base_seconds() >= raids[0].warn_at ? "danger" : "warn";
    line.sum = fmt(tr("ui.hubw.raid.sum"), line.right);
    return line;
}

Content goals_data() {
    if (!Sim::started()) return {};

    Content content;
    add_mission(content);
    add_daily(content);
    add_story(content);
    if (content.lines.size() > GOAL_ROWS) content.lines.resize(GOAL_ROWS);
    if (!content.lines.empty()) content.summary = content.lines.front().text;
    return content;
}

Content res_data() {
    if (!Sim::started()) return {};

    Content content;
    auto all = flows();
    int64_t ending = std::count_if(all.begin(), all.end(), [](const Flow& flow) { return flow.runs_out(); });
    for (size_t i = 0; i < std::min(all.size(), MAX_ROWS); ++i) content.lines.push_back(flow_line(all[i]));
    if (ending > 0) content.summary = fmt(tr("ui.hubw.res.warn"), ending);
    else if (!all.empty()) content.summary = fmt(tr("ui.hubw.res.sum"), int64_t(all.size()));
    return content;
}

// What the system here is good for: it is scanned, then a station gathers what its best world has to give.
Line now_action() {
    if (!Sim::started()) return {};
    int64_t system = GalaxyLogic::current_index();
    if (!SystemLogic::is_scanned(system)) return scan_line(system);

    int64_t body = station_body(system);
    if (body < 0) return {};
    const Place at = {system, body};
    const Text name = SystemGen::body(at).name();
    if (OrbitalLogic::exists(at)) return station_line(at, name);

    const Destination to = {"system", "orbital", at.key()};
    if (VessaOrbit::body_in(system) == body) return new_station_line(system, body, to);
    return {.icon = "orbit", .text = fmt(tr("ui.hubw.now.fly"), name), .tone = "lit", .to = to};
}

}
