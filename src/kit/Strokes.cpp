#include "kit/Strokes.h"

#include "base/numbers.h"

namespace {

constexpr double DEGREE = PI / 180;

struct Arc {
    double x, y, radius_x, radius_y, from, to, turn = 0;
};

std::vector<Vec2> points_of(const Arc& arc) {
    int segments = std::max(int(std::ceil(std::fabs(arc.to - arc.from) / 15)), 3);
    double cosine = std::cos(arc.turn * DEGREE), sine = std::sin(arc.turn * DEGREE);
    std::vector<Vec2> points;
    for (int i = 0; i <= segments; ++i) {
        double angle = (arc.from + (arc.to - arc.from) * i / segments) * DEGREE;
        double x = arc.radius_x * std::cos(angle), y = arc.radius_y * std::sin(angle);
        points.push_back({float(arc.x + x * cosine - y * sine), float(arc.y + x * sine + y * cosine)});
    }
    if (arc.to - arc.from == 360) points.back() = points.front();
    return points;
}

std::vector<Vec2> polyline_of(const List& stroke) {
    std::vector<Vec2> points;
    for (int64_t i = 1; i + 1 < int64_t(stroke.size()); i += 2) {
        points.push_back({float(stroke.at(i).real()), float(stroke.at(i + 1).real())});
    }
    return points;
}

}

StrokeShape StrokeShape::of(const List& strokes) {
    StrokeShape shape;
    for (List stroke : strokes) {
        Text kind = stroke.at(0);
        auto n = [&](int i) { return stroke.at(i).real(); };
        if (kind == "l" || kind == "p") {
            std::vector<Vec2> line = polyline_of(stroke);
            if (line.size() >= 2) shape.lines.push_back(std::move(line));
        } else if (kind == "c") {
            shape.lines.push_back(points_of({n(1), n(2), n(3), n(3), 0, 360}));
        } else if (kind == "a") {
            shape.lines.push_back(points_of({n(1), n(2), n(3), n(3), n(4), n(5)}));
        } else if (kind == "e") {
            shape.lines.push_back(points_of({n(1), n(2), n(3), n(4), 0, 360, n(5)}));
        } else if (kind == "f") {
            shape.dots.push_back({{float(n(1)), float(n(2))}, float(n(3))});
        }
    }
    return shape;
}

Vec2 StrokePlace::operator()(Vec2 point) const {
    const Vec2 offset = (point - Vec2{0.5f, 0.5f}) * side;
    return center + (turn == 0 ? offset : offset.rotated(turn));
}

void draw_strokes(Canvas& canvas, const StrokeShape& shape, const StrokePlace& place, const Colour& colour, const Glow& glow) {
    std::vector<Vec2> points;
    for (const auto& line : shape.lines) {
        points.clear();
        for (Vec2 point : line) points.push_back(place(point));
        const bool closed = line.size() > 3 && line.front() == line.back();
        if (closed) points.pop_back();
        canvas.glow_line(points, colour, glow, closed);
    }

    const float width = glow.width[0], halo = 1.7f * width;
    for (const StrokeShape::Dot& dot : shape.dots) {
        const Vec2 center = place(dot.center);
        const float radius = dot.radius * place.side + 0.3f * width;
        if (glow.alpha[1] > 0) canvas.disc(center, radius + halo, colour.faded(2.5f * glow.alpha[1]), colour.with_alpha(0));
        canvas.disc(center, radius, colour);
    }
}
