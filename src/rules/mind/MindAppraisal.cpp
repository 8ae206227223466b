/*
 * Weighs what something does to the drives of a character. effects_of_choice turns the record of
 * an answer into amounts per drive, the same for whoever gives it; appraise then scales them by
 * how pressed each drive is in one character and sums them into a score. The helpers in between
 * share one Effects list and change it through add alone, which merges repeated drives and keeps
 * each within CAP.
 */
#include "rules/mind/MindAppraisal.h"

#include "rules/mind/MindCore.h"
#include "rules/mind/MindDrives.h"

#include "base/numbers.h"
#include "base/steady.h"

#include <algorithm>

namespace MindAppraisal {

namespace {

using namespace drives;

constexpr double BASE_URGENCY = 0.25;                  // on top of the pressure of a drive
constexpr double LOSS_MUL = 1.5, CORE_LOSS_MUL = 2;    // a loss counts for more, above all one of safety
constexpr double SATURATED_MUL = 0.3;                  // of what nobody misses

constexpr double CAP = 0.5;                            // of one drive by one answer
constexpr double MUCH = 100;                           // units that weigh as a whole gift or price
constexpr double MATERIAL_UNIT = 10;

double unit_of(const Text& resource) {
    static const Record units{{"science", 2.0}, {"plasma", 3.0}, {"volatiles", 1.5}};
    return units.real(resource, 1);
}

// Brings goods to one scale: 10 plasma and 2 of a material make 30 + 20 = 50, which
// effects_of_choice divides by MUCH into a gain of 0.5.
double worth(const Record& goods) {
    double sum = 0;
    for (auto [id, amount] : goods.record("resources")) sum += amount.real() * unit_of(id);
    for (auto [id, amount] : goods.record("materials")) sum += amount.real() * MATERIAL_UNIT;
    return sum;
}

double knowledge_in(const Record& goods) {
    return goods.record("resources").real("science") +
           MATERIAL_UNIT * goods.record("materials").real("ancient_knowledge");
}


// What an answer does to its speaker, gathered drive by drive.
void add(Effects& all, Drive drive, double amount) {
    // A new drive goes to the end with 0, so the order is that of first mention. The clamp acts on
    // the running sum: what exceeds CAP is gone before a later amount of the other sign arrives.
    auto known = std::find_if(all.begin(), all.end(), [&](const auto& one) { return one.first == drive; });
    if (known == all.end()) known = all.insert(known, {drive, 0});
    known->second = clamp(known->second + amount, -CAP, CAP);
}

void add_goods(Effects& all, double price, double gain, double knowledge) {
    if (price > 0) {
        add(all, Autonomy, -0.1 * price);
        add(all, Persist, -0.12 * price);
    }
    if (gain > 0) {
        add(all, Competence, 0.2 * gain);
        add(all, Persist, 0.1 * gain);
    }
    if (gain < 0) add(all, Persist, 0.12 * gain);
    if (knowledge > 0) {
        const double share = clamp(knowledge / 20, 0.0, 2.0);
        add(all, Curiosity, 0.12 * share);
        add(all, Competence, 0.04 * share);
    }
}

// With a relation of -2 and some gain, Bond gets -0.2, Autonomy +0.04 and Coherence -0.12: profit
// from unkindness costs coherence.
void add_kindness(Effects& all, double relation, double gain) {
    if (relation > 0) add(all, Bond, 0.08 * relation);
    if (relation >= 0) return;
    add(all, Bond, 0.1 * relation);
    add(all, Autonomy, -0.02 * relation);
    if (gain > 0) add(all, Coherence, -0.06 * std::min(3.0, -relation));
}

void add_fame(Effects& all, const Record& effects) {
    // Factions are summed before the clamp, so +10 with one and -10 with another cancel out.
    double standing = 0;
    for (auto [faction, amount] : effects.record("rep")) standing += amount.real();
    if (standing != 0) add(all, Bond, clamp(0.015 * standing, -0.2, 0.2));

    const double marauder = effects.real("marauder");
    if (marauder == 0) return;
    add(all, Integrity, (marauder > 0 ? -0.06 : -0.05) * marauder);
    add(all, Persist, (marauder > 0 ? -0.04 : -0.03) * marauder);
}

}


Appraisal appraise(const Text& id, const Effects& effects) {
    const Record agent = MindCore::get_a(id);
    Appraisal found;
    for (const auto& [drive, amount] : effects) {
        double value = or_zero(amount) * (BASE_URGENCY + MindDrives::pressure(agent, drive));
        // Without any pressure, a loss of 0.1 weighs -0.05 for Persist but -0.0375 for Bond.
        if (value < 0) value *= drive == Persist || drive == Integrity ? CORE_LOSS_MUL : LOSS_MUL;
        else if (MindDrives::deficit(agent, drive) == 0) value *= SATURATED_MUL;
        found.by_drive.push_back({drive, value});
        found.score += value;
    }
    const double e = steady::exp(4 * found.score);     // tanh of twice the score
    // For a huge score the exponential is infinite, and dividing infinity by infinity would give
    // NaN.
    found.val = std::isinf(e) ? 1 : (e - 1) / (e + 1);
    return found;
}

Effects effects_of_choice(const Record& choice) {
    const Record effects = choice.record("effects");
    const double relation = double(effects.whole("relation"));
    const double gain = clamp(worth(effects) / MUCH, -1.0, 1.0);
    const double price = relation > 0 ? 0 : clamp(worth(choice.record("cost")) / MUCH, 0.0, 1.0);   // a gift is no burden

    Effects all;
    add_goods(all, price, gain, knowledge_in(effects));
    add_kindness(all, relation, gain);
    add_fame(all, effects);
    if (!effects.text("follow_up").empty()) add(all, Curiosity, 0.05);
    if (effects.has("buff")) add(all, Competence, 0.04);
    if (!effects.record("items").empty()) add(all, Competence, 0.03);
    // Keeps the list from being empty: an answer without consequences still counts as a small act
    // of one's own.
    if (all.empty()) add(all, Autonomy, 0.01);
    return all;
}

}
