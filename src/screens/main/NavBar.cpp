#include "screens/main/NavBar.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/DesktopInput.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/hub/HubKit.h"
#include "kit/widgets/NeonIcon.h"
#include "platform/tree/Stage.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/social/SocialLogic.h"
#include "screens/hub/HubDash.h"
#include "screens/main/Screens.h"

namespace {

constexpr float ICONS_ONLY_BELOW = 900, NARROW_SYSTEM = 150, WIDE_SYSTEM = 240, UPRIGHT_SYSTEM = 200;
constexpr double LOOKS_EVERY = 1;                      // seconds
constexpr Colour QUIET = {0.62f, 0.69f, 0.84f};
Texture atlas() {
    static const Texture found = Texture::load("assets/art/hub/bridge_stations.webp");
    return found;
}

Text name_of(const Text& station) { return tr("ui.screen." + station); }

Text tip_of(const Text& label, const Text& station) {
    return DesktopInput::tip(label, station, Screens::order(), DesktopInput::has_keys());
}

bool icons_only() { return stage().pixels().x < ICONS_ONLY_BELOW; }

float unit() { return UiKit::touchable(1); }

}

void draw_station(Canvas& canvas, const Text& station, const Rect& rect, const Colour& tint) {
    int64_t index = Screens::stations().find(station);
    if (index < 0) return;

    if (Texture art = atlas()) {
        Vec2 cell = art.size() / Vec2{4, 2};
        canvas.texture(art.cell({cell * Vec2{float(index % 4), float(index / 4)}, cell}), rect, tint);
        return;
    }
    constexpr const char* SIGNS[] = {"galaxy", "planet", "colony", "ship", "fleet", "research", "orbit", "chat"};
    Rect inner = rect.grown(-0.2f * rect.w);
    NeonIcon::draw_icon(canvas, SIGNS[index], inner, palette::CYAN * tint, 0.9f);
}


BridgeTab::BridgeTab(const Text& station) : Fluent(Text(), Tab, palette::NEON_BLUE), station_(station) {
    name(station);
    cut(14).least_height(0).expand_x();
}

void BridgeTab::build() {
    NeonButton::build();
    label_ = &add<Label>().shorten().name("SubLabel").pointer(Pointer::Ignore);
    label_->font(UiKit::FONT_BOLD).colour(QUIET);
}

Rect BridgeTab::label_room() const {
    if (stacked_) return {1, 0, width() - 3, height() - 4 * unit()};
    return {0.83f * height(), 0, width() - 0.83f * height() - 2, height()};
}

float BridgeTab::widest_font(float largest) const {
    if (width() < 30) return largest;
    float room = label_room().w, needed = UiKit::FONT_BOLD.width(name_of(station_), largest);
    return needed > room ? std::floor(largest * room / needed) : largest;
}

float BridgeTab::width_for(float font_size) const { return std::ceil(UiKit::FONT_BOLD.width(name_of(station_), font_size)) + 4; }

void BridgeTab::fit(bool stacked, float high, float font_size) {
    stacked_ = stacked;
    min_height(high).accessible(name_of(station_)).tooltip(tip_of(name_of(station_), station_));
    if (!label_) return;
    label_->text(name_of(station_)).font_size(font_size).text_align(Align::Center, stacked ? Align::End : Align::Center);
    place_label();
    redraw();
}

void BridgeTab::place_label() {
    if (label_) label_->rect(label_room());
}

void BridgeTab::light(bool active, bool animated) {
    this->active(active);
    if (!label_) return;

    Colour from = label_->style().colour, to = active ? palette::WHITE : QUIET;
    recolour_.stop();
    Tween move = animated && !UiKit::reduce_motion() ? UiKit::tween(*this) : Tween();
    recolour_ = move;
    if (move) move.run(from, to, UiKit::T_TAB, [this](const Colour& colour) { label_->colour(colour); }).ease(UiKit::OUT);
    else label_->colour(to);
}

void BridgeTab::unread(int64_t count) {
    if (std::exchange(unread_, count) != count) redraw();
}

void BridgeTab::draw(Canvas& canvas) {
    NeonButton::draw(canvas);
    float side = stacked_ ? std::min(0.85f * width(), 0.72f * height()) : std::min(0.55f * width(), 0.96f * height());
    Vec2 at = stacked_ ? Vec2{(width() - side) / 2, 0} : Vec2{3, (height() - side) / 2};
    float bright = active() || hovered() ? 1 : 0.84f;
    draw_station(canvas, station_, {at, {side, side}}, {bright, bright, bright});
    if (unread_ > 0) HubKit::draw_unread(canvas, at + Vec2{0.82f * side, 0.24f * side}, unread_);
}


NavOrb::NavOrb(Mode mode) : Fluent(Text(), Tab, palette::NEON_BLUE), mode_(mode) {
    cut(14).least_height(0);
    pressed.connect(this, [this] { UiKit::bump(*this); });
}

void NavOrb::mode(Mode mode) {
    mode_ = mode;
    redraw();
}

void NavOrb::texts(const Text& title, const Text& subtitle) {
    title_ = title;
    subtitle_ = subtitle;
    redraw();
}

void NavOrb::draw(Canvas& canvas) {
    NeonButton::draw(canvas);
    if (mode_ == System) return draw_system(canvas);
    if (mode_ == Compact) return draw_compact(canvas);

    float side = 0.98f * std::min(width(), height());
    Vec2 center = area().center();
    draw_station(canvas, "galaxy", {center - Vec2{side, side} / 2, {side, side}});
}

void NavOrb::draw_system(Canvas& canvas) {
    const Rect frame = area().grown(-1);
    const float u = frame.h / 58, side = 47 * u;       // drawn for bars of this height
    draw_station(canvas, "system", {frame.x + 30 * u - side / 2, frame.center().y - side / 2, side, side});

    float room = frame.w - 70 * u, x = frame.x + 62 * u, size = 15 * u;
    if (room <= 30) return;
    const float needed = UiKit::FONT_DISPLAY.width(title_, size);
    if (needed > room) size = std::max(size * room / needed - 0.1f, UiKit::readable(9 * u));
    canvas.text(UiKit::FONT_DISPLAY, {x, frame.y + 26 * u}, title_, size, active() ? palette::WHITE : palette::WHITE.darkened(0.15f),
                Align::Begin, room);
    Colour below = palette::NEON_BLUE.mix(palette::WHITE, 0.3f).with_alpha(0.85f);
    canvas.text(UiKit::FONT_MONO, {x, frame.y + 43 * u}, subtitle_, UiKit::readable(10 * u), below, Align::Begin, room);
}

void NavOrb::draw_compact(Canvas& canvas) {
    const float u = unit();
    const Rect frame = area().grown(-1);
    float side = std::min(31 * u, 0.7f * frame.h);
    draw_station(canvas, "system", {frame.center().x - side / 2, frame.y + std::min(20 * u, 0.39f * frame.h) - side / 2, side, side});

    Text label = name_of("system");
    float size = std::round(11 * u);
    while (size > 9 * u && UiKit::FONT_DISPLAY.width(label, size) > frame.w - 2 * u) --size;
    Vec2 at = {frame.x, frame.bottom() - 6 * u};
    canvas.text(UiKit::FONT_DISPLAY, at, label, size, active() ? palette::WHITE : QUIET, Align::Center, frame.w);
}


// The light under the station that is up.
class NavBar::Glide : public Fluent<Glide> {
public:
    Glide() { name("NavGlide").pointer(Pointer::Ignore).opacity(0).size({0, 0}); }

    void move_to(const Rect& to, bool animated) {
        if (move_.running() && !animated && to == target_) return;

        move_.stop();
        target_ = to;
        bool on = to.w > 1, seen = opacity() >= 0.05f && width() > 0;
        if (!on || !seen) {
            if (on) rect(to);
            float end = on ? 1 : 0;
            if (animated) move_ = UiKit::fade(*this, opacity(), end, UiKit::D_FAST);
            else opacity(end);
            return;
        }
        Tween move = animated ? UiKit::tween(*this) : Tween();
        move_ = move;
        if (!move) return void(rect(to));
        move.position(to.position(), 0.22).ease(UiKit::EMPH).size(to.size(), 0.22).ease(UiKit::EMPH);
    }

protected:
    void draw(Canvas& canvas) override {
        float w = width(), h = height();
        const Vec2 beam[] = {{4, 0.35f * h}, {w - 4, 0.35f * h}, {w - 4, h - 2}, {4, h - 2}};
        const Colour clear = palette::NEON_BLUE.with_alpha(0), lit = palette::NEON_BLUE.with_alpha(0.3f);
        const Colour colours[] = {clear, clear, lit, lit};
        canvas.polygon(beam, colours);
        UiKit::draw_glow_line(canvas, {0.2f * w, h - 3}, {0.8f * w, h - 3}, palette::CYAN, 2, 0.9f);
    }

private:
    Rect target_;
    Tween move_;
};


NavBar::NavBar() : Fluent(6) { name("Nav"); }

void NavBar::build() {
    galaxy_ = &add<NavOrb>(NavOrb::Galaxy).name("galaxy");
    system_ = &add<NavOrb>(NavOrb::System).name("system");
    galaxy_->pressed.connect(this, [this] { chosen("galaxy"); });
    system_->pressed.connect(this, [this] { chosen("system"); });
    for (Text station : Screens::order()) {
        if (station == "galaxy" || station == "system") continue;
        add<BridgeTab>(station).pressed.connect(this, [this, station] { chosen(station); });
    }
    glide_ = &adopt_internal(make<Glide>());
    when(Notice::Arranged).connect(this, [this] { later_once("follow", [this] { follow(false); }); });
    auto queue = [this] { later_once("orbs", [this] { refresh_orbs(); }); };
    Sim::state_changed.connect(this, queue);           // the ship may have arrived elsewhere
    Sim::game_started.connect(this, queue);
    every(LOOKS_EVERY, [this] { refresh_marks(); });
    fit();
    refresh_marks();
    refresh_orbs();
}

void NavBar::resized() { fit(); }

// Its height follows the window's, which may change alone.
void NavBar::notified(Notice notice) {
    Row::notified(notice);
    if (notice == Notice::WindowResized) fit();
}

void NavBar::translated() {
    fit();
    refresh_orbs();
}

void NavBar::fit() {
    if (!galaxy_) return;

    galaxy_->tooltip(tip_of(name_of("galaxy"), "galaxy")).accessible(name_of("galaxy"));
    const bool flat = UiKit::is_flat_phone();
    upright(flat);
    for (Node* station : children()) station->expand_y(flat ? 1 : 0);
    if (UiKit::is_handheld()) return fit_phone(flat);

    bool stacked = icons_only();
    float u = UiKit::px(1), high = (stacked ? 60 : 56) * u;
    gap(6);
    galaxy_->min_size(60 * u, 60 * u);
    system_->mode(NavOrb::System);
    system_->min_size((stacked ? NARROW_SYSTEM : WIDE_SYSTEM) * u, 60 * u);

    float size = stacked ? 12 : 15;
    for (BridgeTab* tab : children<BridgeTab>()) size = std::min(size, tab->widest_font(size));
    size = std::max(size, 11.0f);
    for (BridgeTab* tab : children<BridgeTab>()) tab->fit(stacked, high, size);
}

// A row of tabs as wide as their names need, so that all can be read; or a column that shares the height.
void NavBar::fit_phone(bool flat) {
    const float u = UiKit::px(1), least = 40 * u, high = flat ? 0 : 54 * u;
    const bool named = UiKit::is_tablet();
    gap(0);
    system_->mode(named ? NavOrb::System : NavOrb::Compact);
    float size = std::round(11 * u), system = 0;
    for (float needed = width() + 1; ; --size) {
        system = named ? UPRIGHT_SYSTEM * u : std::max(least, std::ceil(UiKit::FONT_DISPLAY.width(name_of("system"), size)) + 8 * u);
        needed = least + system;
        for (BridgeTab* tab : children<BridgeTab>()) needed += std::max(least, tab->width_for(size));
        if (flat || needed <= width() || size <= 9 * u) break;
    }
    galaxy_->min_size(flat ? 54 * u : least, high);
    system_->min_size(system, high);
    for (BridgeTab* tab : children<BridgeTab>()) {
        tab->fit(true, high, size);
        tab->min_width(std::max(least, tab->width_for(size)));
    }
}

// Letters, and all that waits at headquarters. The first scan alone brings twenty finds to read about: together they are one.
void NavBar::refresh_marks() {
    const Economy::Look look;
    int64_t waiting = 0;
    for (auto [section, count] : HubDash::badges()) waiting += section == "journal" ? std::min<int64_t>(count.whole(), 1) : count.whole();
    for (auto [station, count] : Record{{"chat", SocialLogic::unread_total()}, {"hub", waiting}})
        if (auto* found = dynamic_cast<BridgeTab*>(tab(station))) found->unread(count.whole());
}

void NavBar::refresh_orbs() {
    if (!system_ || !Sim::started()) return;

    int64_t index = GalaxyLogic::current_index();
    Text name = GalaxyGen::ensure().at(index).name();
    size_t bodies = SystemGen::ensure(index).bodies().size();
    Text label = capitals(name_of("system"));
    system_->texts(capitals(name), fmt("%s · %d", label, bodies));
    system_->accessible(name_of("system") + " · " + name).tooltip(tip_of(name, "system"));
}

Node* NavBar::tab(const Text& station) const {
    if (station == "galaxy") return galaxy_.get();
    if (station == "system") return system_.get();
    for (BridgeTab* tab : children<BridgeTab>())
        if (tab->name() == station) return tab;
    return nullptr;
}

void NavBar::show_active(const Text& screen, bool animated) {
    screen_ = screen;
    Text station = Screens::station_of(screen);
    for (BridgeTab* tab : children<BridgeTab>()) tab->light(tab->name() == station, animated);
    if (galaxy_) galaxy_->active(station == "galaxy");
    if (system_) system_->active(station == "system");
    refresh_orbs();
    follow(animated);
}

void NavBar::follow(bool animated) {
    Node* target = tab(Screens::station_of(screen_));
    Rect place = target && target->visible() ? target->rect() : Rect();
    if (glide_) glide_->move_to(place, animated && !UiKit::reduce_motion());
}
