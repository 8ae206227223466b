// The day and its list of tasks.
#include "rules/daily/DailyLogic.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/table.h"
#include "base/text.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/daily/DailyGates.h"
#include "rules/daily/DailyMeasures.h"

#include <set>

namespace DailyLogic {

namespace {

constexpr int64_t HISTORY_DAYS = 14;
const Record CLAIMS = frozen({{"claimed", List()}});

Template read_template(const Record& row) {
    return {row.text("id"), row.text("block"), row.text("kind"), row.text("act"), row.text("branch"), row.real("w", 1),
            row.real("target", 1), Reward::of(row.record("reward"))};
}

Table<Template> table(catalogue(), "templates", read_template);

// A task that may come today, and what it is about.
struct Candidate {
    Template task;
    Record param;
};

// The list of a day while it is drawn. A kind of deed comes only once in it.
class Draw {
public:
    explicit Draw(int64_t day) : random_(fmt("daily:%d:%d", Sim::seed(), day)), before_(yesterday(day)) {}

    Record all() {
        for (Record block : catalogue()().list("blocks")) add_block(block);
        take(left_over_, MIN_TASKS - int64_t(ids_.size()));
        return {{"ids", ids_}, {"param", params_}};
    }

private:
    static List yesterday(int64_t day) { return Day(Sim::state().record("daily").record("days").record(text::number(day - 1))).ids(); }

    // Every gate may draw, also for tasks that yesterday had: the order is part of the result.
    void add_block(const Record& block) {
        List count = block.list("count");
        int64_t wanted = random_.whole(count.at(0).whole(2), count.at(1).whole(3));
        std::vector<Candidate> pool;
        for (const Template& task : templates()) {
            if (task.block != block.text("id")) continue;
            Record param = DailyGates::open(task, random_);
            if (param.missing()) continue;
            (before_.has(task.id) ? left_over_ : pool).push_back({task, param});
        }
        take(pool, wanted);
    }

    void take(std::vector<Candidate>& from, int64_t count) {
        for (; count > 0; --count) {
            std::erase_if(from, [&](const Candidate& one) { return acts_.contains(one.task.act); });
            if (from.empty()) return;
            Candidate chosen = weighted(from);
            ids_.append(chosen.task.id);
            params_.set(chosen.task.id, chosen.param);
            acts_.insert(chosen.task.act);
        }
    }

    Candidate weighted(const std::vector<Candidate>& from) {
        double total = 0;
        for (const Candidate& one : from) total += one.task.weight;
        double rest = random_.real() * total;
        for (const Candidate& one : from) {
            rest -= one.task.weight;
            if (rest <= 0) return one;
        }
        return from.back();
    }

    Random random_;
    List before_, ids_;
    Record params_;
    std::set<Text> acts_;
    std::vector<Candidate> left_over_;
};

Day new_day(int64_t day) {
    const Record drawn = pick(day);
    Record base, best;
    const Day today = {{"ids", drawn.list("ids")}, {"param", drawn.record("param")}, {"base", base}, {"best", best},
                     {"flags", Record()}, {"snap", DailyMeasures::snapshot()}, {"claimed", List()}, {"bonus", false},
                     {"clock0", Clock::base_seconds()}};
    for (Text id : today.ids()) {
        base.set(id, DailyMeasures::measure(template_(id).kind, today.about(id), today));
        best.set(id, 0.0);
    }
    return today;
}

int64_t number_of(const Value& day) {
    int64_t number = 0;
    text::read_whole(day.view(), number);
    return number;
}

void forget_old(Record days, const Text& today) {
    List keys;
    for (auto [key, day] : days) keys.append(key);
    keys.sort([](const Value& a, const Value& b) { return number_of(a) > number_of(b); });
    for (int64_t i = catalogue()().whole("history_days", HISTORY_DAYS); i < int64_t(keys.size()); ++i)
        if (keys.at(i) != today) days.erase(keys.at(i).text());
}

}


Catalogue& catalogue() {
    static Catalogue file("data/daily.json");
    return file;
}

const std::vector<Template>& templates() { return table.all(); }

const Template& template_(const Text& id) { return table.find(id); }

Reward bonus_reward() { return Reward::of(catalogue()().record("bonus")); }


int64_t day_id() { return utc_day(wall::now()); }

double time_left() { return DAY_SECONDS - posmod(wall::now(), DAY_SECONDS); }

Record pick(int64_t day) {
    const Economy::Look look;
    return Draw(day).all();
}

// Looking for tasks can change sections, and who hears of that may ask for today's list: there is none until it is drawn.
Day record() {
    static bool drawing = false;
    if (drawing || !Sim::started() || Sim::state().empty()) return Value().record();

    Record section = Sim::state().ensure_record("daily");
    if (!section.has("v")) section.set("v", 1);
    Record days = section.ensure_record("days");
    Text today = text::number(day_id());
    if (Day(days.record(today)).ids().missing()) {
        drawing = true;
        Record drawn = new_day(day_id());
        drawing = false;
        days.set(today, drawn);
        forget_old(days, today);
    }
    return healed(days, today, CLAIMS);
}

}
