// A rectangle on the ground of a building: its middle and half of its sides, one tile being 1 x 1. {0.4} is a square in the
// middle of the plot, {0.2, -0.1, 0.4} one beside it.
#pragma once

struct Lot {
    double x, y, hx, hy;

    Lot(double x, double y, double hx, double hy) : x(x), y(y), hx(hx), hy(hy) {}
    Lot(double x, double y, double half) : Lot(x, y, half, half) {}
    Lot(double half) : Lot(0, 0, half) {}

    double x0() const { return x - hx; }
    double x1() const { return x + hx; }
    double y0() const { return y - hy; }
    double y1() const { return y + hy; }
    Lot shrunk(double by) const { return {x, y, hx - by, hy - by}; }
};
