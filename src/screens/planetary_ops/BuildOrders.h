// The catalogue of the engineer: three structures, or six vehicles of the workshop. The sortie waits while it is open.
#pragma once
#include "platform/layout/Containers.h"
#include "platform/widgets/Label.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "screens/planetary_ops/CommandKit.h"

class BuildOrders : public Fluent<BuildOrders> {
public:
    BuildOrders(const Field& field, bool vehicles, Text first = {}) : field_(field), vehicles_(vehicles), chosen_(std::move(first)) {
        cover().order(35).pointer(Pointer::Stop);
    }

    void choose(const Text& id);
    Signal<Text> ordered;                              // an order of FieldOrders
    Signal<> closed;                                   // however it goes

protected:
    void build() override;
    void leaving() override { closed(); }
    void draw(Canvas& canvas) override { canvas.rect(area(), {0.018f, 0.042f, 0.065f, 0.69f}); }
    bool input(const Event& event) override;

private:
    class Tile;
    Text state_text(const FieldOrders::Offer& offer) const;
    void add_tile(Node& grid, const Text& id);
    void launch();
    FieldOrders::Offer chosen() const;

    const Field& field_;
    bool vehicles_;
    Text chosen_;
    std::vector<Tile*> tiles_;
    Handle<Panel> shell_;
    Handle<SignalGlyphs> signals_;
    Handle<Label> funds_, use_, status_;
    Handle<Button> launch_;
};
