#include "rules/mind/MindAppraisal.h"

#include "rules/mind/MindCore.h"
#include "rules/mind/MindDrives.h"

#include "base/numbers.h"
#include "base/steady.h"

#include <algorithm>

namespace MindAppraisal {

namespace {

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
class Gathered {
public:
    void add(const char* drive, double amount) {
        changes_.set(drive, clamp(changes_.real(drive) + amount, -CAP, CAP));
    }
    Record result() {
        if (changes_.empty()) add("autonomy", 0.01);
        return changes_;
    }

private:
    Record changes_;
};

void add_goods(Gathered& all, double price, double gain, double knowledge) {
    if (price > 0) {
        all.add("autonomy", -0.1 * price);
        all.add("persist", -0.12 * price);
    }
    if (gain > 0) {
        all.add("competence", 0.2 * gain);
        all.add("persist", 0.1 * gain);
    }
    if (gain < 0) all.add("persist", 0.12 * gain);
    if (knowledge > 0) {
        const double share = clamp(knowledge / 20, 0.0, 2.0);
        all.add("curiosity", 0.12 * share);
        all.add("competence", 0.04 * share);
    }
}

void add_kindness(Gathered& all, double relation, double gain) {
    if (relation > 0) all.add("bond", 0.08 * relation);
    if (relation >= 0) return;
    all.add("bond", 0.1 * relation);
    all.add("autonomy", -0.02 * relation);
    if (gain > 0) all.add("coherence", -0.06 * std::min(3.0, -relation));
}

void add_fame(Gathered& all, const Record& effects) {
    double standing = 0;
    for (auto [faction, amount] : effects.record("rep")) standing += amount.real();
    if (standing != 0) all.add("bond", clamp(0.015 * standing, -0.2, 0.2));

    const double marauder = effects.real("marauder");
    if (marauder == 0) return;
    all.add("integrity", (marauder > 0 ? -0.06 : -0.05) * marauder);
    all.add("persist", (marauder > 0 ? -0.04 : -0.03) * marauder);
}

}


Record appraise(const Text& id, const Record& effects) {
    Record agent = MindCore::get_a(id), by_drive;
    double score = 0;
    for (auto [drive, amount] : effects) {
        if (drives::index(drive) == drives::IDS.size()) continue;
        double value = amount.real() * (BASE_URGENCY + MindDrives::pressure(agent, drive));
        if (value < 0) value *= drive == "persist" || drive == "integrity" ? CORE_LOSS_MUL : LOSS_MUL;
        else if (MindDrives::deficit(agent, drive) == 0) value *= SATURATED_MUL;
        by_drive.set(drive, value);
        score += value;
    }
    const double e = steady::exp(4 * score);           // tanh of twice the score
    return {{"score", score}, {"by_drive", by_drive}, {"val", std::isinf(e) ? 1 : (e - 1) / (e + 1)}};
}

Record effects_of_choice(const Record& choice) {
    const Record effects = choice.record("effects");
    const double relation = double(effects.whole("relation"));
    const double gain = clamp(worth(effects) / MUCH, -1.0, 1.0);
    const double price = relation > 0 ? 0 : clamp(worth(choice.record("cost")) / MUCH, 0.0, 1.0);   // a gift is no burden

    Gathered all;
    add_goods(all, price, gain, knowledge_in(effects));
    add_kindness(all, relation, gain);
    add_fame(all, effects);
    if (!effects.text("follow_up").empty()) all.add("curiosity", 0.05);
    if (effects.has("buff")) all.add("competence", 0.04);
    if (!effects.record("items").empty()) all.add("competence", 0.03);
    return all.result();
}

}
