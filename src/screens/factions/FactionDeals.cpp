#include "screens/factions/FactionDeals.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Clock.h"
#include "rules/economy/Price.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"

#include <cmath>
#include <utility>

namespace FactionDeals {

using FactionLogic::Kind;

namespace {

constexpr int64_t TRIBUTE_HOURS = FactionLogic::TRUCE_HOURS[0];

Text price_text(const Record& price) {
    const int64_t people = price.whole("population");
    return people > 0 ? fmt("%s %d", tr("ui.fac.pop"), people) : Price::text(price);
}

// Whoever sells a truce to pirates' victims calls it that; machines take tribute.
Deal truce(int64_t system, const Text& id, int64_t hours) {
    const Record price = FactionLogic::bribe_cost(system, id, hours, "metal");
    return {.tasks = "truce", .icon = "handshake", .title = fmt(tr("hubb.act.bribe"), hours),
            .about = fmt(tr("ui.fac.act.bribe"), hours, price_text(price)),
            .refusal = FactionLogic::check_bribe(system, id, hours), .price = price,
            .act = [=] { FactionLogic::start_bribe(system, id, hours); }};
}

Deal tribute(int64_t system, const Text& id, const Text& pay) {
    const Record price = FactionLogic::bribe_cost(system, id, TRIBUTE_HOURS, pay);
    return {.tasks = "truce", .icon = pay == "population" ? "users" : "coin", .title = tr("hubb.act.tribute"),
            .about = fmt(tr("ui.fac.act.tribute"), price_text(price)),
            .refusal = FactionLogic::check_bribe(system, id, TRIBUTE_HOURS, pay), .price = price,
            .act = [=] { FactionLogic::start_bribe(system, id, TRIBUTE_HOURS, pay); }};
}

Deal crews(const Text& id, int64_t tier) {
    const Record price = FactionLogic::mercs_cost(tier);
    const int64_t defence = FactionLogic::CREW_DEFENSE * tier;
    return {.tasks = "hire_mercs", .icon = "users", .title = fmt(tr("hubb.act.mercs"), tier),
            .about = fmt(tr("ui.fac.act.mercs"), tier, defence, price_text(price)),
            .refusal = FactionLogic::check_hire_mercs(id, tier), .price = price, .benefit = fmt(tr("hubb.act.defense"), defence),
            .seconds = FactionLogic::CREW_SECONDS, .act = [=] { FactionLogic::start_hire_mercs(id, tier); }};
}

Deal hunt(int64_t system, const Text& id) {
    const Record price = FactionLogic::hunt_cost(system, id);
    const int64_t power = nearest_whole(FactionLogic::hunt_need(system, id));
    const double seconds = FactionLogic::hunt_seconds(system, id);
    const bool pirates = FactionLogic::kind_of(id) == Kind::Pirate;
    return {.tasks = pirates ? "hostile_op pirates_killed" : "hostile_op", .icon = "sword", .title = tr("hubb.act.hunt"),
            .about = fmt(tr("ui.fac.act.hunt"), power, price_text(price), Clock::format_duration(seconds)),
            .refusal = FactionLogic::check_hunt(system, id), .price = price, .power = power, .seconds = seconds,
            .act = [=] { FactionLogic::start_hunt(system, id); }};
}

Deal cleansing(int64_t system) {
    const Record price = FactionLogic::cleanse_cost(system);
    const double seconds = FactionLogic::cleanse_seconds(system);
    return {.tasks = "hostile_op swarm_killed", .icon = "fire", .title = tr("hubb.act.cleanse"),
            .about = fmt(tr("ui.fac.act.cleanse"), price_text(price), Clock::format_duration(seconds)),
            .refusal = FactionLogic::check_cleanse(system), .price = price,
            .power = nearest_whole(std::ceil(FactionLogic::cleanse_need(system))),
            .seconds = seconds, .act = [=] { FactionLogic::start_cleanse(system); }};
}

Deal errand(int64_t system) {
    const auto [need, gift] = FactionLogic::quest_def(system);
    return {.tasks = "hostile_op", .icon = "flag", .title = tr("hubb.act.quest"),
            .about = fmt(tr("ui.fac.act.quest"), price_text(need), price_text(gift)),
            .refusal = FactionLogic::check_quest(system), .price = need, .gain = gift,
            .act = [=] { FactionLogic::start_quest(system); }};
}

Deal purchase(int64_t system, int64_t index, const FactionLogic::Offer& offer) {
    const Text name = tr("mat." + offer.good);
    const int64_t energy = FactionLogic::offer_price(offer);
    return {.tasks = "faction_trade", .icon = offer.good, .title = fmt(tr("hubb.act.trade"), offer.amount, name),
            .about = fmt(tr("ui.fac.act.trade"), offer.amount, name, energy), .refusal = FactionLogic::check_trade(system, index),
            .price = {{"energy", energy}}, .act = [=] { FactionLogic::start_trade(system, index); }};
}

}


std::vector<Deal> with(int64_t system, const FactionLogic::Presence& present) {
    const Text& id = present.faction;
    const FactionLogic::Manner manner = FactionLogic::faction(id).manner;
    const bool hostile = present.hostile();
    std::vector<Deal> deals;
    if (present.kind == Kind::Biomorph) return {cleansing(system)};
    if (present.kind == Kind::Pirate) {
        if (hostile)
            for (int64_t hours : FactionLogic::TRUCE_HOURS) deals.push_back(truce(system, id, hours));
        for (int64_t tier = 1; tier <= FactionLogic::CREW_TIERS; ++tier) deals.push_back(crews(id, tier));
        if (hostile) deals.push_back(hunt(system, id));
    } else if (manner == FactionLogic::Manner::Neutral) {
        int64_t index = 0;
        for (const FactionLogic::Offer& offer : FactionLogic::offers()) deals.push_back(purchase(system, index++, offer));
    } else if (manner == FactionLogic::Manner::Friendly) {
        deals.push_back(errand(system));
    } else if (hostile) {
        deals = {tribute(system, id, "metal"), tribute(system, id, "population"), hunt(system, id)};
    }
    return deals;
}

int64_t star_for(const Text& task) {
    auto offers = [&](int64_t star) {
        for (const FactionLogic::Presence& present : FactionLogic::presence(star))
            for (const Deal& deal : with(star, present))
                if (text::has(deal.tasks, task)) return true;
        return false;
    };
    const SystemEntries stars = GalaxyGen::ensure();
    const int64_t here = GalaxyLogic::current_index();
    if (offers(here)) return here;

    int64_t nearest = -1;
    std::pair<bool, double> least = {true, INFINITY};
    for (Value known : GalaxyLogic::known()) {
        const int64_t star = known.whole();
        const std::pair away = {GalaxyLogic::is_intergalactic(star), GalaxyGen::distance_ly(stars.at(here), stars.at(star))};
        if (away < least && offers(star)) nearest = star, least = away;
    }
    return nearest;
}

}
