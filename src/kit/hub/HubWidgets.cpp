#include "kit/hub/HubWidgets.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Clock.h"

using namespace palette;
using HubKit::rovideze;

namespace HubWidgets {

namespace {

// Some lists are empty for a good reason; their icon tells which.
Text hint_for(const Text& icon, const Text& head) {
    if (icon == "npc.talk") return tr("ui.hq.hint.npc");
    if (icon != "state.scanned") return {};
    return tr(head == tr("pirates.none") ? "ui.hq.hint.raids" : "ui.hq.hint.quiet");
}

}

// --- texts

float fs(Role role, float least) {
    static const float sizes[] = {24, 19, 15, 14, 11, 14};             // as the roles are listed
    float size = HubKit::fs(sizes[size_t(role)]);
    return std::max({size, least, role == Role::Caption ? 12.0f : 0});
}

Label& lbl(Node& in, const Text& text, Role role, const Colour& colour, bool wrap) {
    bool soft = colour == MUTED && (role == Role::Caption || role == Role::Body);
    auto& label = UiKit::style_label(in.add<Label>(text), role, soft ? HubKit::TEXT_SOFT : colour);
    return label.font_size(fs(role)).wrap(wrap ? Wrap::Words : Wrap::None).expand_x();
}

Label& title(Node& in, const Text& text, Role role, const Colour& colour) { return lbl(in, text, role, colour).font(UiKit::FONT_DISPLAY); }

HubKit::SectionHeader& sec(Node& in, const Text& title, const Text& count) { return in.add<HubKit::SectionHeader>(title, count); }

// --- values

NeonProgress& bar(Node& in, const Text& caption, const Text& amount, double ratio, const Text& tone) {
    auto& bar = in.add<NeonProgress>(tone.empty() ? NEON_BLUE : HubKit::tone_colors(tone).icon);
    return bar.caption(caption).amount(amount).value(ratio).dim(tone == "dim").lime_on_full(false).expand_x();
}

HubKit::StatCard& stat(Node& in, const Text& icon, const Text& value, const Text& caption, double ratio, bool lit) {
    return in.add<HubKit::StatCard>(icon, value, caption, ratio).lit(lit);
}

void cost_tags(Node& in, const Record& cost, const Text& sign) {
    for (auto [id, amount] : cost) tag(in, "res." + id, sign + fmt_num(amount.real()));
}

// --- room

Flow& flow(Node& in, float gap) { return in.add<Flow>(std::floor(u(gap))).expand_x(); }

Column& vbox(Node& in, float gap) { return in.add<Column>(std::floor(u(gap))).expand_x(); }

Row& hbox(Node& in, float gap) { return in.add<Row>(std::floor(u(gap))).expand_x(); }

Column& card(Node& in, const Text& tone, float lit) { return vbox(in.add<Card>().tone(tone).lit(lit).expand_x()); }

void empty(Node& in, const Text& icon, const Text& head, const Text& about, const Text& hint) {
    auto& column = card(in);
    column.add<HubKit::EmptyState>(icon, head);
    if (!about.empty()) lbl(column, about, Role::Body, HubKit::TEXT_SOFT).text_align(Align::Center);
    Text advice = hint.empty() ? hint_for(icon, head) : hint;
    if (!advice.empty()) lbl(column, advice, Role::Body, NEON_LIME.mix(WHITE, 0.35f)).text_align(Align::Center);
}

void cascade(Node* host) {
    if (host && host->in_tree()) UiKit::cascade(*host);
}

// --- cards

Card::Card(float pad) : Fluent(u(pad), 0.85f * u(pad)) { pointer(Pointer::Pass); }

Card& Card::interactive(bool interactive) {
    interactive_ = interactive;
    return pointer(interactive ? Pointer::Stop : Pointer::Pass).cursor(interactive ? Cursor::Hand : Cursor::Arrow);
}

Card& Card::dimmed(bool dimmed) { return opacity(dimmed ? 0.6f : 1); }

void Card::draw(Canvas& canvas) {
    Rect plate = area().grown(-0.5f);
    float radius = HubKit::glass(canvas, plate, lit_, interactive_ && hovered() ? 1 : 0, u(12));
    if (lit_ > 0.05f) HubKit::light_bar(canvas, plate, radius, lit_);
    if (tone_.empty()) return;
    Colour colour = (tone_ == "danger" ? ROSE : GOLD).with_alpha(0.9f);
    UiKit::draw_glow_line(canvas, {1.5f, radius}, {1.5f, height() - radius}, colour, 2, 0.5f);
}

bool Card::input(const Event& event) {
    if (!interactive_) return false;
    if (TapWatch::hears(event)) UiKit::press(*this, event.press(Mouse::Left));
    if (tap_.tapped(event, area().has(event.at))) pressed();
    return TapWatch::hears(event);
}

void Card::notified(Notice notice) {
    if (interactive_ && (notice == Notice::PointerIn || notice == Notice::PointerOut)) redraw();
}

Pips::Pips(int total, int filled) : total_(total), filled_(filled) { pointer(Pointer::Ignore); }

void Pips::draw(Canvas& canvas) {
    float radius = u(4.5);
    for (int i = 0; i < total_; ++i) {
        Vec2 center = {radius + float(i) * u(14), height() / 2};
        if (i < filled_) {
            UiKit::draw_glow_circle(canvas, center, radius, rovideze(2), 0.6f);
            canvas.disc(center, radius, rovideze(2));
            continue;
        }
        canvas.disc(center, radius, LINE.with_alpha(0.95f));
        canvas.circle(center, radius, HubKit::EDGE.with_alpha(0.8f));
    }
}

AutoGrid::AutoGrid(float least_cell, int most_columns, float gap)
    : Fluent(1, std::floor(u(gap))), least_(u(least_cell)), gap_(std::floor(u(gap))), most_(most_columns) {
    expand_x();
    cell_width(least_);
}

// Wide cells keep the number of columns down.
void AutoGrid::resized() { cell_width(std::max(least_, std::floor((width() + gap_) / float(most_)) - gap_)); }

}
