// What sorties bring: rewards, blueprints, trophies, and deuterium for the Vessa.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/planetary_ops/Worlds.h"

#include <algorithm>

namespace Worlds {

namespace {

constexpr const char* DEUTERIUM = "he3";               // in the wallet
constexpr const char* COUNTERS[] = {"elapsed", "delivered", "structures", "interceptions", "supply_losses", "relay_disruptions"};
constexpr const char* RIVAL_COUNTERS[] = {"rival_trips", "rival_delivered", "rival_spent"};

bool is_one_of(std::initializer_list<const char*> all, const Text& id) {
    return std::any_of(all.begin(), all.end(), [&](const char* one) { return id == one; });
}

Record history_of(const Text& key) { return section().ensure_record("worlds").ensure_record(key); }

template <size_t count> void copy_counters(Record report, const Record& result, const char* const (&names)[count]) {
    for (const char* name : names) report.set(name, std::max<int64_t>(result.whole(name), 0));
}

Record open_report(const Text& outcome, bool first_win, const Record& dossier, const Record& result) {
    const Text partner = result.text("partner");
    Record report = {{"outcome", outcome}, {"victory", outcome == "victory"}, {"first_win", first_win}, {"blueprint_id", ""},
                     {"blueprint_source", ""}, {"rewards", Record()}, {"trophy", ""}, {"new_trophy", false}, {"intel_gained", 0},
                     {"controller", dossier.text("controller")},
                     {"partner", dossier.list("population_ids").has(partner) ? partner : Text()}};
    copy_counters(report, result, COUNTERS);
    return report;
}

// How the duel of the supply lanes went.
void report_supply(Record report, Record history, const Record& result) {
    const Text path = result.text("supply_path");
    if (!is_one_of({"signal", "blockade"}, path)) return;

    report.set("supply_path", path);
    copy_counters(report, result, RIVAL_COUNTERS);
    report.set("rival_release", result.real("rival_release", -1));
    List paths = history.ensure_list("supply_paths");
    if (report.flag("victory") && !paths.has(path)) paths.append(path);
    report.set("supply_paths", paths.copy());
}

// What the fighting leaves behind, until the world is won.
void leave_marks(const Record& report, Record history) {
    if (history.flag("won")) return;
    if (report.text("outcome") == "defeat" || report.whole("supply_losses") > 0) history.set("aftermath", "damaged");
    else if (report.flag("victory")) history.set("aftermath", report.whole("delivered") > 0 ? "stocked" : "stable");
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
        auto parts = text::split(key, ":");
        int64_t system = -1, body = -1;
        if (parts.size() != 2 || !text::read_whole(parts[0], system) || !text::read_whole(parts[1], body)) continue;
        if (history.record().real("pending_d2") > 0 && describe(system, body).empty()) transfer_d2(history);
    }
}

void gain_blueprint(Record report, const Record& dossier) {
    const Text id = dossier.text("preview_blueprint");
    if (id.empty()) return;
    section().ensure_list("blueprints").append(id);
    report.set("blueprint_id", id);
    report.set("blueprint_source", dossier.flag("contested") ? "salvage" : "archive");
}

void count_win(const Record& dossier, const Text& charter) {
    Record campaign = section();
    campaign.add("wins", 1);
    campaign.add("intel", dossier.whole("preview_intel"));
    if (campaign.whole("wins") == CAMPAIGN_WINS) campaign.set("charter", is_one_of({"quorum", "rotation", "joint"}, charter) ? charter : Text("joint"));
}

void win(Record report, Record history, const Record& dossier, const Record& result) {
    const Text trophy = dossier.text("preview_trophy");
    Text controller = dossier.text("controller");
    if (dossier.flag("contested")) controller = result.text("beneficiary") == "vessa" ? Text("vessa") : dossier.text("council");
    history.set("won", true);
    history.set("controller", controller);
    history.set("trophy", trophy);
    gain_blueprint(report, dossier);
    count_win(dossier, result.text("charter", "joint"));

    List trophies = section().ensure_list("trophies");
    report.set("new_trophy", !trophies.has(trophy));
    if (!trophies.has(trophy)) trophies.append(trophy);
    report.set("controller", controller);
    report.set("trophy", trophy);
    report.set("intel_gained", dossier.whole("preview_intel"));
    report.set("rewards", dossier.record("preview_rewards").copy());
    for (auto [id, amount] : dossier.record("preview_rewards")) Sim::add_resource(id, amount.real());
    history.set("pending_d2", double(report.whole("reserved_d2")));
    report.set("vessa_d2", transfer_d2(history));
}

// Keeps the report and saves the game. What is returned also says whether that worked.
Record close_report(Record report, Record history) {
    history.set("last_report", report.copy());
    Sim::state_changed(SECTION);
    report.set("saved", Sim::save());
    return report;
}

}


bool research(const Text& branch) {
    if (!Sim::started() || !is_one_of({"logistics", "recon", "engineering", "command"}, branch)) return false;

    Record campaign = section(), ranks = campaign.ensure_record("tech_levels");
    const int64_t rank = ranks.whole(branch), price = rank + 1;
    if (rank >= MOST_RANKS || campaign.whole("intel") < price) return false;
    campaign.add("intel", -price);
    ranks.set(branch, rank + 1);
    Sim::state_changed(SECTION);
    Sim::save();
    return true;
}

Record finish(int64_t system, int64_t body, const Record& result) {
    const Record dossier = describe(system, body);
    const Text outcome = result.text("outcome", result.flag("victory") ? "victory" : "evacuated");
    if (dossier.empty() || !is_one_of({"victory", "evacuated", "defeat"}, outcome)) return {};

    Record history = history_of(dossier.text("key"));
    const bool first_win = outcome == "victory" && !history.flag("won");
    Record report = open_report(outcome, first_win, dossier, result);
    report_supply(report, history, result);
    const int64_t most = std::min(int64_t(VESSA_RESERVE_LIMIT), report.whole("delivered"));
    report.set("reserved_d2", clamp(result.whole("reserved_d2"), int64_t(0), most));
    report.set("vessa_d2", 0.0);
    leave_marks(report, history);
    report.set("aftermath", history.text("aftermath", "stable"));
    if (first_win) win(report, history, dossier, result);
    pay_lost_worlds();

    report.set("pending_d2", history.real("pending_d2"));
    report.set("charter", section().text("charter"));
    report.set("chapter", chapter());
    report.set("campaign_completed", is_completed());
    report.set("body_name", dossier.text("name"));
    report.set("body_id", dossier.text("body_id"));
    section().set("last_world_key", dossier.text("key"));
    return close_report(report, history);
}

Record collect_d2(int64_t system, int64_t body) {
    const Record dossier = describe(system, body);
    if (!dossier.flag("won")) return {};

    pay_lost_worlds();
    Record history = history_of(dossier.text("key")), report = history.record("last_report").copy();
    if (history.real("pending_d2") <= 0) return report;
    report.add("vessa_d2", transfer_d2(history));
    report.set("pending_d2", history.real("pending_d2"));
    return close_report(report, history);
}

}
