#include "rules/galaxy/GalaxyShape.h"

#include "base/numbers.h"
#include "base/steady.h"

#include <map>

namespace {

constexpr double R = GalaxyShape::RADIUS;

// What a shape is dealt with: its own settings, the generator, and how far points may stray this time.
struct Deal {
    const GalaxyShape& shape;
    Random& rng;
    double widening;

    double scatter() const { return shape.scatter * R * widening; }
    double normal(double deviation) const { return rng.normal(0, deviation); }
    MapPoint cloud(double deviation) const { return {normal(deviation), normal(deviation)}; }
    MapPoint direction() const { return MapPoint::from_angle(TAU * rng.real()); }

    // Evenly over the area of a disc.
    MapPoint disc(double radius) const {
        MapPoint towards = direction();
        return towards * (radius * std::sqrt(rng.real()));
    }
};

MapPoint on_spiral(const Deal& d, double arms, double inner, double start) {
    double radius = inner + (R - inner) * std::sqrt(d.rng.real());
    int64_t arm = d.rng.whole(0, std::max<int64_t>(to_whole(arms), 1) - 1);
    double wound = d.shape.handedness * steady::ln(radius / inner) / d.shape.pitch;
    return MapPoint::from_angle(start + TAU * double(arm) / arms + wound) * radius;
}

MapPoint spiral(const Deal& d) {
    MapPoint arm = on_spiral(d, d.shape.arms, 0.09 * R, 0).turned(d.shape.turn);
    return arm + d.cloud(d.scatter() / 2);
}

MapPoint barred(const Deal& d) {
    double bar = d.shape.bar_len * R;
    if (d.rng.chance(d.shape.bar_frac)) {
        double along = d.rng.real(-bar, bar);
        return MapPoint{along, d.normal(0.03 * R * d.widening)}.turned(d.shape.turn);
    }
    double end = d.rng.chance(0.5) ? 0 : PI;
    MapPoint arm = on_spiral(d, 1, bar, end).turned(d.shape.turn);
    return arm + d.cloud(d.scatter() / 2);
}

MapPoint ring(const Deal& d) {
    MapPoint towards = d.direction();
    return towards * (d.shape.ring_r * R + d.normal(d.shape.ring_w * R * d.widening));
}

MapPoint cartwheel(const Deal& d) {
    double width = d.shape.ring_w * R * d.widening, outer = d.shape.ring_r * R, inner = d.shape.inner_r * R;
    double part = d.rng.real();
    if (part < 0.74) {
        MapPoint towards = d.direction();
        return towards * (part < 0.46 ? outer + d.normal(width) : inner + d.normal(0.8 * width));
    }
    double spoke = TAU * (0.25 * double(d.rng.whole(0, 3)) + 0.06) + d.shape.turn;
    MapPoint at = MapPoint::from_angle(spoke) * d.rng.real(inner, outer);
    return at + d.cloud(0.025 * R * d.widening);
}

MapPoint polar_ring(const Deal& d) {
    MapPoint at = d.direction() * (d.shape.ring_r * R);
    at.x *= d.shape.ring_flat;
    return (at + d.cloud(d.shape.ring_w * R * d.widening)).turned(d.shape.turn);
}

const GalaxyShape::Clump& weighted_clump(const Deal& d) {
    double total = 0, sum = 0;
    for (const auto& clump : d.shape.clumps) total += clump.weight;

    double point = total * d.rng.real();
    for (const auto& clump : d.shape.clumps) {
        sum += clump.weight;
        if (sum >= point) return clump;
    }
    return d.shape.clumps.front();
}

MapPoint irregular(const Deal& d) {
    if (d.rng.chance(0.12)) return d.disc(0.95 * R);

    const auto& clump = weighted_clump(d);
    return clump.centre + d.cloud(clump.spread * d.widening);
}

// Two hearts, a bridge between them and a tail behind each.
MapPoint colliding(const Deal& d) {
    constexpr MapPoint ONE{-0.46 * R, -0.2 * R}, OTHER{0.42 * R, 0.22 * R};
    double wide = R * d.widening, turn = 0.35 * d.shape.turn, part = d.rng.real();
    if (part < 0.54) {
        double along = d.normal((part < 0.27 ? 0.14 : 0.13) * wide);
        return ((part < 0.27 ? ONE : OTHER) + MapPoint{along, d.normal(0.09 * wide)}).turned(turn);
    }
    if (part < 0.84) {
        double t = d.rng.real();
        MapPoint bridge = ONE + (OTHER - ONE) * t + MapPoint{0, -0.12 * R * steady::sin(PI * t)};
        return (bridge + d.cloud(0.045 * wide)).turned(turn);
    }
    double side = d.rng.chance(0.5) ? 1 : -1, far = d.rng.real(0.2, 1);
    MapPoint away = (ONE - OTHER) * (side / (ONE - OTHER).length());
    MapPoint tail = (side > 0 ? ONE : OTHER) + away.turned(0.9 * side * far) * (0.6 * R * far);
    return (tail + d.cloud(0.05 * wide)).turned(turn);
}

MapPoint ball(const Deal& d) { return d.cloud(d.scatter() / 2); }

MapPoint core(const Deal& d) {
    if (d.shape.kind != "polar_ring") return d.cloud(0.1 * R * d.widening).turned(d.shape.turn);

    MapPoint disc = d.disc(0.6 * R * d.widening);
    disc.y *= 0.2;
    return (disc + d.cloud(0.015 * R)).turned(d.shape.turn + PI / 2);
}

MapPoint outline(const Deal& d) {
    static const std::map<Text, MapPoint (*)(const Deal&)> RULES{
        {"spiral", spiral},         {"barred", barred},       {"ring", ring},          {"cartwheel", cartwheel},
        {"polar_ring", polar_ring}, {"irregular", irregular}, {"colliding", colliding}};
    auto rule = RULES.find(d.shape.kind);
    return rule == RULES.end() ? ball(d) : rule->second(d);
}

double tangent(double degrees) {
    double angle = degrees * PI / 180;
    return steady::sin(angle) / steady::cos(angle);
}

}


double MapPoint::length() const { return std::sqrt(x * x + y * y); }

MapPoint MapPoint::turned(double angle) const {
    double c = steady::cos(angle), s = steady::sin(angle);
    return {x * c - y * s, x * s + y * c};
}

MapPoint MapPoint::from_angle(double angle) { return {steady::cos(angle), steady::sin(angle)}; }


// A shape that lacks a setting of its kind still gives a galaxy.
GalaxyShape::GalaxyShape(const Record& definition, Random& rng)
    : kind(definition.text("kind", "spiral")),
      scatter(definition.real("scatter", 0.06)),
      core_density(definition.real("core_density")),
      arms(std::max(definition.real("arms", 2), 1.0)),
      pitch(tangent(clamp(definition.real("pitch_deg", 20), 1.0, 89.0))),
      bar_len(clamp(definition.real("bar_len", 0.35), 0.02, 0.98)),
      bar_frac(definition.real("bar_frac", 0.3)),
      ring_r(definition.real("ring_r", 0.75)),
      ring_w(definition.real("ring_w", 0.08)),
      inner_r(definition.real("inner_r", 0.36)),
      ring_flat(definition.real("ring_flat", 0.4)) {
    turn = TAU * rng.real();
    handedness = rng.chance(0.5) ? 1 : -1;
    if (kind != "irregular") return;

    Deal deal{*this, rng, 1};
    for (int64_t left = std::max<int64_t>(definition.whole("clumps", 5), 1); left > 0; --left) {
        MapPoint centre = deal.disc(R) * 0.75;
        double spread = R * rng.real(0.08, 0.17), weight = rng.real(0.5, 1.5);
        clumps.push_back({centre, spread, weight});
    }
}

MapPoint GalaxyShape::deal(Random& rng, double widening) const {
    Deal deal{*this, rng, widening};
    return CENTRE + (rng.chance(core_density) ? core(deal) : outline(deal));
}
