// The mothership's screen: how she looks from outside, and beside it all that is done aboard: her sisters and levels, the
// deck, the materials in her hold with the workshop, and the districts.
#pragma once
#include "kit/Motion.h"
#include "kit/Navigator.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"

class Label;
class MaterialsTable;
class SisterList;
class SkinStore;
class TextureRect;

class ShipScreen : public Fluent<ShipScreen>, public LinkTarget {
public:
    // "vessa": a mothership of the fleet, "workshop": a material, "coats", "part": "deck" or "districts".
    bool open_card(const Text& kind, const Text& id) override;
    Destination here() const override;

protected:
    void build() override;
    void resized() override;
    void translated() override;
    void shown() override;
    void step(double dt) override;

private:
    void add_picture();
    void name_ship();
    void open_menu();
    void open_wardrobe(const Text& tab);
    void scroll_to(const Node& panel);

    UiKit::OrnamentTime time_;
    Handle<Row> page_;
    Handle<Node> picture_, list_, deck_, districts_;
    Handle<TextureRect> painting_;
    Handle<Scroll> scroll_;
    Handle<SisterList> sisters_;
    Handle<MaterialsTable> materials_;
    Handle<Label> name_, type_, hint_;
    Handle<SkinStore> wardrobe_;
};
