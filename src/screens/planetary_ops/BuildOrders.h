// The catalogue of the engineer: three structures, or six vehicles of the workshop. The sortie waits while it is open.
#pragma once
#include "kit/widgets/Sheet.h"
#include "platform/widgets/Label.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "screens/planetary_ops/CommandKit.h"

class BuildOrders : public Fluent<BuildOrders, Sheet> {
public:
    BuildOrders(const Field& field, bool vehicles, const Text& first = {});

    void choose(const Text& id);
    Signal<Text> ordered;                              // an order of FieldOrders

protected:
    Node& add_panel() override;
    Room room(Vec2) const override { return {680, {6, 6}}; }
    void fill_head() override;
    void fill() override;
    void leaving() override { if (is_open()) closed(); }               // time must not wait for what is gone

private:
    class Tile;
    bool lacks_design(const FieldOrders::Offer& offer) const;
    Text state_text(const FieldOrders::Offer& offer) const;
    void add_tile(Node& grid, const Text& id);
    void launch();
    FieldOrders::Offer chosen() const;

    const Field& field_;
    bool vehicles_;
    Text chosen_;
    std::vector<Tile*> tiles_;
    Handle<SignalGlyphs> signals_;
    Handle<Label> funds_, use_, status_;
    Handle<Button> launch_;
};
