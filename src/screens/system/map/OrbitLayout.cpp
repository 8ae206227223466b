/*
 * Turns real distances from the star into orbit radii on the map. The first pass measures how far
 * the bodies reach, sorts them outwards and places them by the logarithm of distance, pushed apart
 * where they would crowd. The second, spread(), evens out the view; it takes the radii of the
 * first as input, so it belongs after it and changes the result again if repeated. Both end by
 * giving moons the radius of their host and rebuilding the anchors, from which at() interpolates
 * other distances.
 */
#include "screens/system/map/OrbitLayout.h"

#include "base/numbers.h"

#include <algorithm>

namespace {

constexpr double INNER = 64, GAP = 11.5, LEAST_GAP = 644;
constexpr double MEASURED_ZOOM = 0.5;                  // where drawn bodies are measured
constexpr double UPRIGHT = 1.3;                        // bodies are larger on upright maps; orbits don't move for that
constexpr double BELT = 13, OUTER_BELT = 20.8;
constexpr double STRETCH = 1.15, SAME_ORBIT = 1.0001;
constexpr double OUTERMOST = 0.945, MARGIN = 0.045;     // shares of the system, once spread: a wide world at its edge needs room
constexpr double LONE_WORLD = 0.62;
constexpr double TRUE_SHARE = 0.3;                     // of a gap that still follows the real distance

bool share_orbit(const MapBody& a, const MapBody& b) { return a.shares_orbit && b.shares_orbit && nearly(a.au, b.au); }

// How far a body reaches with its rings and the outermost of its moons, in body units.
std::vector<double> reaches(const std::vector<MapBody>& bodies) {
    std::vector<double> reach(bodies.size());
    for (size_t i = 0; i < bodies.size(); ++i)
        if (bodies[i].parent < 0 && !bodies[i].belt) reach[i] = UPRIGHT * double(bodies[i].size * bodies[i].look.room);
    // A separate loop, since a moon may come before its host in the list. It raises the host's
    // reach to that of its widest moon if that is greater: size 10, rings 2 and a moon of size 3
    // give 26 + 7 + 3.9 = 36.9.
    for (const MapBody& moon : bodies) {
        if (moon.parent < 0 || bodies[size_t(moon.parent)].belt) continue;
        const MapBody& host = bodies[size_t(moon.parent)];
        double& widest = reach[size_t(moon.parent)];
        widest = std::max(widest, UPRIGHT * double(host.size * host.look.rings) + 7 + UPRIGHT * double(moon.size));
    }
    return reach;
}

}


// Doubling the zoom enlarges bodies by 2^0.42, about 1.34, so the gaps between orbits grow faster
// than what is drawn in them.
float body_scale(double zoom) { return float(5.2 * std::pow(std::max(zoom, 0.001), 0.42)); }

OrbitLayout OrbitLayout::of(const std::vector<MapBody>& bodies, const Star& star) {
    OrbitLayout made;
    made.radius.resize(bodies.size());
    made.extent.resize(bodies.size());
    const double scale = double(body_scale(MEASURED_ZOOM)) / MEASURED_ZOOM;
    const std::vector<double> reach = reaches(bodies);
    for (size_t i = 0; i < bodies.size(); ++i) {
        if (bodies[i].parent >= 0) continue;
        made.order.push_back(int64_t(i));
        made.extent[i] = float(bodies[i].outer_belt ? OUTER_BELT : bodies[i].belt ? BELT : reach[i] * scale);
    }
    if (made.order.empty()) return made;

    auto body = [&](size_t rank) -> const MapBody& { return bodies[size_t(made.order[rank])]; };
    auto extent = [&](size_t rank) { return double(made.extent[size_t(made.order[rank])]); };
    // Nearly equal distances count as ties, which keep the order of the list.
    std::stable_sort(made.order.begin(), made.order.end(), [&](int64_t a, int64_t b) {
        double first = bodies[size_t(a)].au, second = bodies[size_t(b)].au;
        return !nearly(first, second) && first < second;
    });

    const size_t count = made.order.size();
    std::vector<double> need(count);
    double all = 0;
    for (size_t k = 1; k < count; ++k) {
        // The least gap gives way once both extents add up to more than 56, as 11.5 * 56 = 644.
        // Zero marks a body that joins the orbit before it.
        need[k] = share_orbit(body(k - 1), body(k)) ? 0 : std::max(LEAST_GAP, GAP * (extent(k - 1) + extent(k)));
        all += need[k];
    }

    const double first = std::max(1.84 * INNER, double(star_size(star)) * scale * 4.6 + 6.9 * extent(0) + 0.6 * LEAST_GAP);
    const double inner_au = body(0).au, outer_au = body(count - 1).au;
    double last = first;
    made.radius[size_t(made.order[0])] = float(first);
    for (size_t k = 1; k < count; ++k) {
        if (need[k] > 0) {
            double share = double(k) / double(count - 1);
            // With all distances alike the divisor log(outer / inner) would vanish, so the rank
            // stands in.
            if (outer_au > SAME_ORBIT * inner_au)
                share = std::log(std::max(body(k).au, inner_au) / inner_au) / std::log(outer_au / inner_au);
            // The larger of the needed gap and the logarithmic place wins. For 1, 10 and 100 au
            // with needs of 644, the second orbit lies 740.6 beyond the first by its logarithm,
            // the third 1513.4 by its gap, as the logarithm gives just 1481.2.
            last = std::max(last + need[k] * (1 + 0.3 * double(k) / double(count)), first + STRETCH * all * share);
        }
        made.radius[size_t(made.order[k])] = float(last);
    }
    made.world_radius = float(last + 1.2 * extent(count - 1) + 40);

    for (size_t i = 0; i < bodies.size(); ++i)
        if (bodies[i].parent >= 0) made.radius[i] = made.radius[size_t(bodies[i].parent)];
    made.anchor(bodies);
    return made;
}

void OrbitLayout::spread(const std::vector<MapBody>& bodies, float star_room) {
    const size_t count = order.size();
    if (count == 0) return;

    auto body = [&](size_t rank) -> const MapBody& { return bodies[size_t(order[rank])]; };
    auto width = [&](size_t rank) {
        const MapBody& on_it = body(rank);
        return on_it.belt ? 0.5 : 0.6 + 0.4 * std::sqrt(double(on_it.size * on_it.look.room) / double(EARTH_SIZE));
    };
    const double first = double(radius[size_t(order[0])]), true_room = std::max(double(radius[size_t(order[count - 1])]) - first, 1.0);
    std::vector<double> gap(count);
    double all = 0;
    for (size_t k = 1; k < count; ++k) {
        gap[k] = share_orbit(body(k - 1), body(k)) ? 0 : width(k - 1) + width(k);
        all += gap[k];
    }

    const double inner = double(star_room), room = OUTERMOST - MARGIN * width(count - 1) - inner;
    double share = count == 1 ? LONE_WORLD : inner, last = first;
    for (size_t k = 0; k < count; ++k) {
        float& own = radius[size_t(order[k])];
        // Drawn widths deal out 70% of the room, the earlier radii 30%. With a star room of 0.1
        // and an outermost width of 1, the room is 0.8 and the last orbit ends at 0.9 of the
        // system.
        if (gap[k] > 0) share += room * ((1 - TRUE_SHARE) * gap[k] / all + TRUE_SHARE * (double(own) - last) / true_room);
        // Read before it is overwritten, because the next gap is measured between old radii.
        last = double(own);
        own = float(share * double(world_radius));
    }
    for (size_t i = 0; i < bodies.size(); ++i)
        if (bodies[i].parent >= 0) radius[i] = radius[size_t(bodies[i].parent)];
    anchor(bodies);
}

void OrbitLayout::anchor(const std::vector<MapBody>& bodies) {
    anchors_.clear();
    for (int64_t i : order) {
        double au = bodies[size_t(i)].au;
        // Distinct, rising distances keep log(b.au / a.au) in at() above zero.
        if (anchors_.empty() || au > SAME_ORBIT * anchors_.back().au) anchors_.push_back({au, double(radius[size_t(i)])});
    }
}

float OrbitLayout::at(double au) const {
    if (anchors_.empty()) return float(INNER + 60 * std::log(std::max(au, 0.03) / 0.03));

    au = std::max(au, 0.001);
    const Anchor& first = anchors_.front();
    const double least = 0.45 * first.radius;
    if (anchors_.size() == 1) return float(std::max(first.radius + 70 * std::log(au / first.au), least));

    // Beyond the ends the slope of the outermost pair goes on.
    size_t above = 1;
    while (above + 1 < anchors_.size() && anchors_[above].au < au) ++above;
    const Anchor &a = anchors_[above - 1], &b = anchors_[above];
    // With anchors of 500 at 1 au and 1500 at 100 au, 10 au gives 1000; 0.01 au gives -500, which
    // the floor lifts to 225.
    double there = a.radius + (b.radius - a.radius) * std::log(au / a.au) / std::log(b.au / a.au);
    return float(std::max(there, least));
}

float OrbitLayout::innermost() const {
    float least = 0;
    for (float r : radius)
        if (r > 0 && (least == 0 || r < least)) least = r;
    return least;
}
