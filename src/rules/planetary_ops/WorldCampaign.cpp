// What sorties bring: rewards, blueprints, trophies, and deuterium for the Vessa.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/planetary_ops/SavedMember.h"
#include "rules/planetary_ops/Worlds.h"

#include <algorithm>

namespace Worlds {

namespace {

using namespace Landing;

constexpr const char* DEUTERIUM = "he3";               // in the wallet

// A world keeps its last report. Of a duel over supplies it tells only once that is decided.
using Member = SavedMember<Report, SupplyPath, Aftermath>;
const Member FOUGHT[] = {
    {"first_win", &Report::first_win}, {"blueprint_id", &Report::blueprint}, {"blueprint_source", &Report::blueprint_source},
    {"rewards", &Report::rewards}, {"trophy", &Report::trophy}, {"new_trophy", &Report::new_trophy},
    {"intel_gained", &Report::intel_gained}, {"controller", &Report::controller}, {"partner", &Report::partner},
    {"elapsed", &Report::elapsed}, {"delivered", &Report::delivered}, {"structures", &Report::structures},
    {"interceptions", &Report::interceptions}, {"supply_losses", &Report::supply_losses}, {"relay_disruptions", &Report::relay_disruptions},
};
const Member DUEL[] = {
    {"supply_path", &Report::supply_path}, {"rival_trips", &Report::rival_trips}, {"rival_delivered", &Report::rival_delivered},
    {"rival_spent", &Report::rival_spent}, {"rival_release", &Report::rival_release, -1}, {"supply_paths", &Report::supply_paths},
};
const Member SETTLED[] = {
    {"reserved_d2", &Report::reserved_d2}, {"vessa_d2", &Report::vessa_d2}, {"aftermath", &Report::aftermath},
    {"pending_d2", &Report::pending_d2}, {"charter", &Report::charter}, {"chapter", &Report::chapter},
    {"campaign_completed", &Report::campaign_completed}, {"body_name", &Report::body_name}, {"body_id", &Report::body_id},
};

Record record_of(const Report& report) {
    Record saved = {{"outcome", word_of(report.outcome)}, {"victory", report.won()}};
    for (const Member& member : FOUGHT) member.save(report, saved);
    if (report.supply_path != SupplyPath::None) for (const Member& member : DUEL) member.save(report, saved);
    for (const Member& member : SETTLED) member.save(report, saved);
    return saved;
}


Record history_of(Place at) { return section().ensure_record("worlds").ensure_record(at.key()); }

void note_supply(Report& report, Record history) {
    if (report.supply_path == SupplyPath::None) return;
    List paths = history.ensure_list("supply_paths");
    const Text path = word_of(report.supply_path);
    if (report.won() && !paths.has(path)) paths.append(path);
    report.supply_paths = paths.copy();
}

// What the fighting leaves behind, until the world is won.
void leave_marks(Report& report, Record history) {
    report.aftermath = named(history.text("aftermath"), Aftermath::Stable);
    if (history.flag("won")) return;
    if (report.outcome == Outcome::Defeat || report.supply_losses > 0) report.aftermath = Aftermath::Damaged;
    else if (report.won()) report.aftermath = report.delivered > 0 ? Aftermath::Stocked : Aftermath::Stable;
    else return;
    history.set("aftermath", word_of(report.aftermath));
}

double transfer_d2(Record history) {
    const double pending = history.real("pending_d2");
    if (pending <= 0) return 0;

    const double moved = Sim::add_resource(DEUTERIUM, pending, true);
    history.set("pending_d2", std::max(pending - moved, 0.0));
    return moved;
}

// Nobody can ask for it any more where the natives have died out since, and it is owed all the same.
void pay_lost_worlds() {
    for (auto [key, history] : section().record("worlds")) {
        if (history.record().real("pending_d2") > 0 && describe(Place::of(key)).empty()) transfer_d2(history);
    }
}

void gain_blueprint(Report& report, const Dossier& dossier) {
    if (dossier.preview_blueprint.empty()) return;
    section().ensure_list("blueprints").append(dossier.preview_blueprint);
    report.blueprint = dossier.preview_blueprint;
    report.blueprint_source = dossier.contested ? "salvage" : "archive";
}

void count_win(const Dossier& dossier, const Text& charter) {
    Record campaign = section();
    campaign.add("wins", 1);
    campaign.add("intel", dossier.preview_intel);
    if (campaign.whole("wins") != CAMPAIGN_WINS) return;
    campaign.set("charter", List::of("quorum", "rotation", "joint").has(charter) ? charter : Text("joint"));
}

void win(Report& report, Record history, const Dossier& dossier) {
    if (dossier.contested) report.controller = report.beneficiary == "vessa" ? Text("vessa") : dossier.council;
    report.trophy = dossier.preview_trophy;
    history.set("won", true);
    history.set("controller", report.controller);
    history.set("trophy", report.trophy);
    gain_blueprint(report, dossier);
    count_win(dossier, report.charter);

    report.new_trophy = !dossier.trophy_held;
    if (report.new_trophy) section().ensure_list("trophies").append(report.trophy);
    report.intel_gained = dossier.preview_intel;
    report.rewards = dossier.preview_rewards;
    for (auto [id, amount] : report.rewards) Sim::add_resource(id, amount.real());
    history.set("pending_d2", double(report.reserved_d2));
    report.vessa_d2 = transfer_d2(history);
}

// Keeps the report and saves the game. What is returned also says whether that worked.
Report close_report(Report report, Record history) {
    report.pending_d2 = history.real("pending_d2");
    history.set("last_report", record_of(report));
    Sim::state_changed(SECTION);
    report.saved = Sim::save();
    return report;
}

}


std::optional<Report> last_report(const Record& history) {
    const Record saved = history.record("last_report");
    if (saved.empty()) return {};

    Report report;
    report.settled = true;
    report.outcome = named(saved.text("outcome"), Outcome::Evacuated);
    for (const Member& member : FOUGHT) member.load(report, saved);
    for (const Member& member : DUEL) member.load(report, saved);
    for (const Member& member : SETTLED) member.load(report, saved);
    return report;
}

std::pair<Text, std::optional<Report>> latest_report() {
    const Record campaign = Sim::state().record(SECTION), worlds = campaign.record("worlds");
    Text key = campaign.text("last_world_key");
    for (auto [world, history] : worlds)               // older games did not note it
        if (key.empty() && last_report(history.record())) key = world;
    return {key, last_report(worlds.record(key))};
}

bool research(Branch branch) {
    if (!Sim::started()) return false;

    const Text name = word_of(branch);
    Record campaign = section(), ranks = campaign.ensure_record("tech_levels");
    const int64_t rank = ranks.whole(name), price = rank + 1;
    if (rank >= MOST_RANKS || campaign.whole("intel") < price) return false;
    campaign.add("intel", -price);
    ranks.set(name, rank + 1);
    Sim::state_changed(SECTION);
    Sim::save();
    return true;
}

Report finish(Place at, Report report) {
    const Dossier dossier = describe(at);
    if (dossier.empty()) return report;

    Record history = history_of(dossier.at);
    report.settled = true;
    report.first_win = report.won() && !dossier.won;
    report.controller = dossier.controller;
    if (!dossier.population_ids.has(report.partner)) report.partner = Text();
    note_supply(report, history);
    report.reserved_d2 = clamp(report.reserved_d2, 0, std::min(VESSA_RESERVE_LIMIT, report.delivered));
    leave_marks(report, history);
    if (report.first_win) win(report, history, dossier);
    pay_lost_worlds();

    report.charter = section().text("charter");
    report.chapter = chapter();
    report.campaign_completed = is_completed();
    report.body_name = dossier.name;
    report.body_id = dossier.body_id;
    section().set("last_world_key", dossier.at.key());
    return close_report(report, history);
}

Report collect_d2(Place at) {
    const Dossier dossier = describe(at);
    if (!dossier.won || !dossier.last_report) return {};

    pay_lost_worlds();
    Record history = history_of(dossier.at);
    Report report = *dossier.last_report;
    if (history.real("pending_d2") <= 0) return report;
    report.vessa_d2 += transfer_d2(history);
    return close_report(report, history);
}

}
