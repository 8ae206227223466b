#include "rules/mind/MindMemory.h"

#include "rules/core/Clock.h"
#include "rules/mind/MindCore.h"

#include "base/numbers.h"
#include "base/steady.h"
#include "base/text.h"

#include <algorithm>

namespace MindMemory {

namespace {

constexpr size_t CAP = 24;
constexpr double HALF_LIFE = 21600;
constexpr double CONSOLIDATE_AGE = 43200;
constexpr const char* CONSOLIDATED = "consolidated";

// A shift this large shakes who believed the opposite, one a little smaller who remembers the opposite.
constexpr double SHARP_SHIFT = 0.5, SHARP_BELIEF = 0.3;
constexpr double FELT_SHIFT = 0.4, FELT_MEMORY = 0.4, FAINT = 0.05;


Record episode(const Text& kind, const Text& who, double val, double sal, const Text& tag) {
    return {{"t", Clock::base_seconds()}, {"kind", kind}, {"who", who}, {"val", clamp(or_zero(val), -1.0, 1.0)},
            {"sal", clamp(or_zero(sal), 0.0, 1.0)}, {"tag", tag}};
}

void forget_faintest(List episodes) {
    const double now = Clock::base_seconds();
    while (episodes.size() > CAP) {
        int64_t faintest = 0;
        for (int64_t i = 1; i < int64_t(episodes.size()); ++i)
            if (weight(episodes.at(i), now) < weight(episodes.at(faintest), now)) faintest = i;
        episodes.erase(faintest);
    }
}


// "player" of "trust:player"
Text party_of(const Text& key) {
    const std::vector<Text> parts = text::split(key, ":");
    return parts.size() > 1 ? parts[1] : Text();
}

bool remembers_otherwise(const Text& id, const Text& party, double delta) {
    double sum = 0, weights = 0;
    for (const Episode& known : recall(id, party, {}, 4)) {
        sum += known.val * known.weight;
        weights += known.weight;
    }
    const double felt = weights > FAINT ? sum / weights : 0;
    return std::fabs(felt) >= FELT_MEMORY && felt * delta < 0;
}

bool conflicts(const Text& id, const Text& key, double before, double after, double delta) {
    const double size = std::fabs(delta);
    if (size >= SHARP_SHIFT && std::fabs(before) >= SHARP_BELIEF && before * after < 0) return true;
    return size >= FELT_SHIFT && text::has(key, ":") && remembers_otherwise(id, party_of(key), delta);
}


Record summary_of(const List& group) {
    double sum = 0, strongest = 0;
    for (Record old : group) {
        sum += old.real("val") * old.real("sal");
        strongest = std::max(strongest, old.real("sal"));
    }
    Record first = group.at(0);
    return episode(first.text("kind"), first.text("who"), sum / double(group.size()), 0.8 * strongest, CONSOLIDATED);
}

// Old episodes by party, and those without one by kind.
Record old_groups(const List& episodes) {
    Record groups;
    const double now = Clock::base_seconds();
    for (Record old : episodes) {
        if (old.text("tag") == CONSOLIDATED || now - old.real("t", now) < CONSOLIDATE_AGE) continue;
        const Text who = old.text("who");
        groups.ensure_list(who.empty() ? "k|" + old.text("kind") : "w|" + who).append(old);
    }
    return groups;
}

}


double weight(const Record& episode, double base_seconds) {
    const double age = std::max(base_seconds - episode.real("t", base_seconds), 0.0);
    return episode.real("sal") * steady::halved(age / HALF_LIFE);
}

void remember(const Text& id, const Text& kind, const Text& who, double val, double sal, const Text& tag) {
    List episodes = MindCore::get_a(id).ensure_list("mem");
    episodes.append(episode(kind, who, val, sal, tag));
    forget_faintest(episodes);
    MindCore::commit(id, "mem:" + kind);
}

std::vector<Episode> recall(const Text& id, const Text& who, const Text& kind, size_t n) {
    constexpr double EQUAL = 1e-12;                    // then the later one comes first
    std::vector<Episode> strongest;
    for (Record known : MindCore::get_a(id).mem()) {
        const Episode one{known.text("kind"), known.text("who"), known.text("tag"), known.real("val"), known.real("sal"),
                          weight(known, Clock::base_seconds())};
        if ((!who.empty() && one.who != who) || (!kind.empty() && one.kind != kind)) continue;
        strongest.insert(std::find_if(strongest.begin(), strongest.end(), [&](const Episode& other) {
            return other.weight <= one.weight + EQUAL;
        }), one);
    }
    strongest.resize(std::min(strongest.size(), n));
    return strongest;
}


double belief(const Text& id, const Text& key) { return MindCore::get_a(id).record("bel").real(key); }

void shift_belief(const Text& id, const Text& key, double delta, const Text& cause) {
    const double before = belief(id, key), after = clamp(before + or_zero(delta), -1.0, 1.0);
    const bool shaken = conflicts(id, key, before, after, delta);
    MindCore::get_a(id).ensure_record("bel").set(key, after);
    if (shaken) MindCore::note_contradiction(id, key, cause);
    MindCore::commit(id, fmt("bel:%s:%s", key, cause));
}


void consolidate(const Text& id) {
    Record agent = MindCore::get_a(id), beliefs = agent.ensure_record("bel");
    List episodes = agent.ensure_list("mem"), summaries;
    for (auto [name, group] : old_groups(episodes)) {
        if (group.list().size() < 2) continue;

        Record summary = summary_of(group);
        const Text who = summary.text("who"), key = who.empty() ? "tone:" + summary.text("kind") : "trust:" + who;
        beliefs.set(key, clamp(beliefs.real(key) + 0.35 * summary.real("val"), -1.0, 1.0));
        for (Record old : group.list()) episodes.remove(old);
        summaries.append(summary);
    }
    if (summaries.empty()) return;

    for (Record summary : summaries) episodes.append(summary);
    forget_faintest(episodes);
    MindCore::commit(id, "consolidate");
}

}
