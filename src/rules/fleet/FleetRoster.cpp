// How many ships there are in which state, who of them are veterans, and who falls first.
#include "base/numbers.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/Roster.h"
#include "rules/stats/StatsLogic.h"
#include "rules/vessa/VessaLogic.h"

#include <algorithm>

namespace FleetLogic {

namespace {

constexpr int64_t CP_BASE = 20, CP_PER_VESSA_LEVEL = 10;

int64_t held(const char* state, const Text& id) { return section().record(state).whole(canonical(id)); }

int64_t veterans(const Ranks& ranks) { return ranks[1] + ranks[2] + ranks[3]; }

Ranks operator+(Ranks a, const Ranks& b) {
    for (size_t i = 0; i < a.size(); ++i) a[i] += b[i];
    return a;
}

// Where the ships of one loss are taken from.
struct Source {
    int64_t active = 0, disabled = 0, damaged = 0, away = 0;
};

Source find_source(const Text& id, int64_t n, bool from_away) {
    if (from_away) return {.away = std::min(n, away(id))};

    Source source;
    for (auto [taken, available] : {std::pair{&source.active, active(id)}, {&source.disabled, disabled(id)},
                                    {&source.damaged, damaged(id)}, {&source.away, away(id)}}) {
        *taken = std::min(n, available);
        n -= *taken;
    }
    return source;
}

void lose_ranks(Record lists, const Text& id, const Ranks& lost) {
    Ranks left = Roster::veterans_in(lists, id);
    for (size_t i = 1; i < left.size(); ++i) left[i] = std::max<int64_t>(left[i] - lost[i], 0);
    Roster::set_veterans(lists, id, left);
}

void lose_from_order(List order, const Text& id, int64_t n) {
    for (int64_t i = int64_t(order.size()) - 1; i >= 0 && n > 0; --i) {
        if (!(order.at(i) == id)) continue;
        order.erase(i);
        --n;
    }
}

// Losses without known ranks hit every rank alike.
void remove(const Text& id, int64_t n, bool from_away, const std::optional<Ranks>& known_ranks) {
    Source source = find_source(id, n, from_away);
    Ranks from_dock = {}, lost = {};
    if (known_ranks) {
        lost = *known_ranks;
    } else {
        from_dock = apportion(source.damaged, ranks_damaged(id));
        lost = from_dock + apportion(source.active, ranks_active(id)) +
               apportion(n - source.active - source.damaged, ranks(id));
    }

    Record fleet = section();
    Roster::change(fleet.record("disabled"), id, -source.disabled);
    Roster::change(fleet.record("damaged"), id, -source.damaged);
    Roster::change(fleet.record("away"), id, -source.away);
    Roster::change(fleet.record("ships"), id, -n);
    lose_ranks(fleet.record("vet"), id, lost);
    lose_ranks(fleet.record("vet_dmg"), id, from_dock);
    lose_from_order(fleet.list("order"), id, n);
    Roster::settle(id);
}

}


int64_t count(const Text& id) { return held("ships", id); }

int64_t damaged(const Text& id) { return held("damaged", id); }

int64_t away(const Text& id) { return held("away", id); }

int64_t disabled(const Text& id) { return held("disabled", id); }

int64_t active(const Text& id) {
    Record fleet = section();
    Text now = canonical(id);
    int64_t absent = fleet.record("damaged").whole(now) + fleet.record("away").whole(now) +
                     fleet.record("disabled").whole(now);
    return std::max<int64_t>(fleet.record("ships").whole(now) - absent, 0);
}

int64_t total_of(const Text& field) {
    int64_t total = 0;
    for (auto [id, n] : section().record(field)) total += n.whole();
    return total;
}

int64_t pending_count(const Text& id) {
    int64_t n = 0;
    for (auto [task, ordered] : section().record("pending")) n += ordered == canonical(id);
    return n;
}

Record player_fleet() {
    Record ready;
    for (auto [id, n] : section().record("ships"))
        if (int64_t at_hand = active(id)) ready.set(id, at_hand);
    return ready;
}


int64_t cp_used() {
    int64_t used = 0;
    for (auto [id, n] : section().record("ships")) used += ship(id).cp * n.whole();
    for (auto [task, id] : section().record("pending")) used += ship(id).cp;
    return used;
}

int64_t cp_max() {
    int64_t level = clamp<int64_t>(VessaLogic::vessa_level(), 1, 5);
    return CP_BASE + CP_PER_VESSA_LEVEL * level + nearest_whole(VessaLogic::fleet_cp_bonus()) +
           nearest_whole(effect("cp_bonus"));
}

int64_t cp_free() { return cp_max() - cp_used(); }


double avg_rank_bonus(const Ranks& ranks) {
    double bonus = 0;
    int64_t ships = 0;
    for (size_t rank = 0; rank < ranks.size(); ++rank) {
        bonus += double(ranks[rank]) * RANK_BONUS[rank];
        ships += ranks[rank];
    }
    return ships == 0 ? 0 : bonus / double(ships);
}

Ranks apportion(int64_t total, const Ranks& weights) {
    Ranks share = {}, rest = {};
    int64_t sum = 0;
    for (int64_t weight : weights) sum += std::max<int64_t>(weight, 0);
    if (total <= 0 || sum <= 0) return share;

    int64_t left = total;
    for (size_t i = 0; i < weights.size(); ++i) {
        int64_t exact = total * std::max<int64_t>(weights[i], 0);
        share[i] = exact / sum;
        rest[i] = exact % sum;
        left -= share[i];
    }
    for (; left > 0; --left) {
        size_t most = size_t(std::max_element(rest.begin(), rest.end()) - rest.begin());
        ++share[most];
        rest[most] = -1;
    }
    return share;
}

std::optional<Ranks> rank4(const Value& list) {
    List counts = list.list();
    if (counts.size() != 4) return {};

    Ranks ranks;
    for (size_t i = 0; i < ranks.size(); ++i) ranks[i] = std::max<int64_t>(counts.at(int64_t(i)).whole(), 0);
    return ranks;
}

List rank_list(const Ranks& ranks) { return List::of(ranks[0], ranks[1], ranks[2], ranks[3]); }

Ranks ranks(const Text& id) {
    Text now = canonical(id);
    Roster::settle(now);
    Ranks ranks = Roster::veterans_in(section().record("vet"), now);
    ranks[0] = std::max<int64_t>(count(now) - veterans(ranks), 0);
    return ranks;
}

Ranks ranks_damaged(const Text& id) {
    Text now = canonical(id);
    Roster::settle(now);
    Ranks ranks = Roster::veterans_in(section().record("vet_dmg"), now);
    ranks[0] = std::max<int64_t>(damaged(now) - veterans(ranks), 0);
    return ranks;
}

// Ships away have no record of their ranks: veterans that are not in the dock count as being here.
Ranks ranks_active(const Text& id) {
    int64_t ships = active(id);
    Ranks all = ranks(id), docked = ranks_damaged(id), here = {};
    for (size_t i = 1; i < here.size(); ++i) here[i] = std::max<int64_t>(all[i] - docked[i], 0);
    if (veterans(here) > ships) here = apportion(ships, here);
    here[0] = ships - veterans(here);
    return here;
}

void promote(const Record& promotions) {
    for (auto [id, risen] : promotions) {
        Text now = canonical(id);
        Record lists = section().record("vet");
        List up = risen.list();
        Ranks ranks = Roster::veterans_in(lists, now);
        for (int64_t i = 0; i < 3; ++i) {
            int64_t n = std::max<int64_t>(up.at(i).whole(), 0);
            ranks[size_t(i)] -= n;
            ranks[size_t(i) + 1] += n;
        }
        Roster::set_veterans(lists, now, ranks);
        Roster::settle(now);
    }
    Sim::state_changed("fleet");
}

Ranks crews() {
    Ranks all = {};
    for (auto [id, n] : section().record("ships"))
        if (ship(id).fights()) all = all + ranks(id);
    return all;
}


void add_ships(const Text& id, int64_t n) {
    if (n <= 0 || ship(id).empty()) return;

    Roster::join(canonical(id), n);
    Sim::state_changed("fleet");
}

void remove_ships(const Record& losses, bool from_away, const Record& rank_hits) {
    Roster::order();
    int64_t lost = 0;
    for (auto [id, loss] : losses) {
        Text now = canonical(id);
        int64_t n = std::min(loss.whole(), count(now));
        if (n <= 0) continue;

        remove(now, n, from_away, rank4(rank_hits.get(now)));
        lost += n;
    }
    StatsLogic::note(StatsLogic::Counter::ShipsLost, lost);
    Sim::state_changed("fleet");
}

Record apply_losses_fraction(double f) {
    f = clamp(f, 0.0, 1.0);
    if (f == 0 || !Sim::started()) return {};

    Record at_hand, losses;
    int64_t ships = 0;
    for (auto [id, n] : player_fleet()) {
        if (!ship(id).is_warship()) continue;
        at_hand.set(id, n);
        ships += n.whole();
    }

    int64_t left = nearest_whole(double(ships) * f);
    List order = Roster::order();
    for (int64_t i = int64_t(order.size()) - 1; i >= 0 && left > 0; --i) {
        Text id = order.at(i);
        if (losses.whole(id) >= at_hand.whole(id)) continue;
        losses.add(id, 1);
        --left;
    }
    if (!losses.empty()) remove_ships(losses);
    return losses;
}

void damage_ships(const Record& hits, bool from_away, const Record& rank_hits) {
    for (auto [id, hit] : hits) {
        Text now = canonical(id);
        int64_t n = std::min(hit.whole(), from_away ? away(now) : active(now));
        if (n <= 0) continue;

        std::optional<Ranks> known = rank4(rank_hits.get(now));
        Ranks hurt = known ? *known : apportion(n, from_away ? ranks(now) : ranks_active(now));
        Record fleet = section(), docked = fleet.record("vet_dmg");
        if (from_away) Roster::change(fleet.record("away"), now, -n);
        Roster::change(fleet.record("damaged"), now, n);
        Roster::set_veterans(docked, now, Roster::veterans_in(docked, now) + hurt);
        Roster::settle(now);
    }
    Sim::state_changed("fleet");
}

bool send_away(const Record& group) {
    Record wanted;
    for (auto [id, n] : group) {
        if (n.whole() <= 0) return false;
        wanted.add(canonical(id), n.whole());
    }
    for (auto [id, n] : wanted)
        if (n.whole() > active(id)) return false;

    for (auto [id, n] : wanted) Roster::change(section().record("away"), id, n.whole());
    Sim::state_changed("fleet");
    return true;
}

void return_away(const Record& group) {
    for (auto [id, n] : group) {
        Text now = canonical(id);
        Roster::change(section().record("away"), now, -clamp<int64_t>(n.whole(), 0, away(now)));
    }
    Sim::state_changed("fleet");
}

}
