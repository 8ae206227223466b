// Repairs: whatever slots are free work on their own, also while the game is closed.
#include "base/numbers.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetWork.h"
#include "rules/fleet/Roster.h"
#include "rules/research/ResearchLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"

#include <algorithm>

namespace FleetLogic {

namespace {

constexpr double COST_SHARE = 0.2, TIME_SHARE = 0.2, FORGE_COST = 0.5;
constexpr double MIN_RESEARCH = 0.25, MIN_SECONDS = 1;
constexpr double ROUNDING_SLACK = 0.0001;
constexpr double FORGE_SECONDS = 1200;
constexpr int64_t MAX_PICKS = 400;                     // in one run

double price_of(const Text& id) {
    double sum = 0;
    for (auto [resource, amount] : repair_cost(id)) sum += amount.real();
    return sum;
}

int64_t waiting_repair(const Text& id) { return std::max<int64_t>(damaged(id) - repairing_of(id), 0); }

List waiting_ids() {
    List ids;
    for (auto [id, n] : counts(DAMAGED))
        if (waiting_repair(id) > 0) ids.append(id);
    ids.sort([](const Value& a, const Value& b) { return a.view() < b.view(); });
    return ids;
}

bool keeps_rank() { return ResearchLogic::effect("vet_keep") > 0 || node_done("cyb_upload"); }

// The best crew comes out first, one rank lower unless research keeps them together.
void return_to_service(const Text& id) {
    if (damaged(id) <= 0) return;

    Ranks docked = ranks_damaged(id), all = ranks(id);
    for (size_t rank = 3; rank > 0; --rank) {
        if (docked[rank] == 0) continue;
        --docked[rank];
        if (!keeps_rank()) {
            --all[rank];
            ++all[rank - 1];
        }
        break;
    }
    Roster::set_veterans(OWNED, id, all);
    Roster::set_veterans(DAMAGED, id, docked);
    Roster::change(DAMAGED, id, -1);
    Roster::settle(id);
    Sim::log_event("log.repair_done");
    Sim::state_changed("fleet");
}

const Orders docks({REPAIR_KIND}, "fleet.repairs.#", [](const Orders::Done& done) {
    return_to_service(canonical(done.order.text()));
    auto_repair(done.task.real("ends_at", -1));
});

Clock::Task begin_repair(const Text& id, double seconds) { return docks.begin({REPAIR_KIND, seconds, {{"ship", id}}}, id); }

// The first in line, unless it cannot be paid: then all wait.
Text next_in_line() {
    for (Text id : auto_repair_order()) {
        Text code = check_repair(id);
        if (code == "none" || code == "unknown") continue;
        return code.empty() ? id : Text();
    }
    return {};
}

// Each slot goes on from the moment when it fell free. What would have been done by now is done at once.
int64_t fill_slots(double from) {
    double now = Clock::base_seconds();
    std::vector<double> free(size_t(std::max<int64_t>(repair_slots() - repairing(), 0)), from);
    int64_t picks = 0;
    for (; !free.empty() && picks < MAX_PICKS; ++picks) {
        Text id = next_in_line();
        if (id.empty() || !Sim::spend(repair_cost(id))) break;

        auto slot = std::min_element(free.begin(), free.end());
        double begin = *slot, seconds = repair_seconds(id);
        if (begin + seconds <= now) {
            *slot = begin + seconds;
            return_to_service(id);
            continue;
        }
        free.erase(slot);
        Clock::Task task = begin_repair(id, seconds);
        task.set("started_at", begin);
        task.set("ends_at", begin + seconds);
    }
    return picks;
}

}


Record repair_cost(const Text& id) {
    double share = COST_SHARE * (has_forge() ? FORGE_COST : 1);
    Record price;
    for (auto [resource, amount] : ship(id).cost)
        price.set(resource, std::ceil(amount.real() * share - ROUNDING_SLACK));
    return price;
}

int64_t repair_slots() {
    return 1 + node_done("eng_shipyard_auto") + VessaFleetLogic::count_type("vessa_forge");
}

double repair_seconds(const Text& id) {
    if (ship(id).empty()) return 0;

    double seconds = ship(id).build_seconds * TIME_SHARE * std::max(1 + ResearchLogic::effect("repair_time"), MIN_RESEARCH) /
                     std::max(VessaLogic::repair_mult(), 1.0) * speed_factor(REPAIR_KIND);
    return std::max(seconds, MIN_SECONDS);
}

Record repairs() { return section().record("repairs"); }

int64_t repairing() { return int64_t(repairs().size()); }

int64_t repairing_of(const Text& id) {
    int64_t n = 0;
    for (auto [task, ship] : repairs()) n += ship == canonical(id);
    return n;
}

Text check_repair(const Text& id) {
    if (ship(id).empty()) return "unknown";
    if (waiting_repair(id) == 0) return "none";
    if (repairing() >= repair_slots()) return "slots";
    return Sim::can_afford(repair_cost(id)) ? "" : "resources";
}

Clock::Task start_repair(const Text& id) {
    Clock::advance_to_now();                           // a repair that ends this moment may take the ship and the slot
    if (!check_repair(id).empty() || !Sim::spend(repair_cost(id))) return {};

    Clock::Task task = begin_repair(canonical(id), repair_seconds(id));
    Sim::state_changed("fleet");
    return task;
}

// Scouts first, then whoever is cheapest.
List auto_repair_order() {
    struct Waiting {
        bool peaceful;
        double price;
        Text id;
    };
    std::vector<Waiting> line;
    for (Text id : waiting_ids()) {
        const Role role = ship(id).role;
        line.push_back({role != Role::Scout && role != Role::Recon, price_of(id), id});
    }
    std::stable_sort(line.begin(), line.end(), [](const Waiting& a, const Waiting& b) {
        return a.peaceful != b.peaceful ? a.peaceful < b.peaceful : a.price < b.price;
    });

    List ids;
    for (const Waiting& ship : line) ids.append(ship.id);
    return ids;
}

int64_t auto_repair(double at) {
    static bool running = false;                       // starting a task can finish another and lead back here
    if (running || counts(DAMAGED).empty()) return 0;

    running = true;
    Clock::advance_to_now();
    double now = Clock::base_seconds();
    int64_t picks = fill_slots(at >= 0 && at <= now ? at : now);
    running = false;
    if (picks > 0) Sim::state_changed("fleet");
    return picks;
}

Text auto_repair_status(const Text& id) {
    if (waiting_repair(id) == 0) return {};

    int64_t free = repair_slots() - repairing();
    if (free <= 0) return "queue";
    if (!repair_missing(id).empty()) return "resources";
    return auto_repair_order().find(canonical(id)) < free ? "soon" : "queue";
}

Record repair_missing(const Text& id) {
    Record missing;
    for (auto [resource, amount] : repair_cost(id)) {
        double lack = amount.real() - Sim::get_resource(resource);
        if (lack > 0) missing.set(resource, lack);
    }
    return missing;
}

Clock::Task repair_task(const Text& id) { return next_done(repairs(), id); }

Clock::Task next_done(const Record& orders, const Text& id) {
    Clock::Task first;
    for (auto [key, ship] : orders) {
        Clock::Task task = Orders::task(key);
        if (!(ship == canonical(id)) || task.empty()) continue;
        if (first.empty() || task.real("ends_at") < first.real("ends_at")) first = task;
    }
    return first;
}


void repair_for_free(int64_t minutes) {
    Record fleet = section();
    List waiting = waiting_ids();
    if (!has_forge() || waiting.empty()) {
        if (fleet.real("repair_acc") > 0) fleet.set("repair_acc", 0.0);
        return;
    }

    double spent = fleet.real("repair_acc") + double(minutes) * 60;
    for (; spent >= FORGE_SECONDS && !waiting.empty(); spent -= FORGE_SECONDS) {
        return_to_service(waiting.at(0));
        waiting = waiting_ids();
    }
    fleet.set("repair_acc", waiting.empty() ? 0.0 : spent);
    Sim::state_changed("fleet");
}

}
