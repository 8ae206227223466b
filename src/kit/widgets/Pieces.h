// What cards and menus are put together from: rows of costs, and texts and buttons of one size.
#pragma once
#include "kit/Navigator.h"
#include "kit/Shown.h"
#include "kit/Type.h"
#include "kit/widgets/NeonButton.h"
#include "platform/layout/Containers.h"

// Each resource with its amount, orange and with the stock beside it while that is too little; then the time.
// A press explains the resource.
class CostChips : public Fluent<CostChips, Flow> {
public:
    // Beside every amount, not only beside those that are short.
    explicit CostChips(bool with_stock = false) : Fluent(6), with_stock_(with_stock) {}
    void show_cost(const Record& cost, double seconds = -1);
    void show_refund(const Record& refund);

private:
    bool with_stock_;
    Shown shown_;
};

namespace Pieces {

Label& line(Node& to, const Text& text, UiKit::Role role = UiKit::Role::Body, const Colour& colour = palette::WHITE);   // breaks into lines
Label& heading(Node& to, const Text& text);
NeonButton& button(Node& to, const Text& text, const Text& emoji, NeonButton::Variant variant = NeonButton::Ghost,
                   const Colour& accent = palette::CYAN);
NeonButton& for_touch(NeonButton& button, float height = 44);
Label& window_title(Node& head, const Text& title);    // every window begins with it
NeonButton& cross(Node& head);                         // and closes by this
void chips(Node& to, const List& texts, const Colour& accent = palette::CYAN);

// A condition: met, or a link to what is missing.
void condition(Node& to, const Text& text, bool met, const Destination& link, std::function<void(const Destination&)> go);

}
