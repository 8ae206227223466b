// Categories and kinds, and how much of each is found.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/journal/JournalSlots.h"

namespace JournalLogic {

namespace {

struct Index {
    int64_t version = -1;
    std::unordered_map<Text, Record, NameHash> kinds, categories;
};

const Index& index() {
    static Index index;
    const Record& data = catalogue().get();
    if (index.version == catalogue().version()) return index;

    index = {catalogue().version(), {}, {}};
    for (Record kind : data.list("kinds")) index.kinds.emplace(kind.text("id"), kind);
    for (Record category : data.list("categories")) index.categories.emplace(category.text("id"), category);
    return index;
}

Record found_in(const std::unordered_map<Text, Record, NameHash>& records, const Text& id) {
    auto at = records.find(id);
    return at == records.end() ? Record() : at->second;
}

struct Count { int64_t found = 0, total = 0, unread = 0; };
using Counts = std::unordered_map<Text, Count, NameHash>;

Counts count(const JournalSlots::Slots& slots, Text JournalSlots::Slot::* by) {
    Record section = state(), seen = section.record("seen"), unread = section.record("unread");
    Counts counts;
    for (const auto& slot : slots) {
        Count& count = counts[slot.*by];
        ++count.total;
        if (seen.has(slot.id)) ++count.found;
        if (unread.has(slot.id)) ++count.unread;
    }
    return counts;
}

}


Catalogue& catalogue() {
    static Catalogue catalogue("data/journal.json");
    return catalogue;
}

Record kind_def(const Text& id) { return found_in(index().kinds, id); }
Record category_def(const Text& id) { return found_in(index().categories, id); }

Record state() {
    Record game = Sim::state();
    Record section = game.empty() ? Record() : game.ensure_record("journal");
    section.set("v", 1);
    for (const char* name : {"seen", "unread", "kinds", "src"}) section.ensure_record(name);
    return section;
}

List categories() {
    if (!Sim::started()) return {};

    Counts catalogued = count(JournalSlots::catalogued(), &JournalSlots::Slot::category);
    Counts named = count(JournalSlots::named(), &JournalSlots::Slot::category);
    List views;
    for (Record category : catalogue().get().list("categories")) {
        Text id = category.text("id");
        const Count &of_kinds = catalogued[id], &of_names = named[id];
        views.append(Record{{"id", id},
                            {"name_key", "journal.cat." + id},
                            {"icon", category.text("icon")},
                            {"color", category.text("color", "#ffffff")},
                            {"found", of_kinds.found},
                            {"total", of_kinds.total},
                            {"unread", of_kinds.unread + of_names.unread},
                            {"named_found", of_names.found},
                            {"named_total", of_names.total}});
    }
    return views;
}

Record summary() {
    Record sums{{"found", 0}, {"total", 0}, {"unread", 0}, {"named_found", 0}, {"named_total", 0}};
    for (Record category : categories())
        for (auto [name, sum] : sums) sums.add(name, category.whole(name));

    double total = sums.real("total");
    sums.set("percent", total > 0 ? to_whole(std::round(100 * sums.real("found") / total)) : 0);
    return sums;
}

List kinds(const Text& category) {
    if (!Sim::started()) return {};

    Counts counts = count(JournalSlots::catalogued(), &JournalSlots::Slot::kind);
    Record discovered = state().record("kinds");
    int64_t reward = category_def(category).whole("reward");
    List views;
    for (Record kind : catalogue().get().list("kinds")) {
        if (kind.text("category") != category) continue;

        Text id = kind.text("id");
        views.append(Record{{"id", id},
                            {"name_key", kind.text("name_key")},
                            {"desc_key", "journal.desc." + kind.text("desc")},
                            {"hint_key", "journal.hint." + kind.text("hint")},
                            {"found", counts[id].found},
                            {"total", counts[id].total},
                            {"first_reward", Record{{"science", reward}}},
                            {"discovered", discovered.has(id)}});
    }
    return views;
}

}
