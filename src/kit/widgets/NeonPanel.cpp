#include "kit/widgets/NeonPanel.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/pictures/AlienGlyphs.h"
#include "kit/widgets/NeonEmoji.h"

namespace {

constexpr float DENSITY = 0.7f, LEAST_PADDING = 6;
constexpr float LEAST_TITLED_WIDTH = 120;
constexpr float ART_HEIGHT = 84, ART_TOP = 0.21f, ART_BOTTOM = 0.79f, ART_LIGHT = 0.58f;
constexpr float MARK_ROOM = 20;                        // for the sign in the upper right corner, beside the counter
constexpr float RULE_ABOVE = 7;                        // the foot of the header, so that the content has air
constexpr double SHORT_FADE = 0.12;

}

NeonPanel::NeonPanel(const Colour& accent) : accent_(accent) { pointer(Pointer::Pass); }

NeonPanel& NeonPanel::floating(bool floats) {
    floating_ = floats;
    if (plate_) plate_->set_floating(floats ? 1 : 0);
    return *this;
}

NeonPanel& NeonPanel::set_title(const Text& title, const Text& icon, const Text& counter) {
    if (title.empty() && icon.empty() && counter.empty()) {
        if (header_) header_->free();
    } else {
        if (!header_) header_ = &adopt_internal(make<PanelHeader>());
        header_->set(title, icon, counter, accent_);
    }
    content_changed();
    redraw();
    return *this;
}

void NeonPanel::set_tier(int tier) {
    tier_ = clamp(tier, 0, 5);
    if (plate_) plate_->set_param("tier_color", tier_ > 0 ? palette::of_tier(tier_) : Colour{0, 0, 0, 0});
}

void NeonPanel::build() {
    glass_ = &RovidezeGlass::behind_paint(*this, cut_);
    plate_ = &PlateBackdrop::attach(*this);
    if (floating_) plate_->set_floating(1);
    sync();
    set_tier(tier_);
    GlyphMark::attach_corners(*this);
    build_panel();
}

void NeonPanel::sync() {
    if (!plate_) return;

    plate_->set_param("accent", accent_);
    plate_->set_param("cut", cut_);
    plate_->set_param("corners", corners_);
    plate_->set_param("glow", glow_);
    plate_->set_param("tint", tint_);
    plate_->set_param("fill_alpha", fill_alpha_ * 0.23f);
    plate_->set_param("variant", 0);
    plate_->set_param("shadow", 0.35f);
    glass_->material()->set("cut_px", cut_);
    glass_->corners(corners_);
    trace(trace_);
    redraw();
}

// How far the frame is drawn in; the glass follows in the last part. Nothing shines through a panel that floats above
// others: there are texts below.
void NeonPanel::trace(float value) {
    trace_ = value;
    plate_->set_param("trace", value);
    glass_->opacity((floating_ ? 1 : fill_alpha_) * float(smoothstep(0.55, 1, double(value))));
}

void NeonPanel::notified(Notice notice) {
    if (!plate_ || (notice != Notice::PointerIn && notice != Notice::PointerOut)) return;

    float over = notice == Notice::PointerIn ? 1 : 0;
    focus_.to(*this, over, UiKit::D_FAST, [this](float value) { plate_->set_param("focus", value); });
    if (tier_ > 0) tier_light_.to(*this, over, UiKit::T_BRACKET, [this](float value) { plate_->set_param("tier_conv", value); });
}

void NeonPanel::appear(double delay, bool with_scan) {
    if (!plate_) return;

    appearance_.stop();
    if (UiKit::reduce_motion()) {
        trace(1);
        appearance_ = UiKit::tween(*this);
        if (appearance_) appearance_.opacity(0, 1, SHORT_FADE);
        return;
    }
    opacity(1);
    Tween move = UiKit::tween(*this);
    appearance_ = move;
    if (!move) return trace(1);
    move.run(0, 1, UiKit::T_APPEAR, [this](float value) { trace(value); }).ease(UiKit::OUT).delay(delay);
    if (!with_scan) return;

    scan_.stop();
    Tween scan = UiKit::tween(*this);
    scan_ = scan;
    if (scan) scan.run(0.001f, 1, UiKit::T_SCAN, [this](float value) { plate_->set_param("scan", value); }).delay(delay);
}


float NeonPanel::inset() const { return std::max(LEAST_PADDING, std::round(padding_ * DENSITY)); }

float NeonPanel::header_height() const { return header_ ? UiKit::font_size(UiKit::Role::Title) + 16 : 0; }

float NeonPanel::content_width() {
    float widest = header_ ? LEAST_TITLED_WIDTH : 0;
    for (Node& child : members()) widest = std::max(widest, child.least_width());
    return widest + 2 * inset();
}

float NeonPanel::content_height(float width) {
    float highest = 0;
    for (Node& child : members()) highest = std::max(highest, child.least_height(width - 2 * inset()));
    return highest + 2 * inset() + header_height();
}

void NeonPanel::arrange(Vec2 size) {
    float edge = inset(), header = header_height();
    Rect inner = {edge, edge + header, size.x - 2 * edge, size.y - 2 * edge - header};
    for (Node& child : members()) place(child, inner);
    if (header_) header_->rect({edge, edge, inner.w, header});
}

void NeonPanel::draw(Canvas& canvas) {
    Rect frame = area().grown(-1);
    float top = corners_ & UiKit::CUT_TL ? cut_ : 0, bottom = corners_ & UiKit::CUT_BL ? cut_ : 0;
    draw_dossier(canvas, frame);
    if (accent_bar_) {
        float x = frame.x + 3;
        UiKit::draw_glow_line(canvas, {x, frame.y + top + 6}, {x, frame.bottom() - bottom - 6}, accent_, 3, glow_);
    }
    if (white_tick_ && !header_)
        UiKit::draw_white_tick(canvas, frame.position() + Vec2{top + 6, 0}, 16, 2, accent_.mix(palette::WHITE, 0.6f));
}

// The middle band of the picture. It fades in from the left and has no edge anywhere.
void NeonPanel::draw_dossier(Canvas& canvas, const Rect& frame) {
    if (!dossier_ || frame.w <= 64) return;

    float most = UiKit::touchable(ART_HEIGHT);
    float high = std::min(frame.h - 6, most);
    if (high <= 4) return;

    const float right = frame.right() - 6 - dossier_inset_, wide = std::min(0.48f * (right - frame.x), 1.7f * high);
    constexpr int PARTS = 3;
    constexpr float ROWS[] = {0, 0.22f, 0.6f, 1}, COLUMNS[] = {0, 0.5f, 0.8f, 1}, LIGHT[] = {0, 1, 1, 0};
    for (int i = 0; i < PARTS * PARTS; ++i) {
        Vec2 corners[4], uvs[4];
        Colour colours[4];
        for (int corner = 0; corner < 4; ++corner) {
            const int column = i % PARTS + (corner == 1 || corner == 2), row = i / PARTS + corner / 2;
            corners[corner] = {right - wide * (1 - COLUMNS[column]), frame.y + 3 + high * ROWS[row]};
            uvs[corner] = {COLUMNS[column], ART_TOP + (ART_BOTTOM - ART_TOP) * ROWS[row]};
            colours[corner] = {1, 1, 1, ART_LIGHT * LIGHT[column] * LIGHT[row]};
        }
        canvas.polygon(corners, colours, uvs, dossier_);
    }
}


PanelHeader::PanelHeader() { pointer(Pointer::Ignore); }

void PanelHeader::set(const Text& title, const Text& icon, const Text& counter, const Colour& accent) {
    title_ = title;
    icon_ = icon;
    counter_ = counter;
    accent_ = accent;
    redraw();
}

float PanelHeader::content_height(float) { return UiKit::font_size(UiKit::Role::Title) + 16; }

void PanelHeader::draw(Canvas& canvas) {
    float size = UiKit::font_size(UiKit::Role::Title), baseline = size + 1, x = 0;
    if (NeonEmoji::has(icon_)) {
        float side = size + 4, middle = baseline - 0.36f * size;         // of the capitals beside it
        NeonEmoji::draw(canvas, icon_, {0, middle - side / 2, side, side}, 0, false, 0.7f);
        x = side + 8;
    }
    Text title = capitals(title_);
    UiKit::draw_spaced(canvas, UiKit::FONT_DISPLAY, {x, baseline}, title, size, palette::WHITE, 1.6f);
    if (!counter_.empty()) {
        canvas.text(UiKit::FONT_MONO, {0, baseline}, counter_, std::max(size - 3, 10.0f), accent_, Align::End, width() - MARK_ROOM);
    }

    float y = height() - RULE_ABOVE, end = std::min(0.34f * width(), 140.0f);
    canvas.line({0, y}, {width(), y}, palette::LINE.with_alpha(0.9f));
    canvas.line({0, y}, {end, y}, accent_.with_alpha(0.9f));
    canvas.rect({end, y - 1, 18, 3}, palette::EGGPLANT_LIGHT.with_alpha(0.9f));
}
