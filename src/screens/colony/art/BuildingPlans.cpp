/*
 * Draws the pictures of colony buildings and mothership modules from fixed plans, one for each id.
 * A caller gives an id, a level and a size; the id picks a Plan, which holds an accent colour and
 * a drawing function, and that function runs on a fresh Builder whose finished shape goes back to
 * the caller. The Builder methods paint solids, lights and moving parts in call order, so far
 * things come before near ones and the order of statements is part of the picture. Positions are
 * plan coordinates with the centre of the plot at 0, 0 and its near corner towards positive x and
 * y. The plans are written for levels 1 to 3, where a higher level adds or swaps parts.
 */
#include "screens/colony/art/BuildingPlans.h"

#include <algorithm>
#include <array>
#include <cmath>

using std::abs, std::cos, std::sin;

namespace {

// Every building, by the light that it carries. The light round a plot closes with the level; then come new wings and masts.
class Builder : public BuildingSketch {
public:
    using BuildingSketch::BuildingSketch;

    // The tower is a stack in which a solid starts at the height where the one below ends: the
    // core reaches 0.92, the frustum 1.02 and the dome, 0.15 tall, 1.17, where the mast begins.
    // Change one height and those above it must move too. The mast tip climbs with the level:
    // 1.58, 1.66, 1.74.
    void command(int lv) {
        const double x = -0.05, y = -0.05;
        const Lot core = {x, y, 0.22};
        ground(0.47);
        box({0.4}, 0, 0.18);
        // The far half of the ring is painted before the core and the near half after it, so the
        // ring seems to pass round the tower. Both calls need the same centre, radius, height and
        // speed, or the halves come apart.
        if (lv >= 3) orbit(x, y, 0.36, 0.7, Back, 1.1);
        box(core, 0.18, 0.92);
        // Face 0 is the wall at y1 and face 1 the wall at x1, the two that the viewer sees. The
        // other two walls get no detail in these plans.
        windows(0, core, 0.2, 0.88, 3, 3, 0);
        windows(1, core, 0.2, 0.88, 3, 3, 1.7);
        frustum(x, y, 0.15, 0.11, 0.92, 1.02);
        dome(x, y, 0.11, 1.02, 0.15);
        mast(x, y, 1.17, 1.5 + 0.08 * lv, 0);
        if (lv >= 2) {
            // The annex stands nearer to the viewer than the core, so it comes after the core, yet
            // before the near half of the ring that sweeps in front of both.
            box({0.25, 0.23, 0.11}, 0.18, 0.42);
            beam({0.25, 0.23, 0.42}, {0.25, 0.23, 0.5}, STEEL, thin(0.018));
            dish(at(0.25, 0.23, 0.56), 0.07 * size_, tint(LEFT, 0.1), fade(accent_, 0.9), width_, 1.3, 0);
            raise_to(0.62);
        }
        if (lv >= 3) orbit(x, y, 0.36, 0.7, Front, 1.1);
    }

    void plain_box(int lv) {
        // Box and mast grow by the same 0.15 a level, so the mast keeps a length of 0.4: at level
        // 1 it runs from 0.55 to 0.95, at level 3 from 0.85 to 1.25.
        const double top = 0.4 + 0.15 * lv;
        ground(0.42);
        box({0.32}, 0, top);
        mast(0, 0, top, 0.8 + 0.15 * lv, 0);
    }

    // Most stand on open ground with lights round it, or on a paved yard.
    void plot(int lv) {
        // The ground is level with height 0 here, so solids placed after plot start at z 0, unlike
        // those on a yard.
        ground(0.47);
        marks(0.43, 0, lv);
    }

    // The paving lies at 0.05, and what stands on a yard has to start at that height. The feet of
    // the mine and the base of the hut have 0.05 written out, so a thicker floor means changing
    // them as well.
    void yard(int lv) {
        ground(0.47);
        paved_floor(0.41, 0.05, lv);
    }

    // A hall with plated walls and a sunken roof.
    void hall(const Lot& lot, double z0, double z1, double shadow, double nx, double ny, double tone) {
        // Shadow, walls, seams and roof recess are laid over one another in this order; the box
        // would cover seams or a recess painted before it. Only the roof takes the tone, and the
        // recess sits at z1, the top of the walls.
        shade(lot, z0, shadow);
        box(lot, z0, z1);
        seams(lot, z0, z1, nx, ny);
        sunk(lot, z1, tint(TOP, tone));
    }

    // A painted house with one storey of windows.
    struct Windows { double z0, z1, count, ph; };

    // The heights in row are measured from the ground, not from z0, and have to fall between z0
    // and z1. The side house of the cyborg plan runs from 0.1 to 0.32, for example, and its
    // windows from 0.18 to 0.28. Nothing here checks that.
    void house(const Lot& lot, double z0, double z1, const Colour& c, double shadow, const Windows& row) {
        shade(lot, z0, shadow);
        block(lot, z0, z1, c);
        storey(lot, row.z0, row.z1, 1, row.count, row.ph);
    }

    // A glass pod on a white foot, lit from inside.
    void glass_pod(double cx, double cy, double r, double h) {
        shade_round(cx, cy, r, 0, 0.05);
        drum(cx, cy, r, r, 0, 0.07, PLATE, false);
        // The warm oval lies on top of the foot, at 0.07, and is painted before the dome so that
        // it shows through the glass. The dome height counts from the foot, so a pod with h 0.2 is
        // 0.27 tall.
        oval(at(cx, cy, 0.07), wide(0.8 * r), fade(WARM, 0.9));
        dome(cx, cy, r, 0.07, h);
    }

    void tree(double x, double y, double z, double r, const Colour& c) {
        // From here on the crown is worked out on the screen: p is its centre, raised by r so that
        // the crown rests on z, and the offsets of q run down the screen when positive.
        const auto p = at(x, y, z + r);
        const double q = r * size_ * 0.5;
        // Four discs go from dark to light and climb as they go, with the small bright one last at
        // the upper left. Painted in another order, the dark discs would hide the highlight.
        disc(xy(p.x + 0.3 * q, p.y + 0.12 * q), 0.72 * q, darken(c, 0.58));
        disc(xy(p.x - 0.32 * q, p.y + 0.14 * q), 0.7 * q, darken(c, 0.34));
        disc(xy(p.x + 0.02 * q, p.y - 0.3 * q), 0.74 * q, darken(c, 0.14));
        disc(xy(p.x - 0.16 * q, p.y - 0.46 * q), 0.4 * q, lighten(c, 0.3));
    }

    // A town in a snow globe: three towers, a park, lit streets.
    void settlement(int lv) {
        const double x = -0.05, y = -0.05, z = 0.1;
        // A row holds the offset from the centre of the dome, the half width, the height of the
        // roof and the number of window rows. The rows are sorted from far to near, with x plus y
        // at -0.18, 0.06 and 0.13, because the towers are painted in table order. The roofs must
        // stay under the dome, whose top is at 0.1 + 0.78 = 0.88.
        const double towers[][5] = {{-0.1, -0.08, 0.08, 0.68, 6}, {0.14, -0.08, 0.065, 0.5, 4}, {-0.01, 0.14, 0.07, 0.38, 3}};
        ground(0.47);
        if (lv >= 3) mast(-0.36, -0.36, 0, 1.05, 1);
        shade_round(x, y, 0.4, 0, 0.08);
        drum(x, y, 0.41, 0.39, 0, z, PLATE);
        collar(x, y, 0.406, 0.396, 0.03, 0.075, GLASSY);
        round_windows(x, y, 0.4, 0.05, 13, 0);
        oval(at(x, y, z), wide(0.35), LEAF);
        pool(x, y, z, 0.3, WARM, 1.2);
        // This first pass paints the bare towers behind the glass; the window count is not needed
        // until the second pass.
        for (const auto& [dx, dy, h, top, rows] : towers) box({x + dx, y + dy, h}, z, top, 0, false, lighten(WARM, 0.4));
        tree(x - 0.22, y + 0.1, z, 0.055, SPROUT);
        tree(x + 0.21, y + 0.1, z, 0.05, SPROUT);
        tree(x + 0.13, y + 0.21, z, 0.04, SPROUT);
        if (lv >= 3) pulse_ring(x, y, 0.36, z, Back);
        dome(x, y, 0.35, z, 0.78);
        // The second pass goes over the same towers after the dome, so that the lit windows lie on
        // top of the glass and are not dulled by it. The factor dx * 20 gives the towers different
        // phases, -2, 2.8 and -0.2, and the second wall is one further on.
        for (const auto& [dx, dy, h, top, rows] : towers) {
            const Lot tower = {x + dx, y + dy, h};
            lit(0, tower, 0, 1, z, top, fade(WARM, 0.22), dx * 20, 0.7, 0.7);
            windows(0, tower, z, top, rows, 2, dx * 20);
            windows(1, tower, z, top, rows, 2, dx * 20 + 1);
        }
        // The ribs repeat the centre, radius, base and height of the dome above. They are separate
        // numbers, so a change to one call has to be made in the other.
        ribs(x, y, 0.35, z, 0.78, fade(lighten(accent_, 0.3), 0.35));
        if (lv >= 3) pulse_ring(x, y, 0.36, z, Front);
        if (lv >= 2) glass_pod(0.33, 0.2, 0.13, 0.2);
        if (lv >= 3) glass_pod(0.12, 0.37, 0.1, 0.15);
    }

    // A round white home with a coloured cap and a lit door.
    void pod(double cx, double cy, double r, double h, double ph) {
        // The cap is taken out of the full height, so that h is the height of the whole pod
        // whatever its radius. With r 0.17 and h 0.63 the cap is 0.1445 and the wall 0.4855.
        const double cap = 0.85 * r, wall = h - cap;
        shade_round(cx, cy, r, 0, 0.12);
        drum(cx, cy, r, r, 0, wall, lighten(PLATE, 0.35), false);
        // A band of windows is 0.07 high round its z, and the margin of 0.04 keeps its upper edge
        // below the cap. A wall of 0.4855 holds bands at 0.13, 0.27 and 0.41; the smallest pods,
        // with a wall of about 0.225, hold just the one at 0.13.
        for (double z = 0.13; z < wall - 0.04; z += 0.14) {
            collar(cx, cy, r, r, z - 0.035, z + 0.035, GLASSY);
            round_windows(cx, cy, r, z, 5, ph + 9 * z);
        }
        shell(cx, cy, r, wall, cap, accent_);
        // The near half of this ring hides the seam where the wall meets the cap, so it has to
        // follow both.
        ring(cx, cy, r, wall, lighten(accent_, 0.5), width_, Front);
    }

    void habitat(int lv) {
        ground(0.45);
        box({0.02, 0.02, 0.3}, 0, 0.06, 0.02, false, tint(PAVE, 0.12));
        marks(0.43, 0, lv);
        pool(0.06, 0.06, 0.06, 0.22, WARM, 0.9);
        // The two rear pods come first and the front ones later, so that nearer homes overlap
        // farther ones. The last argument shifts the window lights from pod to pod.
        pod(-0.25, 0.06, 0.17, 0.63, 0);
        pod(0.07, -0.24, 0.16, 0.49, 1);
        if (lv >= 2) pod(0.02, 0.28, 0.135, 0.34, 2);
        if (lv >= 3) {
            pod(0.3, 0.0, 0.135, 0.34, 3);
            // The mast starts at 0.63, the full height of the first pod, and stands at the same x
            // and y. Move or resize that pod and the mast has to follow.
            mast(-0.25, 0.06, 0.63, 1.05, 0);
        }
    }

    // The winding tower over the shaft; its cable runs to the hall.
    void mine(int lv) {
        const auto steel = lighten(STEEL, 0.25);
        // Steel gets thicker with the picture but never falls below 1.3, so the tower stays
        // visible when drawn small. At a size of 40 the product is 0.96 and the limit takes over;
        // at 100 the width is 2.4.
        const double w = max(1.3, 0.024 * size_);
        // The apex is where the three legs meet, and a, b and c are their feet on the paving. The
        // local name house below is a Lot and hides the method house inside this function.
        const Spot apex = {-0.12, -0.12, 0.98}, a = {-0.3, -0.02, 0.05}, b = {-0.02, -0.3, 0.05}, c = {0.3, -0.12, 0.05};
        const Lot house = {0.2, 0.16, 0.15, 0.17};
        yard(lv);
        oval(at(-0.14, -0.14, 0.05), wide(0.15), darken(accent_, 0.4));
        oval(at(-0.14, -0.14, 0.05), wide(0.125), HOLE);
        // The cable drops from the apex to the middle of the shaft mouth. It is painted before the
        // legs, which pass in front of it.
        beam(apex, {-0.14, -0.14, 0.05}, fade(WHITE, 0.45), thin(0.007));
        if (lv >= 2) {
            shade_round(0.27, -0.28, 0.08, 0.05, 0.06);
            frustum(0.27, -0.28, 0.07, 0.14, 0.05, 0.62, true, true, HOLE);
            collar(0.27, -0.28, 0.093, 0.108, 0.24, 0.36, accent_);
            ring(0.27, -0.28, 0.108, 0.36, lighten(accent_, 0.4), width_, Front);
        }
        // The rear leg goes first and is the darkest, then the lattice, then the two near legs
        // over its ends. The shades of steel, from dark to light, give the frame its depth.
        beam(c, apex, darken(steel, 0.35), 1.2 * w);
        lattice(a, apex, b, apex, 5, darken(steel, 0.2), 0.5 * w);
        beam(b, apex, darken(steel, 0.2), w);
        beam(a, apex, steel, w);
        // The ends of the crossbars are written by hand and have to lie close to the legs at their
        // height. At z 0.36 leg a is a third of the way up, near (-0.24, -0.05). A new apex or
        // foot does not move them.
        beam({-0.24, -0.07, 0.36}, {-0.07, -0.24, 0.36}, steel, 0.8 * w);
        beam({-0.19, -0.1, 0.64}, {-0.1, -0.19, 0.64}, steel, 0.8 * w);
        wheel(at(-0.12, -0.12, 0.98), 0.1 * size_, accent_, max(1.4, 0.022 * size_), 2.2);
        // One unit of height covers half of size_ on the screen, so a wheel with a radius of 0.1 *
        // size_ reaches 0.2 above its hub: 0.98 + 0.2 = 1.18.
        raise_to(1.18);
        // The second cable leaves the right rim of the wheel, 0.1 beside the apex, and ends at
        // 0.36, the roof of the hall. The hall is painted later and so covers what falls behind
        // it.
        beam({-0.02, -0.12, 0.98}, {0.2, 0.08, 0.36}, fade(WHITE, 0.4), thin(0.007));
        shade_round(-0.2, 0.25, 0.12, 0.05, 0.06);
        drum(-0.2, 0.25, 0.13, 0.13, 0.05, 0.17, tint(STEEL, 0.2), false);
        // frustum takes the height of its tip but ore_cap takes the height above its base, so 0.17
        // to 0.44 in one call is 0.17 and 0.27 in the other. Both describe the same cone.
        frustum(-0.2, 0.25, 0.145, 0, 0.17, 0.44, false, false);
        ore_cap(-0.2, 0.25, 0.145, 0.17, 0.27, 0.6, darken(accent_, 0.15));
        ring(-0.2, 0.25, 0.145, 0.17, accent_, width_, Front);
        shade(house, 0.05, 0.06);
        box(house, 0.05, 0.36, 0, lv >= 2, tint(TOP, 0.35));
        sunk(house, 0.36, tint(TOP, 0.4));
        storey(house, 0.2, 0.31, 1, 3, 0);
        lit(0, house, 0.3, 0.7, 0.05, 0.16, WARM);
        spill(0.2, 0.33, 0.06, 0.05, 0.08, WARM);
        if (lv >= 3) mast(0.27, 0.05, 0.36, 0.96, 0.8);
    }

    // The drill is the mine drawn one level ahead: level 1 shows the mine at 2, and levels 2 and 3
    // both show it at 3. The limit keeps the number within what the mine plan draws.
    void deep_drill(int lv) { mine(std::min(lv + 1, 3)); }

    // A grey hut whose roof edge catches the light.
    void hut(const Lot& lot, double top, double tone, const Windows& row) {
        // The hut starts at 0.05, the height of a yard floor, and is meant for plots that have
        // one. It casts no shadow itself; its callers paint that first.
        box(lot, 0.05, top, 0, false, tint(TOP, tone));
        lip(lot, top, 0.8);
        storey(lot, row.z0, row.z1, 1, row.count, row.ph);
    }

    // Blue tanks round an open basin.
    void water_intake(int lv) {
        const auto blue = mix(PLATE, accent_, 0.3);
        const double x = 0.07, y = 0.17, r = 0.25;
        const Lot pumps = {0.31, -0.16, 0.09, 0.13};
        yard(lv);
        // Big tanks take two belts of light and the smaller one a single belt; the heights of the
        // belts must fall between the base at 0.05 and the top of the tank wall.
        tank(-0.23, -0.14, 0.17, 0.05, 0.58, 0.14, blue, accent_);
        belt(-0.23, -0.14, 0.17, 0.44, 0);
        belt(-0.23, -0.14, 0.17, 0.2, 1);
        if (lv >= 2) {
            tank(0.05, -0.26, 0.14, 0.05, 0.42, 0.12, blue, accent_);
            belt(0.05, -0.26, 0.14, 0.3, 1.4);
        }
        shade(pumps, 0.05, 0.03);
        hut(pumps, 0.3, 0.45, {0.12, 0.25, 2, 1});
        if (lv >= 3) mast(0.31, -0.2, 0.3, 0.85, 0.4);
        // The basin is sunk by drawing alone: the rim lies at 0.07, the dark wall at 0.06 and the
        // water at 0.05, each oval smaller than the one before. The order from large to small is
        // what leaves a visible edge.
        oval(at(x, y, 0.07), wide(r), PLATE);
        oval(at(x, y, 0.06), wide(r - 0.03), darken(WATER, 0.55));
        oval(at(x + 0.01, y + 0.01, 0.05), wide(r - 0.04), WATER);
        oval(at(x - 0.03, y + 0.02, 0.05), wide(r - 0.1), mix(WATER, accent_, 0.5));
        ripple(at(x, y, 0.05), wide(r - 0.05), lighten(accent_, 0.6), thin(0.012), 0.4);
        // The pipe leaves the front of the pump hut, turns over the basin and ends with a straight
        // drop to 0.06, just above the water. Its four points are one path in order, and it comes
        // last because it crosses the rim.
        pipe({{0.31, -0.04, 0.14}, {0.31, 0.08, 0.14}, {0.2, 0.15, 0.14}, {0.2, 0.15, 0.06}}, 0.036 * size_, PLATE);
    }

    // The tall chimney that breathes in.
    void gas_siphon(int lv) {
        // The local colour shell hides the method of the same name, so this function cannot call
        // shell() without qualifying it. The same holds in stack and fusion.
        const auto shell = mix(PLATE, accent_, 0.12), dark = tint(STEEL, 0.1);
        Outline lamps;
        ground(0.44);
        slope(0.34, 0.28, 0.14, 5);
        marks(0.28, 0.14, lv);
        if (lv >= 3) orbit(0, 0, 0.25, 1.2, Back, 1.6);
        shade_round(0, 0, 0.2, 0.14, 0.08);
        // Three drums make one tapering chimney. Each begins with the radius and height at which
        // the last one ends, 0.165 at 0.5 and 0.12 at 0.94, and the rings on the joints are a
        // little wider so that they lie outside the wall.
        drum(0, 0, 0.2, 0.165, 0.14, 0.5, dark, false);
        drum(0, 0, 0.165, 0.12, 0.5, 0.94, shell, false);
        drum(0, 0, 0.12, 0.075, 0.94, 1.38, dark, false);
        // A collar has to follow the taper of the wall under it. The upper drum narrows by 0.045
        // over 0.44, so at 1.14 its radius is about 0.0995 and at 1.24 about 0.089, which gives
        // the 0.1 and 0.09 here.
        collar(0, 0, 0.1, 0.09, 1.14, 1.24, shell);
        ring(0, 0, 0.168, 0.5, accent_, 1.6 * width_, Front);
        ring(0, 0, 0.122, 0.94, accent_, 1.4 * width_, Front);
        for (int i = 0; i < 9; i++) {
            // Nine short lamps climb the front of the middle drum from 0.56 to 0.88. They are 0.02
            // tall with a gap of 0.02, and q shrinks by 0.003 a step so that the row leans in with
            // the wall.
            const double q = 0.1 - 0.003 * i, z = 0.56 + 0.04 * i;
            append(lamps, {at(q, q, z), at(q, q, z + 0.02)});
        }
        flicker(lamps, darken(accent_, 0.4), 0.03 * size_, 0, 1.2);
        frustum(0, 0, 0.075, 0.12, 1.38, 1.47, true, true, HOLE);
        glow(at(0, 0, 1.47), 0.06 * size_, fade(accent_, 0.8), 0, 5);
        pulse_oval(at(0, 0, 1.46), wide(0.085), lighten(accent_, 0.4), 0, 5);
        haze(at(0, 0, 1.5), 0.05 * size_, 0.26 * size_, fade(lighten(accent_, 0.4), 0.3), 0.3);
        raise_to(1.55);
        // From level 3 on, the near half of the ring and the left tank follow the chimney, and the
        // right tank has been there since level 2. They stand in front and would be cut off if
        // painted earlier.
        if (lv >= 3) {
            orbit(0, 0, 0.25, 1.2, Front, 1.6);
            beam({-0.2, 0.2, 0.12}, {-0.26, 0.28, 0.24}, STEEL, 0.03 * size_);
            ball(-0.26, 0.28, 0.26, 0.14, accent_);
        }
        if (lv >= 2) {
            beam({0.2, 0.2, 0.12}, {0.26, 0.22, 0.24}, STEEL, 0.03 * size_);
            ball(0.27, 0.2, 0.28, 0.17, accent_);
        }
    }

    // The canister stands at 0.08, the height of the round deck in he3_extractor, and does not fit
    // another floor. Its cap starts at 0.42, where the drum ends, and brings it to 0.49.
    void canister(double cx, double cy, double ph) {
        shade_round(cx, cy, 0.075, 0.08, 0.06);
        drum(cx, cy, 0.075, 0.075, 0.08, 0.42, PLATE, false);
        collar(cx, cy, 0.075, 0.075, 0.16, 0.23, accent_);
        shell(cx, cy, 0.075, 0.42, 0.07, accent_);
        belt(cx, cy, 0.075, 0.33, ph);
    }

    // A needle that combs the light gas out of the ground.
    void he3_extractor(int lv) {
        ground(0.47);
        shade_round(0, 0, 0.4, 0, 0.06);
        frustum(0, 0, 0.42, 0.4, 0, 0.08, false, true, tint(PAVE, 0.12));
        arcs(0.39, 0.08, lv);
        // Levels 2 and 3 add one canister each behind the needle, so they are painted before it.
        // The two that stand in front at any level come at the very end.
        if (lv >= 2) canister(-0.2, -0.2, 1);
        if (lv >= 3) canister(0.06, -0.3, 2);
        if (lv >= 3) orbit(0, 0, 0.27, 0.66, Back, 1.3);
        shade_round(0, 0, 0.2, 0.08, 0.08);
        drum(0, 0, 0.2, 0.13, 0.08, 0.26, tint(STEEL, 0.2));
        frustum(0, 0, 0.115, 0, 0.26, 1.17, false, false);
        // The bands sit on a cone that goes from 0.115 at height 0.26 to nothing at 1.17, so the
        // radius at z is 0.115 * (1.17 - z) / 0.91. At 0.39 that is 0.0986 and at 0.61 it is
        // 0.071. If the cone changes, these radii must be worked out again.
        collar(0, 0, 0.115, 0.0985, 0.26, 0.39, PLATE);
        collar(0, 0, 0.0985, 0.086, 0.39, 0.49, accent_);
        collar(0, 0, 0.07, 0.05, 0.61, 0.78, PLATE);
        collar(0, 0, 0.05, 0.043, 0.78, 0.84, accent_);
        ring(0, 0, 0.13, 0.26, accent_, 1.4 * width_);
        ring(0, 0, 0.086, 0.49, lighten(accent_, 0.5), width_, Front);
        blink(at(0, 0, 1.17), max(1.6, 0.028 * size_), lighten(accent_, 0.3), 0, 3);
        raise_to(1.2);
        if (lv >= 3) orbit(0, 0, 0.27, 0.66, Front, 1.3);
        canister(-0.2, 0.22, 0);
        canister(0.25, 0.06, 3);
    }

    // Something that will not touch the ground.
    void exotic(int lv) {
        const double z = 0.74, r = 0.16;
        ground(0.42);
        slope(0.37, 0.28, 0.12, 5);
        marks(0.28, 0.12, lv);
        oval(at(0, 0, 0.12), wide(0.2), darken(accent_, 0.8));
        pulse_oval(at(0, 0, 0.12), wide(0.15), fade(accent_, 0.5), 0, 1.6);
        pulse_ring(0, 0, 0.21, 0.12, Whole);
        if (lv >= 3) mast(-0.02, -0.34, 0.06, 0.62, 0);
        if (lv >= 2) orbit(0, 0, 0.33, 0.68, Back, 1.2, 0.5);
        // What is painted from here to end_part is gathered into one part, which bob then moves up
        // and down. The pad, the light under the crystal, the ring and the masts stay outside the
        // pair and do not float with it.
        const auto saved = begin_part();
        // The crystal has six corners, but the one at the back of the waist is hidden and left
        // out. l, a and b are the left, near and right corners at height z; top and foot are the
        // tips.
        const auto top = at(0, 0, 1.16), foot = at(0, 0, 0.24), l = at(-r, r, z), a = at(r, r, z), b = at(r, -r, z);
        glow(at(0, 0, 0.7), 0.13 * size_, fade(accent_, 0.7), 0, 1.8);
        // The four visible faces are two above the waist and two below. Each list of colours gives
        // one for each corner in the same order, and the right side is darker than the left.
        shaded({l, a, top}, {accent_, lighten(accent_, 0.15), lighten(accent_, 0.75)});
        shaded({a, b, top}, {darken(accent_, 0.25), darken(accent_, 0.5), lighten(accent_, 0.2)});
        shaded({l, foot, a}, {darken(accent_, 0.25), darken(accent_, 0.45), accent_});
        shaded({a, foot, b}, {darken(accent_, 0.45), darken(accent_, 0.72), darken(accent_, 0.62)});
        // One unbroken path runs over the six edges that meet at the tips; the next stroke adds
        // the two edges of the waist.
        stroke({top, l, foot, b, top, a, foot}, fade(WHITE, 0.75), thin(0.009));
        stroke({l, a, b}, fade(WHITE, 0.5), thin(0.007));
        bob(end_part(saved), 0.018 * size_, 1.6);
        raise_to(1.2);
        if (lv >= 2) orbit(0, 0, 0.33, 0.68, Front, 1.2, 0.5);
        if (lv >= 3) mast(-0.34, 0.02, 0.06, 0.62, 1.5);
    }

    // A pitched glass roof over crop rows; the ridge runs along x.
    void greenhouse(const Lot& lot, double top, double rows, double ph) {
        // z is the top of the planting bed and e the height of the eaves; top, from the caller, is
        // the ridge and has to be higher than both.
        const double z = 0.1, e = 0.17;
        const auto lamp = hex(0xf08cff), pale = mix(accent_, WHITE, 0.5);
        shade(lot, 0, 0.05);
        box(lot, 0, z, 0, false, darken(LEAF, 0.7));
        // Crop rows are spread evenly over the depth, with half a gap at the edges. Five rows in a
        // half depth of 0.3 lie at -0.24, -0.12, 0, 0.12 and 0.24 from the middle. Each is a wide
        // dark stroke with a narrower bright one 0.03 above it, both scaled to the space for a
        // row.
        for (int i = 0; i < rows; i++) {
            const double y = lot.y0() + 2 * lot.hy * (i + 0.5) / rows, w = 0.62 * lot.hy / rows * size_;
            stroke({at(lot.x - 0.93 * lot.hx, y, z), at(lot.x + 0.93 * lot.hx, y, z)}, darken(LEAF, 0.2), 1.3 * w);
            flicker({at(lot.x - 0.93 * lot.hx, y, z + 0.03), at(lot.x + 0.93 * lot.hx, y, z + 0.03)}, SPROUT, 0.8 * w, ph + i, 0.9);
        }
        // The corners of foot and eaves are used by index: 0 is the left front one, 1 the near one
        // and 2 the right one at the back. The faces below rely on that order.
        const Outline foot = flat(lot, z), eaves = flat(lot, e);
        const auto P = at(lot.x0(), lot.y, top), Q = at(lot.x1(), lot.y, top);
        // This outline hides the method ribs inside the function. Its points are taken in twos,
        // one line for each pair, so that all the bars can be drawn in one call.
        Outline ribs;
        flicker({at(lot.x - 0.9 * lot.hx, lot.y, top - 0.06), at(lot.x + 0.9 * lot.hx, lot.y, top - 0.06)}, fade(lamp, 0.8), 0.014 * size_,
                ph, 1.1);
        // The roof slope, the low front wall and the gable are see-through and come after crops
        // and lamp, which shine through them. The gable has five corners because it includes the
        // end of the ridge, Q.
        shaded({eaves[0], eaves[1], Q, P}, {fade(accent_, 0.1), fade(accent_, 0.1), fade(pale, 0.34), fade(pale, 0.42)});
        shaded({foot[0], foot[1], eaves[1], eaves[0]}, {fade(pale, 0.1), fade(pale, 0.1), fade(pale, 0.2), fade(pale, 0.2)});
        poly({foot[1], foot[2], eaves[2], Q, eaves[1]}, fade(darken(accent_, 0.72), 0.62));
        for (int i = 1; i < 6; i++) {
            const double x = lot.x0() + 2 * lot.hx * i / 6.0;
            // One bar is two lines: up the wall from z to e, then up the slope to the ridge. The
            // point at the eaves appears twice because it ends the first pair and starts the
            // second.
            append(ribs, {at(x, lot.y1(), z), at(x, lot.y1(), e), at(x, lot.y1(), e), at(x, lot.y, top)});
        }
        // Two posts stand in the gable, a third of the half depth from the middle, and stop at the
        // slope. With top 0.56 and e 0.17 the roof there is 0.56 - 0.39 * 0.33, about 0.431.
        for (double y : {-0.33, 0.33})
            append(ribs, {at(lot.x1(), lot.y + y * lot.hy, z), at(lot.x1(), lot.y + y * lot.hy, top - (top - e) * abs(y))});
        strokes(ribs, fade(lighten(accent_, 0.3), 0.55), thin(0.007));
        stroke({P, eaves[0], eaves[1], Q, P}, fade(accent_, 0.95), width_);
        stroke({Q, eaves[2], foot[2], foot[1], eaves[1]}, fade(accent_, 0.8), width_);
        raise_to(top);
    }

    void hydroponics(int lv) {
        plot(lv);
        // Level 1 has one deep house in the middle. Later levels replace it with two narrow ones,
        // so this branch must return before they are drawn. The pair goes from back to front and
        // leaves a path 0.08 wide, with the level 3 mast painted between them.
        if (lv == 1) {
            greenhouse({0, 0, 0.35, 0.3}, 0.56, 5, 0);
            return;
        }
        greenhouse({0, -0.2, 0.37, 0.16}, lv == 3 ? 0.42 : 0.4, 3, 0);
        if (lv >= 3) mast(-0.4, 0, 0, 0.62, 0);
        greenhouse({0, 0.2, 0.37, 0.16}, lv == 3 ? 0.46 : 0.44, 3, 2);
    }

    // Murky water in at the back, clear water under glass in front.
    void recycler(int lv) {
        const double x = 0.02, y = 0.17;
        yard(lv);
        tank(-0.12, -0.23, 0.18, 0.05, 0.33, 0.17, tint(STEEL, 0.15), mix(PLATE, accent_, 0.15));
        collar(-0.12, -0.23, 0.18, 0.18, 0.26, 0.33, accent_);
        if (lv >= 3) mast(-0.12, -0.23, 0.5, 0.95, 0);
        // The pipe bridges the gap between the rear tank and the basin. It is painted after the
        // tank and before the basin, so its near end disappears behind the basin wall.
        pipe({{0.06, -0.12, 0.12}, {0.06, 0.02, 0.12}}, 0.055 * size_, PLATE);
        if (lv >= 2) {
            tank(0.3, -0.16, 0.1, 0.05, 0.28, 0.1, PLATE, accent_);
            belt(0.3, -0.16, 0.1, 0.16, 0);
        }
        orbit(x, y, 0.29, 0.2, Back, 1.4);
        shade_round(x, y, 0.21, 0.05, 0.06);
        drum(x, y, 0.22, 0.21, 0.05, 0.16, PLATE);
        oval(at(x, y, 0.16), wide(0.18), mix(WATER, accent_, 0.45));
        oval(at(x - 0.03, y + 0.01, 0.16), wide(0.11), lighten(accent_, 0.2));
        // The water lies under the glass and is painted first. The ripple is painted after the
        // dome although it lies at water height, so that its lines stay bright.
        dome(x, y, 0.19, 0.16, 0.3);
        ripple(at(x, y, 0.16), wide(0.17), WHITE, thin(0.012), 0.3);
        orbit(x, y, 0.29, 0.2, Front, 1.4);
    }

    // A trumpet that blows new air.
    void stack(double cx, double cy, double ph) {
        const auto shell = mix(PLATE, accent_, 0.12);
        // The stack begins at 0.32, the roof height of the hall in atmo, and is of no use on
        // another roof. It narrows to 0.07 at 0.9 and opens to 0.15 at the mouth, where a dark
        // oval inside a light one leaves a rim.
        shade_round(cx, cy, 0.1, 0.32, 0.07);
        drum(cx, cy, 0.1, 0.07, 0.32, 0.9, shell, false);
        collar(cx, cy, 0.095, 0.09, 0.42, 0.52, tint(LEFT, 0.3));
        drum(cx, cy, 0.07, 0.15, 0.9, 1.22, shell, false);
        ring(cx, cy, 0.072, 0.9, accent_, width_, Front);
        oval(at(cx, cy, 1.22), wide(0.15), lighten(shell, 0.4));
        oval(at(cx, cy, 1.22), wide(0.125), HOLE);
        belt(cx, cy, 0.088, 0.6, ph);
        haze(at(cx, cy, 1.22), 0.07 * size_, 0.3 * size_, fade(lighten(accent_, 0.6), 0.3), 0.25);
        raise_to(1.28);
    }

    void atmo(int lv) {
        const Lot works = {0.35};
        Outline vents;
        plot(lv);
        hall(works, 0, 0.32, 0.08, 4, 1, 0.1);
        // Three round ports sit at 0.2, 0.5 and 0.8 of the width of the front wall. Each is three
        // circles from large to small, a frame, a pane and a bright core, and would vanish under
        // its own frame in another order.
        for (int i = 0; i < 3; i++) {
            port(0, works, 0.2 + 0.3 * i, 0.13, 0.085, tint(PLATE, 0.3));
            port(0, works, 0.2 + 0.3 * i, 0.13, 0.068, GLASSY);
            port(0, works, 0.2 + 0.3 * i, 0.13, 0.028, accent_);
        }
        windows(0, works, 0.22, 0.32, 1, 7, 0);
        // Five vent lines run across the side wall from 0.1 to 0.9 of its width, at heights 0.08
        // to 0.26.
        for (int i = 0; i < 5; i++) append(vents, {on_face(1, works, 0.1, 0.08 + 0.045 * i), on_face(1, works, 0.9, 0.08 + 0.045 * i)});
        flicker(vents, fade(accent_, 0.6), thin(0.014), 0, 1.1);
        if (lv == 1) units(0.32, {{-0.2, -0.2, 0.08}, {0.2, -0.18, 0.07}});
        if (lv >= 2) stack(-0.18, -0.15, 1);
        // The roof carries as many stacks as the level. The pipe fills the free space at levels 1
        // and 2 and gives way to the third stack. Rear stacks come first, since the front one
        // overlaps them.
        if (lv >= 3) stack(0.18, -0.15, 2);
        else pipe({{0.0, 0.0, 0.36}, {0.24, 0.0, 0.36}, {0.24, 0.2, 0.36}}, 0.04 * size_, PLATE);
        if (lv == 1) stack(0, 0, 0);
        else stack(-0.02, 0.18, 0);
        units(0.32, {lv == 1 ? Spot{-0.18, 0.2, 0.07} : Spot{0.22, 0.2, 0.08}});
    }

    // White walls, a red cross, a door that never closes.
    void med(int lv) {
        const double x = -0.04, y = -0.04, z = 0.4;
        const Lot ward = {x, y, 0.32};
        const auto white = lighten(PLATE, 0.45);
        ground(0.45);
        marks(0.43, 0, lv);
        shade(ward, 0, 0.1);
        block(ward, 0, z, white);
        field(0, ward, 0, 1, 0.05, 0.1, accent_);
        field(1, ward, 0, 1, 0.05, 0.1, accent_);
        storey(ward, 0.2, 0.32, 1, 5, 0);
        sunk(ward, z, white);
        // The cross is one long bar and two short arms that touch without overlapping: the bar
        // ends 0.07 from the middle, where an arm begins, and all four ends reach 0.2. They share
        // one phase and speed, so the cross beats as a whole.
        pulse(flat({x, y, 0.2, 0.07}, z), accent_, 0, 2.4, 0.75);
        pulse(flat({x, y + 0.135, 0.07, 0.065}, z), accent_, 0, 2.4, 0.75);
        pulse(flat({x, y - 0.135, 0.07, 0.065}, z), accent_, 0, 2.4, 0.75);
        // The door and the light it throws belong together: lit paints the opening in the front
        // wall, and spill lays its glow on the ground along the same wall, at y1.
        lit(0, ward, 0.36, 0.64, 0, 0.16, WARM);
        spill(x, ward.y1(), 0.09, 0, 0.14, WARM);
        if (lv >= 3) mast(-0.3, -0.3, z, 0.82, 0);
        if (lv >= 2) {
            house({0.32, 0.2, 0.1, 0.17}, 0, 0.2, white, 0.05, {0.07, 0.16, 3, 3});
            pulse(flat({0.32, 0.2, 0.06}, 0.2), fade(accent_, 0.9), 1, 2.4, 0.5);
        }
    }

    // A shuttle at rest, nose to the lower right. Each field is a list of [x, y, height over the pad].
    Outline hull(double z, const std::vector<Spot>& corners) {
        Outline points;
        // The heights of the corners count from the pad, so the whole craft moves up or down with
        // the one value z.
        for (const Spot& c : corners) points.push_back(at(c.x, c.y, z + c.z));
        return points;
    }

    // The shuttle is built from flat faces, from the bottom up: shadow, wings, wing stripes, near
    // flank, upper skin, canopy and fin. The flank on the far side is not drawn because the body
    // hides it. Painting a lower part later would lay it over the body.
    void craft(double z) {
        const auto c = lighten(PLATE, 0.35);
        poly(hull(z, {{0.36, 0, 0}, {-0.08, 0.31, 0}, {-0.2, 0.31, 0}, {-0.2, -0.27, 0}, {-0.08, -0.27, 0}}), fade(BLACK, 0.5));
        // The far wing, with negative y, goes first and is darker. The same four corners are
        // mirrored by side, so both wings keep one shape.
        for (double side : {-1.0, 1.0})
            poly(hull(z, {{0.12, 0.05 * side, 0.06}, {-0.14, 0.3 * side, 0.06}, {-0.24, 0.3 * side, 0.06}, {-0.22, 0.05 * side, 0.06}}),
                 darken(c, side < 0 ? 0.38 : 0.12));
        strokes(hull(z, {{-0.14, 0.3, 0.06}, {-0.24, 0.3, 0.06}, {-0.14, -0.3, 0.06}, {-0.24, -0.3, 0.06}}), accent_, 0.022 * size_);
        shaded(hull(z, {{-0.26, 0.08, 0.04}, {0.1, 0.08, 0.04}, {0.32, 0.02, 0.05}, {0.1, 0.05, 0.16}, {-0.26, 0.05, 0.16}}),
               {darken(c, 0.5), darken(c, 0.45), darken(c, 0.3), darken(c, 0.18), darken(c, 0.25)});
        shaded(hull(z, {{-0.26, 0.05, 0.16}, {0.1, 0.05, 0.16}, {0.32, 0.02, 0.05},
                        {0.32, -0.02, 0.05}, {0.1, -0.05, 0.16}, {-0.26, -0.05, 0.16}}),
               {c, lighten(c, 0.3), lighten(c, 0.1), c, lighten(c, 0.4), lighten(c, 0.1)});
        // The canopy floats 0.002 above the upper skin and is symmetrical about the long axis; it
        // has to follow the skin or it would be covered.
        poly(hull(z, {{0.02, 0.036, 0.162}, {0.1, 0.036, 0.162}, {0.22, 0.018, 0.105},
                      {0.22, -0.018, 0.105}, {0.1, -0.036, 0.162}, {0.02, -0.036, 0.162}}),
             tint(GLASSY, 0.55));
        shaded(hull(z, {{-0.26, 0, 0.16}, {-0.12, 0, 0.16}, {-0.24, 0, 0.3}, {-0.28, 0, 0.3}}),
               {darken(c, 0.2), darken(c, 0.2), accent_, accent_});
    }

    void pad(int lv) {
        const double z = 0.07;
        ground(0.45);
        if (lv >= 2) {
            // The control tower stands in the far corner and is painted before the pad, whose edge
            // may overlap its foot. Its five drums join by height, 0.42, 0.47 and 0.55, with the
            // windows halfway up the glass one.
            drum(-0.34, -0.34, 0.06, 0.04, 0, 0.42, PLATE, false);
            drum(-0.34, -0.34, 0.05, 0.1, 0.42, 0.47, PLATE, false);
            drum(-0.34, -0.34, 0.1, 0.1, 0.47, 0.55, GLASSY, false);
            round_windows(-0.34, -0.34, 0.1, 0.51, 5, 0);
            drum(-0.34, -0.34, 0.11, 0.07, 0.55, 0.6, accent_);
        }
        shade_round(0, 0, 0.4, 0, 0.06);
        frustum(0, 0, 0.44, 0.42, 0, z, false, true, tint(PAVE, 0.08));
        arcs(0.41, z, lv);
        oval(at(0, 0, z), wide(0.33), tint(PAVE, 0.3));
        ring(0, 0, 0.33, z, fade(WHITE, 0.5), width_);
        // The six points are three separate lines: the left upright, the right upright and the bar
        // between them. Their order in pairs matters.
        const Outline letter = {at(-0.13, 0.15, z), at(-0.13, -0.15, z), at(0.13, 0.15, z), at(0.13, -0.15, z),
                                at(-0.13, 0, z),    at(0.13, 0, z)};
        strokes(letter, fade(WHITE, 0.9), 0.036 * size_);
        for (int i = 0; i < 4; i++) {
            // Four lamps stand a quarter turn apart at a radius of 0.375, between the painted
            // circle at 0.33 and the edge of the pad at 0.42. The step of 1.2 in phase keeps them
            // from flashing together.
            const double a = i * PI / 2.0;
            blink(at(0.375 * cos(a), 0.375 * sin(a), z), max(1.4, 0.02 * size_), lighten(accent_, 0.3), i * 1.2, 2.6);
        }
        if (lv >= 3) craft(z);
    }

    void crate(double cx, double cy, double z, double h, const Colour& c) {
        const Lot lot = {cx, cy, 0.2, 0.11};
        // Only a crate near the floor throws a shadow on it. One at 0.05 does; one stacked on
        // another, at 0.325, does not.
        if (z < 0.1) shade(lot, z, 0.05);
        block(lot, z, z + h, c);
        seams(lot, z + 0.02, z + h - 0.02, 9, 5);
        // The pale stripe is placed as a share of the crate's own height, from 60 to 82 percent,
        // on both visible walls. It therefore fits any h.
        for (int face : {0, 1}) field(face, lot, 0, 1, z + 0.6 * h, z + 0.82 * h, lighten(c, 0.6));
    }

    void depot(int lv) {
        const auto gold = accent_, blue = hex(0x3f83c8), red = hex(0xc8523a), green = hex(0x5aa070);
        // Crates are a little lower from level 2 on, when one is stacked. The upper crate starts
        // at 0.05 + h, exactly on the lid of the lower, and the pile ends at 0.6.
        const double h = lv == 1 ? 0.29 : 0.275;
        ground(0.47);
        paved_floor(0.42, 0.05, lv);
        crate(-0.2, -0.25, 0.05, h, blue);
        if (lv >= 2) {
            crate(0.22, -0.25, 0.05, h, green);
            crate(-0.2, -0.25, 0.05 + h, h, gold);
        }
        // The gantry runs along the middle of the yard, between the rear row of crates at -0.25
        // and the front row at 0.25. It is painted between the two rows for that reason.
        if (lv >= 3) {
            for (double x : {-0.42, 0.42}) beam({x, 0.0, 0.05}, {x, 0.0, 0.82}, tint(STEEL, 0.3), 0.034 * size_);
            block({0, 0, 0.45, 0.04}, 0.77, 0.84, HAZARD);
            beam({0.1, 0.0, 0.77}, {0.1, 0.0, 0.6}, fade(WHITE, 0.6), thin(0.01));
            block({0.1, 0.0, 0.05}, 0.54, 0.6, tint(STEEL, 0.4));
            blink(at(-0.4, 0, 0.86), max(1.5, 0.022 * size_), hex(0xff6a5c), 0, 3);
            raise_to(0.88);
        }
        // At level 3 the front left crate turns green and the red one moves to the right, so the
        // new crate does not match its neighbour.
        crate(-0.2, 0.25, 0.05, h, lv >= 3 ? green : red);
        if (lv >= 3) crate(0.22, 0.25, 0.05, h, red);
    }

    // A docking arm; at the end of those in front one sees a lit port.
    void arm(double dx, double dy) {
        // One of dx and dy is 0 and the other 1 or -1. The arm is long along its direction, with a
        // half length of 0.15, and 0.08 to each side. The test for 0 is exact, which holds because
        // the callers pass whole numbers.
        const Lot lot = {0.3 * dx, 0.3 * dy, dx == 0 ? 0.08 : 0.15, dy == 0 ? 0.08 : 0.15};
        shade(lot, 0, 0.05);
        block(lot, 0.03, 0.2, PLATE);
        field(0, lot, 0.1, 0.9, 0.08, 0.14, GLASSY);
        // Just the two arms that point at the viewer, with a positive sum, show a port. The
        // comparison is used as the face number: true is 1, the wall at x1, and false is 0, the
        // wall at y1.
        if (dx + dy > 0) {
            port(dx > 0, lot, 0.5, 0.115, 0.06, accent_);
            port(dx > 0, lot, 0.5, 0.115, 0.042, lighten(accent_, 0.7));
        }
        blink(at(0.42 * dx, 0.42 * dy, 0.22), max(1.5, 0.02 * size_), lighten(accent_, 0.3), dx + 2 * dy, 2.4);
    }

    void hub(int lv) {
        const double top = lv >= 2 ? 0.52 : 0.38;
        ground(0.47);
        arcs(0.45, 0, lv);
        // The two far arms are painted before the round body and the two near arms after it, at
        // the end, so that the body hides the roots of the far ones.
        arm(-1, 0);
        arm(0, -1);
        if (lv >= 3) orbit(0, 0, 0.33, 0.42, Back, 1);
        shade_round(0, 0, 0.22, 0, 0.1);
        drum(0, 0, 0.24, 0.22, 0, top, PLATE, false);
        // Floors of windows fill the drum up to just below its rim. With top at 0.38 there are
        // two, at 0.14 and 0.27; with 0.52 a third fits at 0.40.
        for (double z = 0.14; z < top - 0.05; z += 0.13) {
            collar(0, 0, 0.232, 0.23, z - 0.035, z + 0.035, GLASSY);
            round_windows(0, 0, 0.231, z, 8, 9 * z);
        }
        drum(0, 0, 0.22, 0.26, top - 0.03, top, accent_);
        if (lv >= 2) pulse_ring(0, 0, 0.25, top, Back);
        dome(0, 0, 0.2, top, 0.19);
        if (lv >= 2) pulse_ring(0, 0, 0.25, top, Front);
        if (lv >= 3) {
            mast(0, 0, top + 0.19, 1.06, 0);
            orbit(0, 0, 0.33, 0.42, Front, 1);
        }
        arm(0, 1);
        arm(1, 0);
    }

    void research(int lv) {
        const double x = -0.09, y = -0.09;
        const Lot base = {0.36};
        Outline lights;
        plot(lv);
        hall(base, 0, 0.24, 0.08, 6, 6, 0.15);
        storey(base, 0.07, 0.19, 1, 7, 0);
        for (int i = 0; i < 4; i++) {
            // Each step adds two short light strips to the roof of the base, one near each visible
            // edge and mirrored in x and y. They lie at 0.24, the roof height, at offsets -0.26,
            // -0.14, -0.02 and 0.10.
            const double u = -0.26 + 0.12 * i;
            append(lights, {at(0.18, u, 0.24), at(0.29, u, 0.24), at(u, 0.18, 0.24), at(u, 0.29, 0.24)});
        }
        flicker(lights, fade(lighten(accent_, 0.4), 0.75), 0.028 * size_, 1, 0.8);
        shade({x, y, 0.17}, 0.24, 0.13);
        box({x, y, 0.18}, 0.24, 0.68, 0.05);
        // The tower leans in by 0.05 over its height, but the windows need an upright wall. They
        // get narrower lots whose faces lie at 0.152 from the centre, close to the wall at half
        // height, 0.18 - 0.025 = 0.155.
        windows(0, {x, y + 0.012, 0.14}, 0.28, 0.64, 3, 3, 2);
        windows(1, {x + 0.012, y, 0.14}, 0.28, 0.64, 3, 3, 3);
        drum(x, y, 0.1, 0.06, 0.68, 0.78, PLATE);
        // Both rings are split round the sphere: far halves, sphere, near halves. From level 2 on
        // the outer one turns the other way, as its negative speed shows.
        orbit(x, y, 0.23, 0.92, Back, 1.4);
        if (lv >= 2) orbit(x, y, 0.31, 0.92, Back, -1.1);
        sphere(x, y, 0.93, 0.14);
        orbit(x, y, 0.23, 0.92, Front, 1.4);
        if (lv >= 2) orbit(x, y, 0.31, 0.92, Front, -1.1);
        if (lv >= 3) {
            shade_round(0.22, 0.22, 0.12, 0.24, 0.06);
            drum(0.22, 0.22, 0.13, 0.13, 0.24, 0.34, PLATE);
            pulse_oval(at(0.22, 0.22, 0.34), wide(0.09), lighten(accent_, 0.4), 0, 1.4);
            dome(0.22, 0.22, 0.12, 0.34, 0.16);
        }
    }

    void observatory(int lv) {
        ground(0.45);
        arcs(0.44, 0, lv);
        if (lv >= 3) mast(-0.33, -0.33, 0, 0.95, 0);
        shade_round(0, 0, 0.34, 0, 0.1);
        frustum(0, 0, 0.36, 0.35, 0, 0.36);
        // The glass band repeats the slight taper of the wall, from 0.36 at the ground to 0.35 at
        // the top: about 0.3564 at 0.13 and 0.3536 at 0.23.
        collar(0, 0, 0.357, 0.354, 0.13, 0.23, GLASSY);
        round_windows(0, 0, 0.356, 0.18, 10, 0);
        // The shell, its ribs, the ring and the slit share the radius 0.32 and the base 0.36. A
        // new size for the cupola has to go into all four calls.
        shell(0, 0, 0.32, 0.36, 0.44, lighten(PLATE, 0.4));
        ribs(0, 0, 0.32, 0.36, 0.44, fade(BLACK, 0.22));
        ring(0, 0, 0.32, 0.36, accent_, 1.5 * width_, Front);
        slit(at(0, 0, 0.36), wide(0.32), 0.22 * size_, 0.075 * size_, 0.35, HOLE, lighten(accent_, 0.4));
        if (lv >= 2) {
            shade({0.36, 0.13, 0.08}, 0, 0.03);
            block({0.36, 0.13, 0.08}, 0, 0.12, PLATE);
            beam({0.36, 0.13, 0.12}, {0.36, 0.13, 0.22}, STEEL, 0.02 * size_);
            dish(at(0.36, 0.13, 0.25), 0.065 * size_, darken(PLATE, 0.2), accent_, width_, 1.1, -0.4);
        }
    }

    void turret(int lv) {
        const auto armour = tint(STEEL, 0.12);
        Outline hatch;
        ground(0.42);
        slope(0.38, 0.3, 0.12, 1);
        marks(0.29, 0.12, lv);
        // Each warning stripe is one line on the sloping front of the base. Its upper end lies
        // 0.04 further along, which makes it slant, and on a smaller lot, 0.335 instead of 0.365,
        // because the slope leans back.
        for (int i = 0; i < 7; i++)
            append(hatch, {on_face(0, {0.365}, 0.06 + 0.13 * i, 0.025), on_face(0, {0.335}, 0.1 + 0.13 * i, 0.085)});
        strokes(hatch, HAZARD, 0.024 * size_);
        if (lv >= 3) {
            beam({-0.2, -0.22, 0.12}, {-0.2, -0.22, 0.54}, STEEL, 0.02 * size_);
            dish(at(-0.2, -0.22, 0.58), 0.04 * size_, PLATE, accent_, width_, 1.5, 0);
            raise_to(0.66);
        }
        shade_round(0, 0, 0.2, 0.12, 0.08);
        pulse_ring(0, 0, 0.24, 0.13, Back);
        drum(0, 0, 0.23, 0.2, 0.12, 0.27, armour);
        pulse_ring(0, 0, 0.24, 0.13, Front);
        // The dome, its collar and its eye are gathered as a separate part and handed to gun as
        // the head. The fixed base and its ring are painted before and stay outside.
        const auto saved = begin_part();
        drum(0, 0, 0.19, 0.19, 0.27, 0.34, armour, false);
        shell(0, 0, 0.19, 0.34, 0.26, tint(PLATE, 0.2));
        collar(0, 0, 0.19, 0.19, 0.3, 0.34, accent_);
        disc(at(0.05, 0.05, 0.5), 0.032 * size_, darken(accent_, 0.5));
        disc(at(0.05, 0.05, 0.5), 0.02 * size_, lighten(accent_, 0.5));
        const auto head = end_part(saved);
        // Level 2 raises the count passed to gun from one to two; level 3 leaves the gun as it is
        // and adds the dish behind.
        gun(at(0, 0, 0.42), 0.42 * size_, lighten(STEEL, 0.3), 0.04 * size_, 0.5, lv >= 2 ? 2 : 1, accent_, head, 0.65);
        raise_to(0.6);
    }

    // A skin of light over its emitter.
    void shield(int lv) {
        const auto c = at(0, 0, 0);
        // The bubble is worked out on the screen, where h is its height. Since a unit of z is half
        // of size_, 0.52 * size_ is the same height as the 1.04 used for the ribs below.
        const double rx = wide(0.46), h = 0.52 * size_;
        Outline skin, rim;
        ground(0.46);
        shade_round(0, 0, 0.3, 0, 0.05);
        drum(0, 0, 0.32, 0.22, 0, 0.14, tint(STEEL, 0.1));
        ring(0, 0, 0.22, 0.14, accent_, width_);
        if (lv >= 2) {
            mast(-0.36, 0, 0, 0.4, 0);
            mast(0, -0.36, 0, 0.4, 1);
        }
        drum(0, 0, 0.09, 0.05, 0.14, 0.5, PLATE, false);
        ring(0, 0, 0.12, 0.34, accent_, 1.4 * width_);
        sphere(0, 0, 0.56, 0.12);
        // The skin is one closed outline. The first loop goes from the left along the near edge of
        // the foot to the right, and the second goes back over the top. The second also fills rim,
        // but skips its first and last points for the skin, which has them already.
        for (int i = 0; i <= 12; i++) skin.push_back(xy(c.x - rx * cos(PI * i / 12.0), c.y + 0.5 * rx * sin(PI * i / 12.0)));
        for (int i = 0; i <= 24; i++) {
            rim.push_back(xy(c.x + rx * cos(PI * i / 24.0), c.y - h * sin(PI * i / 24.0)));
            if (i > 0 && i < 24) skin.push_back(rim.back());
        }
        pulse(skin, fade(accent_, 0.2), 0, 1.6, 0.45);
        ribs(0, 0, 0.46, 0, 1.04, fade(lighten(accent_, 0.4), 0.22));
        // At half the height of the bubble its outline is narrower: the square root of 1 - 0.5 *
        // 0.5 is 0.866, so this line ends on the rim.
        arc(xy(c.x, c.y - 0.5 * h), 0.866 * rx, 0, PI, fade(lighten(accent_, 0.4), 0.25), thin(0.006));
        stroke(rim, fade(lighten(accent_, 0.3), 0.8), width_);
        arc(c, rx, 0, PI, fade(accent_, 0.9), 1.5 * width_);
        oval(xy(c.x - 0.42 * rx, c.y - 0.66 * h), 0.17 * rx, fade(WHITE, 0.28));
        raise_to(1.04);
        if (lv >= 2) mast(0.34, 0.34, 0, 0.3, 2);
        if (lv >= 3) {
            orbit(0, 0, 0.48, 0.32, Front, 1.2);
            raise_to(1.12);
        }
    }

    // Sloped plates with a slit of light on each side.
    void slits(double half, double inset, double z0, double z1, double ph) {
        // The walls lean in by inset over their height, so halfway up they stand half of that
        // further in. For the lower bunker, 0.42 with an inset of 0.15 gives a lot of 0.345, and
        // the slit lies at 0.15.
        const Lot lot = {half - inset * 0.5};
        const double z = z0 + 0.5 * (z1 - z0);
        for (int face : {0, 1}) {
            field(face, lot, 0.12, 0.88, z - 0.035, z + 0.035, HOLE);
            flicker({on_face(face, lot, 0.16, z), on_face(face, lot, 0.84, z)}, lighten(accent_, 0.35), thin(0.014), ph + face, 1.4);
        }
    }

    void bunker(int lv) {
        const double b = 0.42, h = 0.27, z = 0.3;
        ground(0.47);
        marks(0.45, 0, lv);
        shade({b}, 0, 0.05);
        slope(b, h, z, 5, tint(TOP, 0.2));
        slits(b, b - h, 0, z, 0);
        // The bright line follows the two near edges of the lower roof, from the left corner over
        // the near corner to the right one.
        stroke({at(-h, h, z), at(h, h, z), at(h, -h, z)}, accent_, 1.2 * width_);
        // Level 1 closes the roof with a round hatch; from level 2 an upper block stands there
        // instead. The turret and mast of level 3 start at 0.46, the top of that block.
        if (lv == 1) {
            oval(at(-0.04, -0.04, z), wide(0.13), tint(PLATE, 0.3));
            oval(at(-0.04, -0.04, z), wide(0.1), tint(LEFT, 0.1));
        } else {
            shade({0.19}, z, 0.06);
            box({0.2}, z, 0.46, 0.05, true, tint(TOP, 0.35));
            slits(0.2, 0.05, z, 0.46, 2);
        }
        if (lv >= 3) {
            drum(0.07, -0.07, 0.05, 0.05, 0.46, 0.54, PLATE);
            mast(-0.08, 0.02, 0.46, 0.95, 0);
        }
    }

    // A tilted panel on two legs.
    void panel(const Lot& lot, double z0, double z1, double ph) {
        // a and b are the low front corners and c and d the high rear ones, in order round the
        // panel. The face and the frame both use that order.
        const auto a = at(lot.x0(), lot.y1(), z0), b = at(lot.x1(), lot.y1(), z0);
        const auto c = at(lot.x1(), lot.y0(), z1), d = at(lot.x0(), lot.y0(), z1);
        Outline grid;
        poly(flat({lot.x + 0.05, lot.y, lot.hx, lot.hy}, 0), fade(BLACK, 0.35));
        // The legs stand under the middle of the panel and end 0.1 above its lower edge. With z0
        // 0.06 and z1 0.32 that is 0.16, below the panel's 0.19 there, and the panel painted next
        // covers their ends.
        for (double side : {-0.7, 0.7})
            beam({lot.x + side * lot.hx, lot.y, 0}, {lot.x + side * lot.hx, lot.y, z0 + 0.1}, STEEL, 0.024 * size_);
        shaded({a, b, c, d}, {hex(0x14386a), hex(0x0b2042), hex(0x17447e), hex(0x3d84d0)});
        // Six lines up the slope and one across the middle divide the panel into two rows of seven
        // cells.
        for (int i = 1; i < 7; i++) {
            const double x = lot.x0() + 2 * lot.hx * i / 7.0;
            append(grid, {at(x, lot.y1(), z0), at(x, lot.y0(), z1)});
        }
        append(grid, {at(lot.x0(), lot.y, (z0 + z1) / 2.0), at(lot.x1(), lot.y, (z0 + z1) / 2.0)});
        strokes(grid, fade(accent_, 0.4), thin(0.006));
        // sheen takes the corners as two pairs, low left and right, then high left and right, so d
        // comes before c here, unlike in the frame.
        sheen(a, b, d, c, 0.1 * size_, 0.18, ph);
        stroke({a, b, c, d, a}, fade(accent_, 0.95), width_);
        raise_to(z1);
    }

    void solar(int lv) {
        // There is one more row than the level, and the rows get shallower to make room. The space
        // for a row is 0.42, 0.28 and 0.21 while a panel takes 0.34, 0.22 and 0.16, so a gap
        // remains at each level.
        const double rows = lv + 1, hy = lv == 3 ? 0.08 : lv == 2 ? 0.11 : 0.17;
        ground(0.45);
        marks(0.45, 0, lv);
        for (int i = 0; i < rows; i++) panel({0, -0.42 + 0.84 * (i + 0.5) / rows, 0.38, hy}, 0.06, 0.32, 0.2 + i * 0.17);
    }

    // A waisted cooling tower.
    void tower(double cx, double cy, double r, double top, double ph) {
        // The profile is kept as shares: z of the full height and k of the radius at the foot. Six
        // points give five drums. With r 0.3 and top 0.8 the waist is 0.192 wide from the axis and
        // runs from 0.464 to 0.64. Both tables need the same length.
        const double z[] = {0, 0.16, 0.36, 0.58, 0.8, 1}, k[] = {1, 0.85, 0.72, 0.64, 0.64, 0.7};
        const auto c = mix(PLATE, accent_, 0.08);
        shade_round(cx, cy, r, 0, 0.12);
        for (int i = 0; i < 5; i++) drum(cx, cy, r * k[i], r * k[i + 1], top * z[i], top * z[i + 1], c, false);
        collar(cx, cy, r * 0.64, r * 0.682, top * 0.82, top * 0.94, accent_);
        oval(at(cx, cy, top), wide(0.7 * r), lighten(c, 0.3));
        oval(at(cx, cy, top), wide(0.6 * r), HOLE);
        // Angles from PI to TAU are the far half of an ellipse on the screen, so this light runs
        // along the inner wall that one sees through the mouth.
        pulse_arc(at(cx, cy, top), wide(0.6 * r), PI, TAU, accent_, width_, ph, 2);
        haze(at(cx, cy, top), 0.42 * r * size_, 0.42 * size_, fade(WHITE, 0.34), 0.2);
    }

    void geothermal(int lv) {
        const double x = 0.06, y = 0.32;
        plot(lv);
        if (lv >= 3) tower(0.18, -0.26, 0.18, 0.52, 1);
        tower(-0.13, -0.1, 0.3, 0.8, 0);
        if (lv >= 2) {
            pipe({{0.02, 0.1, 0.08}, {0.28, 0.1, 0.08}}, 0.05 * size_, PLATE);
            house({0.33, 0.08, 0.09, 0.11}, 0, 0.2, accent_, 0.03, {0.08, 0.16, 2, 1});
        }
        // The vent is a set of ovals from large and dark to small and bright. Their phases step by
        // 0.6 towards the middle, so the pulse passes from one to the next.
        oval(at(x, y, 0), wide(0.17), hex(0x1c1210));
        glow(at(x, y, 0.02), 0.055 * size_, HOT, 0, 2);
        pulse_oval(at(x, y, 0), wide(0.14), darken(HOT, 0.25), 0, 2);
        pulse_oval(at(x, y, 0), wide(0.1), lighten(HOT, 0.1), 0.6, 2);
        pulse_oval(at(x, y, 0), wide(0.055), MOLTEN, 1.2, 2);
    }

    // Claws that hold the core in the air.
    void claw(double x, double y, double dx, double dy) {
        // A claw is one bent line: it swings out from 0.1 to 0.19 of the axis, then back in to
        // 0.14 at the top. dx and dy only give the direction. power_he3 uses the left and right
        // sides and paints the core afterwards, in front of the claws.
        const Outline bend = {at(x + 0.1 * dx, y + 0.1 * dy, 0.58), at(x + 0.19 * dx, y + 0.19 * dy, 0.74),
                              at(x + 0.14 * dx, y + 0.14 * dy, 0.9)};
        stroke(bend, lighten(STEEL, 0.3), 0.028 * size_);
    }

    // A reactor that holds a small blue sun.
    void power_he3(int lv) {
        const double x = 0.06, y = 0.06;
        ground(0.47);
        box({0.4}, 0, 0.11, 0.02, false, tint(PAVE, 0.12));
        marks(0.37, 0.11, lv);
        tank(-0.28, -0.04, 0.11, 0.11, 0.42, 0.1, PLATE, accent_);
        if (lv >= 2) tank(-0.02, -0.28, 0.11, 0.11, 0.42, 0.1, PLATE, accent_);
        if (lv >= 3) orbit(x, y, 0.33, 0.42, Back, 1.3);
        shade_round(x, y, 0.24, 0.11, 0.08);
        drum(x, y, 0.24, 0.22, 0.11, 0.46, tint(STEEL, 0.12), false);
        // The belts follow the narrowing wall, which loses 0.02 over 0.35: the radius is about
        // 0.235 at 0.2 and 0.227 at 0.34. The solids of this plan stand on a plinth and start at
        // 0.11.
        belt(x, y, 0.235, 0.2, 0, 0.02);
        if (lv >= 2) belt(x, y, 0.227, 0.34, 1, 0.02);
        shell(x, y, 0.22, 0.46, 0.17, mix(PLATE, accent_, 0.2));
        ring(x, y, 0.22, 0.46, accent_, 1.4 * width_, Front);
        claw(x, y, -1, 1);
        claw(x, y, 1, -1);
        sphere(x, y, 0.82, 0.13);
        if (lv >= 3) orbit(x, y, 0.33, 0.42, Front, 1.3);
    }

    // White coils over a glowing ring, with a line of light on each.
    void coils(const Outline& pairs, double light) {
        // The same lines are stroked twice, wide and pale, then thin and bright. light is the thin
        // width as a share of size_ and has to stay below 0.05, or nothing of the coil is left
        // beside it.
        strokes(pairs, PLATE, 0.05 * size_);
        strokes(pairs, accent_, light * size_);
    }

    // A ring of captured lightning.
    void fusion(int lv) {
        const auto shell = mix(PLATE, accent_, 0.12);
        plot(lv);
        box({0.22}, 0, 0.12, 0, false);
        shade_round(0, 0, 0.34, 0, 0.05);
        // Three drums form the bulge of the ring: out from 0.33 to 0.42, straight up, then in to
        // 0.35. The flat top at 0.36 is an oval with a dark hole painted into it.
        drum(0, 0, 0.33, 0.42, 0.06, 0.18, darken(shell, 0.35), false);
        drum(0, 0, 0.42, 0.42, 0.18, 0.26, shell, false);
        drum(0, 0, 0.42, 0.35, 0.26, 0.36, shell, false);
        oval(at(0, 0, 0.36), wide(0.35), tint(STEEL, 0.2));
        ring(0, 0, 0.422, 0.22, accent_, 1.4 * width_, Front);
        oval(at(0, 0, 0.36), wide(0.18), HOLE);
        arc(at(0, 0, 0.36), wide(0.18), PI, TAU, accent_, width_);
        pulse_oval(at(0, 0, 0.36), wide(0.13), fade(accent_, 0.5), 0, 3);
        pulse_ring(0, 0, 0.265, 0.36, Whole, 3);
        // Both halves of this light lie flat on the ring with nothing standing between them, so
        // both are painted after the top. The coils come later and cross over it.
        orbit(0, 0, 0.265, 0.36, Front, 2.2);
        orbit(0, 0, 0.265, 0.36, Back, 2.2);
        if (lv >= 2) {
            Outline pairs;
            for (int i = 0; i < 8; i++) {
                const double c = cos(i * PI / 4.0), s = sin(i * PI / 4.0);
                const auto crest = at(0.35 * c, 0.35 * s, 0.375);
                // A coil is two lines, from the inner edge up to the crest and down to the outer
                // side. The crest stands twice because points are taken in pairs. Eight coils
                // stand 45 degrees apart.
                append(pairs, {at(0.19 * c, 0.19 * s, 0.37), crest, crest, at(0.425 * c, 0.425 * s, 0.24)});
            }
            coils(pairs, 0.014);
        }
        drum(0, 0, 0.1, 0.05, 0.28, 0.58, PLATE);
        blink(at(0, 0, 0.6), max(1.5, 0.026 * size_), lighten(accent_, 0.4), 0, 3);
        raise_to(0.64);
        if (lv >= 3) {
            orbit(0, 0, 0.23, 0.86, Back, -1.6);
            sphere(0, 0, 0.86, 0.15);
            orbit(0, 0, 0.23, 0.86, Front, -1.6);
        }
    }

    // A plate that floats over its stem.
    void plasma(int lv) {
        const double z = 0.46;
        ground(0.47);
        slope(0.3, 0.24, 0.12, 4);
        marks(0.24, 0.12, lv);
        drum(0, 0, 0.1, 0.05, 0.12, 0.4, tint(STEEL, 0.2), false);
        if (lv >= 2) mast(-0.36, -0.36, 0, 0.6, 0);
        // The glow lies under the plate, at 0.36, and is painted before it, so only what spills
        // past the edge can be seen.
        glow(at(0, 0, 0.36), 0.11 * size_, fade(accent_, 0.9), 0, 2);
        drum(0, 0, 0.4, 0.44, 0.4, z, PLATE, false);
        oval(at(0, 0, z), wide(0.44), lighten(PLATE, 0.25));
        oval(at(0, 0, z), wide(0.4), tint(LEFT, 0.12));
        oval(at(0, 0, z), wide(0.27), darken(accent_, 0.88));
        ring(0, 0, 0.4, z, accent_, width_);
        ring(0, 0, 0.27, z, lighten(accent_, 0.2), width_);
        pulse_oval(at(0, 0, z), wide(0.2), fade(accent_, 0.55), 0, 2.6);
        pulse_oval(at(0, 0, z), wide(0.11), lighten(accent_, 0.5), 0, 2.6);
        pulse_ring(0, 0, 0.335, z, Whole);
        orbit(0, 0, 0.335, z, Front, 2);
        orbit(0, 0, 0.335, z, Back, 2);
        raise_to(0.6);
        if (lv >= 2) {
            Outline pairs;
            for (int i = 0; i < 6; i++) {
                // Six coils are spread 60 degrees apart and turned by 0.26, about 15 degrees. They
                // lie 0.01 above the plate and reach from just inside the dark middle to just
                // inside the rim.
                const double c = cos(i * PI / 3.0 + 0.26), s = sin(i * PI / 3.0 + 0.26);
                append(pairs, {at(0.26 * c, 0.26 * s, z + 0.01), at(0.43 * c, 0.43 * s, z + 0.01)});
            }
            coils(pairs, 0.016);
        }
        if (lv >= 3) {
            sphere(0, 0, 0.6, 0.09);
            orbit(0, 0, 0.16, 0.6, Back, -2);
            orbit(0, 0, 0.16, 0.6, Front, -2);
        }
    }

    // A fir: two tiers, lit from the left.
    void fir(double x, double y, double z, double h, const Colour& c) {
        // A tier holds where it begins and ends as shares of h, and its width as a share of r. The
        // upper tier begins at 0.42 while the lower one goes on to 0.72, so they overlap and the
        // upper has to come second.
        const double r = 0.2 * h * size_, tiers[][3] = {{0.12, 0.72, 1}, {0.42, 1, 0.72}};
        for (const auto& [foot, head, k] : tiers) {
            const auto a = at(x, y, z + foot * h), b = at(x, y, z + head * h);
            const double q = r * k;
            // A tier is a kite with its corners at the left, front, right and tip. The colours
            // follow that order, which puts the light on the left.
            shaded({xy(a.x - q, a.y), xy(a.x, a.y + 0.45 * q), xy(a.x + q, a.y), b},
                   {lighten(c, 0.1), darken(c, 0.3), darken(c, 0.62), lighten(c, 0.25)});
        }
    }

    void life_dome(int lv) {
        const double h = lv == 3 ? 0.6 : 0.58, z = 0.08;
        const double grove[][3] = {{-0.16, -0.15, 0.42}, {0.14, -0.17, 0.3}, {-0.17, 0.14, 0.34}, {0.12, 0.18, 0.24}};
        const Lot porch = {0.34, 0.27, 0.07, 0.09};
        ground(0.48);
        if (lv >= 2) mast(-0.38, -0.3, 0, 0.62, 0);
        shade_round(0, 0, 0.41, 0, 0.05);
        drum(0, 0, 0.43, 0.42, 0, z, PLATE);
        oval(at(0, 0, z), wide(0.39), LEAF);
        oval(at(0.13, 0.03, z), wide(0.15), lighten(WATER, 0.4));
        // The firs are painted twice. This full pass lies behind the glass, and the pass after the
        // dome lays them over it at half strength, so they look enclosed but keep their colour.
        // The table runs from far to near for both passes.
        for (const auto& [x, y, t] : grove) fir(x, y, z, t, SPROUT);
        pulse_ring(0, 0, 0.42, z, Back);
        dome(0, 0, 0.39, z, h);
        for (const auto& [x, y, t] : grove) fir(x, y, z, t, fade(SPROUT, 0.5));
        ribs(0, 0, 0.39, z, h, fade(lighten(accent_, 0.4), 0.45));
        pulse_ring(0, 0, 0.42, z, Front);
        block(porch, 0, 0.14, PLATE);
        lit(0, porch, 0.25, 0.75, 0, 0.1, WARM);
        blink(at(0.34, 0.27, 0.16), max(1.5, 0.02 * size_), accent_, 0, 2.4);
    }

    // An arm that builds arms.
    void cyborg(int lv) {
        const double x = -0.15, y = -0.15, q = 0.24;
        const Lot foundry = {x, y, 0.22};
        ground(0.47);
        // The plinth is 0.1 high, and the solids of this plan rest on that height, not on the
        // ground.
        box({0.42}, 0, 0.1, 0.03, false, tint(PAVE, 0.12));
        marks(0.38, 0.1, lv);
        hall(foundry, 0.1, 0.5, 0.1, 4, 4, 0.25);
        storey(foundry, 0.34, 0.45, 1, 4, 0);
        lit(0, foundry, 0.2, 0.8, 0.1, 0.27, lighten(accent_, 0.3), 0, 1.3, 0.6);
        lit(1, foundry, 0.2, 0.8, 0.1, 0.27, accent_, 1, 1.3, 0.5);
        for (int i = 0; i < 2; i++) {
            // The two chimneys mirror each other across the diagonal of the foundry roof, at
            // (-0.28, -0.1) and (-0.1, -0.28). They start at 0.5, the top of the hall.
            const double ex = -0.28 + 0.18 * i, ey = -0.1 - 0.18 * i;
            drum(ex, ey, 0.05, 0.045, 0.5, 0.72, PLATE, false);
            oval(at(ex, ey, 0.72), wide(0.045), HOLE);
            haze(at(ex, ey, 0.74), 0.04 * size_, 0.25 * size_, fade(accent_, 0.3), 0.3);
            blink(at(ex, ey, 0.76), max(1.4, 0.016 * size_), accent_, i, 2.4);
        }
        raise_to(0.78);
        if (lv >= 2) {
            drum(x + 0.04, y + 0.04, 0.13, 0.13, 0.5, 0.57, GLASSY, false);
            round_windows(x + 0.04, y + 0.04, 0.13, 0.535, 5, 0);
            drum(x + 0.04, y + 0.04, 0.14, 0.1, 0.57, 0.61, accent_);
            house({0.28, -0.22, 0.09, 0.12}, 0.1, 0.32, PLATE, 0.02, {0.18, 0.28, 2, 3});
        }
        // The bench top lies at 0.102 and its light at 0.104, just above the plinth. The limb that
        // is being built stands on it and is painted afterwards.
        poly(flat({q, q, 0.16}, 0.102), GLASSY);
        pulse(flat({q, q, 0.14}, 0.104), fade(accent_, 0.75), 0, 2, 0.5);
        if (lv >= 3) {
            mast(-0.33, -0.33, 0.5, 0.78, 0);
            pulse_ring(q, q, 0.12, 0.11, Front);
        }
        beam({q - 0.03, q + 0.03, 0.1}, {q - 0.02, q + 0.02, 0.2}, darken(PLATE, 0.3), 0.022 * size_);
        beam({q + 0.03, q - 0.03, 0.1}, {q + 0.02, q - 0.02, 0.2}, darken(PLATE, 0.5), 0.022 * size_);
        beam({q, q, 0.18}, {q, q, 0.3}, PLATE, 0.046 * size_);
        disc(at(q, q, 0.35), 0.02 * size_, lighten(PLATE, 0.3));
        drum(-0.08, 0.28, 0.08, 0.06, 0.1, 0.2, HAZARD);
        // The robot arm ends at (0.0, 0.22, 0.56), and the next call puts the moving forearm on
        // that very point. Both must change together. The empty braces mean that no head is
        // passed, unlike in turret.
        beam({-0.08, 0.28, 0.2}, {0.0, 0.22, 0.56}, HAZARD, 0.05 * size_);
        gun(at(0.0, 0.22, 0.56), 0.25 * size_, HAZARD, 0.034 * size_, 1.1, 1, lighten(accent_, 0.6), {}, -2.2);
    }

    void kepler(int lv) {
        // The centre of the dish is chosen so that its upper edge stays at 1. A radius of r *
        // size_ on the screen is 2 * r in height, so 0.18 puts the centre at 0.64 and 0.2 puts it
        // at 0.6.
        const double r = lv == 3 ? 0.2 : 0.18, z = 1 - 2 * r;
        ground(0.46);
        slope(0.38, 0.31, 0.12, 6);
        marks(0.31, 0.12, lv);
        if (lv >= 2) mast(-0.28, -0.02, 0.08, 0.74, 0);
        shade_round(0, 0, 0.18, 0.12, 0.1);
        pulse_ring(0, 0, 0.22, 0.12, Back);
        drum(0, 0, 0.2, 0.1, 0.12, 0.46, lighten(PLATE, 0.3), false);
        collar(0, 0, 0.165, 0.147, 0.24, 0.3, GLASSY);
        round_windows(0, 0, 0.157, 0.27, 6, 0);
        pulse_ring(0, 0, 0.22, 0.12, Front);
        drum(0, 0, 0.13, 0.13, 0.44, 0.5, accent_);
        beam({0, 0, 0.5}, {0, 0, 0.7}, STEEL, 0.05 * size_);
        dish(at(0, 0, z), r * size_, darken(mix(PLATE, accent_, 0.35), 0.2), mix(PLATE, accent_, 0.5), 1.3 * width_, 0.5, -0.7);
        glow(at(0, 0, z), 0.055 * size_, lighten(accent_, 0.5), 0, 2);
        disc(at(0, 0, z), 0.024 * size_, WHITE);
        raise_to(1.0);
        if (lv >= 3) {
            block({0.27, 0.2, 0.07}, 0.08, 0.2, PLATE);
            dish(at(0.27, 0.2, 0.32), 0.075 * size_, darken(mix(PLATE, accent_, 0.3), 0.15), accent_, width_, 1, 0.4);
        }
    }

    void heap(double cx, double cy, double r, double h, const Colour& ore) {
        shade_round(cx, cy, r, 0.05, 0.05);
        // The cone and its ore cover describe one shape: the tip is at 0.05 + h for frustum, while
        // ore_cap gets h alone. A heap rests on the 0.05 of a yard.
        frustum(cx, cy, r, 0, 0.05, 0.05 + h, false, false);
        ore_cap(cx, cy, r, 0.05, h, 0.78, ore);
    }

    // A small derrick on three legs whose feet are set relative to cx and cy. top is the hub of
    // the wheel and not the highest point: the wheel adds 0.06 * size_, which is 0.12 in height,
    // and the caller has to allow for that.
    void rig(double cx, double cy, double top) {
        const double w = max(1.2, 0.022 * size_);
        const auto steel = lighten(STEEL, 0.2);
        const Spot head = {cx, cy, top};
        const Spot a = {cx - 0.13, cy + 0.05, 0.05}, b = {cx + 0.05, cy - 0.13, 0.05}, c = {cx + 0.13, cy + 0.1, 0.05};
        beam(b, head, darken(steel, 0.3), w);
        lattice(a, head, c, head, 3, darken(steel, 0.25), 0.5 * w);
        beam(a, head, steel, w);
        beam(c, head, darken(steel, 0.1), w);
        wheel(at(cx, cy, top), 0.06 * size_, accent_, max(1.2, 0.016 * size_), 3);
    }

    // A belt on legs that carries ore from a to b.
    void conveyor(const Spot& a, const Spot& b, const Colour& ore) {
        Outline load;
        // Two legs stand at 35 and 80 percent of the way. Their height is taken from the line
        // between a and b, so they meet the belt however steep it is.
        for (double k : {0.35, 0.8}) {
            const double x = a.x + (b.x - a.x) * k, y = a.y + (b.y - a.y) * k, z = a.z + (b.z - a.z) * k;
            beam({x, y, 0.05}, {x, y, z}, darken(STEEL, 0.3), thin(0.014));
        }
        beam(a, b, darken(STEEL, 0.45), 0.046 * size_);
        beam(a, b, lighten(STEEL, 0.15), 0.034 * size_);
        // Six lumps of ore lie on the belt, each covering 0.6 of its sixth. The first runs from
        // 2.5 to 12.5 percent of the way, and the gaps between them let the flicker look like
        // movement.
        for (int i = 0; i < 6; i++) append(load, {between(a, b, (i + 0.15) / 6.0), between(a, b, (i + 0.75) / 6.0)});
        flicker(load, ore, 0.022 * size_, 0, 1.8);
    }

    // One yard serves several metals. kind picks the landmark: 0 an open pit, 1 a chimney, 2 a
    // second derrick, 3 a tank with belts. ore colours the heaps and the load on the conveyor,
    // apart from the accent.
    void metal_mine(int lv, int kind, uint32_t ore) {
        const double top = kind == 0 ? 0.95 : kind == 1 ? 0.9 : 0.8, k = lv >= 2 ? 1.15 : 1, roof = lv >= 3 ? 0.4 : 0.28;
        const auto c = hex(ore);
        const Lot office = {0.3, 0.17, 0.09, 0.13};
        yard(lv);
        if (kind == 0) {
            // The pit goes down in steps of 0.02, from the paving at 0.05 to -0.01. Each oval is
            // smaller and a little nearer to the viewer than the last, so more of the far wall
            // shows.
            oval(at(-0.09, -0.09, 0.05), wide(0.33), tint(STEEL, 0.15));
            oval(at(-0.08, -0.08, 0.03), wide(0.28), tint(LEFT, 0.15));
            oval(at(-0.07, -0.07, 0.01), wide(0.21), tint(RIGHT, 0.12));
            oval(at(-0.06, -0.06, -0.01), wide(0.14), HOLE);
            ring(-0.09, -0.09, 0.33, 0.05, accent_, 1.3 * width_);
        }
        if (kind == 1) {
            shade_round(-0.26, -0.26, 0.1, 0.05, 0.06);
            drum(-0.26, -0.26, 0.12, 0.075, 0.05, 0.86, mix(PLATE, accent_, 0.3), false);
            collar(-0.26, -0.26, 0.085, 0.08, 0.68, 0.78, hex(0xc8523a));
            oval(at(-0.26, -0.26, 0.86), wide(0.075), HOLE);
            haze(at(-0.26, -0.26, 0.88), 0.06 * size_, 0.32 * size_, fade(WHITE, 0.28), 0.25);
        }
        if (kind == 3) {
            tank(0.2, -0.24, 0.15, 0.05, 0.42, 0.15, PLATE, accent_);
            belt(0.2, -0.24, 0.15, 0.28, 0);
            belt(0.2, -0.24, 0.15, 0.14, 1);
        }
        if (kind == 2) rig(0.19, -0.25, 0.62);
        // The 0.12 taken off is the height of the wheel above its hub, so the derrick ends exactly
        // at top, the value given to raise_to.
        rig(kind == 1 ? 0.1 : kind == 0 ? -0.1 : -0.15, kind == 1 ? -0.16 : kind == 0 ? -0.1 : -0.13, top - 0.12);
        raise_to(top);
        // Heaps get 15 percent bigger from level 2. The conveyor is painted between them: it rises
        // from behind the first heap and the later ones lie in front of it.
        heap(-0.3, 0.1, 0.1 * k, 0.18 * k, c);
        if (lv >= 2) conveyor({-0.16, 0.06, 0.07}, {0.24, 0.12, 0.36}, c);
        heap(-0.13, 0.23, 0.13 * k, 0.25 * k, c);
        if (lv >= 2) heap(-0.3, 0.32, 0.08, 0.14, c);
        heap(0.05, 0.33, 0.08 * k, 0.14 * k, c);
        shade({0.3, 0.17, 0.1, 0.14}, 0.05, 0.02);
        hut(office, roof, 0.5, {0.16, 0.25, 2, 0});
        lit(1, office, 0.1, 0.42, 0.05, 0.145, WARM);
        // The upper windows reach 0.36 and need the level 3 roof at 0.4; the roof of lower levels
        // is at 0.28. The same test has to guard both.
        if (lv >= 3) {
            storey(office, 0.26, 0.36, 1, 2, 2);
            mast(0.32, 0.1, roof, 0.72, kind);
        }
    }

    void smelter(int lv) {
        const Lot works = {0, 0.02, 0.36, 0.29};
        Outline sky;
        plot(lv);
        hall(works, 0, 0.36, 0.07, 6, 5, 0.12);
        storey(works, 0.24, 0.33, 1, 6, 0);
        // The furnace mouth is three fields inside one another, dark, hot and molten, each
        // narrower and lower than the one before. They are painted from the outside in.
        field(0, works, 0.1, 0.52, 0, 0.22, GLASSY);
        lit(0, works, 0.13, 0.49, 0, 0.19, HOT, 0, 2);
        lit(0, works, 0.18, 0.44, 0, 0.13, MOLTEN, 0.6, 2);
        // The glow on the ground sits below the middle of the mouth. That is at 0.31 of the wall,
        // and -0.36 + 0.72 * 0.31 is about -0.14.
        spill(-0.14, works.y1(), 0.13, 0, 0.13, HOT);
        for (int i = 0; i < 4; i++) append(sky, {at(-0.24 + 0.13 * i, 0.06, 0.37), at(-0.24 + 0.13 * i, 0.23, 0.37)});
        strokes(sky, tint(STEEL, 0.15), 0.05 * size_);
        flicker(sky, fade(HOT, 0.85), 0.022 * size_, 0, 1.6);
        for (int i = 0; i < 2; i++) {
            const double cx = -0.2 + 0.23 * i, cy = -0.13;
            // The duct joins the chimneys and is painted in the second round, after the first
            // chimney and before the second, which then covers its end. Its ends repeat the two
            // values of cx.
            if (i == 1 && lv >= 2) beam({-0.2, cy, 0.62}, {0.03, cy, 0.62}, lighten(STEEL, 0.1), 0.045 * size_);
            shade_round(cx, cy, 0.08, 0.36, 0.08);
            drum(cx, cy, 0.085, 0.06, 0.36, 0.98, tint(STEEL, 0.1), false);
            collar(cx, cy, 0.07, 0.066, 0.76, 0.84, accent_);
            oval(at(cx, cy, 0.98), wide(0.06), HOLE);
            pulse_oval(at(cx, cy, 0.98), wide(0.04), fade(HOT, 0.8), i, 2);
            haze(at(cx, cy, 1.0), 0.055 * size_, 0.36 * size_, fade(hex(0xd8b8a0), 0.32), 0.22);
        }
        raise_to(1.0);
        if (lv >= 3) mast(0.28, -0.18, 0.36, 0.9, 0);
        tank(0.31, 0.29, 0.11, 0, 0.4, 0.1, PLATE, accent_);
        if (lv >= 2) tank(0.11, 0.37, 0.09, 0, 0.27, 0.08, PLATE, accent_);
    }

    // Culture columns under glass, each its own colour.
    void bio_lab(int lv) {
        // A row is the place, height and colour of one column, sorted from far to near. The
        // columns rise from 0.2 and have to stay under the glass, whose top is at 0.52.
        const struct { double x, y, height; uint32_t colour; } columns[] = {
            {-0.1, -0.1, 0.22, 0xff8fc8}, {0.13, -0.07, 0.17, 0xffc860}, {-0.07, 0.13, 0.17, 0x6fe8d8}, {0.1, 0.1, 0.12, 0xc8f060}};
        const auto white = lighten(PLATE, 0.25);
        plot(lv);
        shade({0.34}, 0, 0.06);
        box({0.35}, 0, 0.2, 0.04, false, white);
        lip({0.31}, 0.2, 0.9);
        storey({0.33}, 0.05, 0.15, 1, 6, 0);
        oval(at(0, 0, 0.2), wide(0.28), darken(accent_, 0.75));
        for (const auto& [x, y, h, c] : columns) drum(x, y, 0.06, 0.06, 0.2, 0.2 + h, hex(c));
        dome(0, 0, 0.28, 0.2, 0.32);
        // The light in the columns is laid over the dome after it is painted, with an opacity of
        // 0.7, so the colours stay clear behind the glass. 9 * x gives columns different phases.
        for (const auto& [x, y, h, c] : columns) flicker({at(x, y, 0.2), at(x, y, 0.2 + h)}, hex(c, 0.7), 0.055 * size_, 9 * x, 1.2);
        ribs(0, 0, 0.28, 0.2, 0.32, fade(lighten(accent_, 0.4), 0.45));
        if (lv >= 2) house({0.33, 0.15, 0.09, 0.14}, 0, 0.18, white, 0.03, {0.06, 0.14, 2, 1});
        if (lv >= 3) mast(0.33, 0.08, 0.18, 0.78, 0);
    }

    // A shaft with a car that never comes back down empty.
    void elevator(int lv) {
        // The shaft grows by 0.2 a level and the mast with it, so the mast rises 0.14 above the
        // top at any level: 1.06 and 1.2, 1.26 and 1.4, 1.46 and 1.6.
        const double top = 0.86 + 0.2 * lv;
        const auto white = lighten(PLATE, 0.3);
        const Lot station = {0.16}, shaft = {0.085};
        // There is one ring for each level, at heights 0.5, 0.7 and 0.9. The function draws a part
        // of all of them, so the far halves can go before the shaft and the near halves after it.
        auto rings = [&](double from, double to) {
            for (int i = 0; i < lv; i++) arc(at(0, 0, 0.5 + 0.2 * i), wide(0.21), from, to, accent_, 1.6 * width_);
        };
        Outline rail;
        ground(0.48);
        slope(0.39, 0.3, 0.14, 6);
        marks(0.3, 0.14, lv);
        shade({0.14}, 0.14, 0.14);
        block(station, 0.14, 0.34, white);
        lit(0, station, 0.2, 0.8, 0.14, 0.28, lighten(accent_, 0.4));
        lit(1, station, 0.2, 0.8, 0.14, 0.28, accent_);
        rings(PI, TAU);
        box(shaft, 0.34, top, 0.02, false);
        // The rail is a row of dashes 0.03 long with equal gaps, stopping near the top of the
        // shaft. At level 1 the limit is 1.03, which gives eleven dashes, the last from 0.98 to
        // 1.01.
        for (int i = 0; 0.38 + 0.06 * i < top - 0.03; i++)
            append(rail, {on_face(0, {0.078}, 0.5, 0.38 + 0.06 * i), on_face(0, {0.078}, 0.5, 0.41 + 0.06 * i)});
        flicker(rail, lighten(accent_, 0.4), 0.028 * size_, 0, 2.4);
        // The near edge of the shaft leans in by the 0.02 given to its box, from 0.085 at the foot
        // to 0.065 at the top, and this line follows it.
        stroke({at(0.085, 0.085, 0.34), at(0.065, 0.065, top)}, accent_, width_);
        rings(0, PI);
        block(shaft, top - 0.05, top, white);
        mast(0, 0, top, 1 + 0.2 * lv, 0);
    }

    // Merlons along the two front edges of a roof.
    void merlons(const Lot& lot, double z, double n, const Colour& c) {
        // Spreads n centres evenly between -half and half. For n 5 and half 0.32 they are -0.256,
        // -0.128, 0, 0.128 and 0.256. A merlon takes half of its share, 0.064 of 0.128, and the
        // other half is the gap.
        auto place = [&](int i, double half) { return (-1 + 2 * (i + 0.5) / n) * half; };
        for (int i = 0; i < n; i++) block({lot.x1() - 0.02, lot.y + place(i, lot.hy), 0.02, 0.5 * lot.hy / n}, z, z + 0.045, c);
        for (int i = 0; i < n; i++) block({lot.x + place(i, lot.hx), lot.y1() - 0.02, 0.5 * lot.hx / n, 0.02}, z, z + 0.045, c);
    }

    void bastion(double x, double y) {
        shade_round(x, y, 0.13, 0, 0.05);
        drum(x, y, 0.14, 0.115, 0, 0.4, tint(STEEL, 0.12), false);
        round_windows(x, y, 0.125, 0.3, 3, 9 * x);
        // The tower widens from 0.115 to 0.15 to carry the upper drum, so the radii of these two
        // drums and of the ring go together.
        drum(x, y, 0.115, 0.15, 0.4, 0.46, tint(STEEL, 0.12), false);
        drum(x, y, 0.15, 0.15, 0.46, 0.52, tint(PLATE, 0.2));
        oval(at(x, y, 0.52), wide(0.12), tint(LEFT, 0.15));
        ring(x, y, 0.15, 0.47, accent_, 1.2 * width_, Front);
    }

    void fortress(int lv) {
        const Lot walls = {0.36};
        ground(0.48);
        marks(0.45, 0, lv);
        shade(walls, 0, 0.06);
        box(walls, 0, 0.36, 0.04, false, tint(TOP, 0.15));
        // The walls lean in by 0.04, so the roof is a lot smaller by that amount. The merlons use
        // the same smaller lot and stand on the edge of the roof, not outside it.
        sunk(walls.shrunk(0.04), 0.36, tint(TOP, 0.2));
        seams(walls.shrunk(0.012), 0.02, 0.3, 7, 7);
        if (lv >= 2) {
            shade({-0.02, -0.02, 0.18}, 0.36, 0.08);
            box({-0.02, -0.02, 0.2}, 0.36, 0.52, 0.04, true, tint(TOP, 0.3));
            storey({-0.02, -0.02, 0.18}, 0.4, 0.48, 1, 4, 2);
        }
        if (lv >= 3) mast(-0.02, -0.02, 0.52, 1.0, 0);
        merlons(walls.shrunk(0.04), 0.35, 5, tint(STEEL, 0.1));
        field(0, walls, 0.5, 0.82, 0, 0.25, HOLE);
        lit(0, walls, 0.55, 0.77, 0, 0.21, HOT, 0, 1.6);
        // The glow lies in front of the gate: its middle is at 0.66 of the wall, and -0.36 + 0.72
        // * 0.66 is 0.115.
        spill(0.115, walls.hy, 0.08, 0, 0.1, HOT);
        // The round towers stand at the left and right corners of the front and come last, because
        // they overlap the walls and the merlons.
        bastion(-0.29, 0.29);
        bastion(0.29, -0.29);
    }

    // A long bright room with a tree in the yard, and a bell for those who are late.
    void school(int lv) {
        const auto white = lighten(PLATE, 0.3);
        const Lot room = {-0.06, -0.16, 0.32, 0.16};
        ground(0.47);
        paved_floor(0.41, 0.04, lv);
        if (lv >= 3) mast(-0.34, -0.34, 0.04, 0.92, 0);
        house(room, 0.04, 0.34, white, 0.08, {0.14, 0.27, 6, 0});
        // Shrinking by a negative amount makes the lot larger, so the coloured roof sticks out
        // 0.02 beyond the walls all round.
        box(room.shrunk(-0.02), 0.34, 0.39, 0.02, true, accent_);
        lit(0, room, 0.42, 0.58, 0.04, 0.2, WARM);
        spill(-0.06, 0.0, 0.06, 0.04, 0.1, WARM);
        if (lv >= 2) house({0.3, 0.16, 0.09, 0.18}, 0.04, 0.26, white, 0.04, {0.12, 0.21, 3, 2});
        oval(at(-0.14, 0.24, 0.04), wide(0.14), LEAF);
        tree(-0.2, 0.2, 0.04, 0.11, SPROUT);
        tree(-0.06, 0.28, 0.04, 0.08, SPROUT);
    }

    // Shelves in rings under one lamp.
    void reading_room(int lv) {
        const Lot porch = {0.36, 0.14, 0.07, 0.12};
        ground(0.46);
        arcs(0.44, 0, lv);
        if (lv >= 3) mast(-0.33, -0.33, 0, 0.92, 0);
        shade_round(0, 0, 0.32, 0, 0.09);
        drum(0, 0, 0.34, 0.33, 0, 0.26, PLATE);
        collar(0, 0, 0.338, 0.334, 0.08, 0.19, GLASSY);
        round_windows(0, 0, 0.338, 0.135, 9, 0);
        pool(0, 0, 0.26, 0.28, WARM, 1.6);
        // Two low drums stand on the floor at 0.26, the smaller on top of the larger, with the
        // lamp above them. The whole room has to be painted before the dome, which closes over it.
        drum(0, 0, 0.2, 0.2, 0.26, 0.34, darken(accent_, 0.45));
        drum(0, 0, 0.11, 0.11, 0.34, 0.42, darken(accent_, 0.25));
        disc(at(0, 0, 0.5), 0.028 * size_, lighten(WARM, 0.4));
        dome(0, 0, 0.29, 0.26, 0.36);
        ribs(0, 0, 0.29, 0.26, 0.36, fade(lighten(accent_, 0.4), 0.5));
        if (lv >= 2) {
            shade(porch, 0, 0.03);
            block(porch, 0, 0.18, PLATE);
            lit(0, porch, 0.25, 0.75, 0, 0.12, WARM);
        }
    }

    // Steps on all sides, columns, and a roof that everybody can see.
    void council_hall(int lv) {
        const auto stone = lighten(PLATE, 0.25);
        Outline columns;
        ground(0.47);
        arcs(0.46, 0, lv);
        shade_round(0, 0, 0.36, 0, 0.08);
        drum(0, 0, 0.42, 0.42, 0, 0.05, darken(stone, 0.2));
        drum(0, 0, 0.37, 0.37, 0.05, 0.1, darken(stone, 0.1));
        drum(0, 0, 0.22, 0.22, 0.1, 0.4, GLASSY, false);
        round_windows(0, 0, 0.22, 0.24, 7, 0);
        for (int i = 0; i <= 8; ++i) {
            const double a = PI * (0.25 + 0.125 * i) - PI / 2, x = 0.3 * cos(a + PI / 4), y = 0.3 * sin(a + PI / 4);
            append(columns, {at(x, y, 0.1), at(x, y, 0.42)});
        }
        // The columns run from the upper step at 0.1 to the underside of the roof slab at 0.42. A
        // wide dark stroke under a narrow light one makes them look round, and the slab painted
        // next covers their upper ends.
        strokes(columns, darken(stone, 0.25), 0.05 * size_);
        strokes(columns, stone, 0.028 * size_);
        drum(0, 0, 0.34, 0.34, 0.42, 0.48, stone);
        ring(0, 0, 0.34, 0.48, accent_, 1.4 * width_, Front);
        if (lv >= 2) drum(0, 0, 0.24, 0.24, 0.48, 0.55, stone);
        // The cupola sits on whatever is highest: the slab at 0.48, or the extra drum at 0.55 from
        // level 2. The mast of level 3 starts at 0.77, which is 0.55 + 0.22.
        shell(0, 0, 0.22, lv >= 2 ? 0.55 : 0.48, 0.22, accent_);
        if (lv >= 3) mast(0, 0, 0.77, 1.1, 0);
    }
};

// Ties an id to its accent colour and drawing function. draw is an ordinary function pointer,
// which keeps the tables constant and free of any Builder; the templates below turn methods into
// that form.
struct Plan {
    const char* id;
    uint32_t accent;
    void (*draw)(Builder& builder, int level);
};

// Wraps a Builder method in a plain function with the signature that Plan needs. The method is a
// template argument, so nothing has to be stored or captured for the call.
template <void (Builder::*draw)(int)>
void plain(Builder& builder, int level) {
    (builder.*draw)(level);
}
// Does the same for metal_mine, which needs two more values. They become part of the type, so each
// pair of kind and ore is a function of its own.
template <int kind, uint32_t ore>
void metal(Builder& builder, int level) {
    builder.metal_mine(level, kind, ore);
}

// ids() returns these entries in this order. Several ids share a drawing and differ in accent,
// such as water_recycler and fuel_separator. For the metals the second number is the colour of the
// ore and may differ from the accent.
constexpr Plan PLANS[] = {
    {"command_center", 0x58d0ff, plain<&Builder::command>},
    {"colony_settlement", 0xffc27a, plain<&Builder::settlement>},
    {"habitat_module", 0xff9f7a, plain<&Builder::habitat>},
    {"mine", 0xe8b06a, plain<&Builder::mine>},
    {"deep_core_drill", 0xff7a4a, plain<&Builder::deep_drill>},
    {"water_intake", 0x4aa8ff, plain<&Builder::water_intake>},
    {"gas_siphon", 0x3ee6c4, plain<&Builder::gas_siphon>},
    {"he3_extractor", 0x7a97ff, plain<&Builder::he3_extractor>},
    {"exotic_probe", 0xd87dff, plain<&Builder::exotic>},
    {"hydroponics", 0x8be05a, plain<&Builder::hydroponics>},
    {"water_recycler", 0x4fd8e8, plain<&Builder::recycler>},
    {"fuel_separator", 0xd8e04f, plain<&Builder::recycler>},
    {"atmo_processor", 0xa8d8ff, plain<&Builder::atmo>},
    {"med_bay", 0xff6f8a, plain<&Builder::med>},
    {"landing_pad", 0x6fb6ff, plain<&Builder::pad>},
    {"depot", 0xf0b45c, plain<&Builder::depot>},
    {"transport_hub", 0x3d8eff, plain<&Builder::hub>},
    {"research_complex", 0xb9a2ff, plain<&Builder::research>},
    {"quanta_synth", 0x5fe0ff, plain<&Builder::research>},
    {"observatory", 0x8f9bff, plain<&Builder::observatory>},
    {"turret", 0xff5c7a, plain<&Builder::turret>},
    {"shield_gen", 0x58e0ff, plain<&Builder::shield>},
    {"bunker", 0xff8a5c, plain<&Builder::bunker>},
    {"power_solar", 0xffd27a, plain<&Builder::solar>},
    {"power_geothermal", 0xff8a3c, plain<&Builder::geothermal>},
    {"power_he3", 0x5f7dff, plain<&Builder::power_he3>},
    {"power_fusion", 0xff6fd8, plain<&Builder::fusion>},
    {"plasma_condenser", 0x9d6bff, plain<&Builder::plasma>},
    {"life_dome", 0x3ee69a, plain<&Builder::life_dome>},
    {"cyborg_foundry", 0xc77dff, plain<&Builder::cyborg>},
    {"kepler_scope", 0x7fb8ff, plain<&Builder::kepler>},
    {"titanium_mine", 0xb8c8e0, metal<2, 0xc4cbd6>},
    {"tungsten_mine", 0x93a4c8, metal<1, 0x8d96a8>},
    {"neodymium_mine", 0xb48cff, metal<3, 0xb48cff>},
    {"iridium_mine", 0xf4e2a0, metal<0, 0xe8e2c8>},
    {"gem_mine", 0x3ee8a0, metal<2, 0x3ee8a0>},
    {"alloy_smelter", 0xff7a3c, plain<&Builder::smelter>},
    {"bio_lab", 0xa8e86a, plain<&Builder::bio_lab>},
    {"space_elevator", 0x7fe6ff, plain<&Builder::elevator>},
    {"fortress", 0xff6a5c, plain<&Builder::fortress>},
    {"carbon_quarry", 0x9aa7b4, metal<0, 0x3a3d44>},
    {"xenon_trap", 0x7fd8c8, plain<&Builder::he3_extractor>},
    {"school", 0xffd9a0, plain<&Builder::school>},
    {"reading_room", 0xe6c98f, plain<&Builder::reading_room>},
    {"council_hall", 0xffb38a, plain<&Builder::council_hall>},
};

// Modules on the deck of the mothership are built from the same plans, in the colours of their zones.
constexpr Plan DECK_PLANS[] = {
    {"helm_loft", 0xb9a2ff, plain<&Builder::observatory>},
    {"signal_mast", 0xb9a2ff, plain<&Builder::kepler>},
    {"pilot_house", 0xb9a2ff, plain<&Builder::hub>},
    {"deck_reactor", 0xffd166, plain<&Builder::power_he3>},
    {"sun_skin", 0xffd166, plain<&Builder::solar>},
    {"plasma_trap", 0xffd166, plain<&Builder::plasma>},
    {"vessa_workshop", 0xf0b45c, plain<&Builder::smelter>},
    {"reconstructor", 0xf0b45c, plain<&Builder::cyborg>},
    {"rig_shop", 0xf0b45c, plain<&Builder::recycler>},
    {"point_guns", 0xff6f7d, plain<&Builder::turret>},
    {"vessa_shield", 0xff6f7d, plain<&Builder::shield>},
    {"shield_core", 0xff6f7d, plain<&Builder::fortress>},
    {"vessa_water", 0x5fe08a, plain<&Builder::recycler>},
    {"vessa_greenhouse", 0x5fe08a, plain<&Builder::hydroponics>},
    {"infirmary", 0x5fe08a, plain<&Builder::med>},
    {"berths", 0xffb38a, plain<&Builder::habitat>},
    {"commons", 0xffb38a, plain<&Builder::settlement>},
    {"long_house", 0xffb38a, plain<&Builder::council_hall>},
    {"hangar_bay", 0x58d0ff, plain<&Builder::pad>},
    {"vessa_drydock", 0x58d0ff, plain<&Builder::elevator>},
    {"launch_rail", 0x58d0ff, plain<&Builder::exotic>},
    {"print_hall", 0xf2f0e6, plain<&Builder::atmo>},
    {"tool_library", 0xf2f0e6, plain<&Builder::reading_room>},
    {"second_gang", 0xf2f0e6, plain<&Builder::school>},
    {"hold", 0xc8a06a, plain<&Builder::depot>},
    {"strongroom", 0xc8a06a, plain<&Builder::bunker>},
    {"ore_scoop", 0xc8a06a, plain<&Builder::deep_drill>},
    {"quiet_room", 0x7f9bff, plain<&Builder::life_dome>},
    {"lab_core", 0x7f9bff, plain<&Builder::research>},
    {"biovat", 0x7f9bff, plain<&Builder::bio_lab>},
};
// Stands in for an id that neither table knows, so a lookup has a plan to return and an unknown
// building still appears as a box with a mast.
constexpr Plan OTHER = {"", 0x58d0ff, plain<&Builder::plain_box>};

// Searches the colony table first and the deck table second, so a colony plan wins if an id stands
// in both. It never fails: an unknown id gives OTHER. The reference points into constant tables
// and stays valid while the program runs.
const Plan& plan_of(const Text& id) {
    auto has_id = [&](const Plan& plan) { return id == plan.id; };
    if (const Plan* found = std::find_if(std::begin(PLANS), std::end(PLANS), has_id); found != std::end(PLANS)) return *found;
    const Plan* module = std::find_if(std::begin(DECK_PLANS), std::end(DECK_PLANS), has_id);
    return module == std::end(DECK_PLANS) ? OTHER : *module;
}

}


// Lists the colony buildings alone. The ids of the deck modules are left out, although accent and
// draw accept them.
List BuildingPlans::ids() {
    List ids;
    for (const Plan& plan : PLANS) ids.append(plan.id);
    return ids;
}

// An unknown id gets the accent of the fallback plan and no error, so the result cannot tell a
// caller whether an id exists.
Colour BuildingPlans::accent(const Text& id) { return Colour::hex(plan_of(id).accent); }

// A new Builder for each call keeps one drawing from leaving anything behind for the next. The
// accent goes in at construction because the plans read it as accent_ while they paint. level is
// passed on unchanged, and some plans test it for exactly 1 or 3, so callers should stay within 1
// to 3.
BuildingShape BuildingPlans::draw(const Text& id, int level, double size) {
    const Plan& plan = plan_of(id);
    Builder builder(size, Colour::hex(plan.accent));
    plan.draw(builder, level);
    return builder.finish();
}
