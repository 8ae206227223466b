#include "rules/fleet/Roster.h"

#include <algorithm>

using FleetLogic::Ranks;

namespace Roster {

namespace {

int64_t veterans(const Ranks& ranks) { return ranks[1] + ranks[2] + ranks[3]; }

Ranks at_most(const Ranks& ranks, int64_t ships) {
    return veterans(ranks) > ships ? FleetLogic::apportion(ships, ranks) : ranks;
}

}


void change(Record counts, const Text& id, int64_t by) {
    int64_t n = counts.whole(id) + by;
    if (n > 0) counts.set(id, n);
    else counts.erase(id);
}

Ranks veterans_in(const Record& lists, const Text& id) {
    List stored = lists.list(id);
    Ranks ranks = {};
    for (size_t i = 1; i < ranks.size(); ++i) ranks[i] = std::max<int64_t>(stored.at(int64_t(i) - 1).whole(), 0);
    return ranks;
}

void set_veterans(Record lists, const Text& id, const Ranks& ranks) {
    bool any = ranks[1] > 0 || ranks[2] > 0 || ranks[3] > 0;
    if (any) lists.set(id, List::of(ranks[1], ranks[2], ranks[3]));
    else lists.erase(id);
}

List order() {
    Record fleet = FleetLogic::section(), ships = fleet.record("ships"), kept;
    List known;
    for (const Value& entry : fleet.list("order")) {
        Text id = FleetLogic::canonical(entry);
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
    change(FleetLogic::section().record("ships"), id, n);
    for (int64_t i = 0; i < n; ++i) all.append(id);
}

void settle(const Text& id) {
    Record fleet = FleetLogic::section(), ranks = fleet.record("vet"), docked = fleet.record("vet_dmg");
    int64_t owned = fleet.record("ships").whole(id);
    for (const char* state : {"damaged", "away", "disabled"}) {
        Record counts = fleet.record(state);
        if (counts.whole(id) > owned) change(counts, id, owned - counts.whole(id));
    }
    if (owned <= 0 || !FleetLogic::ship(id).fights()) {
        ranks.erase(id);
        docked.erase(id);
        return;
    }

    Ranks all = at_most(veterans_in(ranks, id), owned), hurt = veterans_in(docked, id);
    for (size_t i = 1; i < hurt.size(); ++i) hurt[i] = std::min(hurt[i], all[i]);
    set_veterans(ranks, id, all);
    set_veterans(docked, id, at_most(hurt, fleet.record("damaged").whole(id)));
}

}
