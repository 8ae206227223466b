// How many ships there are in which state, who of them are veterans, and who falls first.
#include "base/numbers.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/Roster.h"
#include "rules/research/ResearchLogic.h"
#include "rules/stats/StatsLogic.h"
#include "rules/vessa/VessaLogic.h"

#include <algorithm>

namespace FleetLogic {

namespace {

constexpr int64_t CP_BASE = 20, CP_PER_VESSA_LEVEL = 10;

int64_t held(State state, const Text& id) { return counts(state).whole(canonical(id)); }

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

// Never below 0.
Ranks minus(Ranks ranks, const Ranks& lost) {
    for (size_t i = 0; i < ranks.size(); ++i) ranks[i] = std::max<int64_t>(ranks[i] - lost[i], 0);
    return ranks;
}

void lose_ranks(State of, const Text& id, const Ranks& lost) {
    Roster::set_veterans(of, id, minus(Roster::veterans(of, id), lost));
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

    Roster::change(DISABLED, id, -source.disabled);
    Roster::change(DAMAGED, id, -source.damaged);
    Roster::change(AWAY, id, -source.away);
    Roster::change(OWNED, id, -n);
    lose_ranks(OWNED, id, lost);
    lose_ranks(DAMAGED, id, from_dock);
    lose_from_order(section().list("order"), id, n);
    Roster::settle(id);
}

}


int64_t count(const Text& id) { return held(OWNED, id); }

int64_t damaged(const Text& id) { return held(DAMAGED, id); }

int64_t away(const Text& id) { return held(AWAY, id); }

int64_t disabled(const Text& id) { return held(DISABLED, id); }

static int64_t ready_in(const Record& fleet, const Text& id) {
    int64_t ready = fleet.record("ships").whole(id);
    for (State state : {DAMAGED, AWAY, DISABLED}) ready -= fleet.record(word_of(state)).whole(id);
    return std::max<int64_t>(ready, 0);
}

int64_t active(const Text& id) { return ready_in(section(), canonical(id)); }

Record counts(State state) { return section().record(word_of(state)); }

int64_t total_of(State state) {
    int64_t total = 0;
    for (auto [id, n] : counts(state)) total += n.whole();
    return total;
}

Record pending() { return section().record("pending"); }

int64_t pending_count(const Text& id) {
    int64_t n = 0;
    for (auto [task, ordered] : pending()) n += ordered == canonical(id);
    return n;
}

Record player_fleet() {
    const Record fleet = section();
    Record ready;
    for (auto [id, n] : fleet.record("ships"))
        if (int64_t at_hand = ready_in(fleet, id)) ready.set(id, at_hand);
    return ready;
}

Record strike_group(double share) {
    Record group;
    for (const Ship& ship : ships())
        if (const int64_t n = ship.is_warship() ? to_whole(double(active(ship.id)) * share) : 0; n > 0) group.set(ship.id, n);
    return group;
}

Record still_active(const Record& group) {
    Record ready;
    for (auto [id, n] : group)
        if (const int64_t left = std::min(n.whole(), active(id)); left > 0) ready.set(id, left);
    return ready;
}


int64_t cp_used() {
    int64_t used = 0;
    for (auto [id, n] : counts()) used += ship(id).cp * n.whole();
    for (auto [task, id] : pending()) used += ship(id).cp;
    return used;
}

int64_t cp_max() {
    int64_t level = clamp<int64_t>(VessaLogic::vessa_level(), 1, 5);
    return CP_BASE + CP_PER_VESSA_LEVEL * level + nearest_whole(VessaLogic::fleet_cp_bonus()) +
           nearest_whole(ResearchLogic::effect("cp_bonus"));
}

int64_t cp_free() { return cp_max() - cp_used(); }


int64_t veterans_in(const Ranks& ranks) { return ranks[1] + ranks[2] + ranks[3]; }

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

static Ranks ranks_in(State of, const Text& id) {
    Roster::settle(id);
    Ranks ranks = Roster::veterans(of, id);
    ranks[0] = std::max<int64_t>(held(of, id) - veterans_in(ranks), 0);
    return ranks;
}

Ranks ranks(const Text& id) { return ranks_in(OWNED, canonical(id)); }

Ranks ranks_damaged(const Text& id) { return ranks_in(DAMAGED, canonical(id)); }

// Ships away have no record of their ranks: veterans that are not in the dock count as being here.
Ranks ranks_active(const Text& id) {
    int64_t ships = active(id);
    Ranks here = minus(ranks(id), ranks_damaged(id));
    here[0] = 0;
    if (veterans_in(here) > ships) here = apportion(ships, here);
    here[0] = ships - veterans_in(here);
    return here;
}

void promote(const Record& promotions) {
    for (auto [named, risen] : promotions) {
        const Text id = canonical(named);
        List up = risen.list();
        Ranks ranks = Roster::veterans(OWNED, id);
        for (int64_t i = 0; i < 3; ++i) {
            int64_t n = std::max<int64_t>(up.at(i).whole(), 0);
            ranks[size_t(i)] -= n;
            ranks[size_t(i) + 1] += n;
        }
        Roster::set_veterans(OWNED, id, ranks);
        Roster::settle(id);
    }
    Sim::state_changed("fleet");
}

Ranks vet_summary() {
    Ranks all = {};
    for (auto [id, n] : counts())
        if (is_combat(id)) all = all + ranks(id);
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
    for (auto [named, loss] : losses) {
        const Text id = canonical(named);
        int64_t n = std::min(loss.whole(), count(id));
        if (n <= 0) continue;

        remove(id, n, from_away, rank4(rank_hits.get(id)));
        lost += n;
    }
    StatsLogic::note(StatsLogic::Counter::ShipsLost, lost);
    Sim::state_changed("fleet");
}

Record apply_losses_fraction(double f) {
    f = clamp(f, 0.0, 1.0);
    if (f == 0 || !Sim::started()) return {};

    Record at_hand = strike_group(), losses;
    int64_t ships = 0;
    for (auto [id, n] : at_hand) ships += n.whole();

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

void keep_scouts(int64_t most) {
    int64_t gone = -most;
    for (const Ship& scout : ships_of(Role::Scout)) gone += count(scout.id);
    if (gone <= 0) return;

    Roster::order();
    for (const Ship& scout : ships_of(Role::Scout)) {
        const int64_t n = std::min(gone, count(scout.id));
        remove(scout.id, n, false, {});
        gone -= n;
    }
    Sim::state_changed("fleet");
}

void damage_ships(const Record& hits, bool from_away, const Record& rank_hits) {
    for (auto [named, hit] : hits) {
        const Text id = canonical(named);
        int64_t n = std::min(hit.whole(), from_away ? away(id) : active(id));
        if (n <= 0) continue;

        std::optional<Ranks> known = rank4(rank_hits.get(id));
        Ranks hurt = known ? *known : apportion(n, from_away ? ranks(id) : ranks_active(id));
        if (from_away) Roster::change(AWAY, id, -n);
        Roster::change(DAMAGED, id, n);
        Roster::set_veterans(DAMAGED, id, Roster::veterans(DAMAGED, id) + hurt);
        Roster::settle(id);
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

    for (auto [id, n] : wanted) Roster::change(AWAY, id, n.whole());
    Sim::state_changed("fleet");
    return true;
}

// Whoever was switched off on the way, for lack of energy, still fights there. The next upkeep sees who stays on.
void return_away(const Record& group) {
    for (auto [named, n] : group) {
        const Text id = canonical(named);
        const int64_t back = clamp<int64_t>(n.whole(), 0, away(id));
        Roster::change(AWAY, id, -back);
        const int64_t others = std::max<int64_t>(count(id) - damaged(id) - away(id) - back, 0);
        Roster::change(DISABLED, id, std::min<int64_t>(others - disabled(id), 0));
    }
    Sim::state_changed("fleet");
}

}
