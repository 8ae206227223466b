// Panels of the headquarters in few lines. Everything is made as a child of its first argument:
//
//     auto& list = HubWidgets::vbox(*this);
//     HubWidgets::sec(list, tr("daily.title"), "3/5");
//     auto& card = HubWidgets::card(list);
//     HubWidgets::lbl(card, tr("daily.hint"), UiKit::Role::Caption, palette::MUTED);
//     HubWidgets::btn(card, tr("daily.claim"), "gift").pressed.connect(this, [this] { claim(); });
#pragma once
#include "kit/hub/HubCards.h"

namespace HubWidgets {

inline constexpr Colour GOLD = palette::ORANGE;        // warns
inline constexpr Colour ROSE = palette::RED;           // danger
using HubKit::btn, HubKit::chip, HubKit::cta, HubKit::tag, HubKit::u;
using UiKit::Role;

class AutoGrid;
class Card;


float fs(Role role, float least = 10);


// Texts.
Label& lbl(Node& in, const Text& text, Role role = Role::Body, const Colour& colour = palette::WHITE, bool wrap = true);
Label& title(Node& in, const Text& text, Role role = Role::Title, const Colour& colour = palette::WHITE);
HubKit::SectionHeader& sec(Node& in, const Text& title, const Text& count = {});


// Values.
HubKit::StatCard& stat(Node& in, const Text& icon, const Text& value, const Text& caption, double ratio = -1, bool lit = false);
NeonProgress& bar(Node& in, const Text& caption, const Text& amount, double ratio = 0, const Text& tone = {});    // tones are those of tags
void cost_tags(Node& in, const Record& cost, const Text& sign = {});


// Room. Gaps are in kit units.
Flow& flow(Node& in, float gap = 6);
Column& vbox(Node& in, float gap = 6);
Row& hbox(Node& in, float gap = 8);
Column& card(Node& in, const Text& tone = {}, float lit = 0);          // the column inside a new card
void empty(Node& in, const Text& icon, const Text& head, const Text& about = {}, const Text& hint = {});


void cascade(Node* host);                              // its children come in one after another


// A pane of glass around one child, that may warn and may be pressed.
class Card : public Fluent<Card, Margin> {
public:
    explicit Card(float pad = 12);
    Card& lit(float level) { return redraw_with(lit_, level); }
    Card& tone(const Text& tone) { return redraw_with(tone_, tone); } // "warn" or "danger": a line of light at the left
    Card& interactive(bool interactive);
    Card& dimmed(bool dimmed);

    Signal<> pressed;

protected:
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;
    void notified(Notice notice) override;

private:
    float lit_ = 0;
    Text tone_;
    bool interactive_ = false;
    TapWatch tap_;
};

class Pips : public Fluent<Pips> {
public:
    explicit Pips(int total = 7, int filled = 0);
    Pips& filled(int filled) { return redraw_with(filled_, filled); }

protected:
    float content_width() override { return float(total_) * u(14); }
    float content_height(float) override { return u(9) + 2; }
    void draw(Canvas& canvas) override;

private:
    int total_, filled_;
};

// As many equal columns as fit.
class AutoGrid : public Fluent<AutoGrid, Grid> {
public:
    explicit AutoGrid(float least_cell = 280, int most_columns = 3, float gap = 8);

protected:
    void resized() override;

private:
    float least_, gap_;
    int most_;
};

}
