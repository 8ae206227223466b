// Walks a new player once through the main screens: everything is dimmed but the thing that the card speaks of.
#pragma once
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonPanel.h"

class TourOverlay : public Fluent<TourOverlay> {
public:
    explicit TourOverlay(Node& shell);                 // whose parts are pointed at
    ~TourOverlay() override;

    void next();
    void skip() { finish(); }

    Signal<> finished;

protected:
    void build() override;
    void translated() override;
    void step(double dt) override;
    bool input_first(const Event& event) override;
    void draw(Canvas& canvas) override;

private:
    void make_card();
    void enter_step();
    void fill_card();
    void place_card();
    void finish();
    Rect target() const;

    Handle<Node> shell_;
    Text origin_;
    int step_ = 0;
    float pixel_ = 0;                                  // for which the card was made
    bool done_ = false;
    Rect target_, hole_;                               // hole: what of it is not dimmed
    Handle<Node> frame_;
    Handle<NeonPanel> card_;
    Handle<Label> counter_, text_;
    Handle<NeonButton> skip_, next_;
};
