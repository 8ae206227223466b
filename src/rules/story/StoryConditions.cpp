// What chapters wait for, and what speaks for each ending.
#include "base/text.h"
#include "base/translate.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/missions/MissionLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/story/StoryLogic.h"

#include <algorithm>

namespace StoryLogic {

namespace {

const List PEACEFUL = List::of("collaboration", "protectorate", "alliance");

struct Condition {
    const char* type;
    double (*have)(const Record& asked);
    const char* field = "";                // what it can't do without
    const char* names = "";                // the text that names it in the hint, "%s" for the field
    bool counted = true;                   // up to `min`; else it is a matter of yes or no
};

constexpr Condition CONDITIONS[] = {
    {"always", [](const Record&) { return 1.0; }, "", "", false},
    {"colonies", [](const Record&) { return double(ColonyLogic::keys().size()); }},
    {"research", [](const Record& asked) { return double(Sim::research_level(asked.text("dir"))); }, "dir", "dir.%s"},
    {"research_total", [](const Record&) { return double(research_total()); }},
    {"flag", [](const Record& asked) { return double(has_flag(asked.text("name"))); }, "name", "", false},
    {"visited", [](const Record&) { return double(visited_count()); }},
    {"mega", [](const Record&) { return double(MegaLogic::held_count()); }},
    {"marauder", [](const Record&) { return double(NativesLogic::marauder()); }},
    {"biocode", [](const Record&) { return double(BiocodeLogic::level()); }},
    {"natives", [](const Record& asked) { return double(natives_count(asked.list("statuses"))); }, "statuses"},
    {"treaties", [](const Record&) { return double(treaties_count()); }},
    {"material", [](const Record& asked) { return Sim::get_resource(asked.text("id")); }, "id", "mat.%s"},
    {"fleet", [](const Record&) { return FleetLogic::power(); }},
    {"mission", [](const Record& asked) { return double(MissionLogic::is_done(asked.text("id"))); }, "id", "mission.%s.name", false},
    {"counter", [](const Record& asked) { return counter(asked.text("name")); }, "name"},
    {"time", [](const Record&) { return Clock::base_seconds(); }},
};

const Condition* find(const Text& type) {
    for (const Condition& known : CONDITIONS)
        if (type == known.type) return &known;
    return nullptr;
}

bool is_group(const Record& condition) { return condition.text("type") == "any" || condition.text("type") == "all"; }

bool group_valid(const List& parts) {
    for (Record part : parts)
        if (!cond_valid(part)) return false;
    return !parts.empty();
}

bool check_group(const Record& condition) {
    List parts = condition.list("of");
    bool one_is_enough = condition.text("type") == "any";
    for (Record part : parts)
        if (check(part) == one_is_enough) return one_is_enough;
    return !one_is_enough && !parts.empty();
}

// Of all parts the first that still lacks something; of several ways the one that is nearest to its end.
Progress group_progress(const Record& condition) {
    auto share = [](const Progress& progress) { return progress.have / std::max(progress.need, 0.001); };
    List parts = condition.list("of");
    if (parts.empty()) return {};

    Progress shown = cond_progress(parts.at(0).record());
    bool any = condition.text("type") == "any";
    for (Record part : parts) {
        Progress progress = cond_progress(part);
        if (!any && !check(part)) return progress;
        if (any && share(progress) > share(shown)) shown = progress;
    }
    return shown;
}

// Several ways may read the same, such as three answers to one question.
Text group_hint(const List& parts) {
    List hints;
    for (Record part : parts)
        if (Text text = hint(part); !text.empty() && !hints.has(text)) hints.append(text);
    return text::join(hints, " / ");
}

}


bool cond_valid(const Record& condition) {
    if (is_group(condition)) return group_valid(condition.list("of"));

    const Condition* known = find(condition.text("type"));
    if (!known || (known->counted && !condition.has("min"))) return false;
    Text field = known->field;
    if (field.empty()) return true;
    if (field == "statuses") return condition.get(field).kind() == Kind::List;
    if (field == "dir") return std::count(Sim::DIRECTIONS.begin(), Sim::DIRECTIONS.end(), condition.text(field).view()) > 0;
    return !condition.text(field).empty();
}

Progress cond_progress(const Record& condition) {
    if (is_group(condition)) return group_progress(condition);

    const Condition* known = find(condition.text("type"));
    double least = condition.real("min", 1);
    if (!known) return {0, least};
    return {known->have(condition), known->counted ? least : 1};
}

bool check(const Record& condition) {
    if (is_group(condition)) return check_group(condition);

    Progress progress = cond_progress(condition);
    return progress.have >= progress.need;
}

Text hint(const Record& condition) {
    Text type = condition.text("type");
    if (type.empty() || type == "always") return {};
    if (is_group(condition)) return group_hint(condition.list("of"));

    Progress progress = cond_progress(condition);
    Text pattern = tr("story.hint." + type);
    progress.have = std::min(progress.have, progress.need);
    if (type == "time") return fmt(pattern, Clock::format_duration(progress.have), Clock::format_duration(progress.need));

    const Condition* known = find(type);
    List values;
    if (known && *known->names) values.append(tr(fmt(known->names, condition.text(known->field))));
    if (!known || known->counted) {
        values.append(int64_t(progress.have));
        values.append(int64_t(progress.need));
    }
    return format(pattern, values);
}


int64_t visited_count() { return int64_t(GalaxyLogic::visited().size()); }

int64_t research_total() {
    int64_t levels = 0;
    for (const char* direction : Sim::DIRECTIONS) levels += Sim::research_level(direction);
    return levels;
}

int64_t natives_count(const List& statuses) {
    if (!Sim::started()) return 0;

    int64_t planets = 0;
    for (NativesLogic::Relation relation : NativesLogic::relations()) planets += statuses.has(word_of(relation));
    return planets;
}

int64_t treaties_count() { return natives_count(PEACEFUL); }


Record scores() {
    Record all = {{"symbiosis", 0.0}, {"empire", 0.0}, {"ascension", 0.0}};
    if (!Sim::started()) return all;

    Record weights = catalogue().get().record("ending_weights");
    auto add = [&](const char* ending, const char* weight, double usual, int64_t amount) {
        all.add(ending, weights.real(weight, usual) * double(amount));
    };
    int64_t marauder = NativesLogic::marauder();
    add("symbiosis", "sym_treaty", 2, treaties_count());
    add("symbiosis", "sym_ally", 1, natives_count(List::of("alliance")));
    add("symbiosis", "sym_marauder", 1, -marauder);
    add("empire", "emp_marauder", 2, marauder);
    add("empire", "emp_mega", 2, MegaLogic::held_count());
    add("ascension", "asc_biocode", 1, BiocodeLogic::level());
    add("ascension", "asc_cyber", 0.5, Sim::research_level("hybrid") + Sim::research_level("cybernetics"));

    for (auto [flag, bonus] : catalogue().get().record("flag_scores")) {
        if (!has_flag(flag)) continue;
        for (const char* ending : {"symbiosis", "empire", "ascension"}) all.add(ending, bonus.record().real(ending));
    }
    return all;
}

}
