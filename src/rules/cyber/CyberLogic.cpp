// The waves: when they come, what they are made of, and where they gather.
#include "rules/cyber/CyberLogic.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/random.h"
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

#include <algorithm>

namespace CyberLogic {

Signal<Text, Text> wave_sighted;

namespace {

Catalogue document("data/cyber.json");
int64_t override_ = -1;

constexpr const char *DRONE = "glitch_drone", *SWARM = "swarm";

const Record FRESH = frozen({{"v", 1}, {"armed_at", -1.0}, {"next_at", -1.0}, {"level", 0}, {"wave_n", 0}, {"cleared", 0},
                             {"kills", 0}, {"battles", 0}, {"wave", Record()}, {"sortie", Record()}, {"loot", Record()},
                             {"notified", 0}, {"pending_reports", List()}});

double to_hundredth(double value) { return nearest(value * 100) / 100; }


// Lists by level repeat their last element.
double by_level(const List& list, int64_t level, double otherwise) {
    return list.at(std::min(clamp<int64_t>(level, 1, level_cap()), int64_t(list.size())) - 1).real(otherwise);
}


double of_type(const Text& type, Key name, double otherwise) { return types().record(type).real(name, otherwise); }


bool may_arm() {
    for (const FleetLogic::Ship& ship : FleetLogic::ships())
        if (ship.is_warship() && FleetLogic::count(ship.id) + FleetLogic::pending_count(ship.id) > 0) return true;
    return FleetLogic::node_done("eng_frames");
}


// --- composition

Text pick_weighted(const std::vector<Text>& ids, Random& random) {
    auto weight_of = [](const Text& id) { return std::max(of_type(id, "weight", 1), 0.0); };
    double total = 0;
    for (const Text& id : ids) total += weight_of(id);
    double x = random.real() * std::max(total, 0.0001);
    for (const Text& id : ids) {
        x -= weight_of(id);
        if (x <= 0) return id;
    }
    return ids.back();
}


int64_t contacts_for(int64_t level) {
    int64_t count = 1;
    for (List row : cfg().list("contacts"))
        if (row.size() >= 2 && level >= row.at(0).whole()) count = row.at(1).whole();
    return std::max<int64_t>(count, 1);
}

std::vector<Text> pick_types(int64_t level, bool opening, Random& random) {
    if (opening) return {DRONE};

    std::vector<Text> all, pool, picked;
    for (Text id : type_ids()) {
        all.push_back(id);
        if (of_type(id, "min_level", 1) <= double(level)) pool.push_back(id);
    }
    if (pool.empty()) pool = all;
    for (int64_t n = std::min(contacts_for(level), int64_t(pool.size())); n > 0; --n) {
        picked.push_back(pick_weighted(pool, random));
        std::erase(pool, picked.back());
    }
    return picked;
}


// Some types always take the same share of a wave; the others divide the rest.
std::vector<double> shares_of(const std::vector<Text>& picked) {
    if (picked.size() == 1) return {1};

    double rest = 1, others = 0;
    for (const Text& type : picked) {
        const double fixed = of_type(type, "share", 0);
        rest -= std::max(fixed, 0.0);
        others += fixed <= 0;
    }
    std::vector<double> shares;
    for (const Text& type : picked) {
        const double fixed = of_type(type, "share", 0);
        shares.push_back(fixed > 0 ? fixed : std::max(rest, 0.0) / std::max(others, 1.0));
    }
    return shares;
}


std::vector<int64_t> places_in(int64_t system) {
    std::vector<int64_t> places;
    if (system < 0) return places;
    List bodies = SystemGen::ensure(system).list("bodies");
    for (Value index : FleetLogic::live_body_indices(system))
        if (!FleetLogic::is_star_body(bodies.at(index.whole()))) places.push_back(index.whole());
    return places;
}


int64_t pick_place(const std::vector<int64_t>& places, Random& random) {
    return places.empty() ? -1 : places[random.raw() % places.size()];
}


// A drone fights in any line, now harder and frailer, now the other way round.
void skew(Record profile, bool opening, Random& random) {
    Record rules = cfg().record("glitch");
    List lines = rules.has("lines") ? rules.list("lines") : List::of("heavy", "agile", "lance", "light");
    if (opening)
        profile.set("line", "light");
    else if (!lines.empty())
        profile.set("line", lines.at(random.raw() % int64_t(lines.size())));

    const double by = random.real(rules.real("skew_lo", 0.6), rules.real("skew_hi", 1.5));
    if (by <= 0) return;
    profile.set("atk", profile.real("atk") * by);
    profile.set("hull", profile.real("hull") / by);
    profile.set("def", profile.real("def") / by);
}


int64_t units_of(const Text& type, double wanted, double unit, bool opening, Random& random) {
    if (opening) return random.whole(2, 4);
    List pack = types().record(type).list("pack");
    const int64_t least = pack.at(0).whole(1);
    return std::max<int64_t>(clamp(nearest_whole(wanted / unit), least, pack.at(1).whole(least)), 1);
}


Record unit_profile(const Text& type, int64_t level) {
    const double growth =
        steady::pow(std::max(num("unit_growth", 1.2), 1.0), double(clamp<int64_t>(level, 1, level_cap()) - 1));
    const double hull = of_type(type, "hull", 20) * growth;
    return {{"atk", of_type(type, "atk", 5) * growth}, {"def", of_type(type, "def", 2) * growth}, {"hull", hull},
            {"shield", hull * clamp(of_type(type, "shield", 0), 0.0, 0.6)},
            {"line", types().record(type).text("line", "light")}};
}

double unit_power(const Record& profile) {
    const double endurance = profile.real("hull") + 2 * profile.real("def") + profile.real("shield");
    return std::sqrt(std::max(profile.real("atk") * endurance, 0.0));
}

Record make_contact(const Text& type, int64_t level, double wanted, bool opening, Random& random) {
    Record profile = unit_profile(type, level);
    if (type == DRONE) skew(profile, opening, random);

    const double unit = std::max(unit_power(profile), 0.001);
    const int64_t n = units_of(type, wanted, unit, opening, random);
    const double scale = wanted / (double(n) * unit);   // the stack is as strong as wanted, whatever its number
    Record contact{{"type", type}, {"line", profile.text("line")}, {"n", n}, {"n0", n}};
    for (Key stat : {"atk", "def", "hull", "shield"}) contact.set(stat, to_hundredth(profile.real(stat) * scale));
    return contact;
}


int64_t pick_elite(const List& contacts, int64_t level, Random& random) {
    Record rules = cfg().record("elite");
    if (double(level) < rules.real("min_level", 99) || random.real() >= rules.real("chance")) return -1;
    for (int64_t i = 0; i < int64_t(contacts.size()); ++i)
        if (contacts.at(i).record().text("type") != SWARM) return i;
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


void add_reward(Record contact, int64_t level, double share) {
    Record reward;
    const double more = contact.flag("elite") ? cfg().record("elite").real("reward_mult", 2) : 1;
    for (auto [id, amount] : wave_reward(level))
        if (const int64_t whole = to_whole(amount.real() * share * more); whole > 0) reward.set(id, whole);
    contact.set("reward", reward);
}


// --- the life of a wave

void announce(const Record& wave) {
    Record state = section();
    if (state.whole("notified") >= wave.whole("n")) return;
    state.set("notified", wave.whole("n"));

    int64_t units = 0;
    for (Record contact : wave.list("contacts")) units += contact.whole("n");
    const Record params{{"level", wave.whole("level")}, {"n", units}};
    Sim::log_event("log.cyber.wave", {{"level", wave.whole("level")}, {"n", units}, {"system", wave.whole("system")}});

    Record notify = cfg().record("notify");
    const Text voice = notify.text("voice");
    const bool first = wave.whole("n") == 1;
    wave_sighted(notify.text("sfx"), first && !voice.empty() ? Text("cyber_patrol_detected") : voice);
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
    const int64_t system = GalaxyLogic::here();

    Record wave{{"n", n}, {"level", level}, {"system", system}, {"spawned_at", state.real("next_at")},
                {"contacts", compose(level, n, system)}};
    state.set("wave_n", n);
    state.set("wave", wave);
    state.set("next_at", -1.0);
    announce(wave);
    Sim::state_changed(SECTION);
}


void relocate(Record wave, int64_t system) {
    const std::vector<int64_t> places = places_in(system);
    Random random = cyber_random(fmt("move:%d", system), wave.whole("n"));
    for (Record contact : wave.list("contacts")) contact.set("body", pick_place(places, random));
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


Record types() { return cfg().record("types"); }


List type_ids() {
    std::vector<Text> ids;
    for (auto [id, type] : types()) ids.push_back(id);
    std::sort(ids.begin(), ids.end());

    List sorted;
    for (const Text& id : ids) sorted.append(id);
    return sorted;
}


double wave_power(int64_t level) { return by_level(cfg().list("power"), level, 12); }


Record wave_reward(int64_t level) {
    Record reward;
    for (auto [id, amounts] : cfg().record("reward"))
        if (const double amount = by_level(amounts, level, 0); amount > 0) reward.set(id, amount);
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
    if (hooked) return;
    hooked = true;
    Clock::tick.connect([] { advance(); });
    Clock::task_finished.connect([](const Record& task) {
        if (task.text("kind") == KIND) advance();
    });
}


void advance() {
    if (!Sim::started()) return;
    if (!enabled()) return recall_sortie();
    if (peek().missing() && !may_arm()) return;

    Record state = section();
    if (!arm(state)) return;
    advance_sortie(state);

    Record wave = state.record("wave");
    if (GalaxyLogic::is_traveling()) return;
    if (wave.empty()) {
        const double next_at = state.real("next_at");
        if (next_at >= 0 && Clock::base_seconds() >= next_at) spawn(state);
    } else if (state.record("sortie").empty() && wave.whole("system") != GalaxyLogic::here())
        relocate(wave, GalaxyLogic::here());
}


int64_t start_level() {
    int64_t best = 1;
    const double within_reach = fleet_strength() * num("start_frac", 0.4);
    for (int64_t level = 1; level <= std::min(to_whole(num("start_max", 5)), level_cap()); ++level)
        if (wave_power(level) <= within_reach) best = level;
    return best;
}


double fleet_strength() {
    Record group = strike_group();
    return group.empty() ? 0 : BattleLogic::strength(group);
}


double wave_power_of(const Record& contact) { return double(contact.whole("n")) * unit_power(contact); }


List compose(int64_t level, int64_t wave, int64_t system) {
    const bool opening = wave == 1;
    Random random = cyber_random("wave", wave);
    const std::vector<Text> picked = pick_types(level, opening, random);
    const std::vector<double> shares = shares_of(picked);
    const std::vector<int64_t> places = places_in(system);

    List contacts;
    double total = 0;
    for (size_t i = 0; i < picked.size(); ++i) {
        const double wanted = wave_power(level) * shares[i];
        Record contact = make_contact(picked[i], level, wanted, opening, random);
        contact.set("id", fmt("c%d_%d", wave, int64_t(i)));
        contact.set("body", pick_place(places, random));
        contact.set("ang", nearest(random.real() * TAU * 1000) / 1000);
        contact.set("paid", 0.0);
        contact.set("elite", false);
        contact.set("name", "");
        contacts.append(contact);
        total += wanted;
    }

    const int64_t elite = opening ? -1 : pick_elite(contacts, level, random);
    for (int64_t i = 0; i < int64_t(contacts.size()); ++i) {
        Record contact = contacts.at(i);
        const double share = wave_power_of(contact) / std::max(total, 0.001);
        if (i == elite) make_elite(contact, random);
        add_reward(contact, level, share);
    }
    return contacts;
}


Info info() {
    const Record state = peek(), wave = state.record("wave");
    Info info = {.on = enabled(), .cap = level_cap()};
    if (!info.on || state.empty()) return info;

    info.started = state.real("armed_at", -1) >= 0;
    info.live = !wave.empty();
    const int64_t level = state.whole("level");
    info.level = info.live ? wave.whole("level") : level;
    info.next_level = clamp<int64_t>(level > 0 ? level : start_level(), 1, level_cap());
    if (const double next_at = state.real("next_at", -1); !info.live && next_at >= 0)
        info.next_left = std::max(next_at - Clock::base_seconds(), 0.0);
    info.cleared = state.whole("cleared");
    info.kills = state.whole("kills");
    info.battles = state.whole("battles");
    info.wave_n = state.whole("wave_n");
    if (info.live) info.system = wave.whole("system");
    info.contacts = contacts();
    const Record sortie = state.record("sortie");
    info.sortie = !sortie.empty();
    info.arrives_at = sortie.real("arrives_at");
    info.ends_at = sortie.real("ends_at");
    return info;
}

}
