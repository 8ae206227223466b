#include "screens/system/wheel/ObjectActions.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/terms.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/Refusals.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/asteroids/CometLogic.h"
#include "rules/body/BodyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/economy/Price.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/mega/NexusLogic.h"
#include "rules/space/HalfRingLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/mega/MegaPanel.h"
#include "screens/space/SpaceTexts.h"
#include "screens/system/cards/SceneArt.h"
#include "screens/system/cards/WorldFacts.h"
#include "screens/system/wheel/SpecTexts.h"

namespace ObjectActions {

namespace {

// What takes ships some time to win.
RadialSpec assault(const Text& refusal, const char* reasons, const Text& odds, const Clock::Task& task, std::function<void()> start) {
    RadialSpec spec = {.id = "assault", .emoji = "sword", .title = tr("mega.assault"), .action = std::move(start), .harms = true};
    allow(spec, refusal, odds, refusal_text(refusal, {reasons}));
    if (!task.empty()) spec.sub = joined({tr("hubb.mega.battle"), Clock::format_duration(Clock::task_remaining(task))});
    show_work(spec, task);
    return spec;
}

RadialSpec spoils(const List& lines) {
    return {"about", "info", tr("ui.s2.mega.gives"), lines.empty() ? tr("ui.s2.mega.nogive") : text::join(lines, " · ")};
}


// Around the star.
RadialSpec arcs(int64_t system) {
    int64_t level = StarLogic::level(system);
    RadialSpec spec = {"collector", "energy", tr("space.collector.title")};
    Text energy = fmt_amount(StarLogic::energy_per_min(system));
    Text summary = fill(tr("starfleet.arc.summary"), {{"n", level}, {"max", StarLogic::MAX_LEVEL}, {"e", energy}});
    Text refusal = StarLogic::check_build(system);
    Text price = refusal == "max" ? Text() : Price::text(StarLogic::cost(system));
    allow(spec, refusal, joined({summary, price}), joined({summary, SpaceTexts::arc_refusal(refusal, system).text, price}));
    show_work(spec, StarLogic::active_task(system));
    return spec;
}

RadialSpec ring(int64_t system) {
    int64_t level = HalfRingLogic::level(system), next = level + 1;
    RadialSpec spec = {"ring", "build", level > 0 ? fmt(tr("space.ring.upgrade"), next) : tr("space.ring.build")};
    Text refusal = HalfRingLogic::check_build(system);
    if (refusal == "max") {
        spec.title = tr("space.ring.title");
        spec.sub = fmt(tr("space.ring.level"), level, HalfRingLogic::max_level());
        return spec;
    }
    const Text time = Clock::format_duration(HalfRingLogic::build_seconds(next, system));
    const Text price = joined({Price::text(HalfRingLogic::cost_at(next, system)), time});
    allow(spec, refusal, price, joined({SpaceTexts::station_refusal(refusal, HalfRingLogic::ID, system).text, price}));
    show_work(spec, HalfRingLogic::active_task(system));
    spec.action = [system] { HalfRingLogic::start_build(system); };
    return spec;
}

RadialSpec stations(int64_t system) {
    return {"stations", "satellite", tr("space.stations"),
            fmt(tr("space.summary"), HalfRingLogic::level(system), HalfRingLogic::max_level(), StationLogic::count(system))};
}

Text influence(int64_t system) {
    const StarInfluence::Factors& factors = StarInfluence::factors(system);
    auto share = [](const char* label, double factor) { return tr(label) + " " + fmt_percent(std::round(100 * factor)); };
    return joined({share("ui.ux3.star.energy", factors.energy), share("ui.ux3.star.life", factors.life)});
}

}


Text chances(double win, double power, double seconds) {
    return fill(tr("ui.s2.mega.assault_sub"),
                {{"p", nearest_whole(100 * std::max(win, 0.0))}, {"a", nearest_whole(power)}, {"t", Clock::format_duration(seconds)}});
}


Specs star(int64_t system, const Text& star_id, const std::function<void()>& show_influence, const ShowWorks& show_works) {
    Specs specs;
    const StarSystem record = SystemGen::ensure(system);
    const Text id = star_id.empty() ? record.star_id() : star_id;
    if (GalaxyLogic::knows(system) && !record.star().built() && Data::has_entry(id)) {
        specs.push_back({"observe", "telescope", joined({tr("ui.radial.open"), Data::display_name(id)}), {}, [id] {
            BodyLogic::set_current(id);
            Navigator::go({"body"});
        }});
    }
    for (RadialSpec work : {arcs(system), ring(system), stations(system)}) {
        work.disabled = false;                         // what can't be built yet can be read about
        work.action = [show_works, first = work.id] { show_works(first); };
        specs.push_back(std::move(work));
    }
    specs.push_back({"influence", "sun", tr("ui.starinf.title"), influence(system), show_influence});
    if (double threat = FactionLogic::threat(system); threat > 0.05) {
        specs.push_back({"threat", "pirate", fmt(tr("ui.ux3.threat"), threat), tr("ui.ux3.threat_tip"),
                         [] { Navigator::open_hub("factions"); }});
    }
    return specs;
}

Info star_info(int64_t system, const Text& star_id) {
    StarSystem record = SystemGen::ensure(system);
    const bool one_of_two = !star_id.empty() && star_id != record.star_id();
    return {record.name(), joined({WorldFacts::star_name(record), one_of_two ? Data::display_name(star_id) : Text()})};
}


// Motherships.
static RadialSpec vessa_move(Place to, const ChooseBody& choose) {
    RadialSpec spec = {"orbit", "travel", tr("ui.v5.vessa.deploy"), tr("ui.v5.vessa.deploy_hint")};
    spec.disabled = true;
    if (VessaOrbit::is_moving()) {
        spec.live = spec.sub = vessa_info().status;
        show_work(spec, VessaOrbit::progress());
        return spec;
    }
    if (to.body < 0) return spec;

    const Text refusal = VessaOrbit::check_move(to);
    if (!refusal.empty() && refusal != "same") spec.sub = refusal_text(refusal, {"vessa.err"});
    if (!refusal.empty()) return spec;

    spec.disabled = false;
    spec.sub = fmt(tr("ui.radial.orbit_hint"), Clock::format_duration(VessaOrbit::move_seconds(to)), SystemGen::body(to).name());
    const bool asks = VessaOrbit::next_deploy_seconds(to) >= VessaOrbit::DEPLOY_CONFIRM_SECONDS || !SpaceTexts::lost_by_leaving().empty();
    spec.action = [to, choose, asks] {
        if (asks) choose(to.body);                     // the wheel of that world asks first
        else VessaOrbit::start_move(to);
    };
    return spec;
}

Specs vessa(Place last_body, const ChooseBody& choose) {
    return {{"deck", "ship", tr("ui.v5.vessa.deck"), tr("ui.v5.vessa.deck_hint"), [] { Navigator::go({"ship", "part", "deck"}); }},
            vessa_move(last_body, choose),
            {"fleet", "rocket", tr("ui.v5.vessa.fleet"), tr("ui.v5.vessa.fleet_hint"), [] { Navigator::go({"fleet"}); }},
            {"skin", "crown", tr("ui.v5.vessa.skin"), tr("ui.v5.vessa.skin_hint"), [] { Navigator::go({"ship", "coats", "vessa"}); }}};
}

Info vessa_info() {
    if (!VessaOrbit::is_moving()) return {tr("ui.ship.default_name")};
    const char* phase = VessaOrbit::is_deploying() ? "ui.radial.deploying" : "ui.radial.phase.flight";
    return {tr("ui.ship.default_name"), fmt(tr(phase), Clock::format_duration(VessaOrbit::remaining_seconds()))};
}

Specs sister(const VessaFleetLogic::Vessa& sister, const ChooseBody& choose) {
    if (sister.empty()) return {};
    Specs specs = {{"deck", "ship", tr("vessa.ui.title"), VessaFleetLogic::name_of(sister),
                    [id = sister.id] { Navigator::go({"ship", "vessa", id}); }}};
    Body world = SystemGen::body(sister.post);
    if (!world.empty()) specs.push_back({"body", "planet", world.name(), {}, [choose, body = sister.post.body] { choose(body); }});
    return specs;
}

Info sister_info(const VessaFleetLogic::Vessa& sister) { return {VessaFleetLogic::name_of(sister)}; }


// Stations, comets and structures.
static Text ring_level(int64_t system) { return fmt(tr("space.ring.level"), HalfRingLogic::level(system), HalfRingLogic::max_level()); }

Specs half_ring(int64_t system, const ShowWorks& show_works) {
    Specs specs = {{"station", "star", joined({tr("ui.radial.open"), tr("space.ring.title")}), ring_level(system),
                    [show_works] { show_works("ring"); }}};
    if (HalfRingLogic::check_build(system) != "max") specs.push_back(ring(system));
    specs.push_back({"about", "info", tr("ui.radial.details"), tr("ui.v5.station.details_hint")});
    return specs;
}

Info half_ring_info(int64_t system) {
    const Text scene = SceneArt::struct_for(fmt("station:%d", system), List::of("ring", "orbit"));
    return {tr("space.ring.title"), ring_level(system), {}, SceneArt::texture_of(scene)};
}

Specs comet(int64_t system) {
    const CometLogic::Comet comet = CometLogic::active_visible(system);
    if (comet.empty()) return {};

    const AsteroidLogic::Goal goal = {system, comet.n, AsteroidLogic::Goal::Comet};
    RadialSpec harvest = {"harvest", "drill", tr("p3.harv.target.comet")};
    Text refusal = AsteroidLogic::check_harvest_task(goal);
    Text time = refusal.empty() ? Clock::format_duration(AsteroidLogic::harvest_task_seconds(goal)) : Text();
    allow(harvest, refusal, time, SpaceTexts::harvest_refusal(refusal));
    if (Clock::Task task = AsteroidLogic::running_harvest(goal); !task.empty()) {
        harvest.sub = fill(tr("p3.harv.running_left"), {{"t", Clock::format_duration(Clock::task_remaining(task))}});
        show_work(harvest, task);
    }
    harvest.action = [goal] { AsteroidLogic::start_harvest_task(goal); };
    return {std::move(harvest), {"about", "info", tr("ui.radial.details"), CometLogic::loot_hint()}};
}

Info comet_info(int64_t system) {
    const CometLogic::Comet comet = CometLogic::active_visible(system);
    if (comet.empty()) return {tr("p3.harv.target.comet")};
    double left = std::max(0.0, comet.until - Clock::base_seconds());
    return {comet.name, tr("fleet6.ast.visible") + " " + Clock::format_duration(left)};
}

Specs megastructure(int64_t system) {
    const Text id = MegaLogic::known_at(system).id;
    if (id.empty()) return {};

    Specs specs;
    if (!MegaLogic::is_player(id)) {
        const Battle::Forecast odds = MegaPanel::odds_against(id);
        const double seconds = MegaLogic::assault_seconds(id);
        const Text rough = joined({tr("recon.rough." + word_of(odds.guess)), Clock::format_duration(seconds)});
        specs.push_back(assault(MegaLogic::check_assault(id), "mega.err",
                                odds.guess == Battle::Guess::None ? chances(odds.win, odds.power_me, seconds) : rough,
                                MegaLogic::assault_task_of(id), [id] { MegaLogic::start_assault(id); }));
    }
    specs.push_back(spoils(MegaLogic::bonus_lines(id)));
    return specs;
}

Info megastructure_info(int64_t system) {
    Text id = MegaLogic::at_system(system).id;
    if (id.empty()) return {tr("mega.kicker")};
    const Texture scene = MegaPanel::picture_of(id);
    if (MegaLogic::is_player(id)) return {MegaLogic::display_name(id), tr("mega.held"), {}, scene};
    Text strength = fmt("%s %d", tr("ui.s2.mega.strength"), std::round(MegaLogic::holder_strength(id)));
    return {MegaLogic::display_name(id), joined({tr(MegaLogic::owner_label_key(MegaLogic::owner(id))), strength}), {}, scene};
}

// The Nexus and its fortresses are taken node by node.
static RadialSpec node_assault(const Text& id) {
    const Text refusal = NexusLogic::check_assault(id);
    return assault(refusal, is_one_of(refusal, {"sealed", "locked"}) ? "nexus.err" : "mega.err",
                   chances(NexusLogic::win_chance(id), NexusLogic::attack_power(), NexusLogic::assault_seconds(id)),
                   NexusLogic::assault_task_of(id), [id] { NexusLogic::start_assault(id); });
}

Specs nexus_node(const Text& id) {
    const NexusLogic::Node& node = NexusLogic::node_def(id);
    if (node.empty()) return {};

    Specs specs;
    if (!NexusLogic::is_player(id)) specs.push_back(node_assault(id));
    specs.push_back(spoils(NexusLogic::bonus_lines(id)));
    List stages;
    for (const NexusLogic::Stage& stage : NexusLogic::progress(node.site))
        stages.append(fmt("%s %d/%d", tr("nexus.stage." + stage.id), stage.held, stage.total));
    specs.push_back({"operation", "galaxy", tr("nexus.operation"), text::join(stages, " · ")});
    return specs;
}

Info nexus_info(const Text& id) {
    const NexusLogic::Node& node = NexusLogic::node_def(id);
    if (node.empty()) return {tr("nexus.operation")};
    const Text name = joined({NexusLogic::node_name(id), NexusLogic::site_name(node.site)});
    if (NexusLogic::is_player(id)) return {name, tr("mega.held")};
    const Text strength = fmt("%s %d", tr("ui.s2.mega.strength"), std::round(NexusLogic::defender_strength(id)));
    return {name, joined({tr(MegaLogic::owner_label_key(NexusLogic::owner(id))), strength}), {}};
}

static RadialSpec lair_assault(const PirateLogic::Siege& lair, double win_chance, const std::function<void()>& open_window) {
    RadialSpec spec = {.id = "attack", .emoji = "sword", .title = tr("pirates.radial.attack"), .action = open_window, .harms = true};
    const Text refusal = PirateLogic::assault_running() ? Text("busy") : PirateLogic::check_attack(lair.id);
    const int64_t stage = lair.stage + 1, stages = PirateLogic::STAGES;
    const Text odds = win_chance < 0 ? fmt(tr("pirates.radial.sub_rough"), stage, stages)
                                     : fmt(tr("pirates.radial.sub"), std::round(100 * win_chance), stage, stages);
    allow(spec, refusal, odds, refusal_text(refusal, {"pirates.lair.err"}));
    if (lair.cleared) spec.sub = joined({tr("pirates.lair.respawn"), Clock::format_duration(lair.respawn_left)});
    return spec;
}

Battle::Forecast lair_odds(const Text& lair) {
    return PirateLogic::check_attack(lair).empty() ? PirateLogic::attack_forecast(lair, true) : Battle::Forecast();
}

Specs pirates(const PirateLogic::Siege& lair, double win_chance, const std::function<void()>& open_window) {
    if (lair.empty()) return {};
    Specs specs = {lair_assault(lair, win_chance, open_window)};
    if (lair.running) {
        specs.push_back({"retreat", "travel", tr("pirates.lair.retreat"), tr("pirates.lair.earned"),
                         [id = lair.id] { PirateLogic::retreat(id); }});
    }
    specs.push_back({"about", "info", tr("pirates.title"), tr("pirates.radial.details"), open_window});
    return specs;
}

Info pirates_info(const PirateLogic::Siege& lair) {
    if (lair.empty()) return {tr("pirates.title")};
    const Text state = lair.cleared ? tr("pirates.map.cleared") : fill(tr("pirates.map.lair"), {{"level", lair.level}});
    return {fmt(tr("pirates.lair.name"), FactionLogic::name_of(lair.faction)), state, {}};
}

Specs expedition() {
    return {{"fleet", "rocket", tr("ui.screen.fleet"), {}, [] { Navigator::go({"fleet"}); }},
            {"hub", "orbit", tr("ui.hubw.fleet"), {}, [] { Navigator::open_hub("dash"); }}};
}

Info expedition_info() { return {tr("ui.toast3.expedition"), tr("fleet2.tab.expedition")}; }

}
