// One tech in the tree: its name, where it stands, its price or what is missing.
#pragma once
#include "kit/hub/HubParts.h"
#include "screens/research/ResearchStrokes.h"
#include "screens/research/TechFacts.h"
#include "screens/research/TextScale.h"

class TechCard : public Fluent<TechCard, HubKit::DrawnButton> {
public:
    explicit TechCard(const ResearchLogic::Tech& tech);

    const Text& id() const { return id_; }
    const List& needs() const { return needs_; }
    const TechFacts& facts() const { return facts_; }
    void refresh(bool selected, const TextScale& scale);
    float height_at(float width, const TextScale& scale) const;

protected:
    void build() override;
    void draw(Canvas& canvas) override;
    void step(double dt) override;
    Text tooltip_at(Vec2 point) const override;

private:
    struct Title;
    Title title_at(float width, const TextScale& scale) const;
    std::vector<Text> line_at(float width, const TextScale& scale) const;
    ResearchStrokes::Plate plate() const;
    bool pulses() const;
    void draw_picture(Canvas& canvas);
    void draw_title(Canvas& canvas);
    void draw_line(Canvas& canvas);
    void draw_price(Canvas& canvas);
    void draw_mark(Canvas& canvas);
    Rect outside_place(size_t index) const;
    void draw_outside_needs(Canvas& canvas);

    Text id_, name_;
    List needs_, outside_;                             // ids; `outside_`: missing ones from other branches
    bool opens_, selected_ = false;
    TechFacts facts_;
    TextScale scale_;
    Handle<Node> light_;                               // breathes around a card that opens something
    double time_ = 0;
};
