// The screen "galaxy": the map of one galaxy, the card of a system, and the way to fly there.
#pragma once
#include "kit/Navigator.h"
#include "rules/core/Clock.h"
#include "screens/galaxy/GalaxyWheel.h"
#include "screens/galaxy/SystemCard.h"
#include "screens/galaxy/UniverseList.h"

class GalaxyScreen : public Fluent<GalaxyScreen>, public LinkTarget {
public:
    GalaxyScreen();

    void focus_system(int64_t index);                  // brings its galaxy into view, selects and centres it
    void show_galaxy(const Text& id);
    void show_universe() { universe_->toggle(galaxy_); }
    int64_t selected() const { return selected_; }
    const Text& galaxy_on_view() const { return galaxy_; }
    bool open_card(const Text& kind, const Text& id) override;   // "system" and its index, "galaxy"
    Destination here() const override;

protected:
    void build() override;
    void step(double dt) override;
    bool input_last(const Event& event) override;
    void resized() override;
    void shown() override { load(false); }             // colonies and known stars may have come meanwhile
    void translated() override;

private:
    void add_map();
    void add_toolbar();
    void add_card();
    void add_wheel();
    void listen();

    void load(bool first);
    void state_changed(const Text& section);
    void select(int64_t index);
    void find_ship();
    void refresh_card();
    void refresh_toolbar();
    void refresh_trip();
    void refresh_warp(double dt);
    void lay_out_card();
    void start_trip();
    void arrive(const Clock::Task& task);
    int64_t system_shown() const;                      // the selected one, else where the mothership is bound

    void tap_system(int64_t index);
    bool tap_pirates(Vec2 point);
    void review_route();                               // asks before the Vessa leaves; the card does only when something would be lost

    int64_t selected_ = -1, shown_ = -1;
    SystemFacts facts_;                                // of the system shown
    Text galaxy_, vessa_in_;                           // on view; where she was last
    Handle<GalaxyMap> map_;
    Handle<PirateMarks> pirates_;
    Handle<SystemCard> card_;
    Handle<GalaxyWheel> wheel_;
    Handle<UniverseList> universe_;
    Handle<NeonButton> universe_button_, center_button_;
    Handle<Chip> navigation_;
    Handle<Node> warp_, bar_;
    double warp_strength_ = 0;
    float card_height_ = 0, tools_width_ = 0;
};
