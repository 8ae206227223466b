// The calm sky behind every galaxy, to the edge of the window. It is painted once the screen has found its size.
#pragma once
#include "platform/tree/Snapshot.h"

class GalaxySky : public Fluent<GalaxySky, Snapshot> {
public:
    GalaxySky();

protected:
    void build() override;
    void step(double dt) override;
    void resized() override;
    void shown() override { paint(); }

private:
    void paint();

    Vec2 painted_;
    Timer settled_;
};
