// Entries as players see them, and which of them they have read.
#include "base/text.h"
#include "base/translate.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/journal/JournalFacts.h"
#include "rules/journal/JournalSlots.h"
#include "rules/mega/MegaLogic.h"

#include <cmath>

namespace JournalLogic {

namespace {

using JournalSlots::Slot;

constexpr const char* UNKNOWN = "???";

Text icon_of(const Record& kind, const Text& category) {
    Text own = kind.text("icon");
    return own.empty() ? category_def(category).text("icon") : own;
}

bool is_body(const Slot& slot) {
    return slot.source == "body" || slot.source == "moon" || slot.source == "comet" || slot.source == "rule";
}

// Before it is found.
Record blank(const Slot& slot, const Record& section) {
    Record kind = kind_def(slot.kind), category = category_def(slot.category);
    Record view{{"id", slot.id},
                {"category", slot.category},
                {"kind", slot.kind},
                {"kind_key", kind.text("name_key")},
                {"name", UNKNOWN},
                {"known", section.record("seen").has(slot.id)},
                {"unread", section.record("unread").has(slot.id)},
                {"seen_at", section.record("seen").whole(slot.id)},
                {"system_id", -1},
                {"system_name", ""},
                {"galaxy_id", ""},
                {"body_id", -1},
                {"icon", icon_of(kind, slot.category)},
                {"color", category.text("color", "#ffffff")},
                {"facts", List()},
                {"desc_key", "journal.desc." + kind.text("desc")},
                {"hint_key", "journal.hint." + kind.text("hint")}};
    if (!slot.is_named()) return view;

    view.set("named", true);
    view.set("kind", "");
    view.set("kind_key", "journal.named.unknown_kind");
    view.set("icon", category.text("icon"));
    view.set("desc_key", "");
    view.set("hint_key", "journal.hint.named_body");
    return view;
}

void tell_place(Record view, int64_t system, int64_t body) {
    view.set("system_id", system);
    view.set("body_id", body);
    Record place = system >= 0 ? GalaxyGen::ensure().at(system).record() : Record();
    if (place.empty()) return;

    view.set("system_name", place.text("name"));
    view.set("galaxy_id", GalaxyGen::galaxy_of(place));
}

Text or_kind(const Text& name, const Record& view) { return name.empty() ? tr(view.text("kind_key")) : name; }

Text name_of(const Slot& slot, const Record& view) {
    int64_t system = view.whole("system_id"), body = view.whole("body_id");
    const bool famous = system >= 0 && JournalSlots::is_told_landmark(GalaxyGen::ensure().at(system).record().text("landmark"));
    if (slot.source == "star" && famous) return tr(view.text("kind_key"));   // the place has an entry of its own
    if (slot.source == "landmark" || slot.source == "star") return or_kind(view.text("system_name"), view);
    if (slot.source == "ruin") return tr("p3.obj.type." + slot.type);
    if (slot.source == "mega") return MegaLogic::display_name(slot.mega);
    if (is_body(slot) && system >= 0 && body >= 0) return or_kind(ColonyLogic::body_info(system, body).text("name"), view);
    return tr(view.text("kind_key"));
}

List facts_of(const Slot& slot, const Record& view) {
    int64_t system = view.whole("system_id"), body = view.whole("body_id");
    if (slot.source == "extra") return JournalFacts::of_extra(slot.facts);
    if (view.text("galaxy_id").empty()) return {};
    if (slot.source == "star" || slot.source == "landmark") return JournalFacts::of_star(slot.kind, system);
    if (is_body(slot) && body >= 0) return JournalFacts::of_body(system, body);
    return {};
}

void tell(const Slot& slot, Record view, const Record& section) {
    Record place = section.record("src").record(slot.id);
    tell_place(view, place.whole("s", slot.system), place.whole("b", -1));
    view.set("name", name_of(slot, view));
    view.set("facts", facts_of(slot, view));
}

// The most special kind that fits a body names it.
Text shown_kind(const Slot& slot) {
    if (slot.body < 0) return slot.kind;
    for (Text kind : derived_kinds(slot.system, slot.body))
        if (kind_def(kind).text("category") == slot.category) return kind;
    return slot.kind;
}

void tell_star(const Slot& slot, Record view) {
    Record contents = JournalSlots::contents(slot.system);
    List facts = JournalFacts::of_star(contents.text("star_id", view.text("kind")), slot.system);
    JournalFacts::add_company(facts, slot.system);
    view.set("name", or_kind(view.text("system_name"), view));
    view.set("facts", facts);
}

void tell_body(const Slot& slot, Record view) {
    Record body = JournalSlots::contents(slot.system).list("bodies").at(slot.body);
    if (body.empty()) return;

    List facts = JournalFacts::of_body(slot.system, slot.body);
    if (body.text("kind", "planet") == "planet") JournalFacts::add_world(facts, slot.system, slot.body, view.text("kind"));
    view.set("name", body.text("name", "?"));
    view.set("facts", facts);
}

void tell_named(const Slot& slot, Record view) {
    Text id = shown_kind(slot);
    Record kind = kind_def(id);
    tell_place(view, slot.system, slot.body);
    view.set("icon_kind", slot.kind);
    view.set("kind", id);
    view.set("kind_key", kind.text("name_key"));
    view.set("icon", icon_of(kind, slot.category));
    view.set("desc_key", "journal.desc." + kind.text("desc"));
    if (slot.body < 0) tell_star(slot, view);
    else tell_body(slot, view);
}

Record view_of(const Slot& slot, const Record& section) {
    Record view = blank(slot, section);
    if (!view.flag("known")) return view;

    if (slot.is_named()) tell_named(slot, view);
    else tell(slot, view, section);
    JournalFacts::add_distance(view.list("facts"), view.whole("system_id"));
    return view;
}

Text raised(int64_t power) {
    static constexpr const char* DIGITS[] = {"⁰", "¹", "²", "³", "⁴", "⁵", "⁶", "⁷", "⁸", "⁹"};
    Text digits = fmt("%d", power);
    std::string out;
    for (char sign : digits.view()) out += sign == '-' ? "⁻" : DIGITS[sign - '0'];
    return out;
}

}


List entries(const Text& category, const Text& scope) {
    if (!Sim::started()) return {};

    Record section = state();
    List views;
    for (const Slot& slot : scope == "named" ? JournalSlots::named() : JournalSlots::catalogued())
        if (slot.category == category) views.append(view_of(slot, section));
    views.sort([](const Record& a, const Record& b) { return a.whole("seen_at") > b.whole("seen_at"); });
    return views;
}

Record entry(const Text& id) {
    const Slot* slot = JournalSlots::find(id);
    return slot ? view_of(*slot, state()) : Record();
}

void mark_read(const Text& id) {
    if (Sim::started() && state().record("unread").erase(id)) Sim::state_changed("journal");
}

void mark_all_read(const Text& category) {
    if (!Sim::started()) return;

    Record unread = state().record("unread");
    size_t before = unread.size();
    if (category.empty()) unread.clear();
    for (const auto* slots : {&JournalSlots::catalogued(), &JournalSlots::named()})
        for (auto [id, mark] : unread)
            if (const Slot* slot = slots->find(id); slot && slot->category == category) unread.erase(id);
    if (unread.size() < before) Sim::state_changed("journal");
}

Record locate(const Text& id) {
    Record found = entry(id);
    if (!found.flag("known") || found.whole("system_id", -1) < 0) return {};
    return {{"galaxy_id", found.text("galaxy_id")}, {"system_id", found.whole("system_id")}, {"body_id", found.whole("body_id")}};
}


Text num(double value) {
    double size = std::fabs(value);
    if (size == 0) return "0";
    if (size >= 0.01 && size < 100000) return text::trimmed(value, size >= 100 ? 0 : size >= 10 ? 1 : 2);

    int64_t power = int64_t(std::floor(std::log10(size)));
    Text digits = text::trimmed(size / std::pow(10, double(power)), 1);
    if (digits == "10") {
        digits = "1";
        ++power;
    }
    return (value < 0 ? "-" : "") + digits + "×10" + raised(power);
}

}
