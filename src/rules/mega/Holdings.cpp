#include "rules/mega/Holdings.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/NexusLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/space/StationLogic.h"

namespace Holdings {

namespace {

constexpr size_t LOG_MAX = 60;
constexpr double LEAST_CHANCE = 0.03, BEST_CHANCE = 0.97;
constexpr double COLONY_WALLS = 5;   // what any colony adds to its defence

bool is_count(const Text& bonus) { return bonus == "life_cap" || bonus == "reveal" || bonus == "relic"; }

}


Holder holder(Record all, const Text& id, double strength) {
    Record holder = all.ensure_record(id);
    if (!holder.get("owner").is_text()) holder.set("owner", MegaLogic::DORMANT);
    if (!holder.get("strength").is_number()) holder.set("strength", strength);
    if (!holder.has("since")) holder.set("since", 0.0);
    return holder;
}


void hand_over(Record holder, const Text& to, double strength, double at) {
    holder.set("owner", to);
    holder.set("strength", strength);
    holder.set("since", at);
}


List lines_of(const Record& bonuses, const Text& reveal_key) {
    List lines;
    for (auto [name, value] : bonuses) {
        const Text label = tr(name == "reveal" ? reveal_key : "mega.bonus." + name);
        lines.append(fmt(label, is_count(name) ? value.whole() : nearest_whole(value.real() * 100)));
    }
    return lines;
}


Sky Sky::now(Catalogue& catalogue) {
    catalogue.get();
    const Record state = Sim::state();
    return {Sim::seed(), int64_t(Holdings::systems().size()), state.record("nexus").whole("throne_system", -1), catalogue.version(),
            state.record("galaxy").text("shape")};
}


double radius_of(const List& systems) {
    double radius = 1;
    const Vec2 start = GalaxyGen::pos_of(systems.at(0));
    for (Record system : systems)
        if (GalaxyGen::galaxy_of(system) == GalaxyGen::HOME_ID)
            radius = std::max(radius, double(GalaxyGen::pos_of(system).distance(start)));
    return radius;
}


void reveal(const Record& section, const Text& id) {
    List revealed = section.list("revealed");
    if (!revealed.has(id)) revealed.append(id);
}


List systems() {
    List known = Sim::state().record("galaxy").list("systems");
    return known.empty() ? GalaxyGen::ensure() : known;
}


void note(const Record& section, const Record& entry) {
    List log = section.list("log");
    log.append(entry);
    while (log.size() > LOG_MAX) log.erase(0);
}


std::vector<MegaLogic::Event> log_of(const Record& section, const Text& id, size_t limit) {
    std::vector<MegaLogic::Event> found;
    const List log = section.list("log");
    for (int64_t i = int64_t(log.size()) - 1; i >= 0 && found.size() < limit; --i)
        if (const Record entry = log.at(i); entry.text("id") == id)
            found.push_back({entry.text("kind"), entry.text("rival"), nearest_whole(100 * entry.real("chance")),
                             nearest_whole(100 * entry.real("losses"))});
    return found;
}


double chance_against(double strength) {
    if (strength <= 0) return BEST_CHANCE;
    const double ratio = MegaLogic::attack_power() / strength;
    return clamp(ratio * ratio / (ratio * ratio + 1), LEAST_CHANCE, BEST_CHANCE);
}


double seconds_of(double hours) {
    return clamp(hours * HOUR * ShopLogic::speed_factor(MegaLogic::ASSAULT_KIND), HOUR / 2, 6 * HOUR);
}


bool any_assault() { return !MegaLogic::active_assault().empty() || !NexusLogic::active_assault().empty(); }


Clock::Task assault_on(const char* kind, const Text& id) {
    for (Clock::Task task : Clock::tasks_of_kind(kind))
        if (task.payload().text("id") == id) return task;
    return {};
}


Text check_way_to(int64_t system) {
    if (GalaxyLogic::is_traveling()) return "traveling";
    if (GalaxyLogic::current_index() != system) return "wrong_system";
    return MegaLogic::attack_power() > 0 ? "" : "no_power";
}


Clock::Task launch(const Orders& assaults, const Orders::Work& work, Record section, Roll roll, double roll_override) {
    Record payload = work.payload;
    const Text id = payload.text("id");
    Record attempts = section.record("attempts");
    attempts.add(id, 1);
    payload.set("chance", chance_against(payload.real("target")));
    payload.set("power", MegaLogic::attack_power());
    payload.set("roll", roll_override >= 0 ? roll_override : roll(fmt("assault:%s:%d", id, attempts.whole(id))));

    Clock::Task task = assaults.begin(work, Record{{"task", 0}, {"payload", payload.copy()}}, {id});
    Sim::state_changed("mega");
    return task;
}


Outcome fight(const Record& section, const Record& payload, const Text& from) {
    const double chance = payload.real("chance", 0.5);
    const bool won = payload.real("roll", 1) < chance;
    const double losses = MegaLogic::losses_fraction(won, chance) * (ShopLogic::vessa_shield_active() ? 0.5 : 1);
    FleetLogic::apply_losses_fraction(losses);
    note(section, {{"t", Clock::base_seconds()}, {"id", payload.text("id")}, {"kind", won ? "win" : "lose"}, {"chance", chance},
                   {"losses", losses}, {"from", from}});
    return {won, nearest_whole(losses * 100)};
}


double defense_in(int64_t system) {
    double defense = MegaLogic::fleet_defense() * (1 + MegaLogic::citadel_bonus());
    for (Place colony : StationLogic::colonies_in(system)) defense += FactionLogic::colony_defense(colony) + COLONY_WALLS;
    return defense * (1 + MegaLogic::bonus("colony_defense"));
}


bool under_shield(int64_t system) { return ShopLogic::vessa_shield_active() && GalaxyLogic::current_index() == system; }


Text rival_of(double roll) {
    const List rivals = MegaLogic::rival_ids();
    const int64_t count = int64_t(rivals.size());
    return count > 0 ? rivals.at(to_whole(roll * double(count)) % count).text() : Text();
}


Text attacker_of(Roll roll, const Text& id, int64_t hour, double chance) {
    return roll(fmt("ca:%s:%d", id, hour)) < chance ? rival_of(roll(fmt("cr:%s:%d", id, hour))) : Text();
}


double counter_strength(Roll roll, const Text& id, int64_t hour, double strength) {
    return strength * (0.6 + 0.8 * roll(fmt("cs:%s:%d", id, hour)));
}

}
