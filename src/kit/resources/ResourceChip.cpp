#include "kit/resources/ResourceChip.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "kit/pictures/IconLib.h"
#include "kit/widgets/NeonEmoji.h"
#include "platform/tree/Stage.h"
#include "rules/economy/StorageLogic.h"

namespace {

constexpr Colour PLASMA_COLOR = Colour::hex(0xd24bff), DARK_EDGE = Colour::hex(0xb48bf5);
constexpr Colour BODY = Colour::hex(0x0d1b2b), DARK_BODY = Colour::hex(0x20192e);
constexpr double STILL = 0.005;                        // per minute
constexpr const char* ART = "scenes/ui/bridge_resources.webp";
const List SAMPLES = List::of("metal", "water", "energy", "plasma", "science", "dark_matter");

struct Code {
    const char* resource;
    const char* code;
};
constexpr Code CODES[] = {{"metal", "MT"},   {"dark_matter", "DM"}, {"water", "H₂O"},  {"energy", "EN"},  {"science", "SCI"},
                          {"volatiles", "VOL"}, {"he3", "D"},       {"exotic", "EXO"}, {"plasma", "PLS"}, {"ancient_knowledge", "Q"}};

Text code_of(const Text& resource) {
    for (const Code& known : CODES)
        if (resource == known.resource) return known.code;
    return text::upper(text::cut(resource, 0, 3));
}

// "39k" instead of "39.6k"
Text without_tenths(const Text& amount) {
    const std::vector<Text> parts = text::split(text::replace(amount, ",", "."), ".");
    return parts.size() == 2 ? parts[0] + text::cut(parts[1], 1, 1) : amount;
}

}

struct ResourceChip::Places {
    Rect body, cell;
    float k, left, room;                               // of the texts
};

ResourceChip::ResourceChip(const Text& resource) : resource_(resource) {
    accent_ = resource == "plasma" ? PLASMA_COLOR : palette::of_resource(resource);
    pointer(Pointer::Pass).cursor(Cursor::Hand).tooltip(tr("res." + resource));
    min_size(88, 38);
    steps(false);
}

void ResourceChip::set_compact(bool compact) {
    compact_ = compact;
    float k = compact ? UiKit::px(1) : 1;
    min_size((compact ? 46 : 88) * k, 38 * k);
    redraw();
}

void ResourceChip::plus_room(bool kept) {
    plus_ = kept;
    redraw();
}

void ResourceChip::set_value(double amount) {
    if (has_value_ && nearly(amount, value_)) return;

    if (has_value_ && std::fabs(amount - value_) > 0.5 && !UiKit::reduce_motion()) {
        flash_ = 1;
        flash_colour_ = amount > value_ ? palette::LIME : palette::RED;
        steps(visible_in_tree());
    }
    value_ = amount;
    shown_.to(*this, float(amount), has_value_ ? UiKit::T_COUNT : 0);
    has_value_ = true;
}

void ResourceChip::set_rate(double per_minute) {
    if (std::fabs(per_minute - rate_) < STILL) return;

    rate_ = per_minute;
    redraw();
}

void ResourceChip::notified(Notice notice) {
    if (notice == Notice::Shown || notice == Notice::Hidden) steps(visible_in_tree() && flash_ > 0);
}

void ResourceChip::step(double dt) {
    flash_ = std::max(0.0, flash_ - dt / UiKit::T_FLASH);
    if (flash_ == 0) steps(false);
    if (flash_ == 0 || UiKit::step_is_due()) redraw();
}

Texture ResourceChip::sample(const Text& id) {
    const int64_t index = SAMPLES.find(id);
    const Texture art = index < 0 ? Texture() : Texture::load(ART);
    if (!art) return {};

    const Vec2 cell = art.size() / Vec2{3, 2};
    return art.cell({cell * Vec2{float(index % 3), float(index / 3)}, cell});
}

bool ResourceChip::draw_sample(Canvas& canvas, const Text& id, const Rect& rect) {
    if (const Texture art = sample(id)) {
        canvas.texture(art, rect);
        return true;
    }
    Text resource = id == "sparkle" ? Text("gems") : id;
    if (StorageLogic::def(resource).empty()) return false;

    Text icon = StorageLogic::icon(resource);
    if (!NeonEmoji::has(icon) && !IconLib::peek_emoji(icon)) return false;
    NeonEmoji::draw(canvas, icon, rect, 0, false, 0.6f);
    return true;
}

ResourceChip::Places ResourceChip::places() const {
    Places places;
    places.k = compact_ ? UiKit::px(1) : 1;
    places.body = area().grown(-0.5f);
    places.cell = {places.body.x + 1, places.body.y + 1, compact_ ? 25 * places.k : 34, places.body.h - 2};
    places.left = places.cell.right() + (compact_ ? 3 : 5) * places.k;
    places.room = width() - (compact_ ? 1.5f : 3) * places.k - places.left;
    return places;
}

void ResourceChip::draw(Canvas& canvas) {
    const Places places = this->places();
    draw_body(canvas, places);
    draw_amount(canvas, places);
    draw_trend(canvas, places);
}

void ResourceChip::draw_body(Canvas& canvas, const Places& places) {
    bool dark = resource_ == "dark_matter", empty = is_empty();
    float flash = float(flash_);
    auto outline = UiKit::chamfer(places.body, 6 * places.k);
    canvas.polygon(outline, dark ? DARK_BODY : BODY);
    if (flash > 0 && !empty) canvas.polygon(outline, flash_colour_.with_alpha(0.16f * flash));

    const Rect& cell = places.cell;
    canvas.polygon(UiKit::chamfer(cell, 5 * places.k), accent_.with_alpha(0.1f));
    canvas.line({cell.right(), cell.y + 3}, {cell.right(), cell.bottom() - 3}, palette::LINE.with_alpha(0.9f));

    Colour edge = palette::LINE.mix(flash_colour_, flash);
    if (dark) edge = edge.mix(DARK_EDGE, 0.65f);
    canvas.polyline(outline, edge.with_alpha(empty ? 0.9f : 0.9f + 0.1f * flash), 1 + 0.8f * flash, true);
    canvas.line({cell.w + 6, 0.5f}, {0.7f * width(), 0.5f}, {1, 1, 1, 0.1f});

    float side = compact_ ? 26 * places.k : 33;
    Rect picture = {cell.center() - Vec2{side, side} / 2, {side, side}};
    if (draw_sample(canvas, resource_, picture)) return;
    if (NeonEmoji::has(resource_)) NeonEmoji::draw(canvas, resource_, picture, 0, false, 0.6f);
    else UiKit::draw_glow_circle(canvas, cell.center(), 3 * places.k, accent_, 0.6f);
}

Text ResourceChip::amount(double of, const Places& places) const {
    const Text whole = fmt_num(std::floor(of));        // no more than can be spent
    return compact_ && UiKit::FONT_MONO.width(whole, std::round(14 * places.k)) > places.room ? without_tenths(whole) : whole;
}

float ResourceChip::fitting_letters() const {
    const Places places = this->places();
    const Text amount = this->amount(value_, places);
    float size = compact_ ? std::round(14 * places.k) : 16;
    const float least = compact_ ? std::round(9 * places.k) : 9;       // rather small than cut
    while (size > least && UiKit::FONT_MONO.width(amount, size) > places.room) --size;
    return size;
}

void ResourceChip::draw_amount(Canvas& canvas, const Places& places) {
    const Text amount = this->amount(double(shown_), places);
    const float size = std::min(fitting_letters(), letters_);
    Colour colour = is_empty() ? palette::MUTED : palette::WHITE.mix(flash_colour_, 0.7f * float(flash_));
    canvas.text(UiKit::FONT_MONO, {places.left, compact_ ? 15 * places.k : 17}, amount, size, colour, Align::Begin, places.room);
}

void ResourceChip::draw_trend(Canvas& canvas, const Places& places) {
    // Above the bar of the store.
    float size = compact_ ? std::round(11 * places.k) : 10, baseline = height() - (compact_ ? 4 * places.k : 7);
    float room = places.room - (plus_ ? (compact_ ? 19.5f : 18) * places.k : 0);
    if (std::fabs(rate_) < STILL) {
        Text code = code_of(resource_);
        if (UiKit::FONT_MONO.width(code, size) > room) return;
        canvas.text(UiKit::FONT_MONO, {places.left, baseline}, code, size, palette::MUTED.with_alpha(0.75f));
        return;
    }

    float s = compact_ ? 3 * places.k : 3.5f, up = rate_ > 0 ? 1 : -1;
    Colour colour = rate_ > 0 ? palette::LIME : palette::RED;
    Vec2 center = {places.left + s, baseline - 0.35f * size};
    const Vec2 arrow[] = {center + Vec2{-s, 0.6f * s * up}, center + Vec2{s, 0.6f * s * up}, center + Vec2{0, -0.7f * s * up}};
    canvas.polygon(arrow, colour);
    if (compact_) return;

    double rate = std::fabs(rate_);
    Text text = rate >= 10 ? fmt_num(rate) : text::fixed(rate, rate < 0.05 ? 2 : 1), unit = tr("colonyui.per_min");
    float x = places.left + 2 * s + 4, left = places.left + room - x;
    if (UiKit::FONT_MONO.width(text + unit, size) <= left) text = text + unit;
    canvas.text(UiKit::FONT_MONO, {x, baseline}, text, size, colour.with_alpha(0.9f), Align::Begin, left);
}
