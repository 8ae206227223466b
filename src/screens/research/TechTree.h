// One branch of the tech tree: cards in columns by tier, joined by curves. On phones the tiers stand below each other.
#pragma once
#include "screens/research/TechCard.h"

class TechTree : public Fluent<TechTree> {
public:
    TechTree();

    void show_branch(const Text& branch);              // makes its cards anew
    void scale(const TextScale& scale);
    void refresh(const Text& selected);
    TechCard* card(const Text& id) const;
    bool empty() const { return cards_.empty(); }

    struct Heading {
        Rect rect;
        Text title;
    };
    const std::vector<Heading>& headings() const { return plan_.headings; }
    float heading_height() const;
    void draw_headings_in_view(Canvas& canvas, float scrolled) const;              // above the tree, where they stay

    Signal<Text> picked;

protected:
    float content_height(float width) override;
    void arrange(Vec2 size) override;
    void draw(Canvas& canvas) override;

private:
    struct Plan {
        std::vector<Heading> headings;
        std::vector<std::pair<TechCard*, Rect>> places;
        float height = 0;
    };
    using Tier = std::vector<TechCard*>;
    Plan plan(float width) const;
    void plan_columns(Plan& plan, float width) const;
    void plan_rows(Plan& plan, float width) const;
    bool in_rows() const;
    void draw_heading(Canvas& canvas, const Heading& heading) const;
    void draw_link(Canvas& canvas, const TechCard& from, const TechCard& to) const;

    TextScale scale_;
    std::vector<TechCard*> cards_;                     // its children, by tier
    std::vector<Tier> tiers_;
    Plan plan_;
};
