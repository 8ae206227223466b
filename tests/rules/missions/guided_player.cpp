#include "tests/rules/missions/guided_player.h"

#include "base/terms.h"
#include "base/text.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/asteroids/CometLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/core/Sim.h"
#include "rules/daily/DailyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/events/EventLogic.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/missions/MissionAim.h"
#include "rules/missions/MissionLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/npc/FirstContactLogic.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/story/StoryLogic.h"
#include "rules/system/SurveyLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <algorithm>

namespace guided {

namespace {

int64_t here() { return GalaxyLogic::current_index(); }

bool begun(const Clock::Task& task) { return !task.empty(); }

bool explore(const Text& kind) {
    for (int64_t i = 0; i < ExpeditionLogic::target_count(); ++i)
        if ((kind.empty() || ExpeditionLogic::target(i).kind == kind) && begun(ExpeditionLogic::send(i, ExpeditionLogic::auto_group())))
            return true;
    return false;
}

// Whose harvesters are lost finds the yard for them on the same page.
bool harvest() {
    if (AsteroidLogic::harvesters() == 0 && begun(AsteroidLogic::build_harvester())) return true;
    for (const AsteroidLogic::Rock& rock : AsteroidLogic::discovered(here()))
        if (begun(AsteroidLogic::start_harvest(here(), rock.id))) return true;
    const CometLogic::Comet comet = CometLogic::active_visible(here());
    return !comet.empty() && begun(AsteroidLogic::start_harvest_task({here(), comet.n, AsteroidLogic::Goal::Comet}));
}

// What the neighbours here offer.
bool deal(const Text& about) {
    for (const FactionLogic::Presence& guest : FactionLogic::presence(here())) {
        if (about == "truce" && FactionLogic::start_bribe(here(), guest.faction)) return true;
        if (about == "hire_mercs" && FactionLogic::start_hire_mercs(guest.faction, 1)) return true;
        if (about == "faction_trade" && FactionLogic::start_trade(here(), 0)) return true;
        if (about == "hostile_op" && begun(FactionLogic::start_hunt(here(), guest.faction))) return true;
    }
    return about == "hostile_op" && begun(FactionLogic::start_cleanse(here()));
}

bool place(const VessaLogic::Module& module) {
    const CellSize grid = VessaLogic::grid_size();
    for (int64_t cell = 0; cell < grid.width * grid.height; ++cell)
        if (begun(VessaLogic::start_build({cell % grid.width, cell / grid.width}, module.id))) return true;
    return false;
}

bool grow_deck() {
    for (const Built& module : VessaLogic::modules_on_deck())
        if (begun(VessaLogic::start_upgrade(module.at))) return true;
    return std::any_of(VessaLogic::modules().begin(), VessaLogic::modules().end(), place);
}

// Where more ships than there are can't be led, hangars and the bridge help, as the yard says.
bool build_ship(const Text& id) {
    if (FleetLogic::check_build(id) != "cp") return begun(FleetLogic::start_build(id));
    for (const VessaLogic::Module& module : VessaLogic::modules())
        if (module.gains.hangar > 0 && place(module)) return true;
    return begun(Sim::upgrade_district("command")) || begun(VessaFleetLogic::start_level(VessaFleetLogic::MAIN_ID));
}

bool grow_districts() {
    for (auto [id, level] : Sim::section("ship").record("districts").copy())
        if (begun(Sim::upgrade_district(id))) return true;
    return false;
}

// Ships, too: those that can be paid for.
bool grow_all_that_counts() {
    bool any = grow_all() | grow_deck() | grow_districts() | study();
    for (const FleetLogic::Ship& ship : FleetLogic::ships()) any = any || (ship.is_warship() && begun(FleetLogic::start_build(ship.id)));
    return any;
}

bool work_in_space() {
    for (const StationLogic::Type& type : StationLogic::stations())
        for (Place at : StationLogic::targets(here(), type.id))
            if (begun(StationLogic::start_build(at, type.id))) return true;
    return false;
}

bool make_peace(Place at) {
    for (const NativesLogic::Policy policy : NativesLogic::policies())
        if (!NativesLogic::is_violent(policy) && begun(NativesLogic::start_policy(at, policy))) return true;
    return false;
}

// Whoever is asked whether she shall leave a landing says no.
bool fly(int64_t to) { return CaptureLogic::section().empty() && begun(GalaxyLogic::start_travel(to)); }

// What is lacking, as its card says: most alloys can be smelted.
bool smelt(const Record& price) {
    bool any = false;
    for (auto [id, amount] : price)
        if (amount.real() > Sim::get_resource(id)) any |= begun(MaterialsLogic::start_craft(id));
    return any;
}

bool choose_story() {
    for (const StoryLogic::Chapter& chapter : StoryLogic::chapters())
        if (StoryLogic::choice_pending(chapter.id)) return StoryLogic::choose(chapter.id, chapter.options[0].id);
    return listen();
}

Place colony_in(const Text& link) { return Place::of(text::split(link, "/")[0]); }     // "0:3/mine"

// What is due on a card, whose link names a thing or a world.
struct Order {
    const char* card;
    bool (*give)(const Text& id);
};
constexpr Order ORDERS[] = {
    {"scan", [](const Text&) { return begun(SystemLogic::start_scan(here())); }},
    {"orbit", [](const Text& id) { return begun(VessaOrbit::start_move(Place::of(id))); }},
    {"base", [](const Text& id) { return CaptureLogic::settle(Place::of(id)); }},
    {"deep", [](const Text& id) { return begun(SurveyLogic::start_deep(Place::of(id))); }},
    {"bio", [](const Text& id) { return begun(SurveyLogic::start_bio(Place::of(id))); }},
    {"scout", [](const Text& id) { return begun(ScoutLogic::send(Place::of(id))); }},
    {"ruins", [](const Text& id) { return begun(NativesLogic::start_study(Place::of(id))); }},
    {"moon", [](const Text& id) { return begun(MoonLogic::start_survey(Place::of(id))); }},
    {"policy", [](const Text& id) { return make_peace(Place::of(id)); }},
    {"works", [](const Text&) { return work_in_space(); }},
    {"colony", [](const Text& id) { return grow(Place::of(id)); }},
    {"site", [](const Text& id) { return build_in(colony_in(id), text::split(id, "/")[1]); }},
    {"cell", [](const Text& id) { return begun(ColonyLogic::start_upgrade(colony_in(id), Cell::of(text::split(id, "/")[1]))); }},
    {"tech", [](const Text& id) { return begun(ResearchLogic::start(id)) || smelt(ResearchLogic::cost_of(id)); }},
    {"ship", build_ship},
    {"expedition", explore},
    {"deal", deal},
};

// The same for parts of pages.
struct Part {
    const char* id;
    bool (*give)();
};
constexpr Part PARTS[] = {
    {"course", [] { return PowerLogic::set_doctrine(PowerLogic::Doctrine::Economy); }},
    {"power", grow_all_that_counts},
    {"weekly", claim_week},
    {"daily", collect},
    {"story", choose_story},
    {"npc", [] { answer_visitors(); return true; }},
    {"biocode", [] { return begun(BiocodeLogic::start()); }},
    {"deck", grow_deck},
    {"districts", grow_districts},
    {"asteroids", harvest},
    {"expedition", [] { return explore({}) || (ExpeditionLogic::auto_group().empty() && build_ship("scout")); }},
};

}


void stock_up() {
    for (Text id : Sim::ALL_RESOURCES) Sim::add_resource(id, 4000);
    Sim::add_resource("energy", std::max(StorageLogic::cap("energy") - Sim::get_resource("energy"), 0.0));   // he builds no power stations
    for (const char* id : {"titanium", "tungsten", "neodymium", "iridium", "carbon", "gems", "xenon", "composite", "diamond"})
        Sim::add_resource(id, 200);
}


bool build_in(Place colony, const Text& id) {
    const ColonyLogic::Spot spot = ColonyLogic::auto_place(colony, id);
    return begun(ColonyLogic::start_build(colony, spot.at, id, spot.turned));
}

// Its centre opens more ground.
bool grow(Place colony) {
    const ColonyLogic::Step step = ColonyLogic::next_step(colony);
    if (step.kind != step.Build) return begun(ColonyLogic::start_upgrade(colony, step.at));
    if (step.builds()) return build_in(colony, step.building);
    for (const ColonyLogic::Building& building : ColonyLogic::buildings())
        if (build_in(colony, building.id)) return true;
    return false;
}

bool grow_all() {
    bool any = false;
    for (Place colony : ColonyLogic::keys()) any |= grow(colony);
    return any;
}

bool light_up() {
    for (Place colony : ColonyLogic::keys()) {
        for (const ColonyLogic::Standing& building : ColonyLogic::colony(colony).buildings)
            if (building.kind && building.kind->category == "energy" && begun(ColonyLogic::start_upgrade(colony, building.at))) return true;
        for (const ColonyLogic::Building& building : ColonyLogic::buildings_of("energy"))
            if (build_in(colony, building.id)) return true;
    }
    return false;
}

bool study() {
    for (Text branch : ResearchLogic::branches())
        for (const ResearchLogic::Tech& tech : ResearchLogic::nodes_of(branch))
            if (begun(ResearchLogic::start(tech.id))) return true;
    return false;
}

void learn() {
    while (study()) {
    }
}


bool follow(const Destination& link) {
    for (const Order& order : ORDERS)
        if (link.card == order.card) return order.give(link.id);
    for (const Part& part : PARTS)
        if (link.id == part.id) return part.give();
    if (link.screen == "galaxy") return fly(system_index(link.id));
    if (link.screen == "system") return begun(SystemLogic::start_scan(here()));
    if (link.screen == "research") return study();
    return link.screen == "colony" && ColonyLogic::keys().empty() && settle();
}

bool settle() { return follow(MissionAim::of({{"type", "colony_exists"}, {"other_than_first", true}})); }


void answer_visitors() {
    while (NpcEventLogic::has_pending()) {
        int64_t choice = 0;
        while (choice < 4 && !NpcEventLogic::choose(choice).ok) ++choice;
        if (choice == 4 && !NpcEventLogic::walk_away().ok) break;
    }
    if (!FirstContactLogic::check()) return;
    for (const FirstContactLogic::Option& option : FirstContactLogic::options(FirstContactLogic::pending()))
        if (FirstContactLogic::choose(option.id).ok) return;
}

// The first answer that is open will do.
void meet_chance(const Clock::Task& task) {
    const EventLogic::Occasion context = EventLogic::context_for_task(task);
    if (context.empty()) return;

    Record section = EventLogic::section();
    section.add("rolls", 1);
    Random random(hash_value(List::of(Sim::seed(), section.whole("rolls"))));
    for (Text event = EventLogic::roll(context, random); !event.empty(); event = EventLogic::next_pending())
        for (const EventLogic::Choice& choice : EventLogic::get_event(event).choices)
            if (EventLogic::can_choose(choice) && EventLogic::resolve(event, choice.id, random)) break;
}

bool unpack() {
    for (const auto& [id, count] : ShopLogic::inventory_list())
        if (ShopLogic::effect_of(id).use == ShopLogic::Use::Pack && ShopLogic::use(id)) return true;
    return false;
}

bool collect() {
    bool any = DailyLogic::claim_bonus();
    for (const DailyLogic::Block& block : DailyLogic::progress().blocks)
        for (const DailyLogic::Task& task : block.tasks) any |= DailyLogic::claim(task.id);
    return any;
}

bool claim_week() {
    const WeeklyEvents::Progress week = WeeklyEvents::progress();
    bool any = false;
    for (int64_t i = 0; i < int64_t(week.goals.size()); ++i) any |= WeeklyEvents::claim(i);
    for (int64_t i = 0; i < int64_t(week.tiers.size()); ++i) any |= WeeklyEvents::claim_tier(i);
    return any;
}

bool listen() {
    bool any = false;
    for (const StoryLogic::Chapter& chapter : StoryLogic::chapters()) any |= StoryLogic::claim(chapter.id);
    return any;
}

}
