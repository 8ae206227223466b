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
#include "rules/research/ResearchLogic.h"
#include "rules/story/StoryLogic.h"

#include <algorithm>

namespace StoryLogic {

namespace {

const List PEACEFUL = List::of("collaboration", "protectorate", "alliance");

struct Condition {
    const char* type;
    double (*have)(const Record& asked);
    const char *field = "", *names = "";   // what it can't do without, and the text that names it in the hint, "%s" for the field
    bool counted = true;                   // up to `min`; else it is a matter of yes or no
};

constexpr Condition CONDITIONS[] = {
    {"always", [](const Record&) { return 1.0; }, "", "", false},
    {"colonies", [](const Record&) { return double(ColonyLogic::keys().size()); }},
    {"research", [](const Record& asked) { return double(Sim::research_level(asked.text("dir"))); }, "dir"},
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

bool is_group(const Text& type) { return type == "any" || type == "all"; }

// Of all parts the first that still lacks something; of several ways the one that is nearest to its end.
Progress group_progress(const List& parts, bool any) {
    Progress shown;
    for (bool first = true; Record part : parts) {
        const Progress progress = cond_progress(part);
        if (!any && !progress.done()) return progress;
        if (std::exchange(first, false) || (any && progress.share() > shown.share())) shown = progress;
    }
    return shown;
}

// What is met needs no word. Several ways may read the same, such as three answers to one question.
Text group_hint(const List& parts, bool any) {
    List hints;
    for (Record part : parts)
        if (Text text = check(part) ? Text() : hint(part); !text.empty() && !hints.has(text)) hints.append(text);
    if (!any) return text::join(hints, "\n");

    Text ways;
    for (Text way : hints) ways = ways.empty() ? way : fmt(tr("story.hint.either"), ways, way);
    return ways;
}

}


bool cond_valid(const Record& condition) {
    const Text type = condition.text("type");
    if (is_group(type)) {
        const List parts = condition.list("of");
        for (Record part : parts)
            if (!cond_valid(part)) return false;
        return !parts.empty();
    }
    const Condition* known = find(type);
    if (!known || (known->counted && !condition.has("min"))) return false;
    const Text field = known->field;
    if (field.empty()) return true;
    if (field == "statuses") return !condition.list(field).missing();
    if (field == "dir") return std::count(Sim::DIRECTIONS.begin(), Sim::DIRECTIONS.end(), condition.text(field).view()) > 0;
    return !condition.text(field).empty();
}

Progress cond_progress(const Record& condition) {
    const Text type = condition.text("type");
    if (is_group(type)) return group_progress(condition.list("of"), type == "any");

    const Condition* known = find(type);
    const double least = condition.real("min", 1);
    return known ? Progress{known->have(condition), known->counted ? least : 1} : Progress{0, least};
}

bool check(const Record& condition) { return cond_progress(condition).done(); }

List open_parts(const Record& condition) {
    if (check(condition)) return {};
    if (condition.text("type") != "all") return List::of(condition);

    List open;
    for (Record part : condition.list("of"))
        for (Record wanted : open_parts(part)) open.append(wanted);
    return open;
}

Text hint(const Record& condition) {
    const Text type = condition.text("type");
    if (is_group(type)) return group_hint(condition.list("of"), type == "any");
    if (type.empty() || type == "always") return {};

    const Condition* known = find(type);
    const Progress progress = cond_progress(condition);
    if (type == "research") return ResearchLogic::level_needed(condition.text("dir"), int64_t(progress.need));
    if (type == "research_total") return ResearchLogic::level_needed(ResearchLogic::ALL_DIRECTIONS, int64_t(progress.need));
    const double have = std::min(progress.have, progress.need);
    const Text pattern = tr("story.hint." + type);
    if (type == "time") return fmt(pattern, Clock::format_duration(have), Clock::format_duration(progress.need));

    List values;
    if (known && *known->names) values.append(tr(fmt(known->names, condition.text(known->field))));
    if (!known || known->counted) {
        values.append(int64_t(have));
        values.append(int64_t(progress.need));
    }
    return format(pattern, values);
}


int64_t visited_count() { return int64_t(GalaxyLogic::visited().size()); }

int64_t research_total() { return ResearchLogic::legacy_level(ResearchLogic::ALL_DIRECTIONS); }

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

    const Record weights = catalogue()().record("ending_weights");
    auto add = [&](const char* ending, const char* weight, double usual, int64_t amount) {
        all.add(ending, weights.real(weight, usual) * double(amount));
    };
    const int64_t marauder = NativesLogic::marauder();
    add("symbiosis", "sym_treaty", 2, treaties_count());
    add("symbiosis", "sym_ally", 1, natives_count(List::of("alliance")));
    add("symbiosis", "sym_marauder", 1, -marauder);
    add("empire", "emp_marauder", 2, marauder);
    add("empire", "emp_mega", 2, MegaLogic::held_count());
    add("ascension", "asc_biocode", 1, BiocodeLogic::level());
    add("ascension", "asc_cyber", 0.5, Sim::research_level("hybrid") + Sim::research_level("cybernetics"));

    for (auto [flag, bonus] : catalogue()().record("flag_scores")) {
        if (!has_flag(flag)) continue;
        for (const char* ending : {"symbiosis", "empire", "ascension"}) all.add(ending, bonus.record().real(ending));
    }
    return all;
}

}
