// What the building menus share: a building's picture, rows of costs, and texts and buttons of one size.
#pragma once
#include "kit/Type.h"
#include "kit/widgets/NeonButton.h"
#include "platform/layout/Containers.h"

class BuildingIcon : public Fluent<BuildingIcon> {
public:
    explicit BuildingIcon(const Text& id, float size = 60, int64_t level = 1);
    void show_building(const Text& id, int64_t level = 1);
    BuildingIcon& before(const Texture& scene);        // stands in front of a picture, and is wider then

protected:
    void draw(Canvas& canvas) override;

private:
    Text id_;
    float size_;
    int64_t level_;
    Texture scene_;
};

// Each resource with its amount, orange and with the stock beside it while that is too little; then the time.
// A press explains the resource.
class CostChips : public Fluent<CostChips, Flow> {
public:
    CostChips() : Fluent(6) {}
    void show_cost(const Record& cost, double seconds = -1);
    void show_refund(const Record& refund);

private:
    Text shown_;
};

namespace build_pieces {

float text_size(double size);                          // on phones a little smaller, but always readable
float touch_size(double size);                         // the same in real pixels on phones

Label& line(Node& to, const Text& text, UiKit::Role role = UiKit::Role::Body, const Colour& colour = palette::WHITE);   // breaks into lines
Label& heading(Node& to, const Text& text);
NeonButton& button(Node& to, const Text& text, const Text& emoji, NeonButton::Variant variant = NeonButton::Ghost, const Colour& accent = palette::CYAN);
void chips(Node& to, const List& texts, const Colour& accent = palette::CYAN);

// A condition: met, or a link to what is missing.
void condition(Node& to, const Text& text, bool met, const Record& link, std::function<void(const Record&)> go);

}
