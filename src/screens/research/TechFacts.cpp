#include "screens/research/TechFacts.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Refusals.h"
#include "rules/core/Clock.h"
#include "rules/core/settlement.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/research/ColonialArmy.h"

#include <algorithm>

using namespace palette;

namespace {

constexpr const char* UNKNOWN = "???";
constexpr double NOTICED = 1.001;                      // from which gap between the clocks on

struct Branch {
    const char* id;
    Colour colour;
    const char* icon;
};
constexpr Branch BRANCHES[] = {
    {"eng", Colour::hex(0x8fb4ff), "build"},  {"res", LIME, "metal"},      {"spc", COSMIC, "orbit"},
    {"bio", Colour::hex(0x2fe0a8), "dna"},    {"army", Colour::hex(0x65cddd), "shield"}, {"cyb", CYAN, "chip"},
    {"mil", MAGENTA, "shield"},               {"sec", LILAC, "key"},       {"cos", Colour::hex(0xffb86b), "wormhole"},
};

const Branch* find(const Text& id) {
    auto found = std::find_if(std::begin(BRANCHES), std::end(BRANCHES), [&](const Branch& branch) { return id == branch.id; });
    return found == std::end(BRANCHES) ? nullptr : found;
}

Text locked_line(const Text& id, const Text& code) {
    if (code == "tier_gate") return fmt(tr("ui.tech.short.tier_gate"), ResearchLogic::tier_gate(ResearchLogic::node(id).tier));
    if (code != "requires") return TechTexts::refusal(id, code);

    List missing = ResearchLogic::missing_requires(id);
    Text line = fmt(tr("ui.tech.short.requires"), TechTexts::name(missing.at(0)));
    return missing.size() > 1 ? line + fmt(" +%d", int64_t(missing.size()) - 1) : line;
}

Texture cell_of(const char* sheet, Vec2 size, int64_t columns, int64_t index) {
    Texture all = Texture::load(sheet);
    return all ? all.cell({Vec2{float(index % columns), float(index / columns)} * size, size}) : all;
}

// The first of several keys that has a text.
Text named(const Text& id, std::initializer_list<const char*> patterns) {
    for (const char* pattern : patterns)
        if (const Text key = fmt(pattern, id); has_tr(key)) return tr(key);
    return text::replace(id, "_", " ");
}

Text ship_name(const Text& id) {
    const auto parts = text::split(id, "_");
    if (parts[0] != "devourer" || parts.size() < 2 || has_tr("starfleet.ship." + id + ".name"))
        return named(id, {"starfleet.ship.%s.name", "ship.%s.name"});

    constexpr const char* NUMERALS[] = {"I", "II", "III", "IV", "V"};
    int64_t number = 1;
    text::read_whole(parts[1], number);
    return tr("starfleet.ship.devourer.name") + " " + NUMERALS[clamp<int64_t>(number, 1, 5) - 1];
}

Text vessa_name(const Text& id) { return named(id, {"vessa.type.%s", "vessa.type.%s.name", "vessa.types.%s", "vessa.%s.name"}); }

Text building_name(const Text& id) {
    return named(id, {"colony.b.%s.name", "col.b.%s.name", "space.st.%s.name", "moon.b.%s.name", "vessa.m.%s"});
}

Text repeat_line(const ResearchLogic::Tech& tech) {
    const auto rule = ResearchLogic::repeat_config(tech);
    const char* key = ResearchLogic::max_level(tech.id) > 0 ? "ui.tech.fx_repeat_capped" : "ui.tech.fx_repeat";
    return rule ? fmt(tr(key), text::fixed(rule->cost_growth, 1), nearest_whole(rule->decay * 100)) : Text();
}

}


TechFacts TechFacts::of(const Text& id) {
    using namespace ResearchLogic;
    if (is_done(id) && (!repeatable(id) || at_max_level(id))) return {.state = State::Done, .code = "done", .line = tr("ui.tech.done")};

    Clock::Task task = task_of(id);
    if (!task.empty()) {
        return {.state = State::Running, .code = "busy", .left = Clock::format_duration(Clock::task_remaining(task)),
                .progress = Clock::task_progress(task)};
    }
    if (!revealed(id)) return {.state = State::Hidden, .code = "hidden", .line = UNKNOWN};

    if (const Text code = check_open(id); !code.empty()) return {.state = State::Locked, .code = code, .line = locked_line(id, code)};

    const Text code = check_start(id);
    return {.state = code.empty() ? State::Available : State::Poor, .code = code,
            .science = fmt_num(cost_of(id).real("science")), .time = Clock::format_duration(duration(id))};
}


Colour TechBranch::colour(const Text& branch) {
    const Branch* known = find(branch);
    return known ? known->colour : CYAN;
}

Text TechBranch::icon(const Text& branch) {
    const Branch* known = find(branch);
    return known ? known->icon : "star";
}

Text TechBranch::name(const Text& branch) { return tr("ui.tech.branch." + branch); }

Texture TechBranch::picture(const Text& branch) {
    static const List cells = List::of("army", "eng", "res", "spc", "bio", "cyb", "sec", "cos", "biocode", "mil", "control");
    const int64_t cell = cells.find(branch);
    return cell < 0 ? Texture() : cell_of("assets/art/hub/research.webp", {512, 204}, 3, cell);
}

Texture TechBranch::chapter_picture(int64_t chapter) { return cell_of("assets/art/hub/biocode.webp", {640, 256}, 2, chapter); }

bool TechBranch::exists(const Text& branch) { return !ResearchLogic::nodes_of(branch).empty(); }


Text TechTexts::name(const Text& id) {
    const ResearchLogic::Tech& tech = ResearchLogic::node(id);
    if (tech.empty()) return id;
    return ResearchLogic::revealed(id) || ResearchLogic::is_done(id) ? tr(tech.name_key) : Text(UNKNOWN);
}

Text TechTexts::refusal(const Text& id, const Text& code) {
    if (code.empty()) return {};
    Text sentence = refusal_text(code, {"ui.tech.err"});
    return code == "day" ? fmt(sentence, ResearchLogic::node(id).min_day) : sentence;
}

Text TechTexts::time_aboard() {
    return Clock::gamma() > NOTICED ? fmt(tr("ui.tech.aboard"), fmt_time(HOUR * Clock::gamma())) : Text();
}

// Two techs may bring it only together.
static Text navigation_of(const ResearchLogic::Tech& tech) {
    for (const ResearchLogic::Tech& other : ResearchLogic::techs())
        if (other.unlocks.nav == tech.unlocks.nav && other.id != tech.id && !ResearchLogic::is_done(other.id))
            return fmt(tr("ui.tech.fx_nav_with"), tech.unlocks.nav, TechTexts::name(other.id));
    return fmt(tr("ui.tech.fx_nav"), tech.unlocks.nav);
}

List TechTexts::effects(const ResearchLogic::Tech& tech) {
    List lines;
    const double share = ResearchLogic::next_gain(tech.id);
    for (auto [id, value] : tech.effects) lines.append(ResearchLogic::effect_text(id, value.real() * share));
    if (tech.unlocks.nav > 0) lines.append(navigation_of(tech));
    if (tech.min_day > 0) lines.append(fmt(tr("ui.tech.fx_min_day"), tech.min_day));
    if (const Text repeats = repeat_line(tech); !repeats.empty()) lines.append(repeats);
    return lines;
}

List TechTexts::unlocks(const ResearchLogic::Tech& tech) {
    List names;
    for (Value tier : tech.unlocks.ship_tiers) names.append(fmt(tr("ui.tech.un.ship_tier"), tier.whole()));
    for (Text id : tech.unlocks.ships) names.append(ship_name(id));
    for (Text id : tech.unlocks.vessas) names.append(fmt(tr("ui.tech.un.vessa"), vessa_name(id)));
    for (Text id : tech.unlocks.buildings) names.append(building_name(id));
    for (const auto& vehicle : FieldOrders::VEHICLES)
        if (ColonialArmy::tech_of(word_of(vehicle.role)) == tech.id) names.append(tr("surface.item." + word_of(vehicle.role)));
    return names;
}

List TechTexts::dependents(const Text& id) {
    List found;
    for (const ResearchLogic::Tech& tech : ResearchLogic::techs())
        if (tech.needs.has(id)) found.append(tech.id);
    found.sort([](const Value& a, const Value& b) { return ResearchLogic::node(a.text()).tier < ResearchLogic::node(b.text()).tier; });
    return found;
}

Text TechTexts::tier(int64_t tier) {
    int64_t gate = ResearchLogic::tier_gate(tier);
    return gate > 0 ? fmt(tr("ui.tech.tier_gate"), tier, gate) : fmt(tr("ui.tech.tier"), tier);
}
