// Scouts on their way to an enemy and back. Missions have no task: whoever reads them settles those that are over.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/battle/recon_reports.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/research/ResearchLogic.h"

#include <algorithm>

namespace ReconLogic {

namespace {

constexpr double SLACK = 0.001;                        // of times and accuracies

double sum_of_known(const char* bonus) {
    double sum = 0;
    for (auto [node, value] : catalogue()().record(bonus))
        if (ResearchLogic::is_done(node)) sum += value.real();
    return sum;
}

double tech_bonus() { return sum_of_known("tech_bonus"); }

Text kind_of(const Text& tid) { return text::split(tid, ":")[0]; }

int64_t tier() { return FleetLogic::recon_level(); }

double now() { return Clock::base_seconds(); }

// One way. It takes longer with the distance, and less with each tier of scouts.
double flight_seconds(double distance) {
    const double cut = std::min(setting("flight", "tier_cut") * double(tier()), setting("flight", "max_cut"));
    const double seconds = (setting("flight", "base_seconds") + setting("flight", "per_dist") * distance) * (1 - cut);
    return std::max(nearest(seconds), setting("flight", "min_seconds"));
}

// Reports are dated at the mission's end, also when nobody looked for hours.
void settle_mission(const Record& mission) {
    const Text tid = mission.text("tid");
    const int64_t sent = clamp<int64_t>(mission.whole("n"), 0, send_limits().most);    // saved games may claim anything
    const int64_t lost = roll_lost(fmt("%d:%s:%d", Sim::seed(), tid, mission.whole("seq")), sent, mission.real("risk"));
    const int64_t tier = mission.whole("tier");
    const double ended = mission.real("ends_at");
    ScoutLogic::lose(lost);

    const Target target = truth(tid);
    Report report;
    const bool seen = lost < sent && target.there;
    if (seen) {
        report = build_report(tid, target, {Sim::seed(), sent, sent - lost, tier, tech_bonus(), ended, ttl_of(kind_of(tid), tier)});
        report.set("true_power", target.power);
        store_report(tid, report);
    }
    Record told{{"name", target.there ? target.name : mission.text("name", tid)}, {"lost", lost}};
    if (seen) told.set("acc", nearest_whole(report.accuracy() * 100));
    if (!target.name_key.empty()) told.set("name_tr", target.name_key);
    if (target.system >= 0) told.set("system", target.system);
    Sim::log_event(fmt("log.recon_%s%s", seen ? "done" : "lost", target.system >= 0 ? "_at" : ""), told);
    state().set("last", Record{{"tid", tid}, {"lost", lost}, {"alive", sent - lost}, {"accuracy", report.accuracy()}, {"at", ended}});
}

// Expedition targets live for a day; nobody can ask for those of yesterday.
void forget_past_targets() {
    const std::vector<ExpeditionLogic::Goal> today = ExpeditionLogic::targets();
    auto is_past = [&](const Text& tid) {
        return kind_of(tid) == "exp" && mission_of(tid).empty() &&
               std::none_of(today.begin(), today.end(), [&](const ExpeditionLogic::Goal& goal) { return tid == "exp:" + goal.id; });
    };
    Record reports = state().record("reports"), numbers = state().record("seq");
    for (auto [tid, report] : reports)
        if (is_past(tid) && Report(report).left() <= 0) reports.erase(tid);
    for (auto [tid, number] : numbers)
        if (is_past(tid)) numbers.erase(tid);
}

}


Record state() {
    if (!Sim::started()) return {};

    Record section = Sim::state().ensure_record("recon");
    section.ensure_record("reports");
    section.ensure_record("seq");
    section.ensure_list("missions");
    if (!section.has("rev")) section.set("rev", 0);
    if (!section.has("next_id")) section.set("next_id", 1);
    return section;
}

int64_t busy_scouts() {
    int64_t busy = 0;
    for (Record mission : missions()) busy += mission.whole("n");
    return busy;
}

int64_t free_scouts() { return ScoutLogic::free_count(); }

List missions() {
    reconcile();
    return state().list("missions");
}

Mission mission_of(const Text& tid) {
    for (Record mission : missions())
        if (mission.text("tid") == tid)
            return {mission.whole("id"), mission.whole("n"), mission.real("started_at"), mission.real("ends_at")};
    return {};
}


double mission_seconds(const Text& tid) {
    const Target target = truth(tid);
    return target.there ? 2 * flight_seconds(target.dist) : 0;
}

double risk_of(const Text& tid) {
    const Target target = truth(tid);
    return target.there ? loss_chance(target.power, target.counter, tier(), sum_of_known("tech_stealth")) : 0;
}

double expected_accuracy(const Text& tid, int64_t n) {
    const Target target = truth(tid);
    return target.there ? accuracy_of(n, tier(), tech_bonus(), target.counter) : 0;
}

SendLimits send_limits() { return {to_whole(setting("send", "min")), to_whole(setting("send", "max"))}; }

Text check_send(const Text& tid, int64_t n) {
    if (!Sim::started()) return "no_game";
    if (!truth(tid).there) return "unknown";
    if (!mission_of(tid).empty()) return "en_route";
    if (report_fresh(tid).accuracy() >= setting("accuracy", "cap") - SLACK) return "fresh";
    return free_scouts() < std::max<int64_t>(n, 1) ? "no_free" : "";
}

static void note_change() {
    state().add("rev", 1);
    forget_forecasts();
    Sim::state_changed("recon");
}

Record send(const Text& tid, int64_t n) {
    const SendLimits limits = send_limits();
    n = std::min(clamp(n, limits.fewest, limits.most), free_scouts());
    if (n < 1 || !check_send(tid, n).empty()) return {};

    const Target target = truth(tid);
    Record own = state(), numbers = own.record("seq");
    double start = now(), seconds = flight_seconds(target.dist);
    numbers.add(tid, 1);
    Record mission{{"id", own.whole("next_id")},  {"tid", tid},       {"n", n},
                   {"started_at", start},         {"ends_at", start + 2 * seconds},
                   {"secs", seconds},             {"seq", numbers.whole(tid)},
                   {"tier", tier()},              {"risk", risk_of(tid)},
                   {"name", target.name}};         // it may be gone before they are back
    own.list("missions").append(mission);
    own.add("next_id", 1);
    note_change();
    return mission;
}

double mission_progress(const Mission& mission) {
    return clamp((now() - mission.started_at) / std::max(mission.ends_at - mission.started_at, SLACK), 0.0, 1.0);
}

double mission_left(const Mission& mission) { return std::max(mission.ends_at - now(), 0.0); }

void reconcile() {
    static bool settling = false;                      // what follows from a settlement reads missions again
    List waiting = state().list("missions");
    if (settling || waiting.empty()) return;

    settling = true;
    bool settled = false;
    for (Record mission : waiting) {
        if (now() + SLACK < mission.real("ends_at")) continue;
        waiting.remove(mission);
        settle_mission(mission);
        settled = true;
    }
    if (settled) forget_past_targets();
    settling = false;
    if (settled) note_change();
}

}
