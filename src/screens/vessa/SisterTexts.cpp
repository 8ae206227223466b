#include "screens/vessa/SisterTexts.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/Pieces.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Clock.h"
#include "rules/pirates/PirateLogic.h"

namespace {

const List COUNTED = List::of("habitable", "cyborg_dome_lvl");
constexpr double WHOLE = 0.05;                         // percents this close to a whole one are told without decimals

Text condition_name(const Text& condition, const Text& kind) {
    if (condition == "any") return tr(kind == "star" ? "vessa.cond.any_sys" : "vessa.cond.any_pl");
    if (text::starts(condition, "!")) return fmt(tr("vessa.cond.not"), tr("vessa.cond." + text::cut(condition, 1)));
    return tr("vessa.cond." + condition);
}

bool holds(const Text& condition, const Text& kind, const SisterTexts::Place& place) {
    if (condition == "any") return place.held;
    if (kind == "star") return condition == place.system_type;
    if (!text::starts(condition, "!")) return place.planet_types.has(condition);
    return !place.planet_types.empty() && !place.planet_types.has(text::cut(condition, 1));
}

}


SisterTexts::Place SisterTexts::place_of(const VessaFleetLogic::Vessa& vessa) {
    const int64_t home = vessa.home();
    if (home < 0) return {};

    Place place = {true, VessaFleetLogic::sys_type(home), {}};
    for (auto [key, colony] : ColonyLogic::colonies()) {
        const Text type = ::Place::of(key).system == home ? ControlLogic::colony_pl_type(::Place::of(key)) : Text();
        if (!type.empty() && !place.planet_types.has(type)) place.planet_types.append(type);
    }
    return place;
}

Text SisterTexts::state(const VessaFleetLogic::Vessa& vessa) {
    using VessaFleetLogic::State;
    if (vessa.state == State::Building || vessa.state == State::Moving) {
        const Clock::Task task = Clock::task(vessa.task);
        return tr("vessa.state." + word_of(vessa.state)) + " · " +
            (task.empty() ? Text() : Clock::format_duration(Clock::task_remaining(task)));
    }
    if (vessa.state == State::Hangar) return tr("vessa.state.hangar");
    const int64_t home = vessa.home();
    return home < 0 ? tr("vessa.state.unbound") : fmt(tr("vessa.ui.system"), PirateLogic::system_name(home));
}

Text SisterTexts::share(const Text& bonus, double value) {
    const Text sign = value < 0 ? "−" : "+";
    const double size = std::fabs(value), percent = 100 * size;
    if (COUNTED.has(bonus) || (bonus == "pop_growth" && size >= 1)) return sign + fmt("%d", nearest_whole(size));
    const bool whole = std::fabs(percent - nearest(percent)) < WHOLE;
    return fmt_percent(sign + text::fixed(percent, whole ? 0 : 1), true);
}

// A heading for each kind, and a row for each condition.
void SisterTexts::add_bonuses(Node& in, const Text& type, const Place& place, double factor) {
    const VessaFleetLogic::Type& def = VessaFleetLogic::type_def(type);
    for (const auto& [kind, rules] : {std::pair{"star", &def.star}, {"planet", &def.planet}, {"passive", &def.passive}}) {
        if (!rules->empty()) Pieces::heading(in, tr(fmt("vessa.ui.kind_long.%s", kind)));
        for (auto [condition, effects] : *rules) {
            auto& row = in.add<Flow>(6);
            const bool active = holds(condition, kind, place);
            const Colour ink = active ? palette::WHITE : palette::MUTED, edge = active ? palette::CYAN : palette::MUTED;
            UiKit::style_label(row.add<Label>(condition_name(condition, kind)), UiKit::Role::Caption, ink).center_y();
            for (auto [id, value] : effects.record())
                row.add<Chip>(tr("vessa.fx." + Text(id)) + " " + share(id, value.real() * factor), edge);
        }
    }
}
