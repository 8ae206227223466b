#include "screens/events/ChoiceButton.h"

#include "kit/PhoneSizes.h"

#include <algorithm>

namespace {

// What one outcome gives of a thing, at least and at most.
void add(std::vector<ChoiceButton::Range>& row, const Text& id, double low, double high) {
    auto known = std::find_if(row.begin(), row.end(), [&](const auto& range) { return range.id == id; });
    if (known == row.end()) known = row.insert(row.end(), {id});
    known->low += low;
    known->high += high;
}

std::vector<ChoiceButton::Range> ranges_of(const Record& effects) {
    std::vector<ChoiceButton::Range> row;
    for (auto [id, amount] : effects.record("resources")) add(row, id, amount.real(), amount.real());
    if (effects.has("science")) add(row, "science", effects.real("science"), effects.real("science"));
    for (auto [id, reward] : effects.record("rewards")) {
        double n = reward.is_number() ? reward.real() : reward.record().real("n", 1);
        double chance = reward.is_number() ? 1 : std::clamp(reward.record().real("p", 1), 0.0, 1.0);
        add(row, id, chance >= 1 ? n : 0, chance > 0 ? n : 0);
    }
    return row;
}

}


ChoiceButton::ChoiceButton(const Text& text, bool open) : Fluent(text, Ghost, palette::NEON_BLUE) {
    wrap().enabled(open).expand_x();
    least_height(UiKit::touchable(48));
}

// An outcome that says nothing about a thing leaves it as it is.
std::vector<ChoiceButton::Range> ChoiceButton::event_ranges(const EventLogic::Choice& choice) {
    std::vector<std::vector<Range>> rows;
    std::vector<Range> found;
    for (const EventLogic::Result& result : choice.results)
        if (result.weight > 0) rows.push_back(ranges_of(result.effects));

    for (const auto& row : rows)
        for (const Range& range : row)
            if (std::none_of(found.begin(), found.end(), [&](const Range& known) { return known.id == range.id; }))
                found.push_back({range.id});

    for (Range& range : found) {
        range.low = 1e300, range.high = -1e300;
        for (const auto& row : rows) {
            auto here = std::find_if(row.begin(), row.end(), [&](const Range& one) { return one.id == range.id; });
            range.low = std::min(range.low, here == row.end() ? 0 : here->low);
            range.high = std::max(range.high, here == row.end() ? 0 : here->high);
        }
    }
    return found;
}
