// Conducts what leads a player: it places the strip of guidance under the top bar, keeps it out of the way of anything
// that matters more, starts the tour when it is due, and opens the settings.
#pragma once
#include "platform/tree/Layer.h"
#include "screens/tutorial/TipBlock.h"

class TourOverlay;

class TipLayer : public Fluent<TipLayer, Layer> {
public:
    static constexpr int NUMBER = 58;

    explicit TipLayer(Node& shell);                    // with its column "Margins/Layout", the top bar first

    void open_settings();
    void give_way(bool on) { gives_way_ = on; }        // somebody types, and the keyboard leaves little room
    void start_tour();

protected:
    void build() override;
    void step(double dt) override;
    void leaving() override;

private:
    void poll();
    bool blocked() const;
    bool before_the_game() const;

    Handle<Node> shell_;
    Handle<TipBlock> block_;
    Handle<TourOverlay> tour_;
    bool gives_way_ = false;
    int calm_polls_ = 0;
};
