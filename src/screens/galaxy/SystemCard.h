// The card of a star system on the galaxy screen: what it is, what the way there takes, and the button that starts it.
// During a trip it tells how far the mothership has come.
#pragma once
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/ShortScroll.h"
#include "screens/galaxy/SystemFacts.h"

class FuelPick;
class MegaPanel;
class NexusPanel;
class PiratePanel;
class SpaceActions;

class SystemCard : public Fluent<SystemCard, NeonPanel> {
public:
    SystemCard();

    void show_system(const SystemFacts& facts);
    void show_progress(const GalaxyLogic::Voyage& trip);   // every tick of the clock
    void show_warp(int64_t times_light);               // negative: not in the bubble
    void fit_width(float width);                       // longer chips are cut
    void fit_height(float room);                       // so that what scrolls gets all that is left

    Signal<> travel_pressed;
    Signal<int64_t> system_requested;                  // the player asks for another one

protected:
    void build_panel() override;

private:
    struct Entry {
        Chip::Content content;
        Text tooltip;
        bool switches_payment = false;
        friend bool operator==(const Entry&, const Entry&) = default;
    };
    std::vector<Entry> chips_of(const SystemFacts& facts) const;
    void add_way_chips(std::vector<Entry>& chips, const SystemFacts& facts) const;
    void show_chips(const std::vector<Entry>& chips);
    void gather(bool all);
    void show_details();

    Handle<Label> kicker_, name_, status_, warp_;
    Handle<Flow> chips_row_;
    Handle<NeonProgress> progress_;
    Handle<NeonButton> travel_, to_stop_;
    int64_t stop_ = -1;
    Handle<SpaceActions> actions_;
    Handle<FuelPick> fuel_;
    Handle<Column> column_, details_;
    Handle<ShortScroll> scroll_;
    float widest_chip_ = 0;
    bool gathered_ = false;                            // chips and lower buttons scroll with the details
    Handle<MegaPanel> structure_;
    Handle<NexusPanel> site_;
    Handle<PiratePanel> pirates_;
    std::vector<Entry> shown_chips_;
};
