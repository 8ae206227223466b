// The command wheel of the game's maps: up to eight round buttons about a body, a star or a fleet, a plate that explains
// them, and a caption in the middle. It holds nothing of the game: its host lists the actions, says where the thing is
// on the screen, and what it is called.
#pragma once
#include "kit/widgets/NeonPanel.h"
#include "platform/textures/Texture.h"
#include "rules/core/Destination.h"
#include "screens/system/map/MapHits.h"
#include "screens/system/wheel/WheelButton.h"
#include "screens/system/wheel/WheelLayout.h"

#include <functional>
#include <optional>

// What can be done, or only read about.
struct RadialSpec {
    Text id, emoji, title;
    Text sub{};                                        // what it takes and brings, or why it can't be done
    std::function<void()> action{};
    Text live{};                                       // stands for the title while something runs
    std::optional<double> progress{};                  // 0 to 1, of work that is under way
    std::optional<Colour> sub_color{};
    Destination way{};                                 // to what is missing for it
    bool disabled = false, harms = false;
    std::vector<RadialSpec> children{};                // a group opens a ring of its own
};

class NeonButton;

class PlanetRadial : public Fluent<PlanetRadial> {
public:
    struct Info {
        Text name, status{}, extra{};
        Texture scene{};                               // a view of the place
        Text people_of{};                              // the world whose natives show their face, by its kind; "" for none
        int64_t people_seed = 0;
        Text terms{};                                  // how one stands with them, told where that can be changed
    };
    struct Host {
        std::function<std::vector<RadialSpec>()> specs;
        std::function<MapSpot()> anchor;               // in the wheel's own rectangle; not shown: the wheel closes
        std::function<Info()> info;
        std::function<Rect()> safe;                    // where ring and plate must stay; left out: everywhere
        std::function<void(Vec2)> follow;              // asked once for each ring, to bring the thing to its middle
        bool show_details = false;                     // an entry of its own that asks for the full card
    };

    explicit PlanetRadial(Host host);

    void open(const Text& key);                        // the same key keeps the open group and the focus
    void close(bool instant = false);
    void back();                                       // out of the open group, or closes
    void refresh();
    bool is_open() const { return open_; }
    const Text& key() const { return key_; }

    bool activate(const Text& id);                     // runs it, or says why not
    void press(const Text& id);                        // a finger's tap: the first explains, the second runs
    void focus_on(const Text& id);
    const Text& group() const { return group_; }
    const Text& focus_id() const { return focus_; }
    NeonButton* order_on_offer() const;                // of the entry in focus; null while there is nothing to press
    MapSpot covered() const;                           // what ring and buttons hide, not shown when closed
    const RadialSpec* item(const Text& id) const;
    std::vector<Text> item_ids() const;                // in the order of the ring

    Signal<> closed, details_requested;

protected:
    void build() override;
    void step(double dt) override;
    void resized() override;
    void translated() override;
    bool input_last(const Event& event) override;

private:
    class Plate;

    std::vector<RadialSpec> root_entries(std::vector<RadialSpec> specs) const;
    void take_entries();
    void make_buttons();
    void update_buttons();
    void update_plate();
    Info info() const;
    Text group_with(const Text& id) const;
    void enter_group(const Text& id);
    void fly_out();
    void place();
    float highest_plate(float wide);
    void fit_plate(const Rect& safe);
    void draw_lines(Canvas& canvas) const;
    void draw_caption(Canvas& canvas) const;
    void draw_entry(Canvas& canvas, size_t index) const;
    void choose_from_list();
    void step_focus(int steps);

    Host host_;
    Text key_, group_, focus_;
    std::vector<RadialSpec> root_, entries_;
    std::vector<Text> shown_ids_;
    Handle<Node> buttons_, lines_;
    Handle<Plate> plate_;
    WheelLayout layout_;
    Vec2 anchor_;
    float side_ = 56, opened_ = 0;                     // opened: 0 to 1
    float highest_plate_ = 0, measured_width_ = 0;     // of all entries, and for which width
    bool open_ = false, followed_ = false, touch_ = false;
    Tween move_;
};
