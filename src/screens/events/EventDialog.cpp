#include "screens/events/EventDialog.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/audio/AudioHub.h"
#include "kit/hub/HubWidgets.h"
#include "rules/core/Sim.h"
#include "rules/npc/NpcLogic.h"
#include "rules/research/ResearchLogic.h"
#include "screens/npc/NpcPortrait.h"

namespace {

constexpr float GLYPH = 46, FACE = 56;

Text tone_of(int64_t low, int64_t high) { return high > 0 && low >= 0 ? "lit" : high <= 0 ? "gold" : ""; }

List missing_in(const EventLogic::Event& event) {
    List missing;
    for (const EventLogic::Choice& choice : event.choices)
        missing.append(EventLogic::requirement_label(EventLogic::missing_requirement(choice)));
    return missing;
}

// What is known says by itself that it is a condition.
Text told(const EventLogic::Need& need, const char* stock) {
    const Text label = EventLogic::requirement_label(need);
    return need.direction.empty() ? fmt(tr(stock), label) : label;
}

bool leads_on(const EventLogic::Choice& choice) { return EventLogic::can_choose(choice) && !choice.results.empty(); }

}


EventDialog::EventDialog(const Text& event, Random& rng)
    : Fluent(EventLogic::accent_for(EventLogic::get_event(event)), 760, 0.86f), event_(EventLogic::get_event(event)), rng_(rng),
      remark_(EventLogic::pick_crew(event_, rng)) {
    name("EventDialog");
    EventLogic::mark_seen(event);
}

void EventDialog::fill() { outcome_ ? tell_outcome(*content) : tell_event(*content); }

std::optional<List> EventDialog::missing() const { return outcome_ ? std::nullopt : std::optional(missing_in(event_)); }

void EventDialog::add_head(Node& body, const char* kicker) {
    Colour accent = EventLogic::accent_for(event_);
    auto& head = body.add<Row>(12);
    head.add<NeonIcon>(EventLogic::emoji_for(event_), HubKit::u(GLYPH)).ring().colour(accent).center_y();
    auto& words = head.add<Column>(2).expand_x().center_y();
    UiKit::style_label(words.add<Label>(capitals(tr(kicker))), UiKit::Role::Caption, accent.with_alpha(0.9f));
    auto& title = words.add<Label>(tr(event_.title_key)).wrap();
    UiKit::glow_text(UiKit::style_label(title, UiKit::Role::H1), palette::WHITE.mix(accent, 0.15f));
}

void EventDialog::add_remark(Node& body) {
    if (remark_.key.empty()) return;

    auto& row = HubWidgets::card(body, {}, 0.35f).add<Row>(12);
    row.add<NpcPortrait>().min_size(FACE, 1.12f * FACE).set_npc(NpcLogic::get_npc(remark_.speaker));
    auto& card = row.add<Column>(4).expand_x().center_y();
    Text who = fmt("%s · %s", tr(remark_.name_key), tr("ui.eventsui.crew"));
    UiKit::style_label(card.add<Label>(who), UiKit::Role::Caption, palette::of_direction(remark_.direction));
    add_text(card, quoted(tr(remark_.key)), 15, palette::WHITE.with_alpha(0.92f), 0.2f);
}

void EventDialog::tell_event(Node& body) {
    add_head(body, "ui.eventsui.kicker");
    add_text(body, tr(event_.text_key), 17).line_spacing(3);
    add_remark(body);
    add_text(body, tr("ui.choice.possible"), 13, palette::MUTED);
    auto& list = body.add<Column>(12);
    for (const EventLogic::Choice& choice : event_.choices) add_choice(list, choice);
    if (std::none_of(event_.choices.begin(), event_.choices.end(), leads_on))
        HubWidgets::btn(list, tr("ui.eventsui.next"), "ui.ok", false, true).name("Onward").pressed.connect(this, [this] { pass(); });
    come_in_turn(list);
}

void EventDialog::add_choice(Node& list, const EventLogic::Choice& choice) {
    auto& slot = list.add<Column>(5);
    const EventLogic::Need missing = EventLogic::missing_requirement(choice);
    auto& button = slot.add<ChoiceButton>(tr(choice.label_key), missing.empty());
    button.pressed.connect(this, [this, id = choice.id] { choose(id); });
    if (!missing.empty()) {
        const Destination way = missing.direction.empty() ? Destination() : ResearchLogic::way_to_level(missing.direction);
        add_reason(slot, {told(missing, "ui.eventsui.locked"), way}, palette::ORANGE);
        return;
    }
    auto& tags = slot.add<Flow>(6);
    for (const EventLogic::Range& range : EventLogic::event_ranges(choice)) add_range(tags, range, choice.need);
    if (!choice.need.empty()) HubWidgets::tag(tags, "state.done", {}, told(choice.need, "hubb.ev.needs"), "dim");
}

// "−5…+10"
void EventDialog::add_range(Node& in, const EventLogic::Range& range, const EventLogic::Need& need) {
    int64_t low = to_whole(range.low), high = to_whole(range.high);
    Text amount = low == high ? signed_text(low) : signed_text(low) + "…" + signed_text(high);
    Text name = tr_or("res." + range.id, range.id);
    bool is_price = low == high && low < 0 && need.resource == range.id && need.amount >= double(-low);
    HubWidgets::tag(in, "res." + range.id, amount, is_price ? labelled(tr("ui.choice.cost"), name) : name, tone_of(low, high));
}

void EventDialog::choose(const Text& choice) {
    if (!is_open() || outcome_) return;

    outcome_ = EventLogic::resolve(event_.id, choice, rng_);
    if (outcome_) AudioHub::event("choice_resolved");
    new_stage();                                       // also when it was refused: something has changed meanwhile
}

void EventDialog::pass() {
    EventLogic::pass_over(event_.id);
    close();
}

void EventDialog::tell_outcome(Node& body) {
    add_head(body, "ui.eventsui.outcome");
    add_text(body, tr(outcome_->text_key), 17).line_spacing(3);
    if (outcome_->deltas.empty()) add_text(body, tr("ui.eventsui.nochange"), 14, palette::MUTED);

    auto& changes = body.add<Flow>(6).visible(!outcome_->deltas.empty());
    for (auto [id, delta] : outcome_->deltas)
        add_change(changes, "res." + id, nearest_whole(delta.real()), tr("res." + id));
    come_in_turn(changes);
    if (!outcome_->follow_up.empty()) add_text(body, tr("ui.eventsui.followup"), 14, EventLogic::accent_for(event_), 0.2f);
    add_end(body, "ui.eventsui.next");
}
