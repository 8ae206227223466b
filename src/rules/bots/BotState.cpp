#include "rules/bots/BotState.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/steady.h"
#include "rules/bots/BotTrade.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"

namespace {

constexpr int64_t HIGHEST_LEVEL = 45, SYSTEMS_KNOWN = 120;
constexpr double TIDE = 14400;                         // seconds: a stock rises and falls in a little more than a day

constexpr double GROWTH[WORDS<Arch>.size()] = {1, 0.9, 1, 1, 1.15, 0.85, 1.1, 0.95, 1.25, 0.6, 1, 0.9, 1, 1.1, 1.05};

// What share of the storage a resource may fill. From a higher level on captains own rarer ones.
struct Stored { const char* id; double share; int64_t from_level; };
constexpr Stored STORED[] = {
    {"metal", 1, 1}, {"water", 1, 1}, {"energy", 1, 1}, {"volatiles", 1, 1}, {"he3", 0.25, 5}, {"plasma", 0.25, 5}, {"exotic", 0.25, 8},
    {"carbon", 0.05, 8}, {"titanium", 0.05, 8}, {"tungsten", 0.05, 12}, {"neodymium", 0.05, 12}, {"xenon", 0.05, 12},
    {"iridium", 0.05, 16}, {"gems", 0.05, 16}, {"diamond", 0.05, 16}};
constexpr size_t COMMON = 3;                           // the first of them, which everybody has two of

constexpr const char* FAR_STARS[] = {"Vega-7", "Tau Ceti", "Altair-4", "Lyra-12", "Deneb-3", "Corvus-9", "Mira B", "Kepler-22",
                                     "Rigel-5", "Draco-18", "Wolf-359", "Gliese-8"};

int64_t roll(const Text& text) { return fnv1a32_points(text); }

// From two days younger than the player's game to two weeks older; newcomers are younger.
int64_t age(const Captain& captain) {
    const int64_t offset = roll(captain.id + "|age") % 17 - 4;
    return std::max<int64_t>(1, BotState::player_day() + 2 + (captain.arch == Arch::Newbie ? -std::abs(offset) - 1 : offset));
}

Record base_stock(const Captain& captain, double t) {
    const Text& id = captain.id;
    const int64_t level = BotState::level(captain), seed = roll(id + "|stock"), count = 3 + seed % 3;
    const double storage = 2000 + 380 * double(level);
    const auto pool = std::count_if(std::begin(STORED), std::end(STORED), [&](const Stored& one) { return one.from_level <= level; });
    Record stock;
    for (int64_t i = 0; i < count; ++i) {
        const Stored* one = i < 2 ? &STORED[size_t(seed / (i + 3)) % COMMON] : &STORED[roll(fmt("%s|r%d", id, i)) % pool];
        for (int64_t attempt = 1; attempt <= 8 && stock.has(one->id); ++attempt)
            one = &STORED[roll(fmt("%s|r%d|%d", id, i, attempt)) % pool];
        const double phase = double(roll(fmt("%s|ph%d", id, i)) % 1000) / 1000;
        const double fill = 0.18 + 0.7 * (0.5 + 0.5 * steady::sin(std::fmod(t / TIDE + phase * TAU, TAU)));
        stock.set(one->id, std::max<int64_t>(0, to_whole(storage * one->share * fill)));
    }
    return stock;
}

const std::vector<Text>& star_names() {
    static std::vector<Text> names;
    static int64_t seed = 0;
    if (!names.empty() && seed == Sim::seed()) return names;
    names.clear();
    seed = Sim::seed();
    if (Sim::started())
        for (Record system : GalaxyGen::ensure())
            if (int64_t(names.size()) < SYSTEMS_KNOWN && !system.text("name").empty()) names.push_back(system.text("name"));
    if (names.empty()) names.assign(std::begin(FAR_STARS), std::end(FAR_STARS));
    return names;
}

// As people name amounts.
int64_t nice_amount(int64_t amount) {
    auto to = [&](int64_t step) { return nearest_whole(double(amount) / double(step)) * step; };
    return amount < 40 ? std::max<int64_t>(amount, 5) : amount < 200 ? to(5) : amount < 1000 ? to(10) : to(100);
}

Text owned(const Captain& captain, const char* kind, const Text& salt) {
    const List ids = BotData::game_ids(kind);
    const int64_t count = std::min(2 + BotState::level(captain) / 2, int64_t(ids.size()));
    return count > 0 ? ids.at(roll(fmt("%s|%s|%s", captain.id, kind, salt)) % count).text() : Text();
}

}


std::vector<Captain> BotState::server_captains() {
    std::vector<Captain> here;
    const Text world = ProfileLogic::server_id();
    for (const Captain& captain : SocialLogic::captains())
        if (captain.server == world) here.push_back(captain);
    return here;
}

int64_t BotState::stage_for(const Captain& captain) { return SocialLogic::in_clan(captain) ? SocialLogic::bm_stage() : 0; }

int64_t BotState::level(const Captain& captain) {
    const double growth = GROWTH[size_t(captain.arch)];
    return clamp<int64_t>(1 + to_whole(std::floor(2.4 * std::sqrt(double(age(captain))) * growth)), 1, HIGHEST_LEVEL);
}

Record BotState::stock_of(const Captain& captain, double t) {
    const double now = t < 0 ? wall::now() : t;
    Record stock = base_stock(captain, std::floor(now / 3600) * 3600);
    for (auto [res, change] : BotTrade::stock_change(captain.id))
        stock.set(res, std::max<int64_t>(0, stock.whole(res) + change.whole()));
    return stock;
}

SlotValues BotState::slots_for(const Captain& captain, double t, const Text& salt) {
    SlotValues values;
    const Record stock = stock_of(captain, t);
    if (!stock.empty()) {
        const int64_t which = roll(salt + "|res") % int64_t(stock.size());
        int64_t i = 0;
        for (auto [res, amount] : stock)
            if (i++ == which) values.res = res;
        values.amount = nice_amount(std::max<int64_t>(10, stock.whole(values.res) / (3 + roll(salt + "|am") % 5)));
        values.price.res = values.res == "metal" ? "water" : "metal";
        const auto fair = double(BotTrade::fair_amount({values.res, values.amount}, values.price.res));
        values.price.amount = std::max<int64_t>(5, nice_amount(to_whole(fair * 1.1)));
    }
    values.building = owned(captain, "building", salt);
    values.ship = owned(captain, "ship", salt);
    values.tech = owned(captain, "tech", salt);
    const int64_t place = roll(salt) % 3;
    values.system = star_names()[size_t(roll(fmt("%s|sys%d", captain.id, place))) % star_names().size()];
    values.planet = fmt("%s %s", values.system, text::cut("bcdefg", roll(fmt("%s|pl%d", captain.id, place)) % 6, 1));
    values.n = 4 + roll(salt + "|n") % 20;
    if (SocialLogic::in_clan(captain)) values.clan = BotData::clan_name();
    return values;
}
