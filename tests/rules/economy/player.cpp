#include "tests/rules/economy/player.h"

#include "base/clock.h"
#include "rules/bots/BotState.h"
#include "rules/bots/BotTrade.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/daily/DailyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/journal/JournalLogic.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/missions/MissionLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/rating/RatingLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/story/StoryLogic.h"
#include "tests/late_game/playing.h"
#include "tests/rules/missions/guided_player.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

namespace {

constexpr double PATIENCE = 12 * HOUR;   // that he saves for one thing before he looks for another
constexpr double HAGGLED = 0.8;          // of a fair price, for what captains sell

}


Record asked() { return MissionLogic::active_step().condition; }

bool asks_for(const char* type) { return asked().text("type") == type; }


Player::Player(const Habits& habits) : habits_(habits) {
    Clock::task_started.connect(&ears_, [this](const Clock::Task& task) {
        ++diary.begun;
        diary.smelted += task.kind() == "material_craft";
    });
    Clock::task_finished.connect(&ears_, guided::meet_chance);
    Sim::resources_changed.connect(&ears_, [this](const Record& wallet) {
        diary.metal_spent += std::max(metal_ - wallet.real("metal"), 0.0);
        metal_ = wallet.real("metal");
    });
}

void Player::live_through(int64_t day) {
    if (day % 7 >= habits_.days_a_week) return be_away_until(double(day + 1) * DAY);
    for (double hour : habits_.visits) {
        be_away_until(double(day) * DAY + hour * HOUR);
        visit(std::min(double(day) * DAY + hour * HOUR + habits_.lasting * MINUTE, double(day + 1) * DAY));
    }
    be_away_until(double(day + 1) * DAY);
}

void Player::be_away_until(double time) { be_away(std::max(time - Clock::base_seconds(), 0.0)); }

void Player::visit(double until) {
    for (Text id : Sim::ALL_RESOURCES) {
        diary.full[id] += StorageLogic::fill(id) >= 0.98;
        diary.empty[id] += Sim::get_resource(id) < 1;
    }
    const int64_t begun = diary.begun, smelted = diary.smelted;
    lacking_.clear();
    land();
    while (Clock::base_seconds() < until - 0.5) {
        look_in();
        const double looking_away = std::min(habits_.between_looks * MINUTE, until - Clock::base_seconds());
        let_time_pass(looking_away, std::min(looking_away, 10 * MINUTE));
    }
    ++diary.visits;
    diary.idle += diary.begun == begun;
    diary.only_smelted += diary.begun > begun && diary.begun - begun == diary.smelted - smelted;
    for (const Text& id : lacking_) ++diary.lacking[id];
    for (Text id : Sim::ALL_RESOURCES) diary.left_over[id] += StorageLogic::fill(id) >= 0.7;
}

// Each thing gets its turn to be paid for first.
void Player::look_in() {
    income_ = StorageLogic::income_all();
    JournalLogic::reconcile();
    earn();
    guided::answer_visitors();
    use_goods();
    fight(SAFE);
    expand();
    if (ColonyLogic::keys().empty()) return;
    research();
    void (Player::*const works[])() = {&Player::tend_all, &Player::build_ships, &Player::improve_vessa,
                                       &Player::build_in_space};
    const size_t turn = size_t(Clock::base_seconds() / (4 * HOUR));
    for (size_t i = 0; i < std::size(works); ++i) (this->*works[(turn + i) % std::size(works)])();
    survey();
    send_ships();
    patrol();
    trade();
    if (habits_.wants_everything) stock_up();
}

// Saves up for what only metal or science keeps him from. While a rare material is on its way he does something else.
Player::Outcome Player::wait_for(const Record& cost) {
    bool saving = true;
    for (auto [id, amount] : cost) {
        const double missing = amount.real() - Sim::get_resource(id);
        if (missing <= 0) continue;
        lacking_.insert(id);
        saving = saving && (id == "metal" || id == "science") && missing <= income_.real(id) * PATIENCE / HOUR;
    }
    if (!saving) procure(cost);
    return saving ? Outcome::Saving : Outcome::Hopeless;
}

// Makes or digs what does not come by itself.
void Player::procure(const Record& cost) {
    for (auto [id, amount] : cost) {
        const double missing = amount.real() - Sim::get_resource(id);
        if (missing <= 0) continue;
        if (MaterialsLogic::def(id).is_craftable()) {
            if (MaterialsLogic::start_craft(id).empty() && MaterialsLogic::pending_task(id).empty())
                procure(MaterialsLogic::def(id).recipe);
            continue;
        }
        for (const ColonyLogic::Building& building : ColonyLogic::buildings()) {
            const std::vector<ColonyLogic::Flow>& yields = building.effect_at(1).yields;
            const int wanted = ColonyLogic::number_of(id);
            if (std::none_of(yields.begin(), yields.end(), [&](const ColonyLogic::Flow& flow) { return flow.resource == wanted; }))
                continue;
            for (Place colony : ColonyLogic::keys())
                if (ColonyLogic::building_code(colony, building.id).empty()) pursue(colony, {building.id});
        }
    }
}

void Player::earn() {
    MissionLogic::ack();
    while (MissionLogic::evaluate()) MissionLogic::ack();
    if (asks_for("doctrine_chosen")) PowerLogic::set_doctrine(named(habits_.course, PowerLogic::Doctrine::Balanced));
    for (const StoryLogic::Chapter& chapter : StoryLogic::chapters()) {
        if (StoryLogic::choice_pending(chapter.id)) StoryLogic::choose(chapter.id, chapter.options[0].id);
        StoryLogic::claim(chapter.id);
    }
    DailyLogic::sync(true);
    const bool new_day = std::exchange(day_id_, DailyLogic::day_id()) != DailyLogic::day_id();
    for (Text id : DailyLogic::record().list("ids")) {
        diary.offered[id] += new_day;
        diary.done[id] += DailyLogic::claim(id);
    }
    DailyLogic::claim_bonus();
    follow_week();
    ShopLogic::claim_daily();
    RatingLogic::claim();
}

void Player::follow_week() {
    const WeeklyEvents::Progress progress = WeeklyEvents::progress();
    if (const Text week = WeeklyEvents::current().id; std::exchange(week_, week) != week) {
        diary.weekly_goals += goals_;
        diary.weekly_done += goals_done_;
    }
    goals_ = int64_t(progress.goals.size());
    goals_done_ = 0;
    for (const WeeklyEvents::Goal& goal : progress.goals) goals_done_ += goal.done;
    guided::claim_week();
}

void Player::use_goods() {
    for (const auto& [id, count] : ShopLogic::inventory_list()) {
        while (ShopLogic::use(id)) {
        }
        for (Clock::Task task : Clock::tasks())
            if (ShopLogic::use(id, {.task = task.id()})) break;
    }
}

// What lies about goes to a captain for what is lacking.
void Player::trade() {
    Text spare = "metal";
    for (const char* id : {"energy", "water"})
        if (StorageLogic::fill(id) > StorageLogic::fill(spare)) spare = id;
    if (StorageLogic::fill(spare) < 0.5) return;
    for (const Text& wanted : lacking_)
        for (const Captain& captain : BotState::server_captains()) {
            const Arch arch = captain.arch;
            const Goods give{spare, BotTrade::volume_limit(spare, arch)};
            const int64_t amount = std::min({int64_t(HAGGLED * double(BotTrade::fair_amount(give, wanted))),
                                             BotTrade::volume_limit(wanted, arch), BotState::stock_of(captain).whole(wanted)});
            if (!BotTrade::check({give, {wanted, amount}}, arch, BotState::stock_of(captain)).empty()) continue;
            Record deal = BotTrade::new_action(BotTrade::DealKind::Trade, captain.id, int64_t(Clock::base_seconds()));
            deal.set("give", give.stored());
            deal.set("get", Goods{wanted, amount}.stored());
            if (!BotTrade::settle(captain, deal).empty()) continue;
            ++diary.deals;
            return;
        }
}

void Player::stock_up() {
    for (const MaterialsLogic::Material& material : MaterialsLogic::all()) {
        if (const Text& id = material.id; StorageLogic::fill(id) < 0.5) MaterialsLogic::start_craft(id);
    }
}
