// What is known of the chosen world, its moons, and what the devourer could make of it.
#pragma once
#include "kit/widgets/NeonPanel.h"
#include "rules/core/places.h"
#include "rules/galaxy/StarSystem.h"

class Label;
class MoonList;
class MoonPanel;
class NeonButton;
class SceneArt;
class Scroll;
class StarRating;

class BodyCard : public Fluent<BodyCard, NeonPanel> {
public:
    BodyCard();

    void show_body(Place at);
    void refresh();                                    // cheap enough for every tick
    void show_devourer();                              // and how it grows
    void show_moon_works();                            // its survey, terminal and buildings
    float fit(float width, float room);                // how high it becomes; what has no room scrolls
    NeonButton* look_on_offer() const;                 // null for worlds that nobody has seen

    Signal<> look_pressed;
    Signal<int64_t> moon_chosen;
    Signal<> content_changed_size;

protected:
    void build_panel() override;
    void translated() override;

private:
    void add_facts(Node& column);
    void add_devourer(Node& column);
    void show_facts(const Body& body);
    void refresh_devouring();
    void refresh_evolution();

    Place at_;
    float scene_height_ = 0;
    Handle<SceneArt> scene_;
    Handle<Label> name_, class_, orbit_, hint_, devour_text_, evolve_text_;
    Handle<Node> facts_;
    Handle<StarRating> habitability_;
    Handle<Flow> riches_, hazards_;
    Handle<MoonList> moons_;
    Handle<MoonPanel> moon_;
    Handle<Scroll> scroll_;
    Handle<Column> column_;
    Handle<NeonButton> look_, devour_, evolve_;
};
