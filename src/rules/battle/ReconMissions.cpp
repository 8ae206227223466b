// Scouts on their way to an enemy and back. Missions have no task: whoever reads them settles those that are over.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/battle/ReconLogic.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/battle/recon_config.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/research/ResearchLogic.h"

#include <algorithm>

namespace ReconLogic {

namespace {

constexpr double SLACK = 0.001;                        // of times and accuracies

double sum_of_known(const char* bonus) {
    if (!Sim::started()) return 0;

    double sum = 0;
    for (auto [node, value] : cfg().record(bonus))
        if (ResearchLogic::is_done(node)) sum += value.real();
    return sum;
}

Text kind_prefix(const Text& tid) { return text::split(tid, ":")[0]; }

double tech_bonus() { return sum_of_known("tech_bonus"); }

// Dated at the mission's end, also when nobody looked for hours.
Record report_on(const Record& mission, const Target& target, int64_t alive) {
    Text tid = mission.text("tid");
    int64_t tier = mission.whole("tier");
    return build_report(tid, target, {Sim::seed(), mission.whole("n"), alive, tier, tech_bonus(), mission.real("ends_at"),
                                      ttl_of(kind_prefix(tid), tier)});
}

void settle_mission(const Record& mission) {
    Text tid = mission.text("tid");
    int64_t sent = clamp<int64_t>(mission.whole("n"), 0, send_limits().most);   // saved games may claim anything
    int64_t lost = roll_lost(fmt("%d:%s:%d", Sim::seed(), tid, mission.whole("seq")), sent, mission.real("risk"));
    ScoutLogic::lose(lost);

    const Target target = truth(tid);
    Record report;
    bool seen = lost < sent && target.there;
    if (seen) {
        report = report_on(mission, target, sent - lost);
        store_report(report);
    }
    double accuracy = report.real("accuracy");
    Record told{{"name", target.there ? target.name : tid}, {"lost", lost}};
    if (seen) told.set("acc", nearest_whole(accuracy * 100));
    if (!target.name_key.empty()) told.set("name_tr", target.name_key);
    if (target.system >= 0) told.set("system", target.system);
    Sim::log_event(fmt("log.recon_%s%s", seen ? "done" : "lost", target.system >= 0 ? "_at" : ""), told);
    state().set("last", Record{{"tid", tid}, {"lost", lost}, {"alive", sent - lost}, {"accuracy", accuracy},
                               {"at", mission.real("ends_at")}});
}

// Expedition targets live for a day; nobody can ask for those of yesterday.
void forget_past_targets() {
    const std::vector<ExpeditionLogic::Goal> today = ExpeditionLogic::targets();
    auto is_past = [&](const Text& tid) {
        if (kind_prefix(tid) != "exp") return false;
        for (const ExpeditionLogic::Goal& goal : today)
            if (tid == "exp:" + goal.id) return false;
        return mission_of(tid).empty();
    };
    Record reports = state().record("reports"), numbers = state().record("seq");
    for (auto [tid, report] : reports)
        if (is_past(tid) && !is_fresh(report, now())) reports.erase(tid);
    for (auto [tid, number] : numbers)
        if (is_past(tid)) numbers.erase(tid);
}

double tech_stealth() { return sum_of_known("tech_stealth"); }

}


Record state() {
    if (!Sim::started() || Sim::state().empty()) return {};

    Record section = Sim::state().ensure_record("recon");
    section.ensure_record("reports");
    section.ensure_record("seq");
    section.ensure_list("missions");
    if (!section.has("rev")) section.set("rev", 0);
    if (!section.has("next_id")) section.set("next_id", 1);
    return section;
}

double now() { return Clock::base_seconds(); }

int64_t tier() { return Sim::started() ? FleetLogic::recon_level() : 0; }

int64_t busy_scouts() {
    int64_t busy = 0;
    for (Record mission : missions()) busy += mission.whole("n");
    return busy;
}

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


double flight_seconds(double dist, int64_t tier) {
    double cut =
        std::min(setting("flight", "tier_cut") * double(std::max<int64_t>(tier, 0)), setting("flight", "max_cut"));
    double seconds = (setting("flight", "base_seconds") + setting("flight", "per_dist") * dist) * (1 - cut);
    return std::max(nearest(seconds), setting("flight", "min_seconds"));
}

double mission_seconds(const Text& tid) {
    const Target target = truth(tid);
    return target.there ? 2 * flight_seconds(target.dist, tier()) : 0;
}

double risk_of(const Text& tid) {
    const Target target = truth(tid);
    return target.there ? loss_chance(target.power, target.counter, tier(), tech_stealth()) : 0;
}

double expected_accuracy(const Text& tid, int64_t n) {
    const Target target = truth(tid);
    return target.there ? accuracy_of(n, tier(), tech_bonus(), target.counter) : 0;
}

SendLimits send_limits() { return {to_whole(setting("send", "min")), to_whole(setting("send", "max"))}; }

Text check_send(const Text& tid, int64_t n) {
    if (state().empty()) return "no_game";
    if (!truth(tid).there) return "unknown";
    if (!mission_of(tid).empty()) return "en_route";
    if (report_fresh(tid).real("accuracy") >= setting("accuracy", "cap") - SLACK) return "fresh";
    return ScoutLogic::free_count() < std::max<int64_t>(n, 1) ? "no_free" : "";
}

Record send(const Text& tid, int64_t n) {
    SendLimits limits = send_limits();
    n = std::min(clamp(n, limits.fewest, limits.most), ScoutLogic::free_count());
    if (n < 1 || !check_send(tid, n).empty()) return {};

    Record own = state(), numbers = own.record("seq");
    double start = now(), seconds = flight_seconds(truth(tid).dist, tier());
    numbers.add(tid, 1);
    Record mission{{"id", own.whole("next_id")},  {"tid", tid},       {"n", n},
                   {"started_at", start},         {"ends_at", start + 2 * seconds},
                   {"secs", seconds},             {"seq", numbers.whole(tid)},
                   {"tier", tier()},              {"risk", risk_of(tid)}};
    own.list("missions").append(mission);
    own.add("next_id", 1);
    note_change();
    return mission;
}

double Mission::progress() const { return clamp((now() - started_at) / std::max(ends_at - started_at, SLACK), 0.0, 1.0); }

double Mission::left() const { return std::max(ends_at - now(), 0.0); }


void note_change() {
    state().add("rev", 1);
    forget_forecasts();
    Sim::state_changed("recon");
}

int64_t reconcile() {
    static bool settling = false;                      // what follows from a settlement reads missions again
    Record own = state();
    if (settling || own.list("missions").empty()) return 0;

    settling = true;
    int64_t settled = 0;
    List waiting = own.list("missions");
    for (Record mission : waiting) {
        if (now() + SLACK < mission.real("ends_at")) continue;
        waiting.remove(mission);
        settle_mission(mission);
        ++settled;
    }
    if (settled > 0) forget_past_targets();
    settling = false;
    if (settled > 0) note_change();
    return settled;
}

}
