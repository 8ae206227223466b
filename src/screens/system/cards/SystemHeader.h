// What is known of the whole system: its star, the scan, who threatens it and what the star does to it. Folds to its name.
#pragma once
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/ShortScroll.h"
#include "rules/planetary_ops/Landing.h"

#include <optional>

class NeonButton;
class NeonProgress;
class ThreatScale;
class Chip;
class Scroll;
class StarInfluencePanel;
class Label;

class SystemHeader : public Fluent<SystemHeader, NeonPanel> {
public:
    SystemHeader();

    void show_system(int64_t system);
    void refresh();                                    // cheap enough for every tick
    void show_body(int64_t body);                      // what the star means for it; -1 for none
    void show_surface(const Landing::Dossier& dossier);    // the world whose ground is offered; empty for none
    void show_influence();                             // all that the star does
    void fit(float width, float room, bool above_map); // the star's panel scrolls in what is left for it
    void fold(bool folded);
    float name_width() const;                          // of the whole card, when it shows nothing else
    void only_name(bool on);                           // until the player unfolds it: a card needs the room
    bool folded() const;
    NeonButton* scan_on_offer() const;                 // null once it is under way or done

    Signal<> fold_changed, scan_pressed, surface_pressed, waves_pressed;
    Signal<Text> dock_pressed;                         // "collector" or "stations"

protected:
    void build_panel() override;
    void translated() override;

private:
    class FoldRow;

    void add_scan(Node& column);
    void add_star(Node& column);
    void add_dock(Node& column);
    void refresh_name();
    void refresh_scan();
    void refresh_threat();
    void refresh_waves();
    void refresh_star();
    void refresh_dock();

    bool only_name_ = false;
    static inline std::optional<bool> folded_;         // as the player left it in this game
    int64_t system_ = -1;
    Handle<FoldRow> title_;
    Handle<ShortScroll> body_;                         // all below the name
    Handle<Column> facts_, about_;
    Handle<Label> star_, zone_;
    Handle<Chip> status_;
    Handle<Chip> alarm_;                               // the machines, while only the name is shown
    Handle<Chip> scouts_, waves_, sortie_, threat_, energy_, life_, weather_;
    Handle<ThreatScale> threat_level_;
    Handle<Node> threat_row_, influence_, dock_;
    Handle<Scroll> star_scroll_;
    Handle<StarInfluencePanel> star_panel_;
    Handle<NeonButton> scan_, arcs_, stations_, surface_;
    Handle<NeonProgress> progress_;
};
