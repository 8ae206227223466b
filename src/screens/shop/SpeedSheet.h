// "Speed up": what the player's bag can do for one task, and how long the task takes then. There is one sheet at a time.
#pragma once
#include "kit/hub/HubCards.h"
#include "kit/widgets/NeonPanel.h"
#include "platform/layout/Scroll.h"
#include "rules/shop/TaskSpeedUps.h"

class Chronometer;

class SpeedSheet : public Fluent<SpeedSheet> {
public:
    static SpeedSheet* open(Node& from, int64_t task, const Text& preferred = {});     // null while another is open

    SpeedSheet(Node& from, int64_t task, const Text& preferred);
    void close();

protected:
    void build() override;
    void resized() override { fit(); }
    bool input(const Event& event) override { return event.pointer(); }
    bool input_last(const Event& event) override;

private:
    using Plan = TaskSpeedUps::Plan;

    void add_head(Node& column);
    void add_foot(Node& column);
    void fit();

    void refresh();
    void choose_first();
    void keep_choice_honest();
    const Plan* plan(const Text& key) const;
    std::vector<const Plan*> shown_plans();
    void show_cards(const std::vector<const Plan*>& plans);
    void show_rest(size_t count);
    void show_time();
    void choose(const Text& key);
    void apply();
    void finish(const Plan& done);

    Handle<Node> opener_;
    int64_t task_;
    Text preferred_, shown_keys_, said_;
    std::vector<Plan> plans_;
    Plan chosen_;                                      // its key is "" while nothing is
    bool first_ = true, expanded_ = false, done_ = false;

    Handle<NeonPanel> panel_;
    Handle<Label> title_, notice_;
    Handle<NeonButton> close_, confirm_;
    Handle<Box> body_;
    Handle<Scroll> list_;
    Handle<Column> cards_;
    Handle<Chronometer> dial_;
    Handle<NeonButton> rest_;
};
