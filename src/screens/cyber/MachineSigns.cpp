#include "screens/cyber/MachineSigns.h"

#include "base/numbers.h"
#include "base/random.h"
#include "kit/Motion.h"
#include "kit/hub/HubKit.h"
#include "kit/pictures/CosmicAtlas.h"
#include "rules/vessa/FleetSkins.h"

#include <vector>

using namespace palette;

namespace {

constexpr double FRAME = 1.0 / 14;
constexpr int SLICES = 26;
constexpr Colour HOLO = CYAN, ACID = LIME;

// From 0 to 1, the same for the same numbers.
float noise(int64_t a, int64_t b) { return float(hash_numbers({a, b}) & 0xffff) / 65536; }

}


void MachineSign::build() {
    every(FRAME, [this] {
        if (!visible_in_tree() || UiKit::reduce_motion()) return;
        time_ += FRAME;
        redraw();
    });
}


MachineHologram::MachineHologram(const CyberLogic::Contact& contact, double corruption)
    : picture_(CosmicAtlas::ship(contact.type, contact.elite)), accent_(contact.elite ? MAGENTA : ACID),
      seed_(hash_text(contact.id) % 997), corruption_(clamp(corruption, 0.0, 1.0)) {}

// The picture arrives in strips. Some come late and land beside their place.
void MachineHologram::draw(Canvas& canvas) {
    draw_frame(canvas);
    draw_debris(canvas);
    if (!picture_) return;
    const Rect place = FleetSkins::fit_rect(picture_.size(), area().grown(-HubKit::u(8)));
    const int64_t moment = int64_t(time_ * 9);
    const float high = picture_.size().y / SLICES, shown = place.h / SLICES;
    for (int i = 0; i < SLICES; ++i) {
        const bool late = noise(seed_ + moment, i) < 0.05f + 0.12f * float(corruption_);
        const float aside = late ? (noise(moment, 31 * i) - 0.5f) * 0.22f * place.w * float(0.4 + corruption_) : 0;
        const Rect strip = {place.x + aside, place.y + shown * float(i), place.w, shown + 0.5f},
                   part = {0, high * float(i), picture_.size().x, high};
        if (late) canvas.texture_part(picture_, {strip.x + 4, strip.y, strip.w, strip.h}, part, accent_.with_alpha(0.55f));
        canvas.texture_part(picture_, strip, part, Colour{0.8f, 0.96f, 1, late ? 0.6f : 0.94f});
    }
    for (float y = 0; y < height(); y += 4) canvas.line({0, y}, {width(), y}, HOLO.with_alpha(0.05f));
    const float sweep = float(std::fmod(time_ * 0.35 + noise(seed_, 1), 1.0)) * height();
    canvas.rect({0, sweep, width(), 2}, HOLO.with_alpha(0.25f));
}

void MachineHologram::draw_frame(Canvas& canvas) const {
    const Vec2 center = area().center();
    const float reach = 0.46f * std::min(width(), height()), arm = HubKit::u(14), edge = HubKit::u(4);
    canvas.disc(center, 1.3f * reach, HOLO.with_alpha(0.16f), HOLO.with_alpha(0));
    canvas.circle(center, reach, HOLO.with_alpha(0.12f));
    const float turn = float(time_ * 0.4);
    canvas.arc(center, 0.7f * reach, turn, turn + 1.2f, HOLO.with_alpha(0.3f), 2);
    for (Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) {
        const Vec2 at = Vec2{edge, edge} + corner * (size() - Vec2{2 * edge, 2 * edge}), inward = Vec2{1, 1} - 2 * corner;
        const Vec2 bracket[] = {at + Vec2{inward.x * arm, 0}, at, at + Vec2{0, inward.y * arm}};
        canvas.polyline(bracket, accent_.with_alpha(0.75f), 1.5f);
    }
}

void MachineHologram::draw_debris(Canvas& canvas) const {
    const float reach = 0.5f * std::min(width(), height());
    const int pieces = int(18 + 42 * corruption_);
    for (int i = 0; i < pieces; ++i) {
        const float across = noise(seed_, i), up = noise(i, seed_ + 7), life = float(std::fmod(time_ * (0.18 + 0.25 * across) + up, 1.0));
        const Vec2 at = area().center() + Vec2{(across - 0.35f) * 1.6f - 0.9f * life, (up - 0.5f) * 1.5f} * reach;
        canvas.rect({at.x, at.y, HubKit::u(2 + 4 * up) * (1 + life), HubKit::u(1.6)},
                    (across > 0.22f ? accent_ : HOLO).with_alpha(0.7f * (1 - life)));
    }
}


MachineSignal::MachineSignal(const Text& contact, double strength)
    : seed_(hash_text(contact) % 991), strength_(clamp(strength, 0.15, 1.0)) {}

void MachineSignal::draw(Canvas& canvas) {
    const float step = std::max(HubKit::u(3), 2.0f), middle = height() / 2;
    const int64_t passed = int64_t(14 * time_);
    std::vector<Vec2> trace;
    for (int64_t i = 0; float(i) * step <= width(); ++i) {
        const float h = noise(seed_, i + passed), spike = 0.95f * std::pow(h, 6.0f) + 0.18f * (h - 0.5f);
        trace.push_back({float(i) * step, middle - ((i + passed) % 2 ? -spike : spike) * float(strength_) * 0.48f * height()});
    }
    canvas.line({0, middle}, {width(), middle}, ACID.with_alpha(0.18f));
    canvas.glow_line(trace, ACID, {{1.3f, 4}, {1, 0.28f}});
}


void ThreatNotches::draw(Canvas& canvas) {
    const float step = std::min(width() / float(highest_), HubKit::u(20)), high = std::min(height(), HubKit::u(14)),
                top = (height() - high) / 2;
    for (int64_t i = 0; i < highest_; ++i) {
        const float x = step * float(i), tip = 0.85f * step, shoulder = 0.55f * step;
        const Vec2 notch[] = {{x, top}, {x + shoulder, top}, {x + tip, top + high / 2}, {x + shoulder, top + high}, {x, top + high},
                              {x + 0.3f * step, top + high / 2}};
        const Colour lit = ACID.mix(RED, float(i) / float(highest_));
        canvas.polygon(notch, i < level_ ? lit : LINE.with_alpha(0.8f));
    }
}
