#include "tests/rules/missions/beginner.h"

#include "base/terms.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/daily/DailyLogic.h"
#include "rules/daily/DailyWay.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/missions/MissionAim.h"
#include "rules/missions/MissionLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "tests/late_game/playing.h"
#include "tests/rules/economy/player.h"
#include "tests/rules/missions/guided_player.h"

#include <utility>

namespace {

constexpr int LOOKS = 8;                               // at one visit
constexpr double BETWEEN_LOOKS = 4 * MINUTE, SAVING = 72 * HOUR;

int64_t here() { return GalaxyLogic::current_index(); }

Places worlds_here() {
    Places worlds;
    for (int64_t body = 0; body < int64_t(SystemGen::ensure(here()).bodies().size()); ++body) worlds.push_back({here(), body});
    return worlds;
}

Record price_at(const Destination& way) {
    if (way.card == "tech") return ResearchLogic::cost_of(way.id);
    if (way.card == "ship") return FleetLogic::build_cost(way.id);
    const ColonyLogic::Step step = ColonyLogic::next_step(Place::of(way.card == "colony" ? way.id : Text()));
    return step.raises() ? ColonyLogic::cost_at(step.building, step.level) : Record();
}

// Whether something is missing, for which there is room and which comes in by itself within some days.
bool saves_up(const Record& price) {
    const Record income = StorageLogic::income_all();
    bool short_of_it = false;
    for (auto [id, amount] : price) {
        const double missing = amount.real() - Sim::get_resource(id), most = StorageLogic::cap(id);
        if (missing <= 0) continue;
        if (missing > income.real(id) * SAVING / HOUR || (most >= 0 && amount.real() > most)) return false;
        short_of_it = true;
    }
    return short_of_it;
}

// The game asks before she moors anywhere for days, or leaves before it is done. No task of the day is worth that.
bool costs_days(const Destination& way) {
    if (way.screen == "galaxy") return VessaOrbit::is_moving();
    return way.card == "orbit" && VessaOrbit::next_deploy_seconds(Place::of(way.id)) >= VessaOrbit::DEPLOY_CONFIRM_SECONDS;
}

// What lies ready to be taken.
void take_gifts() {
    guided::answer_visitors();
    ShopLogic::claim_daily();
    while (guided::unpack()) {
    }
    guided::collect();
    guided::claim_week();
    guided::listen();
    MissionLogic::evaluate();
}

}


Beginner::Beginner(Temper temper, int64_t seed)
    : temper_(temper),
      seed_(seed),
      sobers_on_(temper == Temper::Obedient ? 0 : temper == Temper::Curious ? 1 + seed % 5 : 4 + seed % 10),
      random_(seed) {
    Clock::task_finished.connect(this, guided::meet_chance);
    Clock::task_started.connect(this, [this](const Clock::Task& task) { task_ = task.id(); });
    MissionLogic::step_changed.connect(this, [this] { stuck_since_ = -1, on_step_ = 0; });
}

// He comes back after some hours or a day; who is careless forgets the game for days.
void Beginner::visit() {
    const bool forgets = temper_ == Temper::Careless && !obeys();
    if (Clock::base_seconds() > 0) be_away(HOUR * (forgets ? random_.real(5, 80) : random_.real(2, 24)));
    for (int i = 0; i < LOOKS; ++i) {
        if (i > 0) let_time_pass(BETWEEN_LOOKS);
        take_gifts();
        look();
    }
}

// After some days everybody comes to follow the missions.
bool Beginner::obeys() const { return Clock::day() >= sobers_on_; }

void Beginner::look() {
    if (obeys()) obey();
    else if (temper_ == Temper::Curious) look_round();
    else squander();
}

// The mission comes first, then what the colonies need and advise, and last the tasks of the day.
void Beginner::obey() {
    if (ColonyLogic::keys().empty()) return choose_home();
    follow_mission();
    if (EnergyLogic::balance_per_min() < 0) guided::light_up();
    guided::grow_all();
    for (const DailyLogic::Block& block : DailyLogic::progress().blocks)
        for (const DailyLogic::Task& task : block.tasks)
            if (const Destination way = DailyWay::of(task); !task.done && !costs_days(way)) guided::follow(way);
}

void Beginner::follow_mission() {
    const double since = std::exchange(followed_at_, Clock::base_seconds());
    if (since > 0 && !VessaOrbit::is_moving()) on_step_ += followed_at_ - since;
    const Destination way = MissionAim::now();
    const bool begun = guided::follow(way);
    if (begun) for_mission_ = task_;
    const bool waits = VessaOrbit::is_moving() || !Clock::task(for_mission_).empty() || saves_up(price_at(way));
    if (begun || waits || MissionLogic::active_step().empty()) stuck_since_ = -1;
    else if (stuck_since_ < 0 && ResearchLogic::check_start(way.id) != "slots") stuck_since_ = Clock::base_seconds();
}

double Beginner::stuck_for() const { return stuck_since_ < 0 ? 0 : Clock::base_seconds() - stuck_since_; }

// Each world on which one can begin is somebody's home, and some look for one at another star.
void Beginner::choose_home() {
    Places homes;
    for (Place world : worlds_here())
        if (is_one_of(ColonyLogic::check_surface_found(world), {"", "resources", "need_orbit"})) homes.push_back(world);
    if (!SystemLogic::is_scanned(here()) || homes.empty()) return void(guided::settle());

    const Place home = homes.at(seed_ % int64_t(homes.size() + (here() == 0)));
    if (home.empty()) guided::follow(MissionAim::of({{"type", "visited"}}));
    else if (!CaptureLogic::settle(home)) VessaOrbit::start_move(home);
}

void Beginner::look_round() {
    const Places worlds = worlds_here();
    const Place any = worlds.at(random_.whole(0, int64_t(worlds.size()) - 1));
    ScoutLogic::send(any);
    if (random_.chance(0.3)) VessaOrbit::start_move(any);
    if (random_.chance(0.1)) GalaxyLogic::start_travel(random_.whole(0, int64_t(GalaxyGen::ensure().size()) - 1));
    do_as_one_likes(random_);
}

// Whatever is offered is bought, what stands in the way is taken down, and everybody is sent off.
void Beginner::squander() {
    if (ColonyLogic::keys().empty()) guided::settle();
    do_as_one_likes(random_);
    for (const ShopLogic::Item& item : ShopLogic::goods())
        if (random_.chance(0.1)) ShopLogic::buy(item.id, ShopLogic::Pay::DarkMatter), ShopLogic::use(item.id);
    for (Place colony : ColonyLogic::keys())
        for (const ColonyLogic::Standing& building : ColonyLogic::colony(colony).buildings)
            if (random_.chance(0.03)) ColonyLogic::demolish(colony, building.at);
    for (Place world : worlds_here()) ScoutLogic::send(world);
    guided::follow({"fleet", "part", "expedition"});
    for (const PirateLogic::Lair& lair : PirateLogic::lairs()) PirateLogic::launch_replay(lair.id);
    patrol();
    fight(0);
}
