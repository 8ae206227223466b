#include "platform/canvas/Patch.h"

#include "base/numbers.h"
#include "platform/canvas/Stretches.h"
#include "platform/graphics/Graphics.h"
#include "platform/text/GlyphAtlas.h"

namespace {

constexpr float SOFT = 1;                              // pixels round a shape for its soft edge, enough to shrink it by half
constexpr float FULL_TURN = float(TAU), FAR = 1e9f;
constexpr uint32_t STROKE_POINTS = 3000;                 // behind one record
constexpr float MITRE = 2.3f;                          // half widths that a sharp joint sticks out
constexpr float WORTH_STRAIGHTENING = 5;               // pixels
constexpr float HALO = 0.35f;                          // strength up to which a stroke counts as halo
constexpr float LARGEST_LETTER = 300;                  // pixels; larger ones are stretched

uint32_t packed(const Colour& colour) {
    auto byte = [](float channel) { return uint32_t(clamp(channel, 0.0f, 1.0f) * 255 + 0.5f); };
    return byte(colour.r) | byte(colour.g) << 8 | byte(colour.b) << 16 | byte(colour.a) << 24;
}

float length_x(const Transform& t) { return Vec2{t.a, t.b}.length(); }

float length_y(const Transform& t) { return Vec2{t.c, t.d}.length(); }

bool is_upright(const Transform& t) { return t.b == 0 && t.c == 0 && t.a > 0 && t.d > 0; }

// From the middle line to where the last halo has faded.
float reach(const Glow& glow) {
    float most = glow.width[0] / 2;
    for (int i = 1; i < 4; ++i) most = std::max(most, (glow.width[i] + std::max(0.0f, glow.width[i] - glow.width[i - 1]) / 2) / 2);
    return most;
}

// Half the width of the part that catches the eye; the rest is halo.
float strong_half(const Glow& glow) {
    float half = 0;
    for (int i = 0; i < 4; ++i)
        if (glow.alpha[i] > HALO) half = std::max(half, glow.width[i] / 2);
    return half;
}

float thinnest(const Glow& glow) {
    float least = reach(glow) * 2;
    for (int i = 0; i < 4; ++i)
        if (glow.width[i] > 0 && glow.alpha[i] > 0) least = std::min(least, glow.width[i]);
    return least;
}

int16_t share(float from_0_to_1) { return int16_t(clamp(from_0_to_1, 0.0f, 1.0f) * FULL_ACROSS + 0.5f); }


// Room to work in, kept from patch to patch.
struct Bench {
    std::vector<Corner> corners;
    std::vector<Texel> marks;
    std::vector<Vec2> line;
    std::vector<uint32_t> which;                       // the recorded point behind each of `line`
    std::vector<Stretch> stretches;
};


class PatchMaker {
public:
    PatchMaker(const Recording& from, Patch& out, Bench& bench)
        : from_(from), out_(out), scale_(out.scale), corners_(bench.corners), marks_(bench.marks), line_(bench.line), which_(bench.which),
          stretches_(bench.stretches) {
        corners_.clear();
        marks_.clear();
    }

    void make() {
        for (const Recording::Step& step : from_.steps) {
            frame_ = step.frame;
            colour_ = step.colour;
            faint_ = 0;
            low_ = {FAR, FAR};
            high_ = {-FAR, -FAR};
            pixels_ = std::min(length_x(frame_), length_y(frame_)) * scale_;
            if (!(pixels_ > 0) || !std::isfinite(pixels_)) continue;
            if (!std::holds_alternative<Recording::Use>(step.shape)) part();
            std::visit([this](const auto& shape) { add(shape); }, step.shape);
            if (low_.x <= high_.x) count_in(Rect(low_, high_ - low_));
        }
        out_.corners = corners_;
        out_.marks = MarkRange(marks_);
    }

private:
    // Corners run round the quad.
    struct Quad { Vec2 place[4]; Vec2 across[4] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}}; };

    static Quad quad_of(const Rect& r) { return {{{r.x, r.y}, {r.right(), r.y}, r.end(), {r.x, r.bottom()}}}; }

    static uint16_t detail(Mark mark, int more = 0) { return uint16_t(int(mark) | more << 4); }

    PatchPart& part() {
        if (out_.parts.empty() || out_.parts.back().use) out_.parts.push_back({uint32_t(corners_.size() / 4)});
        return out_.parts.back();
    }

    PatchPart& begin_part() {
        if (part().count > 0) out_.parts.push_back({uint32_t(corners_.size() / 4)});
        return part();
    }

    // Before the shape at hand is complete: the rest of it comes into the next one.
    void end_part() {
        count_in(Rect(low_, high_ - low_));
        low_ = {FAR, FAR};
        high_ = {-FAR, -FAR};
    }

    void need_texture(const Texture& texture, uint8_t sampling) {
        PatchPart* now = &part();
        if (now->texture && !(now->texture.same_atlas(texture) && now->sampling == sampling)) {
            out_.parts.push_back({uint32_t(corners_.size() / 4)});
            now = &out_.parts.back();
        }
        now->texture = texture.atlas();
        now->sampling = sampling;
    }

    // What the shape at hand has put down belongs to the part.
    void count_in(const Rect& bounds) {
        PatchPart& now = part();
        const Rect body = bounds.grown(-std::min(faint_, std::min(bounds.w, bounds.h) / 2));
        now.bounds = now.count == 0 ? bounds : now.bounds.merged(bounds);
        now.body = now.count == 0 ? body : now.body.merged(body);
        now.count = uint32_t(corners_.size() / 4) - now.first;
    }

    void put(const Vec2 (&place)[4], const int16_t (&across)[4][2], const uint32_t (&colours)[4], uint16_t mark, uint32_t record) {
        for (int i = 0; i < 4; ++i) {
            low_ = {std::min(low_.x, place[i].x), std::min(low_.y, place[i].y)};
            high_ = {std::max(high_.x, place[i].x), std::max(high_.y, place[i].y)};
        }
        part().marks |= marks_of(Mark(mark & 15));
        for (int i = 0; i < 4; ++i) corners_.push_back({place[i], {across[i][0], across[i][1]}, 0, mark, record, colours[i]});
    }

    void put(const Quad& quad, uint16_t mark, uint32_t record, const Colour& colour) {
        Vec2 place[4];
        int16_t across[4][2];
        for (int i = 0; i < 4; ++i) {
            place[i] = frame_(quad.place[i]);
            across[i][0] = share(quad.across[i].x);
            across[i][1] = share(quad.across[i].y);
        }
        const uint32_t c = packed(colour);
        put(place, across, {c, c, c, c}, mark, record);
    }

    // What every shape measured by distance begins with: its own frame.
    uint32_t begin_record(Vec2 origin, float first, float second) {
        const uint32_t record = uint32_t(marks_.size());
        const Vec2 at = frame_(origin);
        marks_.emplace_back(frame_.a, frame_.b, frame_.c, frame_.d);
        marks_.emplace_back(at.x, at.y, first, second);
        return record;
    }

    void add_glow(const Glow& glow) {
        const float* w = glow.width;
        marks_.emplace_back(w[0] / 2, w[1] / 2, w[2] / 2, w[3] / 2);
        marks_.emplace_back(glow.alpha[0], glow.alpha[1], glow.alpha[2], glow.alpha[3]);
    }


    // Boxes. At rest their edges lie on whole pixels.

    float to_pixel(float units, float offset, float stretch) const {
        return (std::floor((units * stretch + offset) * scale_ + 0.5f) / scale_ - offset) / stretch;
    }

    Rect on_pixels(const Rect& r) {
        if (!is_upright(frame_)) return r;
        out_.exact = true;
        const float least_x = 1 / (frame_.a * scale_), least_y = 1 / (frame_.d * scale_);
        const float left = to_pixel(r.x, frame_.at.x, frame_.a), top = to_pixel(r.y, frame_.at.y, frame_.d);
        const float right = to_pixel(r.right(), frame_.at.x, frame_.a), bottom = to_pixel(r.bottom(), frame_.at.y, frame_.d);
        return {left, top, std::max(right - left, least_x), std::max(bottom - top, least_y)};
    }

    void add(const Recording::Fill& fill) {
        const Rect rect = on_pixels(fill.rect), inner = on_pixels(fill.rect.grown(-fill.rim));
        if (fill.rim <= 0 || !is_large(inner)) return fill_rect(rect, colour_, fill.rect.size());

        auto piece = [&](const Rect& part) {
            Quad quad = quad_of(part);
            for (int i = 0; i < 4; ++i) quad.across[i] = (quad.place[i] - rect.position()) / rect.size();
            put(quad, detail(Mark::Fill), 0, colour_);
        };
        begin_part().size = fill.rect.size();
        part().inside = true;
        piece(inner);
        end_part();
        begin_part().size = fill.rect.size();
        for (const Rect& side : sides_of(rect, inner)) piece(side);
    }

    // Worth a program that can do no more than it needs.
    bool is_large(const Rect& rect) const {
        constexpr float PIXELS = 40'000;
        return rect.w > 0 && rect.h > 0 && rect.w * rect.h * pixels_ * pixels_ > PIXELS;
    }

    static std::array<Rect, 4> sides_of(const Rect& outer, const Rect& inner) {
        return {Rect{outer.x, outer.y, outer.w, inner.y - outer.y}, Rect{outer.x, inner.y, inner.x - outer.x, inner.h},
                Rect{inner.right(), inner.y, outer.right() - inner.right(), inner.h},
                Rect{outer.x, inner.bottom(), outer.w, outer.bottom() - inner.bottom()}};
    }

    void fill_rect(const Rect& rect, const Colour& colour, Vec2 size = {}) {
        if (part().count == 0) part().size = size;
        put(quad_of(rect), detail(Mark::Fill), 0, colour);
    }

    float border_on_pixels(float width) const {
        if (width <= 0 || !is_upright(frame_)) return std::max(0.0f, width);
        return std::max(1.0f, std::round(width * pixels_)) / pixels_;
    }

    void add(const Recording::Box& box) {
        const StyleBox& style = from_.styles[box.style];
        const Rect rect = on_pixels(box.rect);
        float borders[4], most = 0, rounding = 0;
        for (int i = 0; i < 4; ++i) {
            borders[i] = style.border.a > 0 ? border_on_pixels(style.border_width[i]) : 0;
            most = std::max(most, borders[i]);
            rounding = std::max(rounding, style.radius[i]);
        }
        const float glow = style.glow.a > 0 ? std::max(0.0f, style.glow_size) : 0;
        if (most + rounding + glow == 0) {
            if (style.fill.a > 0) fill_rect(rect, style.fill);
            return;
        }
        rounding = std::min(rounding, std::min(rect.w, rect.h) / 2);
        const uint32_t record = begin_record(rect.center(), style.corner_points == 1 ? 1 : 0, glow);
        marks_.emplace_back(rect.w / 2, rect.h / 2, 0, 0);
        const float limit = std::min(rect.w, rect.h) / 2;
        const float* r = style.radius;
        marks_.emplace_back(std::min(r[0], limit), std::min(r[1], limit), std::min(r[2], limit), std::min(r[3], limit));
        marks_.emplace_back(borders[0], borders[1], borders[2], borders[3]);
        marks_.emplace_back(style.border.r, style.border.g, style.border.b, style.border.a);
        marks_.emplace_back(style.glow.r, style.glow.g, style.glow.b, style.glow.a);
        faint_ = (glow * 0.7f + SOFT / pixels_) * length_x(frame_);
        put_rim(rect, glow + SOFT / pixels_, std::max(most, rounding) + SOFT / pixels_, record, style.fill);
    }

    // The middle needs no measuring.
    void put_rim(const Rect& rect, float outside, float inside, uint32_t record, const Colour& fill) {
        const Rect outer = rect.grown(outside), inner = rect.grown(-inside);
        const uint16_t mark = detail(Mark::Box);
        if (inner.w * pixels_ < 4 || inner.h * pixels_ < 4) return put(quad_of(outer), mark, record, fill);

        const bool apart = fill.a > 0 && is_large(inner);
        const float faint = std::exchange(faint_, 0.0f);
        if (apart) begin_part();
        if (fill.a > 0) put(quad_of(inner), detail(Mark::Fill), 0, fill);
        if (apart) end_part(), begin_part();
        faint_ = faint;
        for (const Rect& side : sides_of(outer, inner)) put(quad_of(side), mark, record, fill);
    }


    // Discs and arcs are measured from their centre.

    void add(const Recording::Disc& disc) {
        const float x = 1 + SOFT / (length_x(frame_) * scale_), y = 1 + SOFT / (length_y(frame_) * scale_);
        uint32_t record = begin_record({}, 0, 0);
        marks_.emplace_back(disc.rim.r, disc.rim.g, disc.rim.b, disc.rim.a);
        put(quad_of({-x, -y, 2 * x, 2 * y}), detail(Mark::Disc), record, colour_);
    }

    void add(const Recording::Arc& arc) {
        const float sweep = std::min(arc.to - arc.from, FULL_TURN), middle = arc.from + sweep / 2;
        const bool whole = sweep >= FULL_TURN - 1e-4f;
        const uint32_t record = begin_record({}, 0, 0);
        add_glow(arc.glow);
        marks_.emplace_back(arc.radius, std::cos(middle), std::sin(middle), whole ? 1.0f : 0.0f);
        marks_.emplace_back(std::cos(sweep / 2), std::sin(sweep / 2), 0, 0);

        const float margin = reach(arc.glow) + SOFT / pixels_, outer = arc.radius + margin;
        faint_ = (margin - strong_half(arc.glow)) * length_x(frame_);
        if (outer * pixels_ < 12) return put(quad_of({-outer, -outer, 2 * outer, 2 * outer}), detail(Mark::Arc), record, colour_);
        const float caps = whole ? 0 : std::asin(std::min(1.0f, margin / arc.radius)) + 0.01f;
        const float covered = std::min(FULL_TURN, sweep + 2 * caps);
        put_ring(std::max(0.0f, arc.radius - margin), outer, middle - covered / 2, covered, record);
    }

    void put_ring(float inner, float outer, float from, float sweep, uint32_t record) {
        const float step_wanted = clamp(2 * std::acos(outer / (outer + (outer - inner) / 2)), 0.1f, 1.0f);
        const int count = std::max(1, int(std::ceil(sweep / step_wanted)));
        const float step = sweep / float(count), rim = outer / std::cos(step / 2);
        Vec2 before = Vec2::from_angle(from);
        const Vec2 first = before;
        for (int i = 1; i <= count; ++i) {
            const bool closes = i == count && sweep >= FULL_TURN - 1e-4f;
            const Vec2 next = closes ? first : Vec2::from_angle(from + step * float(i));
            put({{before * inner, before * rim, next * rim, next * inner}}, detail(Mark::Arc), record, colour_);
            before = next;
        }
    }


    // Strokes.

    void add(const Recording::Stroke& stroke) {
        const std::span<const Vec2> points(&from_.points[stroke.points.first], stroke.points.count);
        const int count = int(points.size()), spare = stroke.closed ? spare_points(points, reach(stroke.glow)) : 1;
        line_.clear();
        which_.clear();
        for (int i = -spare; i < count + spare + (stroke.closed ? 1 : 0); ++i) {
            const int at = stroke.closed ? (i % count + count) % count : clamp(i, 0, count - 1);
            line_.push_back(points[size_t(at)]);
            which_.push_back(stroke.points.first + uint32_t(at));
        }
        straighten(thinnest(stroke.glow));

        const size_t segments = points.size() - (stroke.closed ? 0 : 1);
        for (size_t from = 0; from < segments; from += STROKE_POINTS)
            add_stretches(stroke, size_t(spare), from, std::min(segments, from + STROKE_POINTS));
    }

    // Upright and level lines would blur between two rows of pixels.
    void straighten(float width) {
        if (!is_upright(frame_)) return;
        const bool odd = int(std::max(1.0f, std::round(width * pixels_))) % 2 == 1;
        auto snapped = [&](float units, float offset, float stretch) {
            const float pixel = (units * stretch + offset) * scale_;
            const float rested = odd ? std::floor(pixel + 0.01f) + 0.5f : std::round(pixel);
            return (rested / scale_ - offset) / stretch;
        };
        const float long_enough = WORTH_STRAIGHTENING / pixels_;
        for (size_t i = 0; i + 1 < line_.size(); ++i) {
            Vec2 &a = line_[i], &b = line_[i + 1];
            const Vec2 way = b - a;
            const bool upright = way.x == 0 && std::fabs(way.y) > long_enough, level = way.y == 0 && std::fabs(way.x) > long_enough;
            if (upright) a.x = b.x = snapped(a.x, frame_.at.x, frame_.a);
            if (level) a.y = b.y = snapped(a.y, frame_.at.y, frame_.d);
            out_.exact = out_.exact || upright || level;
        }
    }

    // The points of these segments, with as many beside them as can matter, and the quads over them.
    void add_stretches(const Recording::Stroke& stroke, size_t spare, size_t from, size_t to) {
        const float half = reach(stroke.glow), sharp = stroke.joint == Joint::Mitred ? MITRE : 1;
        const uint32_t record = begin_record({}, stroke.varying ? 2 : stroke.joint == Joint::Mitred ? 1 : 0, 0);
        add_glow(stroke.glow);
        const size_t end = std::min(line_.size(), to + 2 * spare + 1);
        for (size_t i = from; i < end; ++i) add_point(i, stroke.varying);

        StretchedLine line{line_, from + spare, to + spare, from + 1, end - 2};
        if (stroke.closed) line.round = stroke.points.count;
        line.half_width = half;
        line.margin = half * sharp + SOFT / pixels_;
        faint_ = (line.margin - strong_half(stroke.glow)) * length_x(frame_);
        cut_into_stretches(line, stretches_);
        for (const Stretch& stretch : stretches_) put_stretch(stretch, record, int(stretch.from - from));
    }

    void add_point(size_t i, bool varying) {
        const uint32_t at = which_[i];
        marks_.push_back(varying ? Texel::point(line_[i], from_.widths[at], packed(from_.colours[at])) : Texel::point(line_[i], 1, ~0u));
    }

    void put_stretch(const Stretch& stretch, uint32_t record, int offset) {
        Vec2 place[4];
        for (int i = 0; i < 4; ++i) place[i] = frame_(stretch.corners[i]);
        const int16_t count = int16_t(stretch.to - stretch.from), sides = int16_t(stretch.before | stretch.after << 7);
        const uint32_t c = packed(colour_);
        put(place, {{count, sides}, {count, sides}, {count, sides}, {count, sides}}, {c, c, c, c}, detail(Mark::Stroke, offset), record);
    }

    void add(const Recording::Pairs& pairs) {
        Glow glow;
        glow.width[0] = pairs.width;
        glow.alpha[0] = 1;
        faint_ = SOFT * length_x(frame_) / pixels_;
        for (uint32_t from = 0; from < pairs.points.count; from += STROKE_POINTS) {
            const uint32_t record = begin_record({}, 0, 0);
            add_glow(glow);
            for (uint32_t i = from; i < std::min(pairs.points.count, from + STROKE_POINTS); i += 2) {
                const Vec2* ends = &from_.points[pairs.points.first + i];
                line_.assign(ends, ends + 2);
                straighten(pairs.width);
                for (Vec2 end : line_) marks_.push_back(Texel::point(end, 1, ~0u));
                cut_into_stretches({line_, 0, 1, 0, 1, 0, 0, pairs.width / 2 + SOFT / pixels_}, stretches_);
                put_stretch(stretches_[0], record, int(i - from));
            }
        }
    }


    // Pictures and triangles.

    // Where a texture is read: its stretch in shares of the whole, and the edges of its cell that it must not cross.
    uint32_t texture_record(const Texture& texture, const Rect& part) {
        const Vec2 whole = texture.atlas().size();
        const Rect cell = texture.region(), from = part.moved(cell.position());
        const uint32_t record = uint32_t(marks_.size());
        marks_.emplace_back(from.x / whole.x, from.y / whole.y, from.w / whole.x, from.h / whole.y);
        if (cell.size() == whole) marks_.emplace_back(0, 0, 0, 0);
        else marks_.emplace_back(cell.x, cell.y, cell.right(), cell.bottom());
        return record;
    }

    void add(const Recording::Image& image) {
        need_texture(image.texture, image.sampling);
        if (part().count == 0) part().size = image.rect.size();
        put(quad_of(image.rect), detail(Mark::Image, image.adds ? 1 : 0), texture_record(image.texture, image.part), colour_);
    }

    static Rect around(std::span<const Vec2> points) {
        Rect box(points[0], {});
        for (Vec2 p : points) {
            const Vec2 from = {std::min(box.x, p.x), std::min(box.y, p.y)}, to = {std::max(box.right(), p.x), std::max(box.bottom(), p.y)};
            box = Rect(from, to - from);
        }
        return box;
    }

    void add(const Recording::Mesh& mesh) {
        std::span<const Vec2> points(&from_.points[mesh.points.first], mesh.points.count);
        const std::span<const Vec2> uvs = mesh.uvs.count > 0 ? std::span(&from_.uvs[mesh.uvs.first], mesh.uvs.count) : points;
        const Rect spread = around(uvs);
        uint32_t record = 0;
        if (mesh.texture) {
            need_texture(mesh.texture, mesh.sampling);
            const Vec2 size = mesh.texture.size();
            record = texture_record(mesh.texture, {spread.position() * size, spread.size() * size});
        }
        const uint16_t mark = detail(mesh.texture ? Mark::Image : Mark::Fill);
        out_.has_outlines = out_.has_outlines || mesh.outline;
        if (mesh.outline && out_.soft) {
            make_rim(points);
            for (uint32_t i = 0; i < points.size(); ++i)
                put_rim_side(mesh, uvs, spread, i, (i + 1) % uint32_t(points.size()), mark, record);
            points = inner_;
        }
        const uint32_t* three = &from_.triangles[mesh.triangles.first];
        for (uint32_t i = 0; i + 2 < mesh.triangles.count; i += 3) {
            uint32_t corners[4] = {three[i], three[i + 1], three[i + 2], three[i + 2]};
            if (i + 5 < mesh.triangles.count && join(corners, three + i + 3)) i += 3;
            put_triangles(mesh, points, uvs, spread, corners, mark, record);
        }
    }

    // The outline half a pixel inside and outside. What is thinner than that keeps its middle.
    void make_rim(std::span<const Vec2> outline) {
        const size_t count = outline.size();
        float area = 0, round = 0;
        for (size_t i = 0; i < count; ++i) {
            const Vec2 a = outline[i], b = outline[(i + 1) % count];
            area += a.cross(b) / 2;
            round += a.distance(b);
        }
        const float half = SOFT / 2 / pixels_, inside = std::min(half, std::fabs(area) / std::max(round, 1e-6f)), turn = area < 0 ? 1 : -1;
        inner_.clear();
        outer_.clear();
        for (size_t i = 0; i < count; ++i) {
            const Vec2 before = (outline[i] - outline[(i + count - 1) % count]).normalized(),
                       after = (outline[(i + 1) % count] - outline[i]).normalized();
            const Vec2 way = (before + after).across() * (turn / std::max(1 + before.dot(after), 0.25f));
            inner_.push_back(outline[i] - way * inside);
            outer_.push_back(outline[i] + way * half);
        }
    }

    void put_rim_side(const Recording::Mesh& mesh, std::span<const Vec2> uvs, const Rect& spread, uint32_t a, uint32_t b, uint16_t mark,
                      uint32_t record) {
        const uint32_t corners[] = {a, b, b, a};
        Vec2 place[] = {inner_[a], inner_[b], outer_[b], outer_[a]};
        int16_t across[4][2];
        uint32_t colours[4];
        for (int i = 0; i < 4; ++i) {
            place[i] = frame_(place[i]);
            set_corner(mesh, uvs, spread, corners[i], across[i], colours[i]);
            if (i >= 2) colours[i] &= 0xffffff;
        }
        put(place, across, colours, mark, record);
    }

    void set_corner(const Recording::Mesh& mesh, std::span<const Vec2> uvs, const Rect& spread, uint32_t corner, int16_t (&across)[2],
                    uint32_t& colour) const {
        const Vec2 uv = uvs[corner] - spread.position();
        across[0] = share(spread.w > 0 ? uv.x / spread.w : 0);
        across[1] = share(spread.h > 0 ? uv.y / spread.h : 0);
        colour = packed(mesh.colours.count > 0 ? from_.colours[mesh.colours.first + corner] : colour_);
    }

    // Two triangles that share a side make one quad, if it can be split again along its first and third corner.
    static bool join(uint32_t (&corners)[4], const uint32_t* next) {
        for (int turn = 0; turn < 3; ++turn)
            for (int other = 0; other < 3; ++other) {
                const uint32_t a = corners[turn], b = corners[(turn + 1) % 3], c = corners[(turn + 2) % 3];
                if (next[other] != a || next[(other + 1) % 3] != c) continue;
                const uint32_t joined[] = {a, b, c, next[(other + 2) % 3]};
                std::copy_n(joined, 4, corners);
                return true;
            }
        return false;
    }

    void put_triangles(const Recording::Mesh& mesh, std::span<const Vec2> points, std::span<const Vec2> uvs, const Rect& spread,
                       const uint32_t (&corners)[4], uint16_t mark, uint32_t record) {
        Vec2 place[4];
        int16_t across[4][2];
        uint32_t colours[4];
        for (int i = 0; i < 4; ++i) {
            place[i] = frame_(points[corners[i]]);
            set_corner(mesh, uvs, spread, corners[i], across[i], colours[i]);
        }
        put(place, across, colours, mark, record);
    }


    // Letters are placed in whole pixels, a quarter of one to the side where the script allows it.

    static bool stands_on_whole_pixels(FaceId face) { return face >= FaceId::NotoJapanese; }

    void add(const Recording::Writing& writing) {
        out_.exact = out_.has_letters = true;
        const float stretch = length_y(frame_);
        const float size = writing.size * stretch * scale_, drawn = std::min(size, LARGEST_LETTER);
        if (size < 1) return;
        const bool upright = is_upright(frame_) && frame_.a == frame_.d && drawn == size;
        GlyphKey key;
        key.look = GlyphLook(int(writing.look));
        key.slant = int8_t(std::lround(writing.slant * 100));
        key.size = uint16_t(std::lround(drawn * 16));
        const float reach = writing.reach * stretch * scale_ * drawn / size;
        key.reach = uint16_t(std::lround(std::min(reach, 100.0f) * (key.look == GlyphLook::Outline ? 8 : 16)));

        const float step = writing.spacing * stretch * scale_;
        const Vec2 pen = {frame_.at.x * scale_, std::floor(frame_.at.y * scale_ + 0.5f)};
        float spaced = 0;
        for (const PlacedGlyph& glyph : writing.line->glyphs) {
            const float along = glyph.x * size + spaced;
            spaced += step;
            if (glyph.glyph == 0) continue;
            key.glyph = glyph.glyph;
            key.face = glyph.face;
            if (upright) put_letter(key, pen + Vec2{along, 0});
            else put_turned_letter(key, along / (stretch * scale_), size / drawn / (stretch * scale_));
        }
    }

    void put_letter(GlyphKey key, Vec2 pen) {
        const int quarters = stands_on_whole_pixels(key.face) ? int(std::floor(pen.x + 0.5f)) * 4 : int(std::floor(pen.x * 4 + 0.5f));
        key.shift = uint8_t(quarters & 3);
        const GlyphCell& cell = glyphs::cell(key);
        if (cell.width == 0) return;
        const float left = float((quarters >> 2) + cell.left), top = pen.y + float(cell.top);
        const float right = left + float(cell.width), bottom = top + float(cell.height);
        const float k = 1 / scale_;
        put_cell(cell, {{left * k, top * k}, {right * k, top * k}, {right * k, bottom * k}, {left * k, bottom * k}});
    }

    void put_turned_letter(const GlyphKey& key, float along, float unit) {
        const GlyphCell& cell = glyphs::cell(key);
        if (cell.width == 0) return;
        const float left = along + float(cell.left) * unit, top = float(cell.top) * unit;
        const float right = left + float(cell.width) * unit, bottom = top + float(cell.height) * unit;
        put_cell(cell, {frame_({left, top}), frame_({right, top}), frame_({right, bottom}), frame_({left, bottom})});
    }

    void put_cell(const GlyphCell& cell, const Vec2 (&place)[4]) {
        const int16_t left = cell.x, top = cell.y, right = int16_t(left + cell.width), bottom = int16_t(top + cell.height);
        const uint32_t c = packed(colour_);
        put(place, {{left, top}, {right, top}, {right, bottom}, {left, bottom}}, {c, c, c, c}, detail(Mark::Glyph), cell.page);
    }


    void add(const Recording::Use& use) {
        PatchPart part{uint32_t(corners_.size() / 4)};
        part.use = use.recording.get();
        part.frame = frame_;
        part.tint = colour_;
        out_.parts.push_back(part);
    }

    const Recording& from_;
    Patch& out_;
    const float scale_;
    Transform frame_;                                  // of the shape at hand, into units of the node
    Colour colour_;
    Vec2 low_, high_;                                  // what it covers, in units of the node
    float faint_ = 0;                                  // how far soft edge and halo of the shape reach beyond its body
    float pixels_ = 1;                                 // for a unit of that frame, at least
    std::vector<Corner>& corners_;
    std::vector<Texel>& marks_;
    std::vector<Vec2>& line_;
    std::vector<uint32_t>& which_;
    std::vector<Stretch>& stretches_;
    std::vector<Vec2> inner_, outer_;                  // rim of the polygon at hand
};

bool soft = false;

bool fits(const Patch& patch, float scale, bool zooming) {
    if (patch.has_outlines && patch.soft != soft) return false;
    if (patch.has_letters && patch.atlas_version != glyphs::version()) return false;
    const float ratio = scale / patch.scale;
    if (patch.exact && !zooming) return std::fabs(ratio - 1) < 1e-4f;
    return ratio > 0.55f && ratio < (patch.exact ? 1.6f : 3.0f);
}

}


Patch::~Patch() {
    if (own_quads && own_context == graphics::context()) graphics::drop_quads(own_quads);
}

void soft_outlines(bool on) { soft = on; }

std::shared_ptr<Patch> patch_of(const Recording& recording, float scale, bool zooming) {
    for (const auto& patch : recording.patches)
        if (fits(*patch, scale, zooming)) return patch;

    std::erase_if(recording.patches, [](const auto& patch) { return patch.use_count() == 1; });
    auto made = std::make_shared<Patch>();
    made->scale = scale;
    made->soft = soft;
    static Bench bench;
    PatchMaker(recording, *made, bench).make();
    made->atlas_version = glyphs::version();
    recording.patches.push_back(made);
    return made;
}
