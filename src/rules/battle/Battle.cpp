/*
 * Musters two records of ships into armies of stacks, fights them in rounds of volleys, and
 * settles what became of each ship. fight() boils the armies down to pools of hull and shield,
 * play() wears these down, decide() reads the winner from what is left, and fate_of() splits the
 * losses into towed and destroyed. Stacks, pools and fates share one index, so an army must keep
 * its order until loot_of() and sum_of() are done with its fates. One generator, seeded from the
 * seed and the kind, feeds rolls and towing alike, so an added or moved draw changes every later
 * one.
 */
#include "rules/battle/Battle.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/research/ResearchLogic.h"

#include <algorithm>

namespace Battle {

namespace {

using FleetLogic::Ranks;

constexpr size_t MAX_ROUNDS = 8;
constexpr double LOWEST_ROLL = 0.85, HIGHEST_ROLL = 1.15;
constexpr double SPOT_BONUS = 0.1;
constexpr size_t SPOT_ROUNDS = 2;
constexpr double SALVAGE = 0.2;                        // of what a ship cost, for the winner
constexpr double FOREIGN_WRECK = 0.5;                  // of the loot of foreign ships, left as debris
constexpr double FOREIGN_METAL = 0.3;                  // per point of hull, when their loot is unknown
constexpr double MAX_SHIELD = 0.4, MAX_RETREAT = 0.95;
constexpr double TOWED_ON_WIN = 0.6, TOWED_ON_DRAW = 0.45, TOWED_ON_LOSS = 0.25;
constexpr double PROMOTE_MIN_POWER = 0.2, PROMOTE_SHARE = 0.25;
constexpr double SIEGE_BROKEN = 0.25, CLEAR_MARGIN = 0.1;
constexpr double SHARE_STEP = 0.0001, ALIVE_SLACK = 0.000001;

// Shooters by row, targets by column: heavy, agile, lance, light, others.
constexpr double SPACE_COUNTER[5][5] = {
    {1, 0.75, 1.5, 1.25, 1}, {1.5, 1, 0.75, 1, 1}, {0.75, 1.5, 1, 1, 1}, {1, 1, 1, 1, 1}, {1, 1, 1, 1, 1}};
constexpr double SIEGE_COUNTER[5][5] = {
    {1, 1, 1, 1.2, 1}, {0.75, 1, 1, 1, 1}, {1, 1, 1, 1, 1}, {1, 1, 1, 1, 1}, {1, 1, 1, 1, 1}};
constexpr double HOLDING_HEAVY_AGAINST_AGILE = 1.3;    // the only one that counts for defenders of a siege

constexpr double TAUNT[5] = {1.5, 0.8, 1, 0.5, 1};     // heavy ships draw fire, light ones are hard to single out


// --- armies

Load load_of(const Record& amounts, double share) {
    // Entries of zero are left out, so a load that holds nothing but zeros counts as empty, which
    // foreign() relies on for its fallback.
    Load load;
    for (auto [id, amount] : amounts)
        if (amount.real() != 0) load.push_back({id, amount.real() * share});
    return load;
}

// Ships described in full by the record itself. They keep fights and in_catalogue at false, so
// knocked out ones are destroyed, not towed, and no rank lists are made for them. Hull of at least
// 1 keeps toughness above zero, by which alive() divides, as long as def is not negative.
Stack foreign(const Text& key, const Record& given) {
    Stack stack{.key = key, .n = given.whole("n", 1), .atk = given.real("atk"), .siege = given.real("siege"),
                .def = given.real("def"), .hull = std::max(given.real("hull", 10), 1.0),
                .shield = std::max(given.real("shield"), 0.0), .line = named(given.text("line", "light"), OTHER)};
    stack.loot = load_of(given.record("loot"), 1);
    // With a hull of 100 and no loot given, a ship is worth 30 metal to the winner and leaves 15
    // as debris.
    if (stack.loot.empty()) stack.loot = {{"metal", FOREIGN_METAL * stack.hull}};
    for (const Goods& goods : stack.loot) stack.wreck.push_back({goods.id, goods.amount * FOREIGN_WRECK});
    return stack;
}

// Veterans among the ships, scaled to as many as fight here.
std::optional<Ranks> ranks_of(const Text& id, int64_t n, const Record& known) {
    std::optional<Ranks> ranks = FleetLogic::rank4(known.get(id));
    if (!ranks || !FleetLogic::ship(id).fights()) return {};

    // The known ranks may count more or fewer ships than fight here, so they are scaled to n.
    // Ranks that add up to zero give no proportions to scale by and count as unknown.
    int64_t counted = (*ranks)[0] + (*ranks)[1] + (*ranks)[2] + (*ranks)[3];
    if (counted == n) return ranks;
    return counted > 0 ? std::optional(FleetLogic::apportion(n, *ranks)) : std::nullopt;
}

// Hull comes before shield, because the shield is a share of the raised hull: 100 hull with a
// bonus of 0.2 and veterans at 1.1 makes 132, and a shield term of 0.5, cut to 0.4, makes 52.8.
// Defence is not raised.
void strengthen(Stack& stack, const Terms& terms) {
    double veterans = 1 + (stack.ranks ? FleetLogic::avg_rank_bonus(*stack.ranks) : 0);
    double attack = (1 + terms.atk) * veterans;
    stack.atk *= attack;
    stack.siege *= attack;
    stack.hull = std::max(stack.hull * (1 + terms.hull) * veterans, 1.0);
    stack.shield = stack.hull * clamp(terms.shield, 0.0, MAX_SHIELD);
}

// The research effect is read here and not from the terms, so it counts for catalogue ships of
// both sides. A negative effect cannot push the share below its base.
Load wreck_of(const Record& cost) {
    double share = FleetLogic::DEBRIS_RES_SHARE + std::max(ResearchLogic::effect("debris_share"), 0.0);
    Record metals;
    for (const char* id : FleetLogic::DEBRIS_RES_KEYS)
        if (cost.has(id)) metals.set(id, cost.get(id));
    return load_of(metals, share);
}

// An unknown key gives a stack with n at 0, which muster() drops. The stack keeps the key it was
// given, while ranks are looked up under the id of the ship.
Stack own(const Text& key, int64_t n, const Terms& terms) {
    const FleetLogic::Ship& ship = FleetLogic::ship(key);
    if (ship.empty()) return {};

    using enum FleetLogic::Role;
    Stack stack{.key = key, .n = n, .atk = ship.atk, .siege = ship.siege, .def = ship.def, .hull = std::max(ship.hull, 1.0),
                .line = ship.line, .in_catalogue = true};
    stack.fights = ship.fights();
    stack.always_towed = ship.role == Vessa || ship.role == Devourer;
    stack.spots = ship.role == Scout || ship.role == Recon;
    stack.loot = load_of(ship.cost, SALVAGE);
    stack.wreck = wreck_of(ship.cost);
    stack.wreck_materials = load_of(ship.materials, FleetLogic::DEBRIS_MAT_SHARE);
    stack.ranks = ranks_of(ship.id, n, terms.ranks);
    strengthen(stack, terms);
    return stack;
}


// --- rounds

// What is left of a stack while the battle lasts.
struct Pool {
    // Hull and shield are totals of the whole stack, toughness and fire are those of one ship.
    // Hull already holds the cover from defence.
    double hull, shield, toughness, fire, taunt;
    int64_t n;
    Line line;

    int64_t alive() const {
        // A damaged ship still counts and shoots as a whole one: 250 hull at a toughness of 100 is
        // 3 ships. The slack keeps a rounding error such as 3.0000000001 from becoming a fourth.
        return clamp(to_whole(std::ceil(hull / toughness - ALIVE_SLACK)), int64_t(0), n);
    }
};

struct Force {
    std::vector<Pool> pools;
    double hull_max = 0, shield_max = 0, absorbed = 0;

    Force(const Army& army, Kind kind, Side side) {
        pools.reserve(army.size());
        for (const Stack& stack : army) {
            double tough = toughness(stack, kind, side), n = double(stack.n);
            pools.push_back(
                {n * tough, n * stack.shield, tough, Battle::fire(stack, kind, side), TAUNT[stack.line], stack.n, stack.line});
            hull_max += n * tough;
            shield_max += n * stack.shield;
        }
    }

    double hull() const { return sum(&Pool::hull); }
    double shield() const { return sum(&Pool::shield); }

    double share_left() const {
        // Shields count here, unlike in withdraws(), which looks at hull alone. An empty army has
        // 0 left.
        double whole = hull_max + shield_max;
        return whole > 0 ? snapped((hull() + shield()) / whole, SHARE_STEP) : 0;
    }

private:
    double sum(double Pool::*what) const {
        double total = 0;
        for (const Pool& pool : pools) total += pool.*what;
        return total;
    }
};

using Volley = std::vector<double>;                    // damage to each stack of the other side

// Fire spreads over the targets by size and by how much they draw it.
Volley aim(const Force& shooters, const Force& targets, Kind kind, Side side, double roll) {
    Volley damage(targets.pools.size(), 0);
    double weight = 0;
    // Weights use what is left now, so a stack shot to pieces draws no more fire. Of two stacks
    // equal in size, a heavy one at 1.5 takes three quarters and a light one at 0.5 takes one
    // quarter.
    for (const Pool& target : targets.pools) weight += (target.hull + target.shield) * target.taunt;
    if (weight <= 0) return damage;

    std::array<double, 5> by_line = {};
    // Fire is summed by line first, since the counter depends on nothing else about the shooter.
    for (const Pool& shooter : shooters.pools) by_line[shooter.line] += double(shooter.alive()) * shooter.fire;
    for (size_t i = 0; i < damage.size(); ++i) {
        const Pool& target = targets.pools[i];
        double hits = 0;
        for (int line = HEAVY; line <= OTHER; ++line)
            hits += by_line[size_t(line)] * counter(kind, side, Line(line), target.line);
        damage[i] = hits * (target.hull + target.shield) * target.taunt / weight * roll;
    }
    return damage;
}

// Shields stop damage before hull does and do not recover between rounds. Damage beyond the hull
// of a stack is not passed on to others, yet it still counts as dealt.
void take(Force& targets, const Volley& damage, Exchange& shooter) {
    for (size_t i = 0; i < damage.size(); ++i) {
        Pool& target = targets.pools[i];
        double stopped = std::min(damage[i], target.shield);
        target.shield -= stopped;
        target.hull = std::max(target.hull - (damage[i] - stopped), 0.0);
        if (target.hull == 0) target.shield = 0;
        shooter.dealt += damage[i];
        shooter.absorbed += stopped;
    }
    // Added once, after the loop, from the sum of this volley. That works because exchange() hands
    // in a fresh Exchange each round; a reused one would be counted twice.
    targets.absorbed += shooter.absorbed;
}

using Forces = std::array<Force, 2>;
using Rolls = std::array<double, 2>;

std::array<Exchange, 2> exchange(Forces& forces, Kind kind, const Rolls& rolls, Side first) {
    std::array<Exchange, 2> round;
    auto volley = [&](Side side) { return aim(forces[side], forces[foe_of(side)], kind, side, rolls[side]); };
    auto hit = [&](Side side, const Volley& damage) { take(forces[foe_of(side)], damage, round[side]); };
    if (first != NOBODY) {                             // whoever falls in the first volley does not answer
        hit(first, volley(first));
        hit(foe_of(first), volley(foe_of(first)));
    } else {
        // Both volleys are worked out before either lands, so ships lost in this round still
        // shoot. Hitting in between would give the attacker a first strike every time.
        Volley attack = volley(ATTACKER), defence = volley(DEFENDER);
        hit(ATTACKER, attack);
        hit(DEFENDER, defence);
    }
    for (Side side : {ATTACKER, DEFENDER}) {
        round[side].hull = forces[side].hull();
        round[side].shield = forces[side].shield();
    }
    return round;
}

// Asked after each round, for the player's side only. With a retreat of 0.5 it leaves at 499 of
// 1000 hull, but not at 500. Once either side has no hull left, the battle is already decided and
// nobody withdraws.
bool withdraws(const Forces& forces, const Terms& terms) {
    if (terms.retreat <= 0 || terms.player == NOBODY) return false;

    const Force& own = forces[terms.player];
    bool both_stand = own.hull() > 0 && forces[foe_of(terms.player)].hull() > 0;
    return both_stand && own.hull() / own.hull_max < std::min(terms.retreat, MAX_RETREAT);
}

void play(Forces& forces, const Terms& terms, Random& random, Outcome& outcome) {
    for (size_t n = 0; n < MAX_ROUNDS; ++n) {
        if (forces[ATTACKER].hull() <= 0 || forces[DEFENDER].hull() <= 0) return;

        Rolls rolls;
        // Both rolls are drawn in every round, attacker first. With spotters, the best roll of the
        // first two rounds is 1.15 * 1.1 = 1.265.
        for (Side side : {ATTACKER, DEFENDER}) {
            rolls[side] = random.real(LOWEST_ROLL, HIGHEST_ROLL);
            if (n < SPOT_ROUNDS && outcome.spotters[side]) rolls[side] *= 1 + SPOT_BONUS;
        }
        outcome.rounds.push_back(exchange(forces, terms.kind, rolls, n == 0 ? terms.first_strike : NOBODY));
        if (!withdraws(forces, terms)) continue;

        outcome.retreat = terms.player;
        return;
    }
}

// Needs share_left in the outcome to be filled in. A side without hull loses before a retreat is
// looked at, and if both fell, nobody wins.
Side decide(const Forces& forces, const Outcome& outcome, Kind kind) {
    bool attackers = forces[ATTACKER].hull() > 0, defenders = forces[DEFENDER].hull() > 0;
    if (!attackers || !defenders) return attackers ? ATTACKER : defenders ? DEFENDER : NOBODY;
    if (outcome.retreat != NOBODY) return NOBODY;

    auto [attack, defence] = outcome.share_left;
    // A siege that is not clearly won is held: the attacker needs the defence below a quarter and
    // more left than it has. In space, 0.55 against 0.47 is a draw and 0.6 against 0.4 a win.
    if (kind == Kind::Siege) return defence < SIEGE_BROKEN && attack > defence ? ATTACKER : DEFENDER;
    if (std::fabs(attack - defence) <= CLEAR_MARGIN) return NOBODY;
    return attack > defence ? ATTACKER : DEFENDER;
}


// --- what became of the ships

double towed_share(Side side, Side winner) {
    return winner == NOBODY ? TOWED_ON_DRAW : winner == side ? TOWED_ON_WIN : TOWED_ON_LOSS;
}

Ranks minus(Ranks a, const Ranks& b) {
    for (size_t i = 0; i < a.size(); ++i) a[i] = std::max<int64_t>(a[i] - b[i], 0);
    return a;
}

// Splits a stack so that left, towed and destroyed add up to n. The share is that of the side,
// from towed_share().
Fate fate_of(const Stack& stack, const Pool& pool, double share, Random& random) {
    Fate fate{.left = pool.alive()};
    fate.knocked_out = stack.n - fate.left;
    if (fate.knocked_out == 0) return fate;

    if (stack.fights) {
        // The random part rounds up as often as the fraction says: 3 ships at 0.45 make 1.35, so
        // mostly 1 is towed and sometimes 2. Ships that are always towed use up a draw as well, so
        // testing for them earlier would shift the luck of later stacks.
        fate.towed =
            clamp(to_whole(std::floor(double(fate.knocked_out) * share + random.real())), int64_t(0), fate.knocked_out);
        if (stack.always_towed) fate.towed = fate.knocked_out;
    }
    fate.destroyed = fate.knocked_out - fate.towed;
    if (stack.in_catalogue) {
        // Catalogue ships without known ranks all count as the lowest. The destroyed are what
        // remains of the hits after towing, as a second apportioning could round differently.
        Ranks hit = FleetLogic::apportion(fate.knocked_out, stack.ranks.value_or(Ranks{stack.n, 0, 0, 0}));
        fate.ranks_towed = FleetLogic::apportion(fate.towed, hit);
        fate.ranks_destroyed = minus(hit, fate.ranks_towed);
    }
    return fate;
}

// Runs after fate_of(), whose rank lists it takes off to find who still stands. The quota is used
// up from the lowest rank: with 10 left it is 3, so 2 ships of rank 0 rise and then 1 of rank 1.
// The top rank has nowhere to go.
void promote(const Stack& stack, Fate& fate) {
    if (!stack.ranks || fate.left == 0) return;

    Ranks standing = minus(minus(*stack.ranks, fate.ranks_towed), fate.ranks_destroyed);
    int64_t quota = to_whole(std::ceil(PROMOTE_SHARE * double(fate.left)));
    for (size_t rank = 0; rank < 3; ++rank) {
        fate.promoted[rank] = std::min(quota, standing[rank]);
        quota -= fate.promoted[rank];
    }
}

// Compares the armies as they came, not as they ended. Against an own power of 1000 the foe needs
// 200, so beating a handful of stragglers teaches nothing.
bool earns_promotions(const Armies& armies, const Terms& terms, Side winner) {
    if (terms.player == NOBODY || winner != terms.player) return false;

    Side foe = foe_of(winner);
    double own = power(armies[winner], terms.kind, winner);
    return own > 0 && power(armies[foe], terms.kind, foe) >= PROMOTE_MIN_POWER * own;
}

void add(Load& sum, const Load& goods, int64_t ships) {
    for (const Goods& each : goods) {
        auto same = std::find_if(sum.begin(), sum.end(), [&](const Goods& known) { return known.id == each.id; });
        if (same == sum.end()) sum.push_back({each.id, each.amount * double(ships)});
        else same->amount += each.amount * double(ships);
    }
}

// Rounded down only after all ships are summed: 5 ships at 0.4 give 2, where rounding each would
// give nothing.
Load in_whole_units(Load load) {
    for (Goods& goods : load) goods.amount = std::floor(goods.amount);
    std::erase_if(load, [](const Goods& goods) { return goods.amount <= 0; });
    return load;
}

}


Army muster(const Record& side, const Terms& terms) {
    Army army;
    for (auto [key, value] : side) {
        // A record describes foreign ships, a plain number counts ships from the catalogue. The
        // terms reach only the latter.
        Stack stack = value.kind() == ::Kind::Record ? foreign(key, value) : own(key, value.whole(), terms);
        if (stack.n > 0) army.push_back(std::move(stack));
    }
    // Sorting by key fixes the indexes and the order of draws, whatever order the record was
    // filled in.
    std::sort(army.begin(), army.end(), [](const Stack& a, const Stack& b) { return a.key < b.key; });
    return army;
}

// A new term that changes a battle has to be added here, or two different sets of terms would
// share a signature.
Text Terms::signature() const {
    return canonical(List::of(word_of(kind), word_of(player), word_of(first_strike), retreat, atk, hull, shield, ranks));
}

// Only the player's side gets the bonuses and ranks; the other is mustered with default terms.
Armies muster_both(const Record& attacker, const Record& defender, const Terms& terms) {
    return {muster(attacker, terms.player == ATTACKER ? terms : Terms()), muster(defender, terms.player == DEFENDER ? terms : Terms())};
}

double counter(Kind kind, Side shooter, Line line, Line against) {
    if (kind == Kind::Space) return SPACE_COUNTER[line][against];
    if (shooter == ATTACKER) return SIEGE_COUNTER[line][against];
    return line == HEAVY && against == AGILE ? HOLDING_HEAVY_AGAINST_AGILE : 1;
}

// With 100 hull and 20 defence a ship has 140 in space, 120 when it lays siege and 160 when it
// holds out against one.
double toughness(const Stack& stack, Kind kind, Side side) {
    double cover = kind == Kind::Space ? 2 : side == ATTACKER ? 1 : 3;
    return stack.hull + cover * stack.def;
}

double fire(const Stack& stack, Kind kind, Side side) {
    if (kind == Kind::Space) return stack.atk;
    return side == ATTACKER ? stack.siege : 0.5 * stack.def + 0.25 * stack.atk;
}

// The root of fire times hull grows in step with the fleet: 10 ships with 4 fire and 100 toughness
// make 200, and 20 make 400. Counters and taunts are left out, and an army that cannot shoot has
// no power.
double power(const Army& army, Kind kind, Side side, bool with_shields) {
    double shots = 0, hull = 0;
    for (const Stack& stack : army) {
        shots += double(stack.n) * fire(stack, kind, side);
        hull += double(stack.n) * (toughness(stack, kind, side) + (with_shields ? stack.shield : 0));
    }
    return shots * hull > 0 ? std::sqrt(shots * hull) : 0;
}


Outcome fight(const Armies& armies, const Terms& terms, int64_t seed) {
    Random random(fmt("battle:%d:%s", seed, word_of(terms.kind)));
    Forces forces = {Force(armies[ATTACKER], terms.kind, ATTACKER), Force(armies[DEFENDER], terms.kind, DEFENDER)};

    Outcome outcome;
    for (Side side : {ATTACKER, DEFENDER})
        outcome.spotters[side] =
            std::any_of(armies[side].begin(), armies[side].end(), [](const Stack& s) { return s.spots; });
    play(forces, terms, random, outcome);
    for (Side side : {ATTACKER, DEFENDER}) {
        // These must be taken before decide(), which reads share_left.
        outcome.share_left[side] = forces[side].share_left();
        outcome.shield_max[side] = forces[side].shield_max;
        outcome.shield_left[side] = forces[side].shield();
        outcome.shield_absorbed[side] = forces[side].absorbed;
    }
    outcome.winner = decide(forces, outcome, terms.kind);
    // Nobody won or withdrew, yet the attackers still stand, so they are the ones who leave. Set
    // after decide(), this does not touch the winner.
    bool undecided = outcome.winner == NOBODY && outcome.retreat == NOBODY && forces[ATTACKER].hull() > 0;
    if (undecided) outcome.retreat = ATTACKER;

    bool promotions = earns_promotions(armies, terms, outcome.winner);
    for (Side side : {ATTACKER, DEFENDER}) {
        double share = towed_share(side, outcome.winner);
        for (size_t i = 0; i < armies[side].size(); ++i) {
            Fate fate = fate_of(armies[side][i], forces[side].pools[i], share, random);
            if (promotions && side == outcome.winner) promote(armies[side][i], fate);
            outcome.fates[side].push_back(fate);
        }
    }
    return outcome;
}

Load loot_of(const Army& army, const std::vector<Fate>& fates) {
    Load load;
    for (size_t i = 0; i < army.size(); ++i)
        if (fates[i].destroyed > 0) add(load, army[i].loot, fates[i].destroyed);
    return in_whole_units(std::move(load));
}

// Takes destroyed ships of both sides, as debris does not ask who won. The member pointer picks
// which load of the stack is summed.
Load sum_of(const Armies& armies, const Outcome& outcome, Load Stack::*goods) {
    Load load;
    for (Side side : {ATTACKER, DEFENDER})
        for (size_t i = 0; i < armies[side].size(); ++i)
            if (int64_t n = outcome.fates[side][i].destroyed) add(load, armies[side][i].*goods, n);
    return in_whole_units(std::move(load));
}

}
