#include "screens/profile/Lobby.h"

#include "base/clock.h"
#include "base/preferences.h"
#include "base/random.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/Menus.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "kit/pictures/VantorLogo.h"
#include "platform/delivery/Delivery.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Choice.h"
#include "rules/achievements/AchievementLogic.h"
#include "rules/core/Economy.h"
#include "rules/core/Loc.h"
#include "rules/core/Sim.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/stats/StatsLogic.h"
#include "screens/main/SavedGames.h"
#include "screens/profile/AvatarPicker.h"
#include "screens/profile/LobbyDoors.h"
#include "screens/profile/ProfileSheets.h"
#include "screens/profile/WatchCard.h"

using namespace palette;
using HubKit::fs;
using HubKit::u;

namespace {

constexpr int FIRST_ART = 2, ARTS = 7;                 // in load_01 the ship hangs where the logo stands
constexpr float SIDE = 560, RIGHT = 470, EDGE = 72;    // the two columns of a wide window, and the room around them
constexpr float LOW = 700, SNUG = 800;                 // wide windows with less height need another order, or narrower edges
constexpr float TALL = 1000;                           // upright windows with less height have room for a small logo
constexpr double FADE_IN = 0.32, FADE_OUT = 0.2;
constexpr Colour ART_TINT = {0.92f, 0.92f, 0.96f};
constexpr Colour NIGHT = Colour::hex(0x050813), TRACK = {0.6f, 0.86f, 1, 1};

// Darker where words stand; the picture keeps its middle.
void draw_dusk(Canvas& canvas, Vec2 size) {
    auto shade = [&](const Rect& rect, float left, float top, float right, float bottom) {
        const Vec2 points[] = {{rect.x, rect.y}, {rect.right(), rect.y}, {rect.right(), rect.bottom()}, {rect.x, rect.bottom()}};
        const Colour colours[] = {NIGHT.with_alpha(std::max(left, top)), NIGHT.with_alpha(std::max(right, top)),
                                  NIGHT.with_alpha(std::max(right, bottom)), NIGHT.with_alpha(std::max(left, bottom))};
        canvas.polygon(points, colours);
    };
    const Rect upper = {0, 0, size.x, 0.55f * size.y}, lower = {0, upper.h, size.x, size.y - upper.h};
    if (size.x > size.y) {
        shade({0, 0, 0.52f * size.x, size.y}, 0.72f, 0, 0, 0);
        shade(lower, 0, 0, 0, 0.6f);
    } else {
        shade(upper, 0, 0.55f, 0, 0.25f);
        shade(lower, 0, 0.25f, 0, 0.9f);
    }
}

// A pulse on a track right below a line, as long as the game behind is being made ready.
Node& add_pulse(Node& line) {
    auto& track = line.add<Drawing>([](Canvas& canvas, Vec2 size) {
        const double swing = UiKit::reduce_motion() ? 0 : std::sin(wall::seconds() * 1.5);
        const Vec2 middle = size / 2, half = {std::min(0.34f * size.x, 80.0f), 0}, pulse = {0.8f * half.x * float(swing), 0};
        canvas.line(middle - half, middle + half, TRACK.with_alpha(0.22f), 2);
        canvas.line(middle + pulse - Vec2{12, 0}, middle + pulse + Vec2{12, 0}, TRACK.with_alpha(0.8f), 3);
    });
    track.anchors({0, 1, 1, 1}, 0, 2, 0, 6).pointer(Pointer::Ignore);
    if (!UiKit::reduce_motion()) track.every(0.05, [&track] { track.redraw(); });
    return track;
}

Label& words(Node& in, const Text& text, const Font& font, float size, const Colour& colour) {
    return in.add<Label>(text).style({font, size, colour, GRAPHITE.with_alpha(0.55f), 2.5f});
}

class PencilButton : public Fluent<PencilButton, HubKit::DrawnButton> {
public:
    PencilButton() { min_size(UiKit::for_thumb(std::round(u(38))), UiKit::for_thumb(std::round(u(38)))); }

protected:
    void draw(Canvas& canvas) override {
        const float side = u(17);
        const Vec2 corner = area().center() - Vec2{side, side} / 2;
        auto at = [&](float x, float y) { return corner + Vec2{x, y} * side; };
        const Vec2 wood[] = {at(0.08f, 0.92f), at(0.14f, 0.66f), at(0.74f, 0.06f), at(0.94f, 0.26f), at(0.34f, 0.86f)};
        const Vec2 ring[] = {at(0.6f, 0.2f), at(0.8f, 0.4f)};
        HubKit::glass(canvas, area().grown(-0.5f), 0, hover(), u(9));
        canvas.glow_line(wood, HubKit::rovideze(2), {{1.6f, 5}, {1, 0.16f}}, true);
        canvas.polyline(ring, HubKit::rovideze(2), 1.4f);
    }
};

// One way on.
class DoorButton : public Fluent<DoorButton, HubKit::DrawnButton> {
public:
    explicit DoorButton(const LobbyDoors::Door& door)
        : icon_(door.icon), label_(tr("lobby.w." + door.id)), note_(door.note && Sim::has_save() ? door.note() : Text()) {
        accessible(label_, note_).name(door.id);
    }

protected:
    float content_height(float) override { return std::round(u(68)); }

    void draw(Canvas& canvas) override {
        const Rect rect = area().grown(-0.5f);
        const float middle = width() / 2, side = u(28), room = width() - u(10);
        HubKit::glass(canvas, rect, 0.08f, hover(), u(9));
        // The icon makes way for it.
        const float note = note_.empty() ? 0 : UiKit::FONT_MONO.width(note_, fs(11)) + u(11), free = width() - note - side;
        HubKit::draw_icon(canvas, icon_, {std::min(middle - side / 2, free), u(9), side, side}, HubKit::rovideze(2), 0.7f);
        const float size = HubKit::fit_size(UiKit::FONT_DISPLAY, label_, fs(13), room, fs(9));
        HubKit::draw_centered(canvas, UiKit::FONT_DISPLAY, {middle, u(51)}, label_, size, WHITE);
        canvas.text(UiKit::FONT_MONO, {0, u(20)}, note_, fs(11), CYAN, Align::End, width() - u(7));
    }

private:
    Text icon_, label_, note_;
};

// Another picture at each start; the lobby of one evening keeps its own.
Text art_of_today() {
    static int64_t number = 0;
    if (number == 0) {
        const int64_t last = preferences::get("start", "art", -1).whole(-1);
        const int64_t next = last < 0 ? decoration().whole(0, ARTS - 1) : (last + 1) % ARTS;
        preferences::set("start", "art", next);
        preferences::save();
        number = FIRST_ART + next;
    }
    return fmt("assets/art/keyart/load_%02d.webp", number);
}

}


Lobby::Lobby(bool loading, const Text& art) : art_(art.empty() ? art_of_today() : art), loading_(loading), from_game_(!loading) {
    cover().pointer(Pointer::Stop).name("Lobby");
}

void Lobby::build() {
    add<ColourRect>(GRAPHITE).cover();
    if (Texture art = Texture::load(art_)) add<TextureRect>(art, PictureFit::Cover).colour(ART_TINT).cover();
    add<Drawing>(draw_dusk).cover();
    page_ = &add<Node>().cover();
    fill();
    auto cover = [this] { Navigator::current()->covered(!left_); };    // nobody sees the game meanwhile
    if (UiKit::reduce_motion()) cover();
    else animate().opacity(0, 1, FADE_IN).ease(UiKit::OUT).done(cover);
    leaving.connect(this, cover);
    Sim::state_changed.connect(this, [this](const Text& section) {
        if (section == "profile" || section == "all") fill_soon();
    });
}

void Lobby::resized() {
    if (filled_for_ != size()) fill_soon();
}

void Lobby::translated() { fill_soon(); }

bool Lobby::low() const { return !upright() && (UiKit::is_handheld() || height() < LOW); }

float Lobby::side() const { return std::min(SIDE, (low() ? 0.38f : 0.46f) * width()); }

void Lobby::fill_soon() {
    if (page_) later_once("fill", [this] { fill(); });
}

void Lobby::fill() {
    const Economy::Look look;
    page_->free_children();
    filled_for_ = size();
    if (upright()) arrange_upright();
    else arrange_wide();
}

void Lobby::arrange_wide() {
    if (low()) return arrange_low();
    const float edge = std::min(EDGE, 0.05f * width());
    const bool snug = height() < SNUG;
    auto& rows = page_->add<Margin>(edge, snug ? 20 : 44, edge, snug ? 16 : 36).cover().add<Column>(snug ? 14 : 22);
    auto& row = rows.add<Row>().expand_y();
    auto& left = row.add<Column>(14).min_width(side());
    left.spacer(0.7f);
    add_logo(left);
    left.spacer(1);
    add_captain(left);
    add_way_in(left);
    row.spacer();
    auto& right = row.add<Column>(14).min_width(std::min(RIGHT, 0.4f * width()));
    add_doors(right);
    right.spacer();
    right.add<SavedGames>();
    add_watch(right);
    add_figures(rows);
}

// A phone on its side, or a small laptop: the way in stands beside the captain, and the rest below them.
void Lobby::arrange_low() {
    auto& scroll = page_->add<Scroll>().cover();
    auto& rows = scroll.add<Margin>(24, 18, 24, 18).add<Column>(16);
    auto& row = rows.add<Row>(20);
    auto& left = row.add<Column>(10).min_width(side());
    add_logo(left);
    left.add<Node>();                                  // some air
    add_way_in(left);
    auto& right = row.add<Column>(14).expand_x();
    add_doors(right);
    add_captain(right);
    right.add<SavedGames>();
    add_watch(rows);
    add_figures(rows);
}

void Lobby::arrange_upright() {
    auto& scroll = page_->add<Scroll>().cover();                   // short windows scroll
    auto& column = scroll.add<Margin>(u(12), u(12), u(12), u(10)).add<Column>(std::round(u(8)));
    add_doors(column);
    column.spacer(0.6f);
    add_logo(column);
    column.spacer(1);
    const bool trouble = column.add<SavedGames>().visible();
    const bool low = trouble || UiKit::is_low_phone();     // the way in stands in sight without scrolling
    if (!low) add_watch(column);
    if (!trouble) add_captain(column);
    add_way_in(column);
    if (trouble) add_captain(column);
    if (low) add_watch(column);
    add_figures(column);
}

void Lobby::add_doors(Node& in) {
    auto& row = in.add<Row>(std::round(u(8)));
    for (const LobbyDoors::Door& door : LobbyDoors::all())
        row.add<DoorButton>(door).expand_x().pressed.connect(this, [this, open = door.open] { adopt(open()); });
}

void Lobby::add_logo(Node& in) {
    const float room = upright() ? width() - 2 * u(20) : side();
    const bool small = upright() && height() < TALL;
    const float emblem = small ? 70 : upright() ? 126 : height() >= 900 ? 190 : height() >= SNUG ? 110 : 80;
    float size = small ? 34.0f : upright() ? 50.0f : 46.0f;
    while (size > 18 && VantorLogo::words_width(size) > room - 12) --size;
    in.add<VantorLogo>(emblem, size).center_x();
    const Text line = tr(loading_ && !waits_ ? "ui.start.preparing" : "ui.start.tagline");     // or the button says so
    tagline_ = &words(in, line, UiKit::FONT_REGULAR, UiKit::readable(15), HubKit::TEXT_SOFT).text_align(Align::Center);
    if (loading_) pulse_ = &add_pulse(*tagline_);
}

// In the same line, so that nothing jumps under the player's finger.
void Lobby::finish_loading() {
    loading_ = false;
    if (pulse_) pulse_->free();
    if (tagline_) tagline_->text(tr("ui.start.tagline"));
}

// Newcomers see that somebody is up; they have to come aboard before they can write.
void Lobby::add_watch(Node& in) {
    Owned<WatchCard> card = make<WatchCard>();
    if (!Sim::has_save()) card->pointer(Pointer::Ignore);
    in.adopt(std::move(card)).pressed.connect(this, [this] {
        leave();
        Navigator::go({"chat", "channel", "friends"});
    });
}

// Portrait, name, standing and world.
void Lobby::add_captain(Node& in) {
    const Text avatar = AvatarLogic::current(), nick = ProfileLogic::nick();
    auto& row = in.add<HubKit::GlassBox>(10.0f, 0.2f).add<Row>(std::round(u(14)));
    auto& face = row.add<AvatarView>(avatar, std::round(u(upright() ? 92 : 128))).clickable(true).center_y();
    face.tooltip(tr("avatar.change")).accessible(tr("avatar.change")).name("Avatar");
    face.pressed.connect(this, [this] { add<AvatarPicker>(); });

    auto& column = row.add<Column>(std::round(u(5))).expand_x().center_y();
    auto& head = column.add<Row>(u(8));
    const Colour light = Avatars::name_colour(avatar);
    auto& called = head.add<HubKit::Pressable>().expand_x();               // the question looks like something to press
    if (nick.empty()) words(called, tr("profile.nick_ph"), UiKit::FONT_DISPLAY, fs(upright() ? 16 : 22), light).wrap();
    else words(called, nick, UiKit::FONT_DISPLAY, fs(upright() ? 22 : 30), light).shorten();
    auto& edit = head.add<PencilButton>().center_y();
    edit.tooltip(tr("profile.nick_edit")).name("Nick");
    for (Button* way : {static_cast<Button*>(&called), static_cast<Button*>(&edit)}) {
        way->accessible(tr("profile.nick_edit"));
        way->pressed.connect(this, [this] { add<NickSheet>(); });
    }
    if (Sim::has_save())
        words(column, tr(StatsLogic::rank_name_key()) + " · " + fmt(tr("stats.day_n"), StatsLogic::days_played()),
              UiKit::FONT_REGULAR, fs(14), HubKit::TEXT_SOFT).wrap();
    if (const Text title = AchievementLogic::title_id(); !title.empty())
        words(column, AchievementLogic::title_text(title), UiKit::FONT_DISPLAY, fs(14), LILAC.lightened(0.35f)).wrap();
    const Text world = fmt(tr("lobby.world.label"), ProfileLogic::server_name(ProfileLogic::server_id()));
    auto& change = HubWidgets::btn(column, world, "planet").align_x(Align::Begin).name("World");
    change.pressed.connect(this, [this] { add<WorldSheet>(); });
}

void Lobby::add_way_in(Node& in) {
    const char* words = waits_ ? "ui.start.preparing" : Sim::has_save() ? "ui.start.continue" : "ui.start.new";
    auto& play = in.add<NeonButton>(tr(words), NeonButton::Primary, NEON_BLUE);
    play.text_size(UiKit::readable(20)).least_height(UiKit::touchable(upright() || height() < SNUG ? 54 : 66)).name("Play");
    play.enabled(!waits_).pressed.connect(this, [this] { leave(); });

    auto& row = in.add<Row>(std::round(u(8)));
    if (Sim::has_save()) {
        auto& fresh = row.add<NeonButton>(tr("ui.start.new"), NeonButton::Ghost, MUTED).text_size(UiKit::readable(14));
        fresh.least_height(UiKit::touchable(44)).expand_x().pressed.connect(this, [this] { ask_new_game(); });
    }
    add_language(row);
}

void Lobby::add_language(Node& in) {
    auto& language = in.add<Choice>().min_height(UiKit::touchable(44)).expand_x();
    std::vector<MenuItem> items;
    for (Text code : Loc::locales()) items.push_back({.text = Loc::display_name(code), .value = code});
    language.items(std::move(items)).value(Loc::locale());
    language.text_style({UiKit::FONT_DISPLAY, UiKit::readable(14)});
    for (auto state : {Button::State::Normal, Button::State::Hover, Button::State::Pressed, Button::State::HoverPressed}) {
        const Colour edge = state == Button::State::Normal ? NEON_BLUE.with_alpha(0.35f) : NEON_BLUE;
        language.colours(state, UiKit::bevel_style(GRAPHITE_2.with_alpha(0.6f), edge, 10), WHITE);
    }
    language.focus_box(UiKit::bevel_style(GRAPHITE.with_alpha(0), WHITE, 10, 2));
    language.menu_style(UiKit::menu_style());
    language.chosen.connect(this, [&language] { Loc::set_locale(language.value()); });
}

// The eight short figures, as a row of instruments.
void Lobby::add_figures(Node& in) {
    if (!Sim::has_save()) return;

    const int columns = upright() ? 4 : 8;
    auto& grid = in.add<HubKit::GlassBox>(upright() ? 6.0f : 12.0f).add<Grid>(columns, std::round(u(4)), std::round(u(6)));
    for (const StatsLogic::Tile& figure : StatsLogic::short_()) {
        const Text icon = figure.icon, value = figure.value, caption = tr("stats.short." + figure.key);
        grid.add<Drawing>([icon, value, caption](Canvas& canvas, Vec2 size) {
            const float middle = size.x / 2, side = u(17), room = size.x - u(4);
            const float letters = HubKit::fit_size(UiKit::FONT_MONO, value, fs(17), room - side - u(10), fs(12));
            const float width = side + u(6) + UiKit::FONT_MONO.width(value, letters), left = middle - width / 2;
            HubKit::draw_glyph(canvas, icon, HubKit::painted(icon), {left, u(13) - side / 2, side, side}, HubKit::rovideze(2), 0.5f);
            HubKit::draw_text(canvas, UiKit::FONT_MONO, left + side + u(6), u(13), value, letters, WHITE);
            const float small = HubKit::fit_size(UiKit::FONT_REGULAR, caption, fs(12), room, std::min(fs(9), u(9)));
            HubKit::draw_centered(canvas, UiKit::FONT_REGULAR, {middle, u(33)},
                                  HubKit::ellipsize(UiKit::FONT_REGULAR, caption, small, room), small, HubKit::TEXT_SOFT);
        }).min_height(std::round(u(43))).expand_x().accessible(labelled(caption, value));
    }
}

// A running game is not thrown away by a slip of the finger.
void Lobby::ask_new_game() {
    NeonDialog::Options options;
    options.title = tr("ui.start.new");
    options.text = tr("ui.start.new_warning");
    options.icon = "warning";
    options.danger = options.hold = true;
    NeonDialog::ask(*this, options, [this](bool yes) {
        if (!yes) return;
        Sim::new_game();
        Sim::save();
        leave();
    });
}

bool Lobby::go_back() {
    const bool possible = from_game_ && Sim::has_save();
    if (possible) leave();
    return possible;
}

// Enter leads on while the keys are nowhere else.
bool Lobby::input_last(const Event& event) {
    if (loading_ || !event.accept()) return false;
    leave();
    return true;
}

void Lobby::leave() {
    if (std::exchange(left_, true)) return;

    waits_ = true;
    delivery::when_complete([lobby = Handle<Lobby>(this)] {
        if (!lobby) return;
        lobby->waits_ = false;
        lobby->leaving();
        if (UiKit::reduce_motion()) lobby->free();
        else lobby->animate().opacity(0, FADE_OUT).ease(UiKit::IN).done([lobby] { lobby->free(); });
    });
    if (waits_) fill_soon();
}
