// The waves: when they come, what they are made of, and where they gather.
#include "rules/cyber/CyberLogic.h"

#include "base/digest.h"
#include "base/numbers.h"
#include "base/steady.h"
#include "base/translate.h"
#include "rules/battle/BattleLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/ToastHub.h"
#include "rules/core/healing.h"
#include "rules/cyber/cyber_state.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/research/ResearchLogic.h"

#include <algorithm>
#include <utility>

namespace CyberLogic {

Signal<Text, Text> wave_sighted;

namespace {

Catalogue document("data/cyber.json");
int64_t override_ = -1;

constexpr const char *DRONE = "glitch_drone", *SWARM = "swarm";

const Record FRESH = frozen({{"v", 1}, {"armed_at", -1.0}, {"next_at", -1.0}, {"level", 0}, {"wave_n", 0}, {"cleared", 0},
                             {"kills", 0}, {"battles", 0}, {"wave", Record()}, {"sortie", Record()}, {"loot", Record()},
                             {"notified", 0}, {"pending_reports", List()}});

Machine read_machine(const Text& id, const Record& row) {
    const List pack = row.list("pack");
    const int64_t fewest = std::max<int64_t>(pack.at(0).whole(1), 1);
    return {id, row.text("line", "light"), std::max(row.real("weight", 1), 0.0), row.real("hull", 20), row.real("atk", 5),
            row.real("def", 2), clamp(row.real("shield"), 0.0, 0.6), std::max(row.real("share"), 0.0), row.whole("min_level", 1), fewest,
            std::max(pack.at(1).whole(), fewest)};
}


double to_hundredth(double value) { return nearest(value * 100) / 100; }


// Lists by level repeat their last element.
double by_level(const List& list, int64_t level, double otherwise = 0) {
    return list.at(std::min(clamp<int64_t>(level, 1, level_cap()), int64_t(list.size())) - 1).real(otherwise);
}


bool may_arm() {
    for (const FleetLogic::Ship& ship : FleetLogic::ships())
        if (ship.is_warship() && FleetLogic::count(ship.id) + FleetLogic::pending_count(ship.id) > 0) return true;
    return ResearchLogic::is_done("eng_frames");
}


// --- composition

Machine take_one(std::vector<Machine>& pool, Random& random) {
    double total = 0;
    for (const Machine& machine : pool) total += machine.weight;
    double x = random.real() * std::max(total, 0.0001);
    size_t at = 0;
    while (at + 1 < pool.size() && (x -= pool[at].weight) > 0) ++at;
    const Machine taken = pool[at];
    pool.erase(pool.begin() + int64_t(at));
    return taken;
}


int64_t contacts_for(int64_t level) {
    int64_t count = 1;
    for (List row : cfg().list("contacts"))
        if (row.size() >= 2 && level >= row.at(0).whole()) count = row.at(1).whole();
    return std::max<int64_t>(count, 1);
}

std::vector<Machine> pick_machines(int64_t level, bool opening, Random& random) {
    std::vector<Machine> pool = types(), picked;
    std::erase_if(pool, [&](const Machine& machine) { return opening ? machine.id != DRONE : machine.min_level > level; });
    if (opening) return pool;
    if (pool.empty()) pool = types();
    for (int64_t n = contacts_for(level); n > 0 && !pool.empty(); --n) picked.push_back(take_one(pool, random));
    return picked;
}


std::vector<int64_t> places_in(int64_t system) {
    std::vector<int64_t> places;
    if (system < 0) return places;
    const Bodies bodies = SystemGen::ensure(system).bodies();
    for (int64_t i : FleetLogic::live_body_indices(system))
        if (!FleetLogic::is_star_body(bodies.at(i))) places.push_back(i);
    return places;
}


int64_t pick_place(const std::vector<int64_t>& places, Random& random) {
    return places.empty() ? -1 : places[random.raw() % places.size()];
}


// A drone fights in any line, now harder and frailer, now the other way round.
void skew(Machine& drone, bool opening, Random& random) {
    const Record rules = cfg().record("glitch");
    const List lines = rules.has("lines") ? rules.list("lines") : List::of("heavy", "agile", "lance", "light");
    if (opening) drone.line = "light";
    else if (!lines.empty()) drone.line = lines.at(random.raw() % int64_t(lines.size()));

    const double by = random.real(rules.real("skew_lo", 0.6), rules.real("skew_hi", 1.5));
    if (by <= 0) return;
    drone.atk *= by;
    drone.hull /= by;
    drone.def /= by;
}


Machine unit_profile(Machine machine, int64_t level) {
    const double growth = steady::pow(std::max(num("unit_growth", 1.2), 1.0), double(clamp<int64_t>(level, 1, level_cap()) - 1));
    for (double* stat : {&machine.atk, &machine.def, &machine.hull}) *stat *= growth;
    machine.shield *= machine.hull;
    return machine;
}

double unit_power(double atk, double def, double hull, double shield) { return std::sqrt(std::max(atk * (hull + 2 * def + shield), 0.0)); }

Record make_contact(const Machine& type, int64_t level, double wanted, bool opening, Random& random) {
    Machine machine = unit_profile(type, level);
    if (machine.id == DRONE) skew(machine, opening, random);

    const double unit = std::max(unit_power(machine.atk, machine.def, machine.hull, machine.shield), 0.001);
    const int64_t n = opening ? random.whole(2, 4) : clamp(nearest_whole(wanted / unit), machine.fewest, machine.most);
    const double scale = wanted / (double(n) * unit);   // the stack is as strong as wanted, whatever its number
    auto scaled = [&](double stat) { return to_hundredth(stat * scale); };
    return {{"type", machine.id}, {"line", machine.line}, {"n", n}, {"n0", n}, {"atk", scaled(machine.atk)},
            {"def", scaled(machine.def)}, {"hull", scaled(machine.hull)}, {"shield", scaled(machine.shield)}};
}


int64_t pick_elite(const List& contacts, int64_t level, Random& random) {
    const Record rules = cfg().record("elite");
    if (level < rules.whole("min_level", 99) || random.real() >= rules.real("chance")) return -1;
    for (int64_t i = 0; i < int64_t(contacts.size()); ++i)
        if (Stack(contacts.at(i)).type() != SWARM) return i;
    return -1;
}


void make_elite(Record contact, Random& random) {
    Record rules = cfg().record("elite");
    for (Key stat : {"atk", "def", "hull", "shield"})
        contact.set(stat, to_hundredth(contact.real(stat) * rules.real("mult", 1.5)));
    List names = rules.list("names");
    contact.set("elite", true);
    contact.set("name", names.empty() ? Text("X-1") : names.at(random.raw() % int64_t(names.size())).text());
}


void add_reward(Stack contact, int64_t level, double share) {
    Record reward;
    const double more = contact.elite() ? cfg().record("elite").real("reward_mult", 2) : 1;
    for (auto [id, amount] : wave_reward(level))
        if (const int64_t whole = to_whole(amount.real() * share * more); whole > 0) reward.set(id, whole);
    contact.set("reward", reward);
}


// --- the life of a wave

void announce(const Wave& wave) {
    int64_t units = 0;
    for (Stack stack : wave.stacks()) units += stack.count();
    const Record params{{"level", wave.level()}, {"n", units}};
    Sim::log_event("log.cyber.wave", {{"level", wave.level()}, {"n", units}, {"system", wave.system()}});

    const Record notify = cfg().record("notify");
    const Text voice = notify.text("voice");
    wave_sighted(notify.text("sfx"), wave.number() == 1 && !voice.empty() ? Text("cyber_patrol_detected") : voice);
    if (ToastHub::shared)
        ToastHub::shared->submit({.icon = "robot",
                                  .title = tr("cyber.toast.title"),
                                  .text = fill(tr("cyber.toast.text"), params),
                                  .accent = palette::NEON_BLUE,
                                  .seconds = 4,
                                  .group = "cyber",
                                  .priority = ToastHub::TIER_INFO});
}


void spawn(Record state) {
    if (state.whole("level") <= 0) state.set("level", start_level());
    const int64_t level = clamp<int64_t>(state.whole("level"), 1, level_cap()), n = state.whole("wave_n") + 1;
    const int64_t system = GalaxyLogic::current_index();

    const Record wave{{"n", n}, {"level", level}, {"system", system}, {"spawned_at", state.real("next_at")},
                {"contacts", compose(level, n, system)}};
    state.set("wave_n", n);
    state.set("wave", wave);
    state.set("next_at", -1.0);
    state.set("notified", n);
    announce(wave);
    Sim::state_changed(SECTION);
}


void relocate(Wave wave, int64_t system) {
    const std::vector<int64_t> places = places_in(system);
    Random random = cyber_random(fmt("move:%d", system), wave.number());
    for (Record contact : wave.stacks()) contact.set("body", pick_place(places, random));
    wave.set("system", system);
    Sim::state_changed(SECTION);
}


bool arm(Record state) {
    if (state.real("armed_at") >= 0) return true;
    if (!may_arm()) return false;
    state.set("armed_at", Clock::base_seconds());
    state.set("next_at", Clock::base_seconds() + num("first_delay_s", 600));
    Sim::state_changed(SECTION);
    return true;
}

}


Random cyber_random(const Text& salt, int64_t n) {
    return Random(fmt("cyber:%d:%s:%d", Sim::seed(), salt, n));
}


// --- the catalogue

Catalogue& catalogue() { return document; }


Record cfg() { return document.get(); }


double num(const Text& key, double otherwise) { return cfg().real(key, otherwise); }


bool enabled() { return override_ >= 0 ? override_ == 1 : cfg().flag("enabled"); }


void set_override(int64_t value) { override_ = value; }


int64_t level_cap() { return std::max<int64_t>(to_whole(num("level_cap", 15)), 1); }


const std::vector<Machine>& types() {
    static Digest<std::vector<Machine>> all(document, [](const Record& content) {
        std::vector<Machine> made;
        for (auto [id, row] : content.record("types")) made.push_back(read_machine(id, row));
        std::sort(made.begin(), made.end(), [](const Machine& a, const Machine& b) { return a.id < b.id; });
        return made;
    });
    return all();
}


double wave_power(int64_t level) { return by_level(cfg().list("power"), level, 12); }


Record wave_reward(int64_t level) {
    Record reward;
    for (auto [id, amounts] : cfg().record("reward"))
        if (const double amount = by_level(amounts, level); amount > 0) reward.set(id, amount);
    return reward;
}


// --- the section

Record peek() { return Sim::started() ? Sim::state().record(SECTION) : Record(); }


Record section() { return Sim::started() && enabled() ? healed(Sim::state(), SECTION, FRESH) : Record(); }


void migrate() {
    if (!peek().empty()) section();
}


void hook() {
    static bool hooked = false;
    if (std::exchange(hooked, true)) return;
    Clock::tick.connect([] { advance(); });
    Clock::task_finished.connect([](const Clock::Task& task) {
        if (task.kind() == KIND) advance();
    });
}


void advance() {
    if (!Sim::started()) return;
    if (!enabled()) return recall_sortie();
    if (peek().missing() && !may_arm()) return;

    Record state = section();
    if (!arm(state)) return;
    advance_sortie(state);

    const Wave wave = state.record("wave");
    if (GalaxyLogic::is_traveling()) return;
    if (wave.empty()) {
        const double next_at = state.real("next_at");
        if (next_at >= 0 && Clock::base_seconds() >= next_at) spawn(state);
    } else if (state.record("sortie").empty() && wave.system() != GalaxyLogic::current_index())
        relocate(wave, GalaxyLogic::current_index());
}


static double fleet_strength() {
    Record group = FleetLogic::strike_group();
    return group.empty() ? 0 : BattleLogic::strength(group);
}

int64_t start_level() {
    int64_t best = 1;
    const double within_reach = fleet_strength() * num("start_frac", 0.4);
    for (int64_t level = 1; level <= std::min(to_whole(num("start_max", 5)), level_cap()); ++level)
        if (wave_power(level) <= within_reach) best = level;
    return best;
}


double wave_power_of(const Record& contact) {
    return contact.real("n") * unit_power(contact.real("atk"), contact.real("def"), contact.real("hull"), contact.real("shield"));
}


List compose(int64_t level, int64_t wave, int64_t system) {
    const bool opening = wave == 1;
    Random random = cyber_random("wave", wave);
    const std::vector<Machine> picked = pick_machines(level, opening, random);
    const std::vector<int64_t> places = places_in(system);
    double rest = 1, others = 0, total = 0;
    for (const Machine& machine : picked) {
        rest -= machine.share;
        others += machine.share <= 0;
    }

    List contacts;
    for (const Machine& machine : picked) {
        const double share = picked.size() == 1 ? 1 : machine.share > 0 ? machine.share : std::max(rest, 0.0) / others;
        const double wanted = wave_power(level) * share;
        total += wanted;
        Record contact = make_contact(machine, level, wanted, opening, random);
        contact.set("id", fmt("c%d_%d", wave, int64_t(contacts.size())));
        contact.set("body", pick_place(places, random));
        contact.set("ang", nearest(random.real() * TAU * 1000) / 1000);
        contact.set("paid", 0.0);
        contact.set("elite", false);
        contact.set("name", "");
        contacts.append(contact);
    }

    const int64_t elite = opening ? -1 : pick_elite(contacts, level, random);
    for (int64_t i = 0; i < int64_t(contacts.size()); ++i) {
        Record contact = contacts.at(i);
        const double share = wave_power_of(contact) / total;
        if (i == elite) make_elite(contact, random);
        add_reward(contact, level, share);
    }
    return contacts;
}


Info info() {
    const Record state = peek();
    const Wave wave = live_wave();
    Info info = {.on = enabled(), .cap = level_cap()};
    if (!info.on || state.empty()) return info;

    info.started = state.real("armed_at", -1) >= 0;
    info.live = !wave.empty();
    const int64_t level = state.whole("level");
    info.level = info.live ? wave.level() : level;
    info.next_level = clamp<int64_t>(level > 0 ? level : start_level(), 1, level_cap());
    if (const double next_at = state.real("next_at", -1); !info.live && next_at >= 0)
        info.next_left = std::max(next_at - Clock::base_seconds(), 0.0);
    info.cleared = state.whole("cleared");
    info.kills = state.whole("kills");
    info.battles = state.whole("battles");
    info.wave_n = state.whole("wave_n");
    if (info.live) info.system = wave.system();
    info.contacts = contacts();
    info.sortie = sortie();
    return info;
}


// --- what the player has been told

bool is_told() { return peek().empty() || peek().flag("lore_seen"); }


void set_told() {
    if (is_told()) return;
    peek().set("lore_seen", true);
    peek().set("lore_icpt_n", peek().whole("wave_n"));
}


bool take_new_wave() {
    Record state = peek();
    const int64_t number = live_wave().number();
    if (!state.flag("lore_seen") || number <= state.whole("lore_icpt_n")) return false;
    state.set("lore_icpt_n", number);
    return true;
}

}
