// Categories and kinds, and how much of each is found.
#include "base/rows.h"
#include "rules/core/Sim.h"
#include "rules/journal/JournalSlots.h"

namespace JournalLogic {

namespace {

Rows kind_rows(catalogue(), "kinds"), category_rows(catalogue(), "categories");

using Counts = std::unordered_map<Text, Found, NameHash>;

Counts count(const JournalSlots::Slots& slots, Text JournalSlots::Slot::* by) {
    const Record seen = state().seen(), unread = state().unread();
    Counts counts;
    for (const auto& slot : slots) {
        Found& count = counts[slot.*by];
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

KindDef kind_def(const Text& id) { return kind_rows.find(id); }

CategoryDef category_def(const Text& id) { return category_rows.find(id); }

State state() {
    Record game = Sim::state();
    Record section = game.empty() ? Record() : game.ensure_record("journal");
    section.set("v", 1);
    for (const char* name : {"seen", "unread", "kinds", "src"}) section.ensure_record(name);
    return section;
}

std::vector<Category> categories() {
    if (!Sim::started()) return {};

    Counts catalogued = count(JournalSlots::catalogued(), &JournalSlots::Slot::category);
    Counts named = count(JournalSlots::named(), &JournalSlots::Slot::category);
    std::vector<Category> all;
    for (CategoryDef category : category_rows.all()) {
        const Text id = category.id();
        const Found &of_kinds = catalogued[id], &of_names = named[id];
        all.push_back({{of_kinds.found, of_kinds.total, of_kinds.unread + of_names.unread, of_names.found, of_names.total}, id});
    }
    return all;
}

Found summary() {
    Found sum;
    for (const Category& one : categories()) {
        sum.found += one.found;
        sum.total += one.total;
        sum.unread += one.unread;
        sum.named_found += one.named_found;
        sum.named_total += one.named_total;
    }
    return sum;
}

std::vector<KindOfFind> kinds(const Text& category) {
    if (!Sim::started()) return {};

    Counts counts = count(JournalSlots::catalogued(), &JournalSlots::Slot::kind);
    std::vector<KindOfFind> all;
    for (KindDef kind : kind_rows.all())
        if (kind.category() == category) all.push_back({kind.id(), kind.name(), counts[kind.id()].found, counts[kind.id()].total});
    return all;
}

}
