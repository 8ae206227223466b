#include "kit/hub/HubCards.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"

using namespace palette;

namespace HubKit {

namespace {

constexpr Colour ACCENTS[] = {Colour::hex(0x71dbff), Colour::hex(0xb8a0fb), Colour::hex(0xf0bc83), Colour::hex(0x71dac8)};
constexpr Colour PLATE = Colour::hex(0x111d33), NAV_TEXT = Colour::hex(0xe1e8f5), HEAD_TEXT = Colour::hex(0x9fb0d4);
constexpr const char* BACKDROP = "assets/art/hub/hq_navigation.webp";
constexpr Vec2 BACKDROP_CELL = {256, 128};
constexpr float TAG_GAP = 10, SIDE = 12;
constexpr double FLASH_SECONDS = 0.26;

// What a card says in one word. It is drawn with the card, as its place depends on the texts beside it.
void draw_tag(Canvas& canvas, const Rect& rect, const ActionCard::Label& tag, const Texture& picture = {},
              const Font& font = UiKit::FONT_DISPLAY) {
    const float side = std::min(rect.h - u(8), u(16)), cy = rect.center().y;
    const Tone colours = tone_colors(tag.tone);
    const Rect place = {rect.x + u(3), cy - side / 2, side, side};
    if (!tag.icon.empty()) draw_glyph(canvas, tag.icon, picture, place, colours.icon, 0.7f, tag.tone == "dim");
    draw_text(canvas, font, tag.icon.empty() ? place.x : place.right() + u(4), cy, tag.text, fs(12), colours.text);
}

float tag_width(const ActionCard::Label& tag, const Font& font = UiKit::FONT_DISPLAY) {
    return u(tag.icon.empty() ? 6 : 26) + font.width(tag.text, fs(12));
}

}

// --- tiles

Tile::Tile(const Text& icon, const Text& label) : icon_(icon), label_(label) {
    expand_x().tooltip(label).accessible(label);
    went_down.connect(this, [this] { flash_.from(1).to(*this, 0, FLASH_SECONDS); });
}

Tile& Tile::active(bool active) {
    if (active == active_) return *this;

    active_ = active;
    level_.to(*this, active);
    return *this;
}

void Tile::draw(Canvas& canvas) {
    Rect plate = area().grown(-1);
    float radius = glass(canvas, plate, level_, hover() * (1 - level_), u(12));
    if (flash_ > 0.01f) {
        StyleBox box;
        box.border = rovideze(2).mix(WHITE, 0.3f).with_alpha(0.9f * flash_);
        box.glow = NEON_BLUE.with_alpha(0.35f * flash_);
        box.glow_size = std::floor(u(6));
        canvas.box(box.all_borders(1).all_radii(std::floor(radius)), plate);
    }
    float side = std::round(u(UiKit::is_phone() ? 28 : 24));
    Colour icon = level_ > 0 ? rovideze(2).mix(NEON_BLUE, 1 - level_) : rovideze(1).mix(MUTED, 0.25f);
    draw_icon(canvas, icon_, {(width() - side) / 2, u(7), side, side}, icon, 0.3f + 0.8f * level_);

    const Font& font = UiKit::FONT_DISPLAY;
    float size = fit_size(font, label_, std::max(std::round(u(11)), 10.0f), width() - u(8), 8);
    Colour colour = MUTED.mix(WHITE, std::max(float(level_), 0.5f * hover()));
    canvas.text(font, {(width() - font.width(label_, size)) / 2, height() - u(8)}, label_, size, colour);
    light_bar(canvas, plate, radius, level_);
    if (badge_ <= 0) return;
    const Text count = badge_text(badge_);
    draw_text(canvas, UiKit::FONT_MONO, width() - u(7) - UiKit::FONT_MONO.width(count, fs(10)), u(12), count, fs(10), CYAN);
}

// --- cards of a list

ActionCard::ActionCard(const Text& icon, const Text& title, float row_height)
    : icon_(icon), title_(title), picture_(tex(icon)), row_height_(row_height) {
    expand_x().accessible(title);
}

ActionCard& ActionCard::tag(const Label& tag) {
    tag_ = tag;
    tag_picture_ = tex(tag.icon);
    redraw();
    return *this;
}

ActionCard& ActionCard::selected(bool selected, bool at_once) {
    if (selected == selected_ && !at_once) return *this;

    selected_ = selected;
    level_.to(*this, selected, at_once ? 0 : UiKit::T_TAB);
    return *this;
}

std::vector<ActionCard::Placed> ActionCard::placed(float width) const {
    std::vector<Placed> result;
    if (width <= 10) return result;

    float high = std::round(u(24)), left = u(SIDE), x = left, y = std::round(u(row_height_)) - u(4);
    for (const Label& tag : tags_) {
        float wide = tag_width(tag);
        if (x > left && x + wide > width - left) {
            x = left;
            y += high + u(TAG_GAP);
        }
        result.push_back({{x, y, wide, high}, &tag});
        x += wide + u(TAG_GAP);
    }
    return result;
}

float ActionCard::content_height(float width) {
    auto below = placed(width);
    return below.empty() ? std::round(u(row_height_)) : std::ceil(below.back().rect.bottom() + u(11));
}

void ActionCard::draw(Canvas& canvas) {
    Rect card = area().grown(-1);
    float radius = glass(canvas, card, level_, hover() * (1 - level_) * (dim_ ? 0.5f : 1), u(12));
    light_bar(canvas, card, radius, level_);

    float pad = u(SIDE), side = u(34), cy = std::round(u(row_height_)) / 2;
    Rect plate = {pad, cy - side / 2, side, side};
    rounded(canvas, plate, NEON_BLUE.with_alpha(0.1f + 0.14f * level_), std::floor(0.3f * side));
    draw_glyph(canvas, icon_, picture_, plate.grown(-0.12f * side), rovideze(level_ > 0.5f ? 2 : 1), 0.5f, dim_);

    float x = pad + side + u(10), right = draw_right(canvas, cy);
    float room = width() - x - pad - (right > 0 ? right + u(8) : 0);
    float size = fit_size(UiKit::FONT_DISPLAY, title_, fs(15), room, 10);
    Colour colour = dim_ ? MUTED.mix(WHITE, 0.55f + 0.45f * level_) : WHITE;
    const float small = fs(12);
    const std::vector<Text> below = subtitle_.empty() ? std::vector<Text>()
        : break_text(UiKit::FONT_REGULAR, small, subtitle_, room, 2).lines;
    const float rise = below.empty() ? 0 : below.size() == 1 ? 0.7f * small : 1.3f * small;
    draw_text(canvas, UiKit::FONT_DISPLAY, x, cy - rise, ellipsize(UiKit::FONT_DISPLAY, title_, size, room), size, colour);
    for (size_t i = 0; i < below.size(); ++i)
        draw_text(canvas, UiKit::FONT_REGULAR, x, cy - rise + 0.7f * small + 0.62f * size + 1.15f * small * float(i), below[i], small,
                  MUTED);
    for (const Placed& tag : placed(width())) draw_tag(canvas, tag.rect, *tag.tag);
}

float ActionCard::draw_right(Canvas& canvas, float cy) const {
    float pad = u(SIDE);
    if (!tag_.text.empty()) {
        float wide = tag_width(tag_, UiKit::FONT_MONO) + u(4), high = std::round(u(24));
        draw_tag(canvas, {width() - pad - wide, cy - high / 2, wide, high}, tag_, tag_picture_, UiKit::FONT_MONO);
        return wide;
    }
    if (!arrow_) return 0;
    chevron(canvas, {width() - pad - u(4), cy}, u(5), false, rovideze(2).with_alpha(0.9f), 2);
    return u(14);
}

// --- navigation

NavItem::NavItem(const Look& look) : look_(look), picture_(tex(look.picture)) {
    Vec2 at = {look.cell.x * BACKDROP_CELL.x, look.cell.y * BACKDROP_CELL.y};
    if (Texture all = Texture::load(BACKDROP)) backdrop_ = all.cell({at, BACKDROP_CELL});
    look_.group = clamp(look.group, 0, int(std::size(ACCENTS)) - 1);
}

NavItem& NavItem::texts(const Text& label, const Text& about) {
    label_ = label;
    about_ = about;
    accessible(label, about);
    tooltip(label);
    redraw();
    return *this;
}

NavItem& NavItem::active(bool active) {
    if (active == active_) return *this;

    active_ = active;
    content_changed();
    level_.to(*this, active);
    return *this;
}

float NavItem::content_height(float) { return std::round(u(!rail_ ? tile_.y : base_height_ + (active_ ? 19.5f : 0))); }

Colour NavItem::accent() const { return ACCENTS[look_.group]; }

Colour NavItem::text_colour() const { return NAV_TEXT.mix(WHITE, std::max(float(level_), 0.6f * hover())); }

void NavItem::draw(Canvas& canvas) {
    Rect plate = area().grown(-1);
    draw_plate(canvas, plate);
    if (rail_) {
        draw_picture(canvas, plate);
        draw_row(canvas, plate);
    } else {
        draw_ground(canvas, plate);
        draw_tile(canvas, plate);
    }
}

void NavItem::draw_plate(Canvas& canvas, const Rect& plate) const {
    StyleBox box;
    box.fill = PLATE.mix(accent().darkened(0.73f), std::max(float(level_), 0.55f * hover()));
    box.border = accent().with_alpha(std::min(1.0f, 0.28f + 0.56f * level_ + 0.12f * hover()));
    if (level_ > 0.05f) {
        box.glow = NEON_BLUE.with_alpha(0.22f * level_);
        box.glow_size = std::floor(u(6) * level_);
    }
    canvas.box(box.all_borders(1).all_radii(std::floor(u(8))), plate);
}

// Over the whole tile, and dark where icon and name stand.
void NavItem::draw_ground(Canvas& canvas, const Rect& plate) const {
    const Rect inside = plate.grown(-u(2.5f));
    if (!backdrop_ || inside.w <= 0 || inside.h <= 0) return;

    const Vec2 part = inside.size() / std::max(inside.w / BACKDROP_CELL.x, inside.h / BACKDROP_CELL.y);
    canvas.texture_part(backdrop_, inside, {(BACKDROP_CELL - part) / 2, part}, {1, 1, 1, 0.6f});
    const Colour dark = PLATE.with_alpha(0.94f), clear = PLATE.with_alpha(0);
    const float y = inside.y + 0.4f * inside.h;
    const Vec2 foot[] = {{inside.x, y}, {inside.right(), y}, inside.end(), {inside.x, inside.bottom()}};
    const Colour shades[] = {clear, clear, dark, dark};
    canvas.polygon(foot, shades);
    canvas.disc({inside.center().x, inside.y + 0.36f * inside.h}, 0.5f * inside.h, dark.faded(0.8f), clear);
}

void NavItem::draw_picture(Canvas& canvas, const Rect& plate) const {
    float high = plate.h - u(6), wide = std::min(2.2f * high, 0.67f * plate.w);
    if (!backdrop_ || high <= 0 || wide <= 0) return;

    Vec2 part = Vec2{wide, high} / std::max(wide / BACKDROP_CELL.x, high / BACKDROP_CELL.y);
    canvas.texture_part(backdrop_, {plate.right() - wide - 3, plate.y + u(3), wide, high}, {(BACKDROP_CELL - part) / 2, part},
                        {1, 1, 1, 0.78f});
}

void NavItem::draw_row(Canvas& canvas, const Rect& plate) const {
    bool tells = level_ > 0.5f && !about_.empty() && height() > u(base_height_ + 8);
    float side = std::round(std::min(u(36), 0.8f * u(base_height_))), cy = tells ? u(base_height_) / 2 : height() / 2;
    draw_glyph(canvas, look_.icon, picture_, {u(13), cy - side / 2, side, side}, rovideze(1).mix(rovideze(2), level_),
               0.3f + 0.7f * level_);

    const Font &font = UiKit::FONT_DISPLAY, &small = UiKit::FONT_REGULAR;
    float x = u(23) + side, room = width() - x - u(8), label_room = room - (badge_ > 0 ? u(34) : 0);
    float size = fit_size(font, label_, fs(18), label_room, 10);
    draw_text(canvas, font, x, cy, ellipsize(font, label_, size, label_room), size, text_colour());
    if (tells) {
        size = fit_size(small, about_, fs(11), room);
        Text about = ellipsize(small, about_, size, room);
        float line = u(base_height_ + 5);
        // It may reach into the picture.
        canvas.text_outline(small, {x, line + 0.36f * size}, about, size, 3, PLATE.with_alpha(0.7f * level_));
        draw_text(canvas, small, x, line, about, size, TEXT_SOFT.with_alpha(level_));
    }
    if (level_ > 0.02f) {
        float wide = std::max(u(4), 3.0f);
        rounded(canvas, {plate.x + 1, plate.y + u(7), wide, plate.h - u(14)}, rovideze(2).with_alpha(level_), std::floor(wide / 2),
                NEON_BLUE.with_alpha(0.5f * level_), std::floor(u(5)));
    }
    if (badge_ > 0) draw_unread(canvas, {width() - u(9), cy}, badge_, Align::End);
}

void NavItem::draw_tile(Canvas& canvas, const Rect& plate) const {
    float side = std::round(u(36));
    draw_glyph(canvas, look_.icon, picture_, {(width() - side) / 2, u(6), side, side}, rovideze(1).mix(rovideze(2), level_),
               0.3f + 0.7f * level_);

    const Font& font = UiKit::FONT_DISPLAY;
    float size = fit_size(font, label_, fs(15), width() - u(8));
    canvas.text(font, {(width() - font.width(label_, size)) / 2, height() - u(8)}, label_, size, text_colour());
    if (level_ > 0.02f) {
        float high = std::max(u(3), 2.0f);
        rounded(canvas, {plate.x + u(12), plate.bottom() - 1 - high, plate.w - u(24), high}, rovideze(2).with_alpha(level_),
                std::floor(high / 2));
    }
    if (badge_ > 0) draw_unread(canvas, {width() - u(4), u(13)}, badge_, Align::End);
}

NavGroupHead& NavGroupHead::text(const Text& text) {
    text_ = capitals(text);
    redraw();
    return *this;
}

void NavGroupHead::draw(Canvas& canvas) {
    static const Font font = UiKit::font_tracked(UiKit::FONT_DISPLAY, 0.9f);
    float cy = height() / 2 + u(1), end = u(12) + draw_text(canvas, font, u(4), cy, text_, fs(11), HEAD_TEXT);
    if (end < width() - u(6)) canvas.line({end, cy}, {width() - u(4), cy}, EDGE.with_alpha(0.7f));
}

// --- headings

SectionHeader::SectionHeader(const Text& title, const Text& count) : Fluent(std::floor(u(8))), title_(title), count_(count) {
    expand_x().pointer(Pointer::Ignore);
}

void SectionHeader::build() {
    add<Drawing>([](Canvas& canvas, Vec2 size) {
        UiKit::draw_glow_line(canvas, {size.x / 2, 0}, {size.x / 2, size.y}, rovideze(2), size.x, 0.6f);
    }).min_size(std::max(u(4), 3.0f), u(18)).center_y().pointer(Pointer::Ignore);
    title_label_ = &add<::Label>().font(UiKit::font_tracked(UiKit::FONT_DISPLAY, 0.8f)).font_size(fs(13));
    title_label_->colour(WHITE.mix(MUTED, 0.12f)).shorten().expand_x();
    tag_ = &add<Chip>().center_y();
    title(title_);
    count(count_);
}

SectionHeader& SectionHeader::title(const Text& title) {
    title_ = title;
    if (title_label_) title_label_->text(capitals(title));
    return *this;
}

SectionHeader& SectionHeader::count(const Text& count) {
    count_ = count;
    if (!tag_) return *this;
    Chip::Content content = tag_of({}, count, {}, "dim");
    content.size = fs(12);
    tag_->content(content).visible(!count.empty());
    return *this;
}

NeonButton& SectionHeader::action(const Text& text, std::function<void()> press, const Text& icon) {
    if (button_) button_->free();
    button_ = &btn(*this, text, icon);
    if (press) button_->pressed.connect(&*button_, std::move(press));
    return *button_;
}

// --- goals

ProgressRow::ProgressRow(const Text& title, double ratio, const Text& value) : Fluent(std::floor(u(10))) {
    expand_x().pointer(Pointer::Pass);
    auto& row = add<Row>(u(10));
    auto& column = row.add<Column>(u(5)).expand_x().center_y();
    auto& head = column.add<Row>(u(8));
    title_ = &label(head, title, 14).wrap().expand_x();
    value_ = &label(head, value, 13, CYAN, true);
    value_->visible(!value.empty());
    bar_ = &column.add<NeonProgress>(NEON_BLUE).value(ratio);
    rewards_ = &column.add<Flow>(u(5), u(4)).hide();
    side_ = &row.add<Column>(u(4)).justify(Align::Center).hide();
}

Node& ProgressRow::rewards() { return rewards_->show(); }

Button& ProgressRow::action(const Text& text, std::function<void()> press, bool primary) {
    if (action_) action_->free();
    side_->show();
    auto& button = primary ? claim_button(*side_, text) : btn(*side_, text).min_width(u(116));
    button.pressed.connect(&button, std::move(press));
    action_ = &button;
    return button;
}

void ProgressRow::state(const Text& text) {
    side_->show();
    if (!state_) state_ = &label(*side_, "", 12, MUTED).text_align(Align::Center);
    state_->text(text);
}

void ProgressRow::draw(Canvas& canvas) {
    glass(canvas, area(), lit_ ? 0.55f : 0, 0, u(10));
    if (lit_) light_bar(canvas, area(), u(10), 0.7f);
}

EmptyState::EmptyState(const Text& icon, const Text& text, const Text& hint, const Text& button, std::function<void()> press)
    : Fluent(u(8)) {
    justify(Align::Center).expand_x().pointer(Pointer::Ignore);
    add<NeonIcon>(icon, u(52)).center_x();
    label(*this, text, 15).font(UiKit::FONT_DISPLAY).wrap().text_align(Align::Center).expand_x();
    if (!hint.empty()) label(*this, hint, 13, TEXT_SOFT).wrap().text_align(Align::Center).expand_x();
    if (button.empty()) return;
    auto& act = btn(*this, button).center_x();
    if (press) act.pressed.connect(&act, std::move(press));
}

}
