#include "screens/system/cards/SystemHeader.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/space/HalfRingLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/system/SystemLogic.h"
#include "screens/star/StarInfluencePanel.h"
#include "screens/system/cards/ThreatScale.h"
#include "screens/system/cards/WorldFacts.h"

using namespace palette;

namespace {

constexpr float FRAME = 12, ROW_GAP = 8;
constexpr double SEEN_THREAT = 0.05, HIGH_THREAT = 3, THREAT_A_PIP = 2, STEADY = 0.04;

float chip_text() { return std::max(13.0f, UiKit::font_size(UiKit::Role::Caption)); }

// "↑112%": what the star does to a yield.
Chip::Content influence(const Text& label, double factor) {
    const bool steady = std::abs(factor - 1) <= STEADY;
    const char* way = steady ? "→" : factor > 1 ? "↑" : "↓";
    Chip::Content content{.prefix = tr(label), .value = way + fmt_percent(std::round(factor * 100))};
    content.value_colour = steady ? MUTED : factor > 1 ? LIME : ORANGE;
    content.edge = LINE;
    content.size = chip_text();
    return content;
}

Chip::Content weather(int64_t system) {
    Chip::Content content{.icon = "clock", .edge = LINE, .value_colour = MUTED, .size = chip_text()};
    if (const StarInfluence::Weather event = StarInfluence::active_event(system); !event.empty()) {
        double left = std::max(0.0, event.ends_at - Clock::base_seconds());
        content.value = tr("starinf.ev." + event.kind) + " " + Clock::format_duration(left);
        content.value_colour = ORANGE;
        return content;
    }
    double next = StarInfluence::next_event_in(system);
    content.value = next < 0 ? tr("ui.ux3.star.calm") : fmt(tr("ui.ux3.star.next"), Clock::format_duration(next));
    return content;
}

}


// The name, and an arrow that tells whether there is more below.
class SystemHeader::FoldRow : public Fluent<FoldRow, Button> {
public:
    void build() override {
        auto& row = add<Row>(8).cover().pointer(Pointer::Ignore);
        label_ = &row.add<Label>().shorten().expand_x().center_y();
        UiKit::glow_text(*label_, CYAN, 0.5f).font(UiKit::FONT_DISPLAY).font_size(UiKit::font_size(UiKit::Role::Title));
        arrow_ = &row.add<Drawing>([this](Canvas& canvas, Vec2 size) { draw_arrow(canvas, size / 2); }).min_size(24, 24).center_y();
        cursor(Cursor::Hand).min_height(UiKit::on_phone(44, 34));
    }

    float name_width() const { return UiKit::FONT_DISPLAY.width(label_->text(), UiKit::font_size(UiKit::Role::Title)); }

    void show(const Text& name, bool folded) {
        label_->text(name);
        accessible(name).tooltip(tr("ui.v5.system.fold_tip"));
        folded_ = folded;
        arrow_->redraw();
    }

private:
    void draw_arrow(Canvas& canvas, Vec2 c) const {
        constexpr float R = 5;
        const Vec2 right[] = {c + Vec2{-R / 2, -R}, c + Vec2{R / 2, 0}, c + Vec2{-R / 2, R}};
        const Vec2 down[] = {c + Vec2{-R, -R / 2}, c + Vec2{0, R / 2}, c + Vec2{R, -R / 2}};
        canvas.polyline(folded_ ? right : down, CYAN, 2);
    }

    Handle<Label> label_;
    Handle<Node> arrow_;
    bool folded_ = false;
};


SystemHeader::SystemHeader() : Fluent(NEON_BLUE) {
    static const OnReset hook([] { folded_.reset(); });            // a new game begins with a button here
    name("SystemHeader").white_tick(false).fill_alpha(0.88f).floating(true).padding(16);
}

void SystemHeader::build_panel() {
    auto& column = add<Column>(6);
    title_ = &column.add<FoldRow>();
    title_->pressed.connect(this, [this] { fold(!folded()); });
    alarm_ = &column.add<Chip>().name("Alarm").clickable(true).align_x(Align::Begin).hide();
    alarm_->pressed.connect(this, [this] { waves_pressed(); });
    body_ = &column.add<ShortScroll>();
    facts_ = &body_->add<Column>(ROW_GAP);
    about_ = &facts_->add<Column>(ROW_GAP);
    star_ = &about_->add<Label>().wrap();
    zone_ = &about_->add<Label>().wrap();
    UiKit::style_label(*star_, UiKit::Role::Body, WHITE);
    UiKit::style_label(*zone_, UiKit::Role::Caption, MUTED);
    add_scan(*facts_);
    add_star(*facts_);
    add_dock(*facts_);
    surface_ = &Pieces::for_touch(facts_->add<NeonButton>(Text(), NeonButton::Ghost, LIME).emoji("planet", 20).hide());
    surface_->name("Surface").pressed.connect(this, [this] { surface_pressed(); });
    body_->visible(!folded());
}

void SystemHeader::add_scan(Node& column) {
    auto& status = column.add<Flow>(8);
    status_ = &status.add<Chip>();
    scouts_ = &status.add<Chip>().center_y();
    for (auto [chip, name] : {std::pair{&waves_, "Waves"}, std::pair{&sortie_, "Sortie"}}) {
        *chip = &status.add<Chip>().name(name).clickable(true).center_y();
        (*chip)->pressed.connect(this, [this] { waves_pressed(); });
    }
    scan_ = &Pieces::for_touch(column.add<NeonButton>(Text(), NeonButton::Primary, NEON_BLUE).emoji("scan", 20));
    scan_->name("Scan").pressed.connect(this, [this] { scan_pressed(); });
    progress_ = &column.add<NeonProgress>(CYAN);
}

void SystemHeader::add_star(Node& column) {
    auto& threat = column.add<Row>(10);
    threat_row_ = &threat;
    threat_ = &threat.add<Chip>().clickable(true);
    threat_->pressed.connect(this, [] {
        Navigator::open_hub("factions");
    });
    threat_level_ = &threat.add<ThreatScale>().center_y();

    auto& influence = column.add<Flow>(6);
    influence_ = &influence;
    energy_ = &influence.add<Chip>();
    life_ = &influence.add<Chip>();
    weather_ = &influence.add<Chip>();
    for (Chip* chip : influence.children<Chip>()) {
        chip->clickable(true);
        chip->pressed.connect(this, [this] { star_scroll_->visible(!star_scroll_->visible()); });
    }
    star_scroll_ = &column.add<Scroll>();
    star_scroll_->hide();
    star_panel_ = &star_scroll_->add<StarInfluencePanel>();
}

void SystemHeader::show_body(int64_t body) { star_panel_->set_body(body); }

void SystemHeader::show_surface(const Landing::Dossier& dossier) {
    surface_->visible(!dossier.empty());
    const char* act = dossier.won ? "surface.ui.complete" : dossier.contested ? "surface.map.capture" : "surface.map.defend";
    surface_->text(joined({tr(act), dossier.name}));
}

void SystemHeader::show_influence() {
    if (folded()) fold(false);
    star_scroll_->show();
}

// Above the map the card would leave no room for it, and beside it end below a phone that lies on its side. The star's
// wheel leads to the same places.
void SystemHeader::fit(float width, float room, bool above_map) {
    if (!star_scroll_) return;

    const float inner = width - 2 * FRAME, most = room - title_->least_height(inner) - 2 * FRAME - ROW_GAP;
    const float hidden = dock_->visible() ? 0 : influence_->least_height(inner) + dock_->least_height(inner) + 2 * ROW_GAP;
    const bool cramped = above_map ? room < 1.5f * width : facts_->least_height(inner) + hidden > most;
    influence_->visible(!cramped);
    dock_->visible(!cramped);
    const float about = about_->visible() ? 0 : about_->least_height(inner) + ROW_GAP;
    about_->visible(facts_->least_height(inner) + about <= most);              // what can be done comes before what is known
    body_->at_most(most);
    star_scroll_->min_height(std::min(star_panel_->least_height(inner), std::max(0.4f * room, 160.0f)));
}

// Leads to what is built around the star.
void SystemHeader::add_dock(Node& column) {
    auto& dock = column.add<Row>(8);
    dock_ = &dock;
    auto add = [&](const char* icon, const char* entry) {
        auto& button = dock.add<NeonButton>(Text(), NeonButton::Ghost, NEON_BLUE).emoji(icon, 18).least_height(UiKit::touchable(38));
        button.text_size(UiKit::font_size(UiKit::Role::Caption)).expand_x();
        button.name(entry).pressed.connect(this, [this, entry] { dock_pressed(entry); });
        return &button;
    };
    arcs_ = add("energy", "collector");
    stations_ = add("star", "stations");
}

float SystemHeader::name_width() const {
    constexpr float ARROW = 34;
    if (!title_) return 0;
    return std::ceil(std::max(title_->name_width() + ARROW, alarm_->visible() ? alarm_->least_width() : 0)) + 2 * FRAME;
}

// Until the player says otherwise, phones leave the room to the map once there is nothing to scan.
bool SystemHeader::folded() const {
    return only_name_ || folded_.value_or(UiKit::is_handheld() && system_ >= 0 && Sim::started() && SystemLogic::is_scanned(system_));
}

void SystemHeader::fold(bool folded) {
    folded_ = folded;
    only_name_ = false;
    refresh();
}

void SystemHeader::only_name(bool on) {
    if (on != std::exchange(only_name_, on)) refresh();
}

void SystemHeader::show_system(int64_t system) {
    system_ = system;
    star_panel_->set_system(system);
    refresh_name();
    refresh();
}

void SystemHeader::translated() {
    if (system_ >= 0 && Sim::started()) show_system(system_);
}

NeonButton* SystemHeader::scan_on_offer() const {
    return scan_ && scan_->visible_in_tree() && scan_->enabled() ? scan_.get() : nullptr;
}


void SystemHeader::refresh_name() {
    if (system_ < 0 || !Sim::started()) return;

    StarSystem system = SystemGen::ensure(system_);
    title_->show(system.name(), folded());
    Text star = WorldFacts::star_name(system);
    star_->text(fmt(tr("ui.system.star"), star) + "  ·  " + fmt(tr("ui.system.bodies"), system.bodies().size()));
    SystemGen::HabitableZone zone = SystemGen::hz_of(SystemGen::display_star(system, system_));
    zone_->visible(zone.outer > 0);
    zone_->text(fmt(tr("ui.system.hz"), WorldFacts::au(zone.inner), WorldFacts::au(zone.outer)));
}

void SystemHeader::refresh() {
    if (body_ && body_->visible() == folded()) {
        body_->visible(!folded());
        refresh_name();
        fold_changed();
    }
    if (system_ < 0 || !Sim::started()) return;
    refresh_waves();
    if (folded()) return;
    refresh_scan();
    refresh_threat();
    refresh_star();
    refresh_dock();
}

void SystemHeader::refresh_scan() {
    bool known = SystemLogic::is_scanned(system_);
    status_->content(Chip::tinted(tr(known ? "ui.v5.sys.scanned" : "ui.v5.sys.unscanned"), known ? CYAN : MUTED));
    status_->tooltip(tr(known ? "ui.system.scanned" : "ui.system.not_scanned"));

    int64_t free = ScoutLogic::free_count(), all = ScoutLogic::total();
    scouts_->content({.value = fmt("%d/%d", free, all), .icon = "rocket", .edge = free > 0 ? NEON_BLUE : MUTED, .size = chip_text()});
    scouts_->tooltip(fmt(tr("ui.radial.scouts"), free, all));

    Clock::Task task = SystemLogic::active_scan(system_);
    scan_->visible(!known).enabled(task.empty());
    scan_->text(task.empty() ? tr("ui.scan") : fmt(tr("ui.system.scanning"), Clock::format_duration(Clock::task_remaining(task))));
    progress_->visible(!task.empty());
    if (!task.empty()) progress_->value(Clock::task_progress(task));
}

// The machines and the ships sent against them, or when the next ones come.
void SystemHeader::refresh_waves() {
    const CyberLogic::Info info = CyberLogic::info();
    const bool live = info.live;
    waves_->visible(info.on && info.started && (live || info.next_left >= 0));
    sortie_->visible(waves_->visible() && live && !info.sortie.empty());
    alarm_->visible(folded() && waves_->visible() && live);
    if (!waves_->visible()) return;

    const Colour colour = live ? RED : MUTED;
    Chip::Content content{.icon = "robot", .edge = colour, .value_colour = colour, .size = chip_text(), .mono = false};
    content.value = live ? fill(tr("cyber.map.live"), {{"level", info.level}, {"n", int64_t(info.contacts.size())}})
                         : fill(tr("cyber.map.next"), {{"t", Clock::format_duration(info.next_left)}, {"level", info.next_level}});
    waves_->content(content);
    alarm_->content(content);
    if (!sortie_->visible()) return;

    const double now = Clock::base_seconds();
    const bool flies = now < info.sortie.arrives();
    content.icon = "rocket";
    content.edge = content.value_colour = CYAN;
    const double left = std::max((flies ? info.sortie.arrives() : info.sortie.ends()) - now, 0.0);
    content.value = fill(tr(flies ? "cyber.flight_eta" : "cyber.battle_eta"), {{"t", Clock::format_duration(left)}});
    sortie_->content(content);
}

void SystemHeader::refresh_threat() {
    double threat = FactionLogic::threat(system_);
    threat_row_->visible(threat > SEEN_THREAT);
    if (threat <= SEEN_THREAT) return;

    Colour colour = threat >= HIGH_THREAT ? RED : ORANGE;
    threat_->content(
        {.value = fmt(tr("ui.ux3.threat"), threat), .icon = "pirate", .edge = colour, .value_colour = colour, .size = chip_text()});
    threat_->tooltip(tr("ui.ux3.threat_tip"));
    threat_level_->level(int(clamp(std::ceil(threat / THREAT_A_PIP), 1.0, 5.0)));
}

void SystemHeader::refresh_star() {
    const StarInfluence::Factors& factors = StarInfluence::factors(system_);
    energy_->content(influence("ui.ux3.star.energy", factors.energy));
    life_->content(influence("ui.ux3.star.life", factors.life));
    weather_->content(weather(system_));
    influence_->tooltip(tr("ui.starinf.title") + " · " + Data::display_name(StarInfluence::star_id(system_)));
}

void SystemHeader::refresh_dock() {
    arcs_->text(fmt(tr("ui.v5.dock.collector"), StarLogic::level(system_), StarLogic::MAX_LEVEL)).tooltip(tr("space.collector.title"));
    stations_->text(fmt(tr("ui.v5.dock.space"), HalfRingLogic::level(system_), HalfRingLogic::max_level(), StationLogic::count(system_)))
        .tooltip(tr("space.title"));
}
