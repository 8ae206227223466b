#include "screens/colony/art/BuildFx.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"

#include <cmath>

namespace {

using BuildFx::Kind;

constexpr double REVEAL = 0.65, LINGER = 0.05;
constexpr Colour ICE = Colour::hex(0x8fdcff), INK = {0.01f, 0.02f, 0.05f};
constexpr float QUARTER = float(PI / 2);

// For pictures of a chosen moment; negative: time runs.
double held_phase() {
    static const double held = [] {
        double value = -1;
        text::read_real(DebugArgs::value("--fx-phase=").view(), value);
        return value;
    }();
    return held;
}

double share_of(double phase, Kind kind) { return clamp(phase / BuildFx::duration(kind), 0.0, 1.0); }

float ease_out(double k) { return float(1 - std::pow(1 - clamp(k, 0.0, 1.0), 3)); }

Rect bounds(Points points) {
    Vec2 low = points.front(), high = low;
    for (Vec2 p : points) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return {low, high - low};
}

Vec2 middle(Points points) {
    Vec2 sum;
    for (Vec2 p : points) sum += p;
    return sum / float(points.size());
}

// The part of an outline on or below a line.
std::vector<Vec2> below(Points points, float y) {
    std::vector<Vec2> kept;
    for (size_t i = 0; i < points.size(); ++i) {
        const Vec2 a = points[i], b = points[(i + 1) % points.size()];
        if (a.y >= y) kept.push_back(a);
        if ((a.y >= y) != (b.y >= y)) kept.push_back(a.lerp(b, (y - a.y) / (b.y - a.y)));
    }
    return kept;
}

// A line across the outline at a height.
void draw_chord(Canvas& canvas, Points points, float y, const Colour& colour, float width) {
    std::vector<float> crossings;
    for (size_t i = 0; i < points.size(); ++i) {
        const Vec2 a = points[i], b = points[(i + 1) % points.size()];
        if ((a.y <= y) != (b.y <= y)) crossings.push_back(a.x + (b.x - a.x) * (y - a.y) / (b.y - a.y));
    }
    if (crossings.size() < 2) return;
    const auto [left, right] = std::minmax_element(crossings.begin(), crossings.end());
    canvas.line({*left, y}, {*right, y}, colour, width);
}

void draw_text(Canvas& canvas, Vec2 centre, const Text& text, float size, const Colour& colour) {
    constexpr float ROOM = 400;
    const Vec2 baseline = centre + Vec2{-ROOM / 2, 0.36f * size};
    canvas.text_outline(UiKit::FONT_MONO, baseline, text.view(), size, 4, INK.with_alpha(0.9f * colour.a), Align::Center, ROOM);
    canvas.text(UiKit::FONT_MONO, baseline, text.view(), size, colour, Align::Center, ROOM);
}

void draw_complete(Canvas& canvas, Points outline, double phase, const Text& label, float text_size, float flat) {
    const double k = share_of(phase, Kind::Complete);
    const float fade = float(1 - k), flash = float(1 - clamp(phase / 0.28, 0.0, 1.0));
    const Rect box = bounds(outline);
    const Vec2 c = middle(outline);
    if (flash > 0) canvas.polygon(outline, {1, 1, 1, 0.55f * flash});

    const float reach = 0.75f * std::max(box.w, 2 * box.h * flat);
    canvas.push(c, 0, {1, flat});
    canvas.circle({}, std::max(reach * ease_out(k), 1.0f), palette::NEON_BLUE.with_alpha(0.36f * fade), 7);
    canvas.circle({}, std::max(reach * ease_out(k), 1.0f), ICE.with_alpha(0.9f * fade), 2.2f);
    if (k > 0.12) canvas.circle({}, std::max(0.7f * reach * ease_out((k - 0.12) / 0.88), 1.0f), {1, 1, 1, 0.54f * fade}, 1.2f);
    canvas.pop();
    canvas.polyline(outline, ICE.with_alpha(0.95f * fade), 2.4f, true);
    if (label.empty()) return;
    const float shown = k < 0.65 ? 1 : float(clamp((1 - k) / 0.35, 0.0, 1.0));
    draw_text(canvas, {c.x, box.y - 8 - 2.2f * text_size * ease_out(k)}, label, text_size, palette::WHITE.with_alpha(shown));
}

// Light sweeps up through the building while the old number makes way for the new one.
void draw_upgrade(Canvas& canvas, Points outline, double phase, int64_t from, int64_t to, float text_size) {
    const double k = share_of(phase, Kind::Upgrade), run = clamp(k / 0.7, 0.0, 1.0);
    const Rect box = bounds(outline);
    const float y = box.bottom() - box.h * ease_out(run), band = std::max(6.0f, 0.3f * box.h);
    if (run < 1) {
        for (int i = 0; i < 6; ++i) draw_chord(canvas, outline, y + band * float(i) / 6, ICE.with_alpha(0.5f * (1 - float(i) / 6)), 3);
        draw_chord(canvas, outline, y, {1, 1, 1, 0.95f}, 2);
    }
    if (auto lit = below(outline, y); lit.size() >= 3) canvas.polygon(lit, palette::NEON_BLUE.with_alpha(0.2f * float(1 - k)));

    const float turned = float(clamp((k - 0.35) / 0.4, 0.0, 1.0)), fade = k < 0.85 ? 1 : float(clamp((1 - k) / 0.15, 0.0, 1.0));
    const float size = std::floor(1.5f * text_size);
    const Vec2 base = {middle(outline).x, box.y - 0.9f * text_size};
    if (turned < 1) draw_text(canvas, base - Vec2{0, 10 * turned}, fmt("Lv %d", from), size, {1, 1, 1, (1 - turned) * fade});
    draw_text(canvas, base + Vec2{0, 10 * (1 - turned)}, fmt("Lv %d", to), size, ICE.with_alpha(turned * fade));
}

void draw_demolish(Canvas& canvas, Points outline, double phase, int64_t seed, float flat) {
    const float k = float(share_of(phase, Kind::Demolish));
    const Rect box = bounds(outline);
    const Vec2 c = middle(outline);
    std::vector<Vec2> shrunk;
    for (Vec2 p : outline) shrunk.push_back(c + (p - c) * (1 - 0.25f * k));
    canvas.polygon(shrunk, {0.62f, 0.66f, 0.74f, 0.3f * (1 - k)});

    const float size = std::min(box.w, 2 * box.h);
    for (int64_t i = 0; i < 9; ++i) {
        const float across = float(std::abs(hash_numbers({seed, i, 1}) % 1000)) / 1000;
        const float down = float(std::abs(hash_numbers({seed, i, 2}) % 1000)) / 1000;
        const float u = clamp((k - 0.04f * float(i)) / 0.7f, 0.0f, 1.0f);
        if (u <= 0 || u >= 1) continue;
        const Vec2 puff = c + Vec2{(across - 0.5f) * (0.9f * box.w + 0.25f * size * u),
                                   (down - 0.5f) * 0.6f * box.h - size * (0.1f + 0.35f * down) * u * flat};
        canvas.disc(puff, size * (0.07f + 0.16f * u), {0.72f, 0.68f, 0.62f, 0.34f * (1 - u)});
    }
}

}


double BuildFx::duration(Kind kind) { return kind == Kind::Start ? 0.9 : kind == Kind::Upgrade ? 1.5 : 1.3; }

const Built* BuildFx::Snapshot::on(Cell at) const {
    const auto found = std::find_if(built.begin(), built.end(), [&](const Built& one) { return one.at == at; });
    return found == built.end() ? nullptr : &*found;
}

bool BuildFx::Snapshot::runs(int64_t task) const {
    return std::any_of(orders.begin(), orders.end(), [&](const BuildWork& order) { return order.task == task; });
}


void BuildFx::Tracker::reset(Place place) {
    *this = {};
    place_ = place;
}

void BuildFx::Tracker::start(const Effect& effect) {
    for (Effect& running : effects_)
        if (running.kind == effect.kind && running.at == effect.at) {
            running.began = effect.began;
            return;
        }
    effects_.push_back(effect);
}

bool BuildFx::Tracker::update(Snapshot snapshot, double now) {
    const size_t before = effects_.size();
    if (primed_) {
        for (const BuildWork& order : snapshot.orders)
            if (!order.raises && !last_.runs(order.task)) start({Kind::Start, order.at, order.module, order.turned, 1, 1, now});
        for (const BuildWork& order : last_.orders)
            if (!snapshot.runs(order.task)) finish(order, snapshot, now);
        for (const Built& gone : last_.built) {
            const bool replaced = snapshot.on(gone.at) ||
                std::any_of(snapshot.orders.begin(), snapshot.orders.end(), [&](const BuildWork& order) { return order.at == gone.at; });
            if (!replaced) start({Kind::Demolish, gone.at, gone.module, gone.turned, gone.level, 1, now});
        }
    }
    primed_ = true;
    last_ = std::move(snapshot);
    const bool began = effects_.size() != before;
    auto is_over = [&](const Effect& effect) { return now - effect.began > duration(effect.kind) + LINGER; };
    return (held_phase() < 0 && std::erase_if(effects_, is_over) > 0) || began;
}

// A task that ended without a building was called off.
void BuildFx::Tracker::finish(const BuildWork& order, const Snapshot& snapshot, double now) {
    const Built *after = snapshot.on(order.at), *before = last_.on(order.at);
    if (!after) return;

    Effect effect{Kind::Upgrade, after->at, after->module, after->turned, after->level, before ? before->level : 1, now};
    if (order.raises) {
        if (!before || after->level > before->level) start(effect);
        return;
    }
    if (before && before->module == after->module) return;
    std::erase_if(effects_, [&](const Effect& running) { return running.kind == Kind::Start && running.at == order.at; });
    effect.kind = Kind::Complete;
    start(effect);
}

double BuildFx::Tracker::phase(Cell at, Kind kind, double now) const {
    for (const Effect& effect : effects_)
        if (effect.kind == kind && effect.at == at) return phase(effect, now);
    return -1;
}

double BuildFx::Tracker::phase(const Effect& effect, double now) { return held_phase() >= 0 ? held_phase() : now - effect.began; }

double BuildFx::Tracker::begun(Cell at, double now) const {
    const double phase = this->phase(at, Kind::Start, now);
    return phase < 0 ? 1 : share_of(phase, Kind::Start);
}

double BuildFx::Tracker::reveal(Cell at, double now) const {
    const double phase = this->phase(at, Kind::Complete, now);
    return UiKit::reduce_motion() || phase < 0 || phase >= REVEAL ? -1 : phase / REVEAL;
}


// Closes round the footprint; then a spark runs along it.
void BuildFx::draw_outline(Canvas& canvas, Points outline, float share, double now, const Colour& accent) {
    float around = 0;
    for (size_t i = 0; i < outline.size(); ++i) around += outline[i].distance(outline[(i + 1) % outline.size()]);

    auto walk = [&](float way, std::vector<Vec2>* passed) {
        for (size_t i = 0; i < outline.size(); ++i) {
            const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
            const float edge = a.distance(b);
            if (passed) passed->push_back(a);
            if (way <= edge) return a.lerp(b, way / std::max(edge, 0.001f));
            way -= edge;
        }
        return outline.front();
    };
    std::vector<Vec2> drawn;
    const Vec2 end = walk(around * share, &drawn);
    drawn.push_back(end);
    canvas.polyline(drawn, accent.with_alpha(0.2f), 6);
    canvas.polyline(drawn, accent.with_alpha(0.95f), 2);
    if (share < 0.999f || UiKit::reduce_motion()) return;

    const Vec2 spark = walk(around * float(std::fmod(now * 0.5, 1.0)), nullptr);
    canvas.disc(spark, 3.2f, ICE.with_alpha(0.25f));
    canvas.disc(spark, 1.5f, {1, 1, 1, 0.9f});
}

Text BuildFx::time_left(double seconds) {
    const auto minutes = int64_t(std::ceil(seconds / 60));
    if (minutes < 24 * 60) return Clock::format_duration(seconds);
    return fmt("%d%s %02d:%02d", minutes / (24 * 60), tr("ui.time.day_short"), minutes / 60 % 24, minutes % 60);
}

void BuildFx::draw_ring(Canvas& canvas, Vec2 centre, float radius, double progress, double seconds, float text_size,
                        const Colour& accent) {
    const double done = clamp(progress, 0.0, 1.0);
    const float small = std::floor(0.82f * text_size), least = UiKit::px(11);         // of what can be read
    if (small >= least) canvas.disc(centre, radius + 3, INK.with_alpha(0.78f));
    canvas.circle(centre, radius, {1, 1, 1, 0.12f}, 3);
    if (done > 0.002) {
        const float end = -QUARTER + 4 * QUARTER * float(done);
        canvas.arc(centre, radius, -QUARTER, end, accent.with_alpha(0.3f), 6);
        canvas.arc(centre, radius, -QUARTER, end, ICE, 2.6f);
    }
    if (text_size <= 0) return;

    if (small >= least) draw_text(canvas, centre, fmt_percent(100 * done), small, palette::WHITE);
    text_size = std::max(text_size, least);
    draw_text(canvas, centre + Vec2{0, radius + 0.95f * text_size}, time_left(seconds), text_size, palette::WHITE);
}

void BuildFx::draw_end(Canvas& canvas, Points outline, const Effect& effect, double now, const Text& label, float text_size, float flat) {
    if (UiKit::reduce_motion()) return;

    const double phase = Tracker::phase(effect, now);
    if (effect.kind == Kind::Complete) draw_complete(canvas, outline, phase, label, text_size, flat);
    if (effect.kind == Kind::Upgrade) draw_upgrade(canvas, outline, phase, effect.from, effect.level, text_size);
    if (effect.kind == Kind::Demolish) draw_demolish(canvas, outline, phase, hash_text(effect.at.key()), flat);
}
