// Assaults on nodes, the truce after them, counter-attacks, and control over the Nexus.
#include "base/numbers.h"
#include "base/random.h"
#include "base/translate.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/Holdings.h"
#include "rules/mega/MegaLogic.h"
#include "rules/mega/NexusLogic.h"
#include "rules/research/AncientLogic.h"

namespace NexusLogic {

namespace {

constexpr const char* TITLE = "keeper";
constexpr double TRUCE_HOURS = 24, COUNTER_PER_HOUR = 0.01;   // unless the catalogue has others
constexpr const char* NUMERALS[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII"};

double roll(const Text& salt) { return Random(fmt("%d|nx|%s", Sim::seed(), salt)).real(); }


int64_t system_of(const Node& node) { return get_site(node.site).system; }


bool decides_control(const Node& node) { return node.last && node.nexus(); }


// The whole home galaxy counts as known.
void apply_map_view() {
    if (!control_held()) return;
    const GalaxyGen::Range home = GalaxyGen::galaxy_range(GalaxyGen::HOME_ID);
    for (int64_t system = home.from; system < home.to; ++system) GalaxyLogic::make_known(system);
}

void gain_control(double now) {
    Record control = section().record("control");
    control.set("holder", PLAYER);
    control.set("since", now);
    if (!control.list("titles").has(TITLE)) control.list("titles").append(TITLE);
    control.list("season").append(Record{{"t", now}, {"kind", "gained"}, {"holder", PLAYER}});
    apply_map_view();
    Sim::log_event("log.nexus_control");
}


void lose_control(double t, const Text& rival) {
    if (!control_held()) return;
    Record control = section().record("control");
    control.set("holder", rival);
    control.list("season").append(Record{{"t", t}, {"kind", "lost"}, {"holder", rival}});
}


Text reward_key(const Node& node) { return fmt("%s:%s", node.site, node.stage_id); }

void pay_stage(const Node& node) {
    const Text key = reward_key(node);
    if (node.stage_reward.empty() || section().record("claimed").has(key)) return;

    section().record("claimed").set(key, true);
    for (auto [id, amount] : node.stage_reward) AncientLogic::gain(id, amount.real(), "mega");
}


// A fallen fortress shows the way to the Nexus.
void open_nexus() {
    if (!nexus_unlocked()) return;
    reveal(SITE_NEXUS);
    if (const Site& nexus = nexus_site(); !nexus.empty()) GalaxyLogic::make_known(nexus.system);
    Sim::log_event("log.nexus_open");
}


void after_capture(const Node& node, double now) {
    const Text& site = node.site;
    if (!stage_done(site, node.stage)) return;

    pay_stage(node);
    if (!node.last) {
        Sim::log_event("log.nexus_stage", {{"name_tr", site_key(site)}, {"stage_tr", "nexus.stage." + node.stage_id}});
    } else if (decides_control(node))
        gain_control(now);
    else {
        Sim::log_event("log.nexus_fort_done", {{"name_tr", site_key(site)}});
        open_nexus();
    }
}


void take(const Node& node, double now) {
    Holdings::hand_over(holder(node.id), PLAYER, node.strength * 0.5, now);
    section().record("truce").set(node.id, now + catalogue()().record("truce_hours").real(kind_of_site(node.site), TRUCE_HOURS) * HOUR);
    after_capture(node, now);
}


void resolve(const Orders::Done& done) {
    const Text id = done.at[0];
    section().record("assaults").erase(id);
    const Node& node = node_def(id);
    if (node.empty()) return;

    const Record payload = done.order.record().record("payload");
    const Holdings::Outcome outcome = Holdings::fight(section(), payload, owner(id));
    section().record("contrib").ensure_record(id).add(payload.text("pid", PLAYER), payload.real("power"));
    if (outcome.won) take(node, Clock::base_seconds());
    Sim::log_event(outcome.won ? "log.nexus_won" : "log.nexus_failed", {{"id", id}, {"losses", outcome.losses}});
    Sim::state_changed("mega");
}

const Orders assaults({ASSAULT_KIND}, "nexus.assaults.*.task", resolve);


double defense_of(const Text& id) {
    const int64_t system = system_of(node_def(id));
    return system < 0 ? 0 : Holdings::defense_in(system);
}

void counter_attack(const Node& node, double t, int64_t hour) {
    const Text& id = node.id;
    const Text rival = Holdings::attacker_of(roll, id, hour, catalogue()().real("counter_per_hour", COUNTER_PER_HOUR));
    if (rival.empty()) return;

    const double strength = counter_strength(id, hour);
    const bool lost = !shielded(id) && strength > defense_of(id) + Holdings::Holder(holder(id)).strength();
    if (lost) {
        Holdings::hand_over(holder(id), rival, strength, t);
        if (decides_control(node)) lose_control(t, rival);
    }
    const Text kind = lost ? "lost" : "repelled";
    Holdings::note(section(), {{"t", t}, {"id", id}, {"kind", kind}, {"rival", rival}});
    Sim::log_event("log.nexus_" + kind, {{"id", id}, {"rival_tr", MegaLogic::owner_label_key(rival)}});
}


void counter_attacks(double t, int64_t hour) {
    for (auto [id, value] : section().record("nodes"))
        if (Holdings::Holder(value).owner() == PLAYER && section().record("truce").real(id) <= t)
            if (const Node& node = node_def(id); !node.empty()) counter_attack(node, t, hour);
}

}


bool shielded(const Text& id) {
    const int64_t system = system_of(node_def(id));
    return system >= 0 && Holdings::under_shield(system);
}


double counter_strength(const Text& id, int64_t hour_index) {
    return Holdings::counter_strength(roll, id, hour_index, node_def(id).strength);
}


// --- assaults

Clock::Task active_assault() { return Clock::tasks_of_kind(ASSAULT_KIND).at(0); }


Clock::Task assault_task_of(const Text& id) { return Holdings::assault_on(ASSAULT_KIND, id); }


std::vector<MegaLogic::Event> log_of(const Text& id, size_t limit) { return Holdings::log_of(section(), id, limit); }


bool site_under_assault(const Text& site) {
    for (Clock::Task task : Clock::tasks_of_kind(ASSAULT_KIND))
        if (node_def(task.payload().text("id")).site == site) return true;
    return false;
}


Text check_assault(const Text& id) {
    const Node& node = node_def(id);
    if (node.empty() || !is_known(node.site)) return "unknown";
    if (is_player(id)) return "owned";
    if (node.nexus() && !nexus_unlocked()) return "sealed";
    if (!stage_open(node.site, node.stage)) return "locked";
    if (Holdings::any_assault()) return "busy";
    return Holdings::check_way_to(system_of(node));
}


double win_chance(const Text& id) { return Holdings::chance_against(defender_strength(id)); }


double assault_seconds(const Text& id) { return Holdings::seconds_of(node_def(id).assault_hours); }


Clock::Task start_assault(const Text& id, double roll_override, const Text& pid) {
    if (!check_assault(id).empty()) return {};

    Record payload{{"id", id}, {"target", defender_strength(id)}, {"from", owner(id)}, {"pid", pid}};
    return Holdings::launch(assaults, {ASSAULT_KIND, assault_seconds(id), payload}, section(), roll, roll_override);
}


Text node_name(const Text& id) {
    const Node& node = node_def(id);
    if (node.empty()) return id;
    const Text name = tr("nexus.node." + node.stage_id);
    return node.count > 1 ? name + " " + NUMERALS[std::min<int64_t>(node.idx, 7)] : name;
}


void advance() {
    if (!Sim::started() || !Sim::state().has("nexus")) return;
    if (Holdings::catch_up(section(), Clock::base_seconds(), counter_attacks) == 0) return;

    apply_map_view();
    Sim::state_changed("mega");
}


// --- control

Record control_bonuses() { return cfg(SITE_NEXUS).record("control"); }


Record rewards_won(const Text& site) {
    Record won;
    for (const Node& node : site_nodes(site)) {
        if (node.idx > 0 || !section().record("claimed").has(reward_key(node))) continue;
        for (auto [id, amount] : node.stage_reward) won.add(id, amount.real());
    }
    return won;
}


List control_lines() { return Holdings::lines_of(control_bonuses(), "nexus.control.reveal"); }


bool control_held() { return Sim::state().record("nexus").record("control").text("holder") == PLAYER; }


List titles() { return section().record("control").list("titles"); }


std::vector<Stage> progress(const Text& site) {
    std::vector<Stage> progress;
    for (const Node& node : site_nodes(site))
        if (node.idx == 0)
            progress.push_back({node.stage_id, held_in_stage(site, node.stage), node.count, stage_open(site, node.stage),
                                stage_done(site, node.stage)});
    return progress;
}


void debug_capture(const Text& site, int64_t n) {
    const double now = Clock::base_seconds();
    for (const Node& node : site_nodes(site)) {
        if (n-- <= 0) break;
        Holdings::hand_over(holder(node.id), PLAYER, node.strength * 0.5, now);
    }
    if (site == SITE_NEXUS && site_complete(site)) gain_control(now);
    Sim::state_changed("mega");
}

}
