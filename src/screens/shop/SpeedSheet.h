// "Speed up": what the player's bag can do for one task, and how long the task takes then. There is one sheet at a time.
#pragma once
#include "kit/hub/HubCards.h"
#include "kit/widgets/Sheet.h"
#include "rules/shop/TaskSpeedUps.h"

class Chronometer;

class SpeedSheet : public Fluent<SpeedSheet, Sheet> {
public:
    static SpeedSheet* open(Node& from, int64_t task, const Text& preferred = {});     // null while another is open

    SpeedSheet(int64_t task, const Text& preferred);

protected:
    Room room(Vec2 window) const override;
    void fill_head() override;
    void fill() override;
    void pressed_beside(const Event&) override {}

private:
    using Plan = TaskSpeedUps::Plan;

    bool is_wide(Vec2 window) const;
    Text headline() const;
    void add_choice();
    void show_end();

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

    int64_t task_;
    Text preferred_, shown_keys_, said_;
    std::vector<Plan> plans_;
    Plan chosen_;                                      // its key is "" while nothing is
    bool first_ = true, expanded_ = false, done_ = false;

    Handle<Label> notice_;
    Handle<NeonButton> confirm_, rest_;
    Handle<Column> cards_;
    Handle<Chronometer> dial_;
};
