#include "later/MindDecision.h"

#include "rules/core/Clock.h"
#include "rules/mind/MindAppraisal.h"
#include "rules/mind/MindCore.h"
#include "rules/mind/MindDrives.h"
#include "rules/mind/MindMemory.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/rows.h"
#include "base/steady.h"
#include "base/text.h"

#include <algorithm>

namespace MindDecision {

namespace {

constexpr size_t TRACE_CAP = 6;
constexpr double BIAS_MAX = 0.6;
constexpr double TEMP_MIN = 0.15, TEMP_MAX = 1.2;      // the warmer, the more chance has to say
constexpr double CLOSE = 0.05;                         // a lead this small is a toss

double shown(double v) { return nearest(v * 10000) / 10000; }

struct Weighed {
    Text id;
    drives::Effects by_drive;
    double bias = 0, score = 0, share = 0;
};


double bias_of(const Text& id, const Option& option) {
    double remembered = 0;
    int64_t count = 0;
    for (const MindMemory::Episode& known : MindMemory::recall(id, {}, {}, 24))
        if (!option.id.empty() && known.tag == option.id && ++count <= 3) remembered += known.val * known.weight;

    double bias = 0.3 * clamp(remembered, -1.0, 1.0) + 0.3 * MindMemory::belief(id, "pref:" + option.id);
    if (!option.who.empty()) bias += 0.25 * MindMemory::belief(id, "trust:" + option.who);
    return clamp(bias, -BIAS_MAX, BIAS_MAX);
}

// Chances by score. The best one and the lead of it over the next are told beside.
double share_out(std::vector<Weighed>& all, double temperature) {
    std::vector<double> scores;
    for (const Weighed& option : all) scores.push_back(option.score);
    std::sort(scores.rbegin(), scores.rend());

    double sum = 0;
    for (Weighed& option : all) sum += option.share = steady::exp((option.score - scores[0]) / temperature);
    for (Weighed& option : all) option.share /= sum;
    return scores.size() > 1 ? scores[0] - scores[1] : 0;
}

const Weighed& draw(const std::vector<Weighed>& all, double roll) {
    double sum = 0;
    for (const Weighed& option : all)
        if ((sum += option.share) > roll) return option;
    return all.back();
}

// The drive that spoke loudest for or against, and what it said; the first by name among equals.
std::pair<Text, double> loudest(const drives::Effects& by_drive, drives::Drive otherwise) {
    std::pair<Text, double> best = {drives::IDS[otherwise], 0};
    for (const auto& [drive, part] : by_drive) {
        const double lead = std::fabs(part) - std::fabs(best.second);
        if (lead > 0 || (lead == 0 && part != 0 && drives::IDS[drive] < best.first)) best = {drives::IDS[drive], part};
    }
    return best;
}

Record levels_shown(const Record& agent) {
    Record levels;
    for (const drives::Drive drive : drives::ALL) levels.set(drives::IDS[drive], shown(MindDrives::level(agent, drive)));
    return levels;
}

}


Decision decide(const Text& id, const Text& ctx, const std::vector<Option>& options, const Text& rng_salt) {
    if (options.empty()) return {};

    MindCore::Agent agent = MindCore::get_a(id);
    Record scores;
    std::vector<Weighed> all;
    List names;
    for (const Option& option : options) {
        const MindAppraisal::Appraisal appraisal = MindAppraisal::appraise(id, option.effects);
        const double bias = bias_of(id, option), score = appraisal.score + bias;
        all.push_back({option.id, appraisal.by_drive, bias, score});
        scores.set(option.id, shown(score));
        names.append(option.id);
    }

    const double restless = 0.5 * (1 - agent.coh()) + 0.2 * agent.aro();
    const double temperature = clamp(0.3 + restless, TEMP_MIN, TEMP_MAX);
    const double margin = share_out(all, temperature);
    const Weighed& pick = draw(all, Random(fmt("%s|%s|%s", agent.chain(), ctx, rng_salt)).real());

    const auto [top, part] = loudest(pick.by_drive, MindDrives::top(agent));
    Record why{{"top_drive", top}, {"drive_part", shown(part)}, {"bias", shown(pick.bias)},
               {"margin", shown(margin)}, {"temp", shown(temperature)}, {"prob", shown(pick.share)},
               {"val", shown(agent.val())}, {"rev", agent.rev()}};
    Record trace{{"t", Clock::base_seconds()}, {"ctx", ctx}, {"opts", names}, {"drives", levels_shown(agent)},
                 {"scores", scores}, {"pick", pick.id}, {"why", why}};

    push(agent.ensure_list("trace"), trace, TRACE_CAP);
    MindCore::commit(id, "decide:" + ctx);
    return {pick.id, scores.copy(), trace.copy()};
}

Explanation explain(const Record& trace) {
    Record why = trace.record("why");
    const double bias = why.real("bias"), drive_part = why.real("drive_part"), margin = why.real("margin");
    const bool remembered = std::fabs(bias) > 0.5 * drive_part && std::fabs(bias) >= CLOSE;

    auto factor = [](const char* kind, const Text& id, double v) { return Record{{"kind", kind}, {"id", id}, {"v", v}}; };
    const Text top = why.text("top_drive");
    return {top, remembered ? "mind.why.memory" : margin < CLOSE ? "mind.why.toss" : "mind.why.drive",
            List::of(factor("drive", top, drive_part), factor("memory", "bias", bias),
                     factor("affect", "val", why.real("val")), factor("margin", "gap", margin),
                     factor("prob", trace.text("pick"), why.real("prob")))};
}

}
