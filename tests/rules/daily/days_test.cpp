// Two months of daily tasks, each tried by somebody who plays normally.
#include "base/clock.h"
#include "rules/body/BodyLogic.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/daily/DailyLogic.h"
#include "rules/daily/DailyMeasures.h"
#include "rules/moons/MoonLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/npc/FirstContactLogic.h"
#include "rules/asteroids/CometLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "tests/late_game/playing.h"
#include "tests/rules/missions/guided_player.h"
#include "tests/samples.h"

#include <gtest/gtest.h>

namespace {

constexpr double HOUR = 3600;

template <class Order> void on_all_bodies(Order order) {
    const int64_t here = GalaxyLogic::current_index();
    for (int64_t body = 0; body < int64_t(SystemGen::ensure(here).list("bodies").size()); ++body) order(Place{here, body});
}

void deal_with(const Text& id) {
    const int64_t here = GalaxyLogic::current_index();
    FactionLogic::start_hunt(here, id);
    FactionLogic::start_cleanse(here);
    FactionLogic::start_hire_mercs(id, 1);
    for (int64_t offer = 0; offer < 3; ++offer) FactionLogic::start_trade(here, offer);
}

void attempt(const Text& kind, const Record& param) {
    const int64_t here = GalaxyLogic::current_index();
    if (kind == "build_cat" || kind == "build_new")
        for (const ColonyLogic::Building& building : ColonyLogic::buildings())
            if (param.text("cat").empty() ? !DailyMeasures::built_types().contains(building.id) : building.category == param.text("cat"))
                for (Place colony : ColonyLogic::keys()) guided::build_in(colony, building.id);
    if (kind == "upgrade_bld")
        for (Place colony : ColonyLogic::keys())
            for (const ColonyLogic::Standing& building : ColonyLogic::colony(colony).buildings)
                ColonyLogic::start_upgrade(colony, building.at);
    if (kind == "vessa_module")
        for (const Built& module : VessaLogic::modules_on_deck()) VessaLogic::start_upgrade(module.at);
    if (kind == "vessa_district")
        for (auto [id, level] : Sim::state().record("ship").record("districts").copy()) Sim::upgrade_district(id);
    if (kind == "station_build")
        for (const StationLogic::Type& type : StationLogic::stations())
            for (Place at : StationLogic::targets(here, type.id)) StationLogic::start_build(at, type.id);
    if (kind == "harvester_build") AsteroidLogic::build_harvester();
    if (kind == "found_colony") guided::settle();
    if (kind == "scan_system" || kind == "scan_new_type") SystemLogic::start_scan(here), BodyLogic::start_scan(param.text("id"));
    if (kind == "scout_send") on_all_bodies([](Place at) { ScoutLogic::send(at); });
    if (kind == "vessa_orbit") on_all_bodies([](Place at) { VessaOrbit::start_move(at); });
    if (kind == "jump_new") guided::fly_to();
    if (kind == "expedition_kind")
        for (int64_t i = 0; i < ExpeditionLogic::target_count(); ++i)
            if (ExpeditionLogic::target(i).kind == param.text("kind")) ExpeditionLogic::send(i, ExpeditionLogic::auto_group());
    if (kind == "asteroid_harvest")
        for (const AsteroidLogic::Rock& rock : AsteroidLogic::discovered(here)) AsteroidLogic::start_harvest(here, rock.id);
    if (kind == "comet_harvest") AsteroidLogic::start_harvest_task({here, CometLogic::active_visible(here).n, AsteroidLogic::Goal::Comet});
    if (kind == "bio_survey") on_all_bodies([](Place at) { SurveyLogic::start_bio(at); });
    if (kind == "deep_survey") on_all_bodies([](Place at) { SurveyLogic::start_deep(at); });
    if (kind == "ruin_study") on_all_bodies(NativesLogic::start_study);
    if (kind == "moon_survey") on_all_bodies(MoonLogic::start_survey);
    if (kind == "first_contact" && FirstContactLogic::check())
        for (const FirstContactLogic::Option& option : FirstContactLogic::options(FirstContactLogic::pending()))
            if (FirstContactLogic::choose(option.id).ok) break;
    if (kind == "research_branch")
        for (const ResearchLogic::Tech& tech : ResearchLogic::nodes_of(param.text("branch"))) ResearchLogic::start(tech.id);
    if (kind == "biocode") BiocodeLogic::start();
    if (kind == "ship_tier" || kind == "ship_new") FleetLogic::start_build(param.text("id"));
    if (kind == "rank_up") guided::buy_ship(List::of("heavy", "agile", "lance"));
    if (kind == "power_gain") FleetLogic::add_ships("heavy_4");                 // his yard has soon built all that it may
    if (kind == "npc_reply")
        for (int64_t choice = 0; choice < 4 && NpcEventLogic::has_pending(); ++choice) NpcEventLogic::choose(choice);
    if (kind == "diplomacy")
        for (NativesLogic::Policy policy : NativesLogic::policies())
            if (!NativesLogic::is_violent(policy))
                on_all_bodies([&](Place at) { NativesLogic::start_policy(at, policy); });
    if (kind == "truce")
        for (const auto& guest : FactionLogic::presence(here)) FactionLogic::start_bribe(here, guest.faction);
    if (kind == "faction_trade" || kind == "hire_mercs" || kind == "hostile_op")
        for (const auto& guest : FactionLogic::presence(here)) deal_with(guest.faction);
    if (kind == "repair")
        for (const FleetLogic::Ship& ship : FleetLogic::ships()) FleetLogic::start_repair(ship.id);
    if (kind == "story_claim")
        for (const StoryLogic::Chapter& chapter : StoryLogic::chapters()) StoryLogic::claim(chapter.id);
}

std::vector<DailyLogic::Task> open_tasks() {
    std::vector<DailyLogic::Task> open;
    for (const DailyLogic::Block& block : DailyLogic::progress().blocks)
        for (const DailyLogic::Task& task : block.tasks)
            if (!task.claimed && !DailyLogic::can_claim(task.id)) open.push_back(task);
    return open;
}

bool is_open(const char* kind) {
    const std::vector<DailyLogic::Task> open = open_tasks();
    return std::any_of(open.begin(), open.end(), [kind](const DailyLogic::Task& task) { return task.kind == kind; });
}

// Some get in each other's way: elsewhere the others can't be done, and the Vessa flies to one world at a time.
bool comes_later(const Text& kind, int64_t hour) {
    return (kind == "jump_new" && hour < 12 && open_tasks().size() > 1) || (kind == "vessa_orbit" && is_open("found_colony"));
}

}


TEST(DailyRoad, EveryTaskCanBeDone) {
    wall::pretend(20000.0 * DailyLogic::DAY_SECONDS + 60);
    Sim::new_game(5);
    int64_t offered = 0;
    for (int64_t day = 0, days = samples(20, 60); day < days; ++day) {
        offered += int64_t(open_tasks().size());
        for (int64_t hour = 0; hour < 23; ++hour) {
            guided::stock_up();
            for (const DailyLogic::Task& task : open_tasks()) {
                const Text id = task.id;
                if (!comes_later(task.kind, hour)) attempt(task.kind, DailyLogic::record().record("param").record(id));
            }
            DailyLogic::sync(true);
            if (!is_open("research_branch")) guided::learn();                   // else he saves for that
            guided::pursue(MissionLogic::active_step().condition);
            let_time_pass(HOUR, HOUR / 2);
            MissionLogic::evaluate();
        }
        for (const DailyLogic::Task& task : open_tasks()) ADD_FAILURE() << "day " << day << ": " << task.id.c_str();
        let_time_pass(HOUR, HOUR / 2);
    }
    EXPECT_GT(offered, 40);
}
