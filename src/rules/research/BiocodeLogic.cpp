#include "rules/research/BiocodeLogic.h"

#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/mega/MegaLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/system/SurveyLogic.h"

#include "base/numbers.h"
#include "base/table.h"

#include <algorithm>

namespace BiocodeLogic {

namespace {

constexpr const char* KIND = "biocode_research";
constexpr double CUT_PER_POINT = 0.01, MAX_CUT = 0.5;

Stage read_stage(const Record& row) {
    return {row.text("id"), row.text("chapter"), row.record("requires"), row.record("requires_materials"), row.record("effects"),
            row.record("cost").real("science"), row.real("duration", 3600)};
}

Table<Stage>& table() {
    static Table<Stage> stages(track(), "stages", read_stage);
    return stages;
}

void finish(const Orders::Done& done) {
    Record section = done.order;
    const Text id = section.text("stage");
    section.set("stage", "");
    if (!stage(id).empty() && !is_done(id)) {
        section.list("done").append(id);
        Sim::log_event("log.biocode_stage", {{"stage_tr", "bc.stage." + id + ".name"}});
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

const std::vector<Stage>& stages() { return table().all(); }

List chapters() { return track()().list("chapters"); }

const Stage& stage(const Text& id) { return table().find(id); }

std::vector<Stage> stages_of(const Text& chapter) {
    std::vector<Stage> found;
    for (const Stage& stage : stages())
        if (stage.chapter == chapter) found.push_back(stage);
    return found;
}


Record state() {
    if (!Sim::started()) return {};

    Record game = Sim::state();
    if (game.record("biocode").list("done").missing())
        game.set("biocode", Record{{"done", List()}, {"task", 0}, {"stage", ""}});
    return game.record("biocode");
}

static List finished() { return state().list("done"); }

bool is_done(const Text& id) { return finished().has(id); }

int64_t level() { return int64_t(finished().size()); }

const Stage& next_stage() {
    for (const Stage& stage : stages())
        if (!is_done(stage.id)) return stage;
    return stage({});
}

bool is_complete() { return next_stage().empty(); }

Clock::Task running_task() { return laboratory.running(); }

const Stage& running_stage() { return stage(running_task().empty() ? Text() : state().text("stage")); }

double progress() { return Clock::task_progress(running_task()); }

double remaining_seconds() { return Clock::task_remaining(running_task()); }


std::vector<Missing> missing_requires(const Stage& stage) {
    std::vector<Missing> missing;
    for (auto [direction, level] : stage.levels)
        if (Sim::research_level(direction) < level.whole()) missing.push_back({direction, level.whole()});
    return missing;
}

std::vector<Missing> missing_materials(const Stage& stage) {
    std::vector<Missing> missing;
    for (auto [id, amount] : stage.materials)
        if (Sim::get_resource(id) < amount.real()) missing.push_back({id, amount.whole()});
    return missing;
}

double duration(const Stage& stage) {
    double seconds = stage.seconds / (1 + std::max(MegaLogic::bonus("biocode_mult"), 0.0));
    seconds *= WeeklyEvents::mult("biocode_speed") * ShopLogic::speed_factor(KIND);
    return nearest(seconds * (1 - points_cut()));
}


Text check_start() {
    if (!Sim::started()) return "no_game";

    const Stage& stage = next_stage();
    if (stage.empty()) return "done";
    if (!running_task().empty()) return "busy";
    if (!missing_requires(stage).empty()) return "requires";
    if (!Sim::can_afford({{"science", stage.science_cost}})) return "science";
    return missing_materials(stage).empty() ? "" : "materials";
}

Clock::Task start() {
    const Stage& stage = next_stage();
    if (!check_start().empty() || !Sim::spend({{"science", stage.science_cost}})) return {};

    for (auto [id, amount] : stage.materials) Sim::add_resource(id, -amount.real());
    const Record order{{"stage", stage.id}};
    Clock::Task task = laboratory.begin({KIND, duration(stage), order}, order);
    Sim::state_changed("biocode");
    return task;
}


double bonus(Key name) {
    double sum = 0;
    for (Text id : finished()) sum += stage(id).effects.real(name);
    return sum;
}

bool has(Key flag) {
    for (Text id : finished())
        if (stage(id).effects.flag(flag)) return true;
    return false;
}

}
