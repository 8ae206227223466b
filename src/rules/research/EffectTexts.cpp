#include "rules/research/ResearchLogic.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/terms.h"
#include "base/translate.h"

#include <array>
#include <cmath>

namespace ResearchLogic {

namespace {

// Effects that are not shares of what there is. Shares are shown in per cent.
constexpr std::array COUNTS{"cp_bonus",      "research_slots", "expedition_slots", "expedition_targets", "jump_ly",
                            "expedition_ak", "devourer_limit", "lens_range",       "wormhole_seed"};
constexpr std::array SWITCHES{"wormhole_transit", "wormhole_stabilize", "white_hole",
                              "comets_visible",   "first_strike",       "vet_keep"};

// Later levels of a tech add less and less: 2.5 %, 0.14 %.
Text percent(double share) {
    const double value = share * 100, size = std::abs(value);
    return fmt_percent((value < 0 ? "−" : "+") + text::trimmed(size, size >= 10 ? 0 : size >= 1 ? 1 : 2));
}

}


Text effect_value(const Text& id, double value) {
    if (is_one_of(id, SWITCHES)) return {};
    if (id == "raid_warning") return fmt("+%d", nearest_whole(value));          // minutes
    if (id == "auto_retreat") return fmt_percent(nearest_whole(value * 100));   // a threshold, not a gain
    bool counts = is_one_of(id, COUNTS) || !has_tr("ui.tech.fx." + id);          // a new effect shows its plain number
    return counts ? fmt("%+d", nearest_whole(value)) : percent(value);
}

// Old levels stand for techs that nobody could guess: it names the next one.
Text level_needed(const Text& direction, int64_t level) {
    const Text branch = tr("dir." + direction), next = legacy_next(direction);
    const int64_t have = legacy_level(direction);
    if (have >= level) return labelled(branch, fmt(tr("ui.orbs.sec_level"), level, level));
    return fill(tr("research.level_needed"), {{"branch", branch}, {"have", have}, {"need", level}, {"tech", tr(node(next).name_key)}});
}

Destination way_to_level(const Text& direction) { return {"research", "tech", legacy_next(direction)}; }

Text missing_level(const Record& levels) {
    for (auto [direction, level] : levels)
        if (legacy_level(direction) < level.whole()) return direction;
    return {};
}

Text effect_text(const Text& id, double value) { return fmt(tr("ui.tech.fx." + id), effect_value(id, value)); }

}
