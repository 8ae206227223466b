// Power and course: the score with its three sides, the doctrine to follow, and what the score is made of.
#pragma once
#include "kit/Shown.h"
#include "kit/hub/HubCards.h"

#include <array>

class PowerPanel : public Fluent<PowerPanel, Column> {
public:
    PowerPanel();
    void refresh();

    static Text tradeoff_text(const Text& doctrine);   // "yield ×1.25 · building time ×0.9 · …"
    static Text factor_name(const Record& factor);
    static std::vector<HubKit::ActionCard::Label> effect_tags(const Text& doctrine);

protected:
    void build() override;
    void resized() override;
    void translated() override;

private:
    static constexpr size_t KINDS = 3, DOCTRINES = 3;

    void add_top();
    void add_rings(Node& top);
    void add_total(Node& top);
    void add_doctrines();
    void name_all();

    void show_scores(const Record& scores);
    void show_rank(const Record& scores);
    void show_doctrine(size_t index, const Text& current);
    void show_note();
    void choose(const Text& doctrine);

    void show_factors(const List& factors);
    void add_group(size_t kind, const List& factors, double scale);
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
