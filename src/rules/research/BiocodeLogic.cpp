#include "rules/research/BiocodeLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/mega/MegaLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/system/SurveyLogic.h"

#include "base/numbers.h"
#include "base/rows.h"
#include "base/translate.h"

#include <algorithm>

namespace BiocodeLogic {

namespace {

constexpr const char* KIND = "biocode_research";
constexpr double CUT_PER_POINT = 0.01, MAX_CUT = 0.5;

Rows& rows() {
    static Rows all(track(), "stages");
    return all;
}

void finish(const Orders::Done& done) {
    Record section = done.order;
    const Text id = section.text("stage");
    section.set("stage", "");
    if (!stage(id).missing() && !is_done(id)) {
        section.list("done").append(id);
        Sim::log_event("log.biocode_stage", {{"stage", tr("bc.stage." + id + ".name")}});
    }
    Sim::state_changed("biocode");
}

const Orders laboratory({KIND}, "biocode.task", finish);

// The share of time saved by bio points.
double points_cut() { return clamp(SurveyLogic::bio_points() * CUT_PER_POINT, 0.0, MAX_CUT); }

}


Catalogue& track() {
    static Catalogue file("data/biocode.json");
    return file;
}

List stages() { return rows().all(); }

List chapters() { return track()().list("chapters"); }

Record stage(const Text& id) { return rows().find(id); }

List stages_of(const Text& chapter) {
    List found;
    for (Record stage : stages())
        if (stage.text("chapter") == chapter) found.append(stage);
    return found;
}


Record state() {
    if (!Sim::started()) return {};

    Record game = Sim::state();
    if (game.record("biocode").list("done").missing())
        game.set("biocode", Record{{"done", List()}, {"task", 0}, {"stage", ""}});
    return game.record("biocode");
}

bool is_done(const Text& id) { return state().list("done").has(id); }

int64_t level() { return int64_t(state().list("done").size()); }

Record next_stage() {
    for (Record stage : stages())
        if (!is_done(stage.text("id"))) return stage;
    return {};
}

bool is_complete() { return next_stage().empty(); }

Record running_task() { return laboratory.running(); }

Record running_stage() { return running_task().empty() ? Record() : stage(state().text("stage")); }

double progress() {
    Record task = running_task();
    return task.empty() ? 0 : Clock::task_progress(task);
}

double remaining_seconds() {
    Record task = running_task();
    return task.empty() ? 0 : Clock::task_remaining(task);
}


List missing_requires(const Record& stage) {
    List missing;
    for (auto [direction, level] : stage.record("requires")) {
        int64_t have = Sim::research_level(direction);
        if (have < level.whole()) missing.append(Record{{"dir", direction}, {"need", level.whole()}, {"have", have}});
    }
    return missing;
}

List missing_materials(const Record& stage) {
    List missing;
    for (auto [id, amount] : stage.record("requires_materials")) {
        double have = Sim::get_resource(id);
        if (have < amount.real()) missing.append(Record{{"id", id}, {"need", amount.whole()}, {"have", have}});
    }
    return missing;
}

double science_cost(const Record& stage) { return stage.record("cost").real("science"); }

double duration(const Record& stage) {
    double seconds = stage.real("duration", 3600) / (1 + std::max(MegaLogic::bonus("biocode_mult"), 0.0));
    seconds *= WeeklyEvents::mult("biocode_speed") * ShopLogic::speed_factor(KIND);
    return nearest(seconds * (1 - points_cut()));
}


Text check_start() {
    if (!Sim::started()) return "no_game";

    Record stage = next_stage();
    if (stage.empty()) return "done";
    if (!running_task().empty()) return "busy";
    if (!missing_requires(stage).empty()) return "requires";
    if (!Sim::can_afford({{"science", science_cost(stage)}})) return "science";
    return missing_materials(stage).empty() ? "" : "materials";
}

Record start() {
    Record stage = next_stage();
    if (!check_start().empty() || !Sim::spend({{"science", science_cost(stage)}})) return {};

    for (auto [id, amount] : stage.record("requires_materials")) Sim::add_resource(id, -amount.real());
    const Record order{{"stage", stage.text("id")}};
    Record task = laboratory.begin({KIND, duration(stage), order}, order);
    Sim::state_changed("biocode");
    return task;
}


double bonus(Key name) {
    double sum = 0;
    for (Text id : state().list("done")) sum += stage(id).record("effects").real(name);
    return sum;
}

bool has(Key flag) {
    for (Text id : state().list("done"))
        if (stage(id).record("effects").flag(flag)) return true;
    return false;
}

}
