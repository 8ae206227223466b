// The fleet's screen: what there is of it on one side, the shipyard on the other, below what the system has to gather, and
// the dossier of a ship above all.
#pragma once
#include "kit/Navigator.h"
#include "platform/layout/Containers.h"
#include "screens/fleet/ShipDossier.h"

class AsteroidPanel;
class FleetSummary;
class NeonButton;
class Scroll;
class Shipyard;

class FleetScreen : public Fluent<FleetScreen>, public LinkTarget {
public:
    bool open_card(const Text& kind, const Text& id) override;         // "ship", "expedition"; "part": "asteroids" or a tab
    Destination here() const override { return dossier_ ? Destination{"fleet", "ship", dossier_->ship()} : Destination(); }

protected:
    void build() override;
    void resized() override;
    void translated() override;
    void hidden() override;

private:
    void take_switches();                              // of developers
    void show_asteroids();
    bool narrow() const;
    void glide_to(const Node& part, const Node* whole = nullptr);      // and as far on as `whole` needs to be seen
    void show_ship(const Text& ship);
    void open_wheel(const Text& ship, Vec2 at);
    void show_tab(const Text& tab);
    void show_expeditions(const Text& kind = {});      // the bright one is of that kind, if there is one
    void show_report();                                // of the last expedition
    void pick(const Text& way, const Text& ship);

    Handle<Scroll> scroll_;
    Handle<Box> page_;
    Handle<Node> asteroids_frame_;
    Handle<NeonButton> to_asteroids_;
    Handle<AsteroidPanel> asteroids_;
    Handle<Shipyard> yard_;
    Handle<FleetSummary> fleet_;
    Handle<Column> yard_parts_;
    Handle<ShipDossier> dossier_;
};
