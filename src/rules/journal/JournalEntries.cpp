// Entries as players see them, and which of them they have read.
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/journal/JournalFacts.h"
#include "rules/journal/JournalSlots.h"
#include "rules/mega/MegaLogic.h"

#include <cmath>

namespace JournalLogic {

namespace {

using JournalSlots::Slot, JournalSlots::Source;

bool is_body(const Slot& slot) {
    return slot.source == Source::Body || slot.source == Source::Moon || slot.source == Source::Comet || slot.source == Source::Rule;
}

void be_of(Find& find, const Text& id) {
    const KindDef kind = kind_def(id);
    find.kind = id;
    find.kind_name = kind.name();
    find.about = tr("journal.desc." + kind.text("desc"));
    find.icon = kind.text("icon", find.icon);
}

// Before it is found.
Find blank(const Slot& slot, const State& state) {
    const CategoryDef category = category_def(slot.category);
    Find find;
    find.id = slot.id;
    find.category = slot.category;
    find.icon = category.icon();
    find.known = state.seen().has(slot.id);
    find.unread = state.unread().has(slot.id);
    find.seen_at = state.seen().whole(slot.id);
    const Text hint = slot.is_named() ? Text("named_body") : kind_def(slot.kind).text("hint");
    find.whereabouts = labelled(tr("jrnui.where"), tr("journal.hint." + hint));
    if (slot.is_named()) {
        find.kind_name = tr("journal.named.unknown_kind");
        return find;
    }
    be_of(find, slot.kind);
    find.first_reward = state.kinds().has(slot.kind) ? 0 : category.reward();
    return find;
}

Text system_name(const Find& find) { return GalaxyGen::ensure().at(find.at.system).name(); }

void tell_place(Find& find, Place at) {
    if (at.system < int64_t(GalaxyGen::ensure().size())) find.at = at;
    const Text system = system_name(find);
    find.whereabouts = system.empty() ? Text() : fmt(tr("jrnui.system"), system);
}

Text or_kind(const Text& name, const Find& find) { return name.empty() ? find.kind_name : name; }

Text name_of(const Slot& slot, const Find& find) {
    if (slot.source == Source::Landmark || slot.source == Source::Star) return or_kind(system_name(find), find);
    if (slot.source == Source::Ruin) return tr("p3.obj.type." + slot.thing);
    if (slot.source == Source::Mega) return MegaLogic::display_name(slot.thing);
    return is_body(slot) ? or_kind(SystemGen::body(find.at).name(), find) : find.kind_name;
}

JournalFacts::Facts facts_of(const Slot& slot, Place at) {
    if (slot.source == Source::Extra) return JournalFacts::of_extra(slot.facts);
    if (at.system < 0) return {};
    if (slot.source == Source::Star || slot.source == Source::Landmark) return JournalFacts::of_star(slot.kind, at.system);
    return is_body(slot) ? JournalFacts::of_body(at) : JournalFacts::Facts();
}

void tell(const Slot& slot, Find& find, const State& state) {
    const Record place = state.places().record(slot.id);
    const Place at = {place.whole("s", slot.at.system), place.whole("b", -1)};
    if (slot.source == Source::Body && !body_kinds(at).has(slot.kind)) {       // a comet has made another world of it
        find.name = find.kind_name;
        find.whereabouts = {};
        return;
    }
    tell_place(find, at);
    find.name = name_of(slot, find);
    find.facts = facts_of(slot, find.at);
}

// The most special kind that fits a body names it.
Text shown_kind(const Slot& slot) {
    for (Text kind : derived_kinds(slot.at))
        if (kind_def(kind).category() == slot.category) return kind;
    return slot.kind;
}

void tell_star(const Slot& slot, Find& find) {
    find.name = or_kind(system_name(find), find);
    find.facts = JournalFacts::of_star(JournalSlots::contents(slot.at.system).text("star_id", find.kind), slot.at.system);
    JournalFacts::add_company(find.facts, slot.at.system);
}

void tell_body(const Slot& slot, Find& find) {
    const Body body = JournalSlots::contents(slot.at.system).bodies().at(slot.at.body);
    if (body.empty()) return;

    find.name = body.name();
    find.facts = JournalFacts::of_body(slot.at);
    if (body.is_planet()) JournalFacts::add_world(find.facts, slot.at, find.kind);
}

Find find_of(const Slot& slot, const State& state) {
    Find find = blank(slot, state);
    if (!find.known) return find;

    if (slot.is_named()) {
        tell_place(find, slot.at);
        be_of(find, shown_kind(slot));
        find.icon_kind = slot.kind;
        slot.at.body < 0 ? tell_star(slot, find) : tell_body(slot, find);
    } else tell(slot, find, state);
    JournalFacts::add_distance(find.facts, find.at.system);
    return find;
}

Text raised(int64_t power) {
    static constexpr const char* DIGITS[] = {"⁰", "¹", "²", "³", "⁴", "⁵", "⁶", "⁷", "⁸", "⁹"};
    Text digits = fmt("%d", power);
    std::string out;
    for (char sign : digits.view()) out += sign == '-' ? "⁻" : DIGITS[sign - '0'];
    return out;
}

}


std::vector<Find> entries(const Text& category, Scope scope) {
    if (!Sim::started()) return {};

    const State known = state();
    std::vector<Find> finds;
    for (const Slot& slot : scope == Scope::Named ? JournalSlots::named() : JournalSlots::catalogued())
        if (slot.category == category) finds.push_back(find_of(slot, known));
    std::stable_sort(finds.begin(), finds.end(), [](const Find& a, const Find& b) { return a.seen_at > b.seen_at; });
    return finds;
}

Find entry(const Text& id) {
    const Slot* slot = JournalSlots::find(id);
    return slot ? find_of(*slot, state()) : Find();
}

Place locate(const Text& id) { return entry(id).at; }

void mark_read(const Text& id) {
    if (Sim::started() && state().unread().erase(id)) Sim::state_changed("journal");
}

void mark_all_read(const Text& category) {
    if (!Sim::started()) return;

    Record unread = state().unread();
    size_t before = unread.size();
    if (category.empty()) unread.clear();
    for (const auto* slots : {&JournalSlots::catalogued(), &JournalSlots::named()})
        for (auto [id, mark] : unread)
            if (const Slot* slot = slots->find(id); slot && slot->category == category) unread.erase(id);
    if (unread.size() < before) Sim::state_changed("journal");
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
