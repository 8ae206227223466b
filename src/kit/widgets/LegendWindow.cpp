#include "kit/widgets/LegendWindow.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/audio/AudioHub.h"
#include "kit/hub/HubWidgets.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Layer.h"
#include "platform/textures/TexturePart.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"

using UiKit::Role;

namespace {

constexpr int LAYER = 120;
constexpr double MIX_SECONDS = 0.9;
constexpr float DASH = 54, DASH_GAP = 6, OUTLINE = 4;

// How a picture moves while it is looked at: it grows and drifts, every other one to the other side.
constexpr float SCALE = 1.04f, GROWTH = 0.07f, DRIFT_X = 0.025f, DRIFT_Y = 0.012f;

// Shares of the window. Wide: text at the left, pictures at the right; else pictures above the text.
constexpr float SHADE_END = 0.44f, SHADE_FADE = 0.62f, PICTURE_HEIGHT = 0.62f, TEXT_TOP = 0.24f;
constexpr float LOW = 700;                             // a window where the text needs all of the height
constexpr float LETTERS = 0.031f, SMALLEST = 24, LARGEST = 40;      // of a paragraph: by the height of a wide window

Vec2 drift(int page, float eased) {
    return {(page % 2 ? -DRIFT_X : DRIFT_X) * eased, (page % 3 ? -DRIFT_Y : DRIFT_Y) * eased};
}

void shade(Canvas& canvas, const Rect& rect, const Colour& from, const Colour& to, bool upright) {
    const Vec2 corners[] = {rect.position(), {rect.right(), rect.y}, rect.end(), {rect.x, rect.bottom()}};
    const Colour colours[] = {from, upright ? from : to, to, upright ? to : from};
    canvas.polygon(corners, colours);
}

}


LegendWindow& LegendWindow::open(Node& from, Story story) {
    return from.top().add<Layer>(LAYER).add<LegendWindow>(std::move(story));
}

LegendWindow::LegendWindow(Story story) : story_(std::move(story)), pictures_(story_.pages.size()) {
    cover().pointer(Pointer::Stop);
    keep_focus(true);
}

bool LegendWindow::quiet() const { return story_.instant || UiKit::reduce_motion(); }

// --- what it is made of

void LegendWindow::build() {
    art_ = &add<Drawing>([this](Canvas& canvas, Vec2) { draw_art(canvas); }).pointer(Pointer::Ignore).cover();
    add<Drawing>([this](Canvas& canvas, Vec2) { draw_shade(canvas); }).pointer(Pointer::Ignore).cover();
    build_texts();

    AudioHub::file_finished.connect(this, [this](const Text& file) {
        if (done_ || file.empty() || file != narration_) return;
        narration_ = {};
        turn_in_ = AUTO_DELAY;
    });
    if (!story_.bed.empty()) AudioHub::bed(story_.bed, true);
    resized();
    show_page(clamp(story_.first, 0, std::max(last(), 0)));
    if (!quiet()) UiKit::fade(*this, 0, 1, 0.35);
}

// Also once a phone has been folded.
void LegendWindow::build_texts() {
    using HubKit::u;
    pixel_ = UiKit::pixel();
    if (column_) column_->free();
    if (skip_) skip_->free();
    auto write = [this](Node& in, const Text& text, Role role, float more, const Colour& colour, const Font& font) -> Label& {
        TextStyle style = {font, HubWidgets::fs(role) + more, colour};
        style.outline = story_.ink.with_alpha(0.9f);
        style.outline_size = OUTLINE;
        return in.add<Label>(text).style(style).pointer(Pointer::Ignore);
    };
    column_ = &add<Column>(u(12));
    auto& head = column_->add<Row>(u(10));
    write(head, capitals(story_.kicker), Role::Caption, 1, story_.accent, UiKit::FONT_MONO).shorten().expand_x();
    counter_ = &write(head, {}, Role::Caption, 2, story_.text, UiKit::FONT_MONO);
    write(*column_, story_.title, Role::H1, 4, story_.text, UiKit::FONT_DISPLAY).shorten();
    dashes_ = &column_->add<Drawing>([this](Canvas& canvas, Vec2 size) { draw_dashes(canvas, size); }).min_height(6);
    paragraphs_ = &column_->add<Scroll>().pointer(Pointer::Pass).expand();

    auto& buttons = column_->add<Row>(u(10));
    back_ = &make_button(buttons, story_.back, true);
    back_->name("Back");
    back_->pressed.connect(this, [this] { back(); });
    next_ = &make_button(buttons, story_.next, false);
    next_->name("Next").expand_x();
    next_->pressed.connect(this, [this] { next(); });
    skip_ = &make_button(*this, story_.skip, true);
    skip_->name("Skip");
    skip_->pressed.connect(this, [this] { close(); });
}

Button& LegendWindow::make_button(Node& in, const Text& key, bool ghost) {
    if (story_.make_button) return story_.make_button(in, tr(key), ghost);

    auto variant = ghost ? NeonButton::Ghost : NeonButton::Primary;
    auto& button = in.add<NeonButton>(tr(key), variant, ghost ? story_.accent : palette::NEON_BLUE);
    return button.least_height(std::max(HubKit::u(46), 46.0f)).min_width(HubKit::u(112));
}

void LegendWindow::resized() {
    const Vec2 window = size();
    if (window.x < 10 || !column_) return;

    wide_ = window.x > 1.05f * window.y;
    const float m = clamp(0.06f * std::min(window.x, window.y), 16.0f, 56.0f);
    const float top = window.y < LOW ? 1.4f * m : TEXT_TOP * window.y;
    if (wide_) column_->rect({m, top, SHADE_END * window.x - 1.8f * m, window.y - top - m});
    else column_->rect({0.8f * m, 0.5f * window.y, window.x - 1.6f * m, 0.5f * window.y - 0.9f * m});

    const Vec2 skip = skip_->minimum_size();
    skip_->rect({Vec2{window.x - skip.x - 0.6f * m, 0.5f * m}, skip});
    style_paragraph();
    if (!UiKit::still_suits(pixel_))
        later_once("folded", [this] {
            build_texts();
            show_texts();
            resized();
        });
}

// --- turning pages

void LegendWindow::next() {
    if (done_) return;
    if (index_ >= last()) close();
    else show_page(index_ + 1);
}

void LegendWindow::back() {
    if (!done_ && index_ > 0) show_page(index_ - 1);
}

void LegendWindow::show_page(int page) {
    stop_narration();
    previous_ = shown_ ? index_ : -1;
    index_ = page;
    zoom_time_ = 0;
    mix_ = shown_ && !story_.instant ? 0 : 1;
    turn_in_ = -1;
    shown_ = true;

    show_texts();
    narrate();
    art_->redraw();
    texture_part::is_read(frame_tex(page + 1));        // a browser needs a moment for it
    frame_changed(page);
}

void LegendWindow::show_texts() {
    const bool first = index_ == 0;
    counter_->text(fmt("%d / %d", index_ + 1, story_.pages.size()));
    back_->enabled(!first).opacity(first ? 0.45f : 1);
    next_->text(tr(index_ >= last() ? story_.close : story_.next));
    show_paragraph();
    dashes_->redraw();
}

void LegendWindow::show_paragraph() {
    const std::vector<Label*> shown = paragraphs_->children<Label>();
    for (Label* old : shown) {
        if (old != paragraph_.get() || quiet() || !in_tree()) old->free();
        else old->animate().opacity(0, 0.25).motion({0, -HubKit::u(18)}, 0.25).done([old] { old->free(); });
    }
    const Text text = last() < 0 ? Text() : tr(story_.pages[size_t(index_)].text);
    auto& fresh = paragraphs_->add<Label>(text);
    fresh.wrap().line_spacing(4).text_align(Align::Begin, Align::Begin).pointer(Pointer::Ignore).name("Para");
    const bool moves = !shown.empty() && !quiet();
    paragraph_ = &fresh;
    style_paragraph();
    paragraphs_->value({});
    if (!moves) return;

    Tween rise = fresh.animate();
    rise.opacity(0, 1, 0.6).ease(Ease::CubicOut).delay(0.12);
    rise.motion({0, HubKit::u(14)}, {}, 0.6).ease(Ease::CubicOut).delay(0.12);
}

void LegendWindow::style_paragraph() {
    if (!paragraph_) return;

    const float letters = wide_ ? std::max(HubKit::fs(24), clamp(LETTERS * height(), SMALLEST, LARGEST)) : std::max(HubKit::fs(19), 19.0f);
    TextStyle style = {UiKit::FONT_REGULAR, letters, story_.text};
    style.outline = story_.ink.with_alpha(0.9f);
    style.outline_size = OUTLINE;
    paragraph_->style(style);
}

void LegendWindow::narrate() {
    const Text voice = last() < 0 ? Text() : story_.pages[size_t(index_)].voice;
    if (!voice.empty() && AudioHub::play_file(voice)) narration_ = voice;
}

void LegendWindow::stop_narration() {
    if (!std::exchange(narration_, {}).empty()) AudioHub::stop_file();
}

void LegendWindow::step(double dt) {
    if (done_) return;

    const bool still = UiKit::reduce_motion();
    const bool moves = mix_ < 1 || (!still && zoom_time_ < KB_SECONDS) || (story_.paint && UiKit::signs_move());
    if (!still) zoom_time_ += dt;
    mix_ = std::min(1.0f, mix_ + float(dt / MIX_SECONDS));
    if (moves) art_->redraw();

    if (turn_in_ < 0) return;
    turn_in_ -= dt;
    if (turn_in_ < 0 && index_ < last()) show_page(index_ + 1);
}

void LegendWindow::close() {
    if (std::exchange(done_, true)) return;

    stop_narration();
    if (!story_.bed.empty()) AudioHub::bed(story_.bed, false);
    Handle<LegendWindow> alive(this);
    closed();
    if (!alive) return;

    auto layer = dynamic_cast<Layer*>(parent());
    auto leave = [all = Handle<Node>(layer ? static_cast<Node*>(layer) : this), then = story_.closed] {
        if (all) all->free();
        if (then) then();
    };
    if (quiet() || !in_tree()) return leave();
    pointer(Pointer::Ignore);
    UiKit::fade(*this, opacity(), 0, 0.25, leave);
}

void LegendWindow::leaving() { stop_narration(); }

// --- what players do

bool LegendWindow::input(const Event& event) {
    if (event.primary_release() && !event.cancelled) next();
    return event.pointer();
}

bool LegendWindow::input_last(const Event& event) {
    return !done_ && turn_by_key(*this, event);
}

// --- drawing

Vec2 LegendWindow::art_focus() const { return size() * (wide_ ? Vec2{0.74f, 0.5f} : Vec2{0.5f, 0.26f}); }

Texture LegendWindow::frame_tex(int page) {
    if (page < 0 || page > last()) return {};

    auto& known = pictures_[size_t(page)];
    if (known) return *known;
    known = story_.pages[size_t(page)].atlas_art;
    for (const Text& file : story_.pages[size_t(page)].arts) {
        const Texture art = Texture::exists(file) ? Texture::load(file) : Texture();
        if (!art) continue;
        known = art;
        break;
    }
    return *known;
}

void LegendWindow::draw_art(Canvas& canvas) {
    canvas.rect(area(), story_.ink);
    if (previous_ >= 0 && mix_ < 1) draw_page(canvas, previous_, 1, KB_SECONDS);
    draw_page(canvas, index_, mix_, zoom_time_);
}

void LegendWindow::draw_page(Canvas& canvas, int page, float alpha, double time) {
    const float eased = UiKit::reduce_motion() ? 0 : float(smoothstep(0, KB_SECONDS, time));
    if (const Texture art = frame_tex(page)) return draw_picture(canvas, art, page, alpha, eased);
    if (!story_.paint) return;

    const float scale = SCALE + GROWTH * eased;
    const Vec2 focus = art_focus();
    canvas.push(focus * (1 - scale) + drift(page, eased) * size(), 0, {scale, scale});
    story_.paint(canvas, area(), {page, page == index_ ? zoom_time_ : time, focus, alpha});
    canvas.pop();
}

void LegendWindow::draw_picture(Canvas& canvas, const Texture& art, int page, float alpha, float eased) {
    const Vec2 room = {width(), wide_ ? height() : PICTURE_HEIGHT * height()};
    const Vec2 natural = art.size();
    const Vec2 drawn = natural * std::max(room.x / natural.x, room.y / natural.y) * (SCALE + GROWTH * eased);
    const Vec2 corner = room / 2 - drawn * Vec2{wide_ ? 0.5f : 0.6f, 0.5f} + drift(page, eased) * room;
    canvas.texture(art, {corner, drawn}, {1, 1, 1, alpha});
    if (wide_) return;

    const float melt = 0.16f * height();
    shade(canvas, {0, room.y - melt, width(), melt + 2}, story_.ink.with_alpha(0), story_.ink.with_alpha(alpha), true);
    canvas.rect({0, room.y + 2, width(), height() - room.y}, story_.ink.with_alpha(alpha));
}

// So that the text is read wherever it stands.
void LegendWindow::draw_shade(Canvas& canvas) const {
    const float w = width(), h = height();
    const Colour clear = story_.ink.with_alpha(0);
    if (wide_) {
        const Colour dark = story_.ink.with_alpha(0.9f);
        canvas.rect({0, 0, SHADE_END * w, h}, dark);
        shade(canvas, {SHADE_END * w, 0, (SHADE_FADE - SHADE_END) * w, h}, dark, clear, false);
        const float x = 0.995f * SHADE_END * w;
        canvas.line({x, 0.08f * h}, {x, 0.92f * h}, story_.accent.with_alpha(0.35f));
    } else {
        const Colour dark = story_.ink.with_alpha(0.93f);
        canvas.rect({0, 0.46f * h, w, 0.54f * h}, dark);
        shade(canvas, {0, 0.32f * h, w, 0.14f * h}, clear, dark, true);
    }
    shade(canvas, {0, 0, w, 0.12f * h}, story_.ink.with_alpha(0.6f), clear, true);
}

void LegendWindow::draw_dashes(Canvas& canvas, Vec2 size) const {
    const int count = std::max(last() + 1, 1);
    const float wide = std::min((size.x - DASH_GAP * float(count - 1)) / float(count), DASH);
    for (int i = 0; i < count; ++i) {
        const Colour colour = i == index_ ? story_.accent : story_.text.with_alpha(i < index_ ? 0.55f : 0.18f);
        canvas.rect({float(i) * (wide + DASH_GAP), 1, wide, 4}, colour);
    }
}
