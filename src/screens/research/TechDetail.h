// The chosen tech in full: what it costs, what it gives, why it can't start, and the button that starts it.
#pragma once
#include "kit/resources/ResourceCostLedger.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonIcon.h"
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/NeonProgress.h"
#include "platform/widgets/Picture.h"
#include "screens/research/ChipGroup.h"
#include "screens/research/TechFacts.h"

class TechDetail : public Fluent<TechDetail, NeonPanel> {
public:
    TechDetail();
    void show_tech(const Text& id, const Text& branch_shown);

    Signal<> started;

protected:
    void build_panel() override;

private:
    void add_head(Node& column);
    void add_action(Node& column);
    void add_about(Node& column);
    void put_first_things_first();

    void show_head(const ResearchLogic::Tech& tech, const TechFacts& facts);
    void show_price(const TechFacts& facts);
    void show_action(const TechFacts& facts);
    void show_about(const ResearchLogic::Tech& tech, const TechFacts& facts);
    void show_relations(const ResearchLogic::Tech& tech, const TechFacts& facts, const Text& branch_shown);
    std::vector<ChipGroup::Entry> needs_of(const ResearchLogic::Tech& tech, const Text& branch_shown) const;
    std::vector<ChipGroup::Entry> followers_of(const Text& branch_shown) const;
    void start();

    Text id_;
    TextScale scale_;
    Handle<NeonIcon> icon_;
    Handle<ScaledLabel> name_, tag_, status_, time_, reason_, missing_, about_, effects_;
    Handle<TextureRect> picture_;
    Handle<Drawing> dot_;
    Colour dot_colour_;
    Handle<ResourceCostLedger> cost_;
    Handle<NeonProgress> progress_;
    Handle<NeonButton> start_;
    Handle<Row> reasons_;
    Handle<ChipGroup> opens_, needs_, leads_;
};
