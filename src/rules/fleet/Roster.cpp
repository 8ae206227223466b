#include "rules/fleet/Roster.h"

#include <algorithm>

using namespace FleetLogic;

namespace Roster {

namespace {

Record lists(State of) { return section().record(of == DAMAGED ? "vet_dmg" : "vet"); }

Ranks at_most(const Ranks& ranks, int64_t ships) { return veterans_in(ranks) > ships ? apportion(ships, ranks) : ranks; }

}


void change(State state, const Text& id, int64_t by) {
    Record ships = counts(state);
    int64_t n = ships.whole(id) + by;
    if (n > 0) ships.set(id, n);
    else ships.erase(id);
}

Ranks veterans(State of, const Text& id) {
    List stored = lists(of).list(id);
    Ranks ranks = {};
    for (size_t i = 1; i < ranks.size(); ++i) ranks[i] = std::max<int64_t>(stored.at(int64_t(i) - 1).whole(), 0);
    return ranks;
}

void set_veterans(State of, const Text& id, const Ranks& ranks) {
    bool any = ranks[1] > 0 || ranks[2] > 0 || ranks[3] > 0;
    if (any) lists(of).set(id, List::of(ranks[1], ranks[2], ranks[3]));
    else lists(of).erase(id);
}

List order() {
    Record fleet = section(), ships = counts(), kept;
    List known;
    for (Text entry : fleet.list("order")) {
        const Text id = FleetLogic::canonical(entry);
        if (kept.whole(id) >= ships.whole(id)) continue;
        kept.add(id, 1);
        known.append(id);
    }

    std::vector<Text> unknown;                         // ships that nobody saw joining are the oldest
    for (auto [id, n] : ships)
        unknown.insert(unknown.end(), size_t(std::max<int64_t>(n.whole() - kept.whole(id), 0)), id);
    std::sort(unknown.begin(), unknown.end());

    List all;
    for (const Text& id : unknown) all.append(id);
    for (const Value& id : known) all.append(id);
    fleet.set("order", all);
    return all;
}

void join(const Text& id, int64_t n) {
    List all = order();
    change(OWNED, id, n);
    for (int64_t i = 0; i < n; ++i) all.append(id);
}

void settle(const Text& id) {
    int64_t owned = count(id);
    for (State state : {DAMAGED, AWAY, DISABLED})
        if (int64_t n = counts(state).whole(id); n > owned) change(state, id, owned - n);

    Ranks all = {}, hurt = {};                         // whoever never fights has no veterans
    if (owned > 0 && is_combat(id)) {
        all = at_most(veterans(OWNED, id), owned);
        hurt = veterans(DAMAGED, id);
        for (size_t i = 1; i < hurt.size(); ++i) hurt[i] = std::min(hurt[i], all[i]);
    }
    set_veterans(OWNED, id, all);
    set_veterans(DAMAGED, id, at_most(hurt, damaged(id)));
}

}
