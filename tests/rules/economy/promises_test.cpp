// Before an order views tell its price, its time and what it will bring. Here games of different ages give such offers and
// hold what was told against what came. `./check --long` tries all that these games allow, otherwise a few of each kind.
#include "tests/late_game/late_game.h"
#include "tests/rules/economy/player.h"

#include "base/clock.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/battle/DebrisLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/colony/Production.h"
#include "rules/control/CaptureLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/DevourerLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/space/HalfRingLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/system/SurveyLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "tests/samples.h"

#include <gtest/gtest.h>

namespace {

constexpr double PLENTY = 1e7, REST = 500;

struct Offer {
    Text what;
    Record price;
    double seconds;                                    // 0: done at once
    std::function<void()> give;
    std::function<Record()> figures = [] { return Record(); };         // that it changes,
    Record gain = {};                                  // by so much
    bool or_more = false;                              // it may help others, too, which is told elsewhere
};
using Offers = std::vector<Offer>;

Record sum(const Record& a, const Record& b) {
    Record all = a.copy();
    for (auto [id, amount] : b) all.add(id, amount);
    return all;
}

Record wallet() {
    Record all;
    for (const char* id : Sim::ALL_RESOURCES) all.set(id, Sim::get_resource(id));
    return all;
}

void hold(const Text& id, double amount) { Sim::add_resource(id, amount - Sim::get_resource(id)); }

std::vector<Place> worlds_here() {
    std::vector<Place> worlds;
    const int64_t here = GalaxyLogic::current_index(), count = int64_t(SystemGen::ensure(here).bodies().size());
    for (int64_t body = 0; body < count; ++body) worlds.push_back({here, body});
    return worlds;
}


// --- what can be ordered

Record yields_of(Place colony) {
    const ColonyLogic::Stats stats = ColonyLogic::stats(colony);
    return sum(sum(stats.yield, stats.mat_yield),
               {{"energy", EnergyLogic::balance().output}, {"use", EnergyLogic::balance().use}, {"storage", StorageLogic::capacity()},
                {"defense", stats.defense}, {"beds", stats.pop_cap}, {"life", stats.life_cap}});
}

Record promised(const ColonyLogic::Level& effect) {
    Record all{{"energy", effect.energy_gen}, {"use", effect.energy_use}, {"storage", effect.storage}, {"defense", effect.defense},
               {"beds", effect.pop_cap}, {"life", effect.life_cap}};
    for (const ColonyLogic::Flow& flow : effect.yields) all.add(ColonyLogic::resource_of(flow.resource), flow.amount);
    return all;
}

Offers buildings() {
    Offers offers;
    for (Place colony : ColonyLogic::keys())
        for (const ColonyLogic::Building& kind : ColonyLogic::buildings()) {
            const Text id = kind.id;
            const ColonyLogic::Spot spot = ColonyLogic::auto_place(colony, id);
            if (!spot.code.empty()) continue;
            offers.push_back({id, ColonyLogic::build_cost(id), ColonyLogic::build_seconds(id, colony),
                              [=] { ColonyLogic::start_build(colony, spot.at, id, spot.turned); },
                              [=] { return yields_of(colony); },
                              promised(ColonyLogic::Prospects(colony).effect_of({id, spot.at, 1, spot.turned})), true});
        }
    return offers;
}

Offers levels() {
    Offers offers;
    for (Place colony : ColonyLogic::keys()) {
        const ColonyLogic::Prospects here(colony);
        for (const ColonyLogic::Standing& building : ColonyLogic::colony(colony).buildings) {
            const Cell at = building.at;
            if (!ColonyLogic::check_upgrade(colony, at).empty()) continue;
            const ColonyLogic::UpgradePlan plan = ColonyLogic::upgrade_preview(colony, at);
            Record gain = promised(here.effect_of({building.module, at, plan.to, building.turned}));
            for (auto [what, before] : promised(here.effect_of(building))) gain.add(what, -before.real());
            offers.push_back({building.module, plan.cost, plan.seconds, [=] { ColonyLogic::start_upgrade(colony, at); },
                              [=] { return yields_of(colony); }, gain, true});
        }
    }
    return offers;
}

Offers ships() {
    Offers offers;
    for (const FleetLogic::Ship& ship : FleetLogic::ships()) {
        const Text id = ship.id;
        if (!FleetLogic::check_build(id).empty()) continue;
        auto figures = [] {
            return sum({{"upkeep", FleetLogic::upkeep_per_min()}, {"hold", StorageLogic::capacity()}},
                       FleetLogic::gather_rate(GalaxyLogic::current_index()));
        };
        Record gain = {{"upkeep", FleetLogic::upkeep_of(id)}, {"hold", ship.capacity * StorageLogic::multiplier()}};
        if (FleetLogic::has_known_belt(GalaxyLogic::current_index()))
            gain = sum(gain, FleetLogic::rate_of(ship, &FleetLogic::Ship::gather));
        offers.push_back({id, sum(FleetLogic::build_cost(id), FleetLogic::materials_of(id)), FleetLogic::build_seconds(id),
                          [=] { FleetLogic::start_build(id); }, figures, gain});
    }
    return offers;
}

Offers techs() {
    Offers offers;
    for (const ResearchLogic::Tech& tech : ResearchLogic::techs()) {
        const Text id = tech.id;
        if (!ResearchLogic::check_start(id).empty()) continue;
        Record gain;
        for (auto [effect, value] : tech.effects) gain.set(effect, value.real() * ResearchLogic::next_gain(id));
        auto figures = [effects = tech.effects] {
            Record now;
            for (auto [effect, value] : effects) now.set(effect, ResearchLogic::effect(effect));
            return now;
        };
        offers.push_back({id, ResearchLogic::cost_of(id), ResearchLogic::duration(id), [=] { ResearchLogic::start(id); }, figures, gain});
    }
    if (BiocodeLogic::check_start().empty()) {
        const BiocodeLogic::Stage& stage = BiocodeLogic::next_stage();
        offers.push_back({stage.id, sum(stage.materials, {{"science", stage.science_cost}}), BiocodeLogic::duration(stage),
                          [] { BiocodeLogic::start(); }});
    }
    return offers;
}

Offers goods() {
    Offers offers;
    for (const ShopLogic::Item& item : ShopLogic::goods())
        for (ShopLogic::Pay pay : {ShopLogic::Pay::DarkMatter, ShopLogic::Pay::Resources}) {
            const Text id = item.id, got = ShopLogic::bought(id, pay);
            if (ShopLogic::price(id, pay).empty() || !ShopLogic::check_buy(id, pay).empty() || ShopLogic::kept_for_good(id)) continue;
            auto give = [=] {
                ShopLogic::buy(id, pay);
                if (!ShopLogic::gains(got).empty()) ShopLogic::use(got);
            };
            offers.push_back({got, ShopLogic::price(id, pay), 0, give, wallet, ShopLogic::gains(got).resources});
        }
    return offers;
}

Offers trips() {
    Offers offers;
    for (Value known : GalaxyLogic::known()) {
        const int64_t to = known.whole();
        if (!GalaxyLogic::can_travel(to).empty()) continue;
        offers.push_back({fmt("to %d", to), sum(GalaxyLogic::payment_to(to).cost, GalaxyLogic::fuel_to(to)), GalaxyLogic::duration_to(to),
                          [=] { GalaxyLogic::start_travel(to); }});
    }
    return offers;
}

Offers harvests() {
    using AsteroidLogic::Goal;
    Offers offers;
    const int64_t here = GalaxyLogic::current_index();
    auto add = [&](const Goal& goal, const Record& gain) {
        if (!AsteroidLogic::check_harvest_task(goal).empty()) return;
        offers.push_back({word_of(goal.kind), {}, AsteroidLogic::harvest_task_seconds(goal),
                          [=] { AsteroidLogic::start_harvest_task(goal); }, wallet, gain});
    };
    for (const AsteroidLogic::Rock& rock : AsteroidLogic::discovered(here)) add({here, rock.id}, {});
    add({here, 0, Goal::Debris}, AsteroidLogic::debris_worth(here));
    return offers;
}

Offers neighbours() {
    Offers offers;
    for (const Place at : worlds_here()) {
        if (NativesLogic::check_study(at).empty()) {
            const NativesLogic::Finds finds = NativesLogic::finds(at);
            offers.push_back({"ruins", NativesLogic::study_cost(), NativesLogic::study_seconds(at), [=] { NativesLogic::start_study(at); },
                              wallet, {{"science", finds.science}, {"ancient_knowledge", finds.knowledge}}});
        }
        for (NativesLogic::Policy policy : NativesLogic::policies())
            if (NativesLogic::check_policy(at, policy).empty())
                offers.push_back({word_of(policy), NativesLogic::policy_cost(policy), NativesLogic::policy_seconds(at, policy),
                                  [=] { NativesLogic::start_policy(at, policy); }, NativesLogic::income_per_min,
                                  NativesLogic::policy_income(at, policy)});
        if (CaptureLogic::check_capture(at).empty() && !CaptureLogic::stands_at_once(at))
            offers.push_back({"capture", CaptureLogic::capture_cost(), CaptureLogic::capture_seconds(at),
                              [=] { CaptureLogic::start_capture(at); }});
    }
    return offers;
}

// What a district is told to change, and where that shows.
struct District {
    const char *id, *effect;
    double (*figure)();
    int sign = 1;
};
const District DISTRICTS[] = {
    {"industry", "colony_build", [] { return VessaLogic::colony_build_mult(GalaxyLogic::current_index()); }, -1},
    {"science", "science", VessaLogic::science_mult},
    {"drive", "plasma", VessaLogic::travel_plasma_mult, -1},
    {"defense", "defense", [] { return VessaLogic::defense_mult(GalaxyLogic::current_index()); }},
    {"command", "cp", [] { return double(FleetLogic::cp_max()); }},
    {"biosphere", "biomodule", VessaLogic::biomodule_mult},
    {"digital", "research_time", VessaLogic::research_time_mult, -1}};

Offers districts() {
    Offers offers;
    for (const District& district : DISTRICTS) {
        const Text id = district.id;
        if (!VessaLogic::check_district(id).empty()) continue;
        const int64_t now = VessaLogic::district_level(id), next = now + 1;
        auto told = [&](int64_t level) { return district.sign * VessaLogic::district_effect(district.id, district.effect, level); };
        offers.push_back({id, VessaLogic::district_cost(next, id), VessaLogic::district_seconds(next),
                          [=] { VessaLogic::upgrade_district(id); }, [&district] { return Record{{district.effect, district.figure()}}; },
                          {{district.effect, told(next) - told(now)}}});
    }
    return offers;
}

Offers aboard() {
    Offers offers;
    for (const Built& module : VessaLogic::modules_on_deck()) {
        const Cell at = module.at;
        const int64_t next = VessaLogic::mod_level(at) + 1;
        if (VessaLogic::check_upgrade(at).empty())
            offers.push_back({module.module, VessaLogic::module_cost(module.module, next), VessaLogic::build_seconds(module.module, next),
                              [=] { VessaLogic::start_upgrade(at); }});
    }
    for (const VessaFleetLogic::Type& type : VessaFleetLogic::types()) {
        const Text id = type.id;
        if (VessaFleetLogic::check_construct(id).empty())
            offers.push_back({id, VessaFleetLogic::build_cost(id), VessaFleetLogic::build_seconds(id),
                              [=] { VessaFleetLogic::construct(id); }});
    }
    for (const MaterialsLogic::Material& material : MaterialsLogic::all()) {
        const Text id = material.id;
        if (MaterialsLogic::check_craft(id).empty())
            offers.push_back({id, material.recipe, MaterialsLogic::craft_seconds(id), [=] { MaterialsLogic::start_craft(id); }, wallet,
                              {{id, 1}}});
    }
    return offers;
}

Record from_space() {
    const int64_t here = GalaxyLogic::current_index();
    return sum(MoonLogic::income_per_min(), {{"energy", StarLogic::energy_per_min(here)}, {"defense", StationLogic::defense(here)},
                                             {"discount", FleetLogic::ship_discount(here, StationLogic::yard_built(here))},
                                             {"ring", HalfRingLogic::energy_per_min(here)},
                                             {"storage", StorageLogic::capacity()}});
}

Record station_gain(const Text& id, int64_t system, int64_t from) {
    if (id == "sp_defense") return {{"defense", StationLogic::defense_at(from + 1) - (from > 0 ? StationLogic::defense_at(from) : 0)}};
    if (id != "sp_shipyard") return {};
    return {{"discount", FleetLogic::ship_discount(system, from + 1) - FleetLogic::ship_discount(system, from)}};
}

Record terminal_gain(Place at, int64_t from) {
    Record gain = MoonLogic::yield_per_min(at, from + 1).copy();
    if (from > 0)
        for (auto [id, amount] : MoonLogic::yield_per_min(at, from)) gain.add(id, -amount.real());
    return gain;
}

Record depot_gain(const Text& id, int64_t from) {
    const double more = MoonLogic::effect(id, from + 1).storage - (from > 0 ? MoonLogic::effect(id, from).storage : 0);
    return {{"storage", more * StorageLogic::multiplier()}};
}

Offers in_space() {
    Offers offers;
    const int64_t here = GalaxyLogic::current_index();
    auto add = [&](const Text& what, const Record& price, double seconds, std::function<void()> give, const Record& gain) {
        offers.push_back({what, price, seconds, std::move(give), from_space, gain});
    };
    for (const Place at : worlds_here()) {
        for (Text id : StationLogic::own_ids()) {
            const int64_t level = StationLogic::entry(at, id).level(), next = level + 1;
            if (StationLogic::check_build(at, id).empty())
                add(id, StationLogic::cost_at(id, next, here), StationLogic::time_at(id, next, at),
                    [=] { StationLogic::start_build(at, id); }, station_gain(id, here, level));
        }
        for (Text id : MoonLogic::building_ids()) {
            const int64_t level = MoonLogic::get_entry(at).b_level(id), next = level + 1;
            if (MoonLogic::check_building(at, id).empty())
                add(id, MoonLogic::building_cost(id, next), MoonLogic::build_seconds(id, next, at),
                    [=] { MoonLogic::start_building(at, id); },
                    id == MoonLogic::TERMINAL ? terminal_gain(at, level) : depot_gain(id, level));
        }
    }
    if (const int64_t level = StarLogic::level(here); StarLogic::check_build(here).empty())
        add("arc", StarLogic::cost(here), StarLogic::build_seconds(here), [=] { StarLogic::start_build(here); },
            {{"energy", StarLogic::energy_at(here, level + 1) - StarLogic::energy_at(here, level)}});
    if (const int64_t level = HalfRingLogic::level(here), next = level + 1; HalfRingLogic::check_build(here).empty()) {
        auto told = [&](int64_t of) { return HalfRingLogic::star_mult(here, "energy") * HalfRingLogic::base_output(of, "energy"); };
        add("ring", HalfRingLogic::cost_at(next, here), HalfRingLogic::build_seconds(next, here), [=] { HalfRingLogic::start_build(here); },
            {{"ring", told(next) - told(level)}});
    }
    return offers;
}

Offers flights() {
    Offers offers;
    for (const Place at : worlds_here()) {
        if (VessaOrbit::check_move(at).empty())
            offers.push_back({"orbit", {}, VessaOrbit::move_seconds(at), [=] { VessaOrbit::start_move(at); }});
        if (SurveyLogic::check_deep(at).empty())
            offers.push_back({"survey", SurveyLogic::deep_cost(at), SurveyLogic::deep_seconds(at), [=] { SurveyLogic::start_deep(at); }});
        if (SurveyLogic::check_bio(at).empty())
            offers.push_back({"life", SurveyLogic::bio_cost(at), SurveyLogic::bio_seconds(at), [=] { SurveyLogic::start_bio(at); }});
    }
    const Record group = ExpeditionLogic::auto_group();
    for (int64_t i = 0; i < ExpeditionLogic::target_count(); ++i)
        if (ExpeditionLogic::check_send(i, group).empty())
            offers.push_back({"expedition", ExpeditionLogic::fuel(i, group), ExpeditionLogic::duration(i, group),
                              [=] { ExpeditionLogic::send(i, group); }});
    for (const MegaLogic::Structure& mega : MegaLogic::objects())
        if (const Text id = mega.id; MegaLogic::check_assault(id).empty())
            offers.push_back({id, {}, MegaLogic::assault_seconds(id), [=] { MegaLogic::start_assault(id); }});
    return offers;
}

Offers raids() {
    Offers offers;
    const int64_t here = GalaxyLogic::current_index();
    for (const FactionLogic::Faction& faction : FactionLogic::factions()) {
        const Text id = faction.id;
        if (FactionLogic::check_hunt(here, id).empty())
            offers.push_back({"hunt", FactionLogic::hunt_cost(here, id), FactionLogic::hunt_seconds(here, id),
                              [=] { FactionLogic::start_hunt(here, id); }});
        if (ThreatLogic::check_strike(id).empty())
            offers.push_back({"strike", {}, ThreatLogic::strike_seconds(id), [=] { ThreatLogic::start_strike(id); }});
    }
    if (FactionLogic::check_cleanse(here).empty())
        offers.push_back({"cleanse", FactionLogic::cleanse_cost(here), FactionLogic::cleanse_seconds(here),
                          [=] { FactionLogic::start_cleanse(here); }});
    if (DevourerLogic::check_evolve().empty())
        offers.push_back({"devourer", DevourerLogic::evolve_cost(), DevourerLogic::evolve_seconds(), [] { DevourerLogic::evolve(); }});
    return offers;
}

constexpr Offers (*ANYWHERE[])() = {buildings, levels, ships, techs, goods, trips, districts, aboard};
constexpr Offers (*HERE[])() = {harvests, neighbours, in_space, flights, raids};


// --- and what comes of it

void expect(const Record& told, const Record& before, const Record& after, const Text& what, bool or_more = false) {
    for (auto [id, amount] : told) {
        const double expected = amount.real(), came = after.real(id) - before.real(id);
        if (or_more && came > expected) continue;
        EXPECT_NEAR(came, expected, 0.01 + 0.001 * std::abs(expected)) << what.c_str() << ": " << id.c_str();
    }
}

void carry_out(const Offer& offer) {
    const bool brings_goods = offer.figures().has("dark_matter");
    if (brings_goods)                                  // there must be room for them, and something for who uses them up
        for (auto [id, amount] : offer.gain) hold(id, offer.price.real(id) + REST);
    const Record before = offer.figures(), had = wallet();
    const int64_t tasks = Clock::tasks().size();
    offer.give();
    if (offer.seconds > 0) {
        Record paid;
        for (const char* id : Sim::ALL_RESOURCES) paid.set(id, -offer.price.real(id));
        expect(paid, had, wallet(), offer.what + ", price");
        ASSERT_GT(Clock::tasks().size(), tasks) << offer.what.c_str() << " didn't begin";

        Clock::Task task = Clock::tasks().at(tasks);
        EXPECT_NEAR(task.ends_at() - task.started_at(), offer.seconds, 1) << offer.what.c_str();
        task.set("ends_at", task.started_at());
        Clock::advance_to_now();
    }
    Record gain = offer.gain.copy();
    if (brings_goods)
        for (auto [id, amount] : offer.price) gain.add(id, -amount.real());
    expect(gain, before, offer.figures(), offer.what, offer.or_more);
}

void end_all_work() {
    for (Record task : Clock::tasks()) task.set("ends_at", 0);
    Clock::advance_to_now();
}

// Somewhere there are ruins that nobody has studied.
int64_t system_with_ruins() {
    for (int64_t system = 0;; ++system)
        for (int64_t body = 0; body < int64_t(SystemGen::ensure(system).bodies().size()); ++body) {
            if (NativesLogic::kind({system, body}) != NativesLogic::Life::Ruins) continue;
            SystemGen::body({system, body}).set("scanned", true);
            return system;
        }
}

class Promises : public testing::Test {
protected:
    void hold_all(const char* game) {
        SCOPED_TRACE(game);
        end_all_work();
        for (const char* id : Sim::ALL_RESOURCES) Sim::add_resource(id, PLENTY);
        DebrisLogic::add(GalaxyLogic::current_index(), {{"metal", 1000}}, {{"titanium", 10}});
        Sim::state().erase("natives");                 // all are to be met again
        MegaLogic::reveal_all();
        const int64_t ruins = system_with_ruins();
        state_ = Sim::state().copy();
        clock_ = Clock::to_dict();

        const int64_t here = GalaxyLogic::current_index();
        for (auto offers_of : ANYWHERE) hold_some(offers_of, here, samples(6, 1000));
        List systems = GalaxyLogic::visited().shallow_copy();
        systems.append(ruins);
        for (const MegaLogic::Structure& mega : MegaLogic::objects()) systems.append(mega.system);
        for (Value system : systems)
            for (auto offers_of : HERE) hold_some(offers_of, system.whole(), samples(2, 1000));
    }

    static void play(int64_t days) {
        wall::pretend(1.9e9);
        Sim::new_game(101);
        static const Habits habits{"eager", {0, 6, 12, 18}, 30, 15, 7, true, "economy"};
        Player player(habits);
        for (int64_t day = 0; day < days; ++day) player.live_through(day);
        end_all_work();
    }

private:
    void begin_again(int64_t system) const {
        Sim::adopt(state_.copy(), clock_.copy());
        Sim::state().record("galaxy").set("current_system", system);
    }

    void hold_some(Offers (*offers_of)(), int64_t system, int64_t most) const {
        begin_again(system);
        const Offers offers = offers_of();
        const size_t step = std::max<size_t>(offers.size() / size_t(most), 1);
        for (size_t i = 0; i < offers.size(); i += step) {
            begin_again(system);
            carry_out(offers[i]);
        }
    }

    Record state_, clock_;
};

}


TEST_F(Promises, OfOrdersAreKept) {
    wall::pretend(1.9e9);
    late_game::build();
    hold_all("late");
    play(1);
    hold_all("first day");
    play(6);
    hold_all("sixth day");
    wall::back_to_real();
}

TEST_F(Promises, OfIncomeAreKept) {
    constexpr int MINUTES = 20;
    play(6);
    for (Text id : StorageLogic::ids())
        if (const double most = StorageLogic::cap(id); most > 0) hold(id, most / 2);
    const Record told = StorageLogic::income_all(), before = wallet();
    for (int tick = 0; tick < MINUTES * 12; ++tick) {
        wall::advance(5);
        Clock::advance_to_now();
        Economy::tick();
    }
    for (auto [id, amount] : wallet()) {
        const double came = amount.real() - before.real(id), expected = told.real(id) * MINUTES / 60;
        EXPECT_NEAR(came, expected, 1 + 0.05 * std::abs(expected)) << id.c_str();
    }
    wall::back_to_real();
}

// A forecast is a sample, and so are the assaults that are tried here.
TEST_F(Promises, OfOddsAreKept) {
    wall::pretend(1.9e9);
    late_game::build();
    const Text lair = PirateLogic::lairs().front().id;
    Sim::state().record("galaxy").set("current_system", PirateLogic::lairs().front().system);
    while (PirateLogic::attack_forecast(lair).win > 0.95) FleetLogic::remove_ships({{FleetLogic::strike_group().first(), 1}});

    const double told = PirateLogic::attack_forecast(lair).win;
    const Record state = Sim::state().copy(), clock = Clock::to_dict();
    const int64_t assaults = samples(100, 1000);
    int64_t won = 0;
    for (int64_t i = 0; i < assaults; ++i) {
        Sim::adopt(state.copy(), clock.copy());
        Sim::state().record("pirates").set("run_n", i);                // other dice
        won += PirateLogic::attack_stage(lair, FleetLogic::strike_group()).flag("won");
    }
    EXPECT_GT(told, 0.5);
    EXPECT_NEAR(told, double(won) / double(assaults), 0.15);
    wall::back_to_real();
}
