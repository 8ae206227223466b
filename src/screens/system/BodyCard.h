// What is known of the chosen world, its moons, and what the devourer could make of it.
#pragma once
#include "kit/NeonPanel.h"

class Label;
class MoonList;
class NeonButton;
class SceneArt;
class StarRating;

class BodyCard : public Fluent<BodyCard, NeonPanel> {
public:
    BodyCard();

    void show_body(int64_t system, int64_t body);
    void refresh();                                    // cheap enough for every tick
    void fit_moons(float room);                        // the height that the whole card may take
    NeonButton* look_on_offer() const;                 // null for worlds that nobody has seen

    Signal<> look_pressed;
    Signal<int64_t> moon_chosen;

protected:
    void build_panel() override;
    void translated() override;

private:
    void add_facts(Node& column);
    void add_devourer(Node& column);
    void show_facts(const Record& body);
    void refresh_devouring();
    void refresh_evolution();

    int64_t system_ = 0, body_ = -1;
    Handle<SceneArt> scene_;
    Handle<Label> name_, class_, orbit_, hint_, devour_text_, evolve_text_;
    Handle<Node> facts_;
    Handle<StarRating> habitability_;
    Handle<Flow> riches_, hazards_;
    Handle<MoonList> moons_;
    Handle<NeonButton> look_, devour_, evolve_;
};
