#include "screens/hub/TermPanel.h"

#include "base/text.h"
#include "kit/PhoneSizes.h"
#include "kit/Visible.h"
#include "rules/core/Sim.h"
#include "screens/hub/HubDash.h"

using HubKit::u;

void TermPanel::build() {
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    every(1, [this] {
        if (!visible_in_tree()) return;
        show_time();
        refresh();
    });
    refresh();
}

void TermPanel::resized() { later_once("refresh", [this] { refresh(); }); }

void TermPanel::translated() { refresh(); }

void TermPanel::refresh() {
    if (!in_tree() || !Sim::started()) return;

    if (!shown_.anew(content(), UiKit::is_phone(), u(1))) return;
    free_children();
    show();
    show_time();
}

void TermPanel::add_time(Node& texts) { time_ = &HubKit::label(texts, "", 13, palette::CYAN).wrap(); }

void TermPanel::add_ring(Node& row, float diameter) { ring_ = &row.add<HubKit::Ring>(diameter).expand_x(0).center_y(); }

void TermPanel::show_time() {
    if (!time_ || !ring_) return;
    Term now = term();
    time_->text(fmt(now.text, HubDash::fmt_left(now.left)));
    ring_->value(HubDash::short_left(now.left)).ratio(1 - now.left / now.whole);
}
