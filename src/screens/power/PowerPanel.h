// Power and course: the score with its three sides, the doctrine to follow, and what the score is made of.
#pragma once
#include "kit/Shown.h"
#include "kit/hub/HubCards.h"
#include "rules/power/PowerLogic.h"

#include <array>

class PowerPanel : public Fluent<PowerPanel, Column> {
public:
    PowerPanel();
    void refresh();

    static Text tradeoff_text(PowerLogic::Doctrine doctrine);   // "yield ×1.25 · building time ×0.9 · …"
    static Text factor_name(const Text& factor);
    static std::vector<HubKit::ActionCard::Label> effect_tags(PowerLogic::Doctrine doctrine);

protected:
    void build() override;
    void resized() override;
    void translated() override;

private:
    static constexpr size_t KINDS = PowerLogic::SIDES, DOCTRINES = WORDS<PowerLogic::Doctrine>.size();

    void add_top();
    void add_rings(Node& top);
    void add_total(Node& top);
    void add_doctrines();
    void name_all();

    using Factors = PowerLogic::Factors;
    void show_scores(const Factors& factors);
    void show_rank(double power);
    void show_doctrine(size_t index);
    void show_note();
    void choose(PowerLogic::Doctrine doctrine);

    void show_factors(const Factors& factors);
    void add_group(size_t kind, const Factors& factors, double scale);
    void unfold(size_t kind, bool open);
    void inspect(size_t kind);

    std::array<Handle<HubKit::Ring>, KINDS> rings_;
    std::array<Handle<HubKit::Pressable>, KINDS> ring_buttons_;
    std::array<Handle<HubKit::ActionCard>, DOCTRINES> cards_;
    std::array<Handle<HubKit::ActionCard>, KINDS> heads_;
    std::array<bool, KINDS> open_ = {};
    Handle<Box> top_, doctrines_;
    Handle<Label> title_, caption_, total_, rank_, rank_note_, note_;
    Handle<NeonProgress> progress_;
    Handle<HubKit::SectionHeader> doctrine_header_, factor_header_;
    Handle<Column> factors_;
    Shown scores_shown_, factors_shown_;
};
