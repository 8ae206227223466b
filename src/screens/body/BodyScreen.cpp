#include "screens/body/BodyScreen.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Menus.h"
#include "kit/NeonButton.h"
#include "kit/NeonProgress.h"
#include "kit/SysChip.h"
#include "kit/TabSlider.h"
#include "kit/Type.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Choice.h"
#include "rules/body/BodyLogic.h"
#include "rules/body/BodyPresets.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/SystemLogic.h"
#include "screens/body/BodyGlobe.h"
#include "screens/main/Screens.h"
#include "screens/system/StarRating.h"
#include "screens/system/Touch.h"
#include "screens/system/WorldFacts.h"

using namespace palette;

namespace {

constexpr float EDGE = 16, NARROWEST = 280, WIDEST = 400, PANEL_SHARE = 0.32f, UPRIGHT_SHARE = 0.42f, FRAME = 28;
constexpr double TOAST_SECONDS = 3, MILD = 273;        // kelvin

Screens::Offer offer("body", [] { return Owned<Node>(new BodyScreen); });

// "5 778", and "1.5×10⁶" for the hearts of stars.
Text kelvin(double value) {
    if (value < 100000) {
        int64_t whole = int64_t(std::round(value));
        return whole < 1000 ? fmt("%d", whole) : fmt("%d %03d", whole / 1000, whole % 1000);
    }
    constexpr const char* RAISED[] = {"⁰", "¹", "²", "³", "⁴", "⁵", "⁶", "⁷", "⁸", "⁹"};
    int64_t power = int64_t(std::floor(std::log10(value) + 0.000001));
    Text raised = power < 10 ? Text(RAISED[power]) : Text(RAISED[power / 10 % 10]) + RAISED[power % 10];
    return text::trimmed(value / std::pow(10, double(power)), 1) + "×10" + raised;
}

// A star of this system as it is, any other as its kind usually is.
Record star_record(const Text& id) {
    int64_t here = SystemLogic::current_index();
    Record home = SystemGen::ensure(here);
    if (home.text("star_id") == id) return SystemGen::display_star(home, here);
    return {{"id", id}, {"kind", SystemGen::star_kind(id)}, {"temp_k", BodyPresets::entry_temperature(Data::get_entry(id))}};
}

}

BodyScreen::BodyScreen() { name("Body"); }

void BodyScreen::build() {
    globe_ = &add<BodyGlobe>();
    hint_ = &add<Label>().text_align(Align::Center);
    hint_->pointer(Pointer::Ignore);
    UiKit::style_label(*hint_, UiKit::Role::Caption, MUTED);
    toast_ = &add<Label>().text_align(Align::Center);
    toast_->pointer(Pointer::Ignore).hide();
    UiKit::glow_text(*toast_, LIME).font_size(UiKit::font_size(UiKit::Role::Title));
    add_panel();

    auto box = UiKit::bevel_style(GRAPHITE_2.with_alpha(0.9f), NEON_BLUE.with_alpha(0.5f)).all_margins(10);
    picker_ = &add<Choice>().menu_style(UiKit::menu_style());
    picker_->colours(Button::State::Normal, box, WHITE).colours(Button::State::Hover, box, CYAN);
    picker_->text_style(UiKit::text_style(UiKit::Role::Body)).text_align(Align::Begin).shorten();
    picker_->chosen.connect(this, [this](int) { SystemLogic::select_body(SystemLogic::current_index(), picker_->value().whole()); });
    listen();
    show_current();
}

void BodyScreen::add_panel() {
    panel_ = &add<NeonPanel>(NEON_BLUE).padding(18).floating(true);
    scroll_ = &panel_->add<Scroll>();
    column_ = &scroll_->add<Column>(10);
    column_->when(Notice::MinimumChanged).connect(this, [this] { later_once("fit", [this] { fit(); }); });
    name_ = &column_->add<Label>().wrap();
    UiKit::glow_text(*name_, WHITE, 0.35f).font(UiKit::FONT_DISPLAY).font_size(UiKit::font_size(UiKit::Role::H2));
    kind_ = &column_->add<Label>().wrap();
    UiKit::style_label(*kind_, UiKit::Role::Body, CYAN);
    add_facts(*column_);
    add_scan(*column_);
}

void BodyScreen::add_facts(Node& column) {
    auto title = [&](const char* key) { UiKit::style_label(column.add<Label>(tr(key)).name(key), UiKit::Role::Caption, MUTED); };
    numbers_ = &column.add<Flow>(6);
    title("ui.body.habitability");
    habitability_ = &column.add<StarRating>().align_x(Align::Begin);
    title("ui.body.hazards");
    hazards_ = &column.add<Flow>(6);
    title("ui.body.resources");
    riches_ = &column.add<Flow>(6);
}

void BodyScreen::add_scan(Node& column) {
    scan_ = &for_touch(column.add<NeonButton>(Text(), NeonButton::Primary, NEON_BLUE).emoji("scan", 22));
    scan_->name("ScanKind").pressed.connect(this, [this] {
        BodyLogic::start_scan(BodyLogic::current_id());
        refresh_scan();
    });
    progress_ = &column.add<NeonProgress>(NEON_BLUE, NeonProgress::Large);
    status_ = &column.add<Label>().wrap();
    survey_hint_ = &column.add<Label>().wrap();
    UiKit::style_label(*survey_hint_, UiKit::Role::Caption, CYAN);
}

void BodyScreen::listen() {
    Sim::state_changed.connect(this, [this](const Text& section) {
        if (section == "all" || section == "body") show_current();
        else if (section == "systems" || section == "galaxy") fill_picker();
    });
    UiKit::on_visible(*this, Clock::tick, [this](double, double) { refresh_scan(); });
    Clock::task_finished.connect(this, [this](const Record& task) { reward(task); });
}

void BodyScreen::shown() {
    if (globe_) show_current();
}

void BodyScreen::translated() {
    for (const char* key : {"ui.body.habitability", "ui.body.hazards", "ui.body.resources"})
        if (auto* title = find<Label>(key)) title->text(tr(key));
    shown_ = Text();
    show_current();
}


void BodyScreen::show_current() {
    if (!Sim::started()) return;

    Text id = BodyLogic::current_id(), now = id + "|" + canonical(BodyLogic::section().get("visual_seed")) + BodyLogic::section().text("name");
    fill_picker();
    if (now == shown_) return;
    shown_ = now;
    show_look(id);
    show_texts(id);
    refresh_scan();
    fit();
}

void BodyScreen::show_look(const Text& id) {
    const Record shown = BodyLogic::section();
    if (shown.has("index")) {
        const int64_t system = shown.whole("system");
        const Record home = SystemGen::ensure(system);
        return globe_->show_world(home.list("bodies"), shown.whole("index"), SystemGen::display_star(home, system));
    }
    if (BodyPresets::is_stellar(Data::get_entry(id))) return globe_->show_star(star_record(id));
    globe_->show_world(List::of(Record{{"id", id}}), 0, star_record("star_g"));   // a kind in general
}

void BodyScreen::show_texts(const Text& id) {
    const Record shown = BodyLogic::section(), entry = Data::get_entry(id);
    Text kind = Data::display_name(id), name = shown.has("index") ? shown.text("name") : Text();
    bool named = !name.empty() && name != kind;
    name_->text(named ? name : kind);
    kind_->text(kind).visible(named);
    panel_->accent(BodyPresets::preset_for(entry).text("kind") == BodyPresets::KIND_BLACK_HOLE ? LILAC : NEON_BLUE);
    show_numbers(entry);
    habitability_->value(entry.real("habitability"));
    world_facts::fill_hazards(*hazards_, entry);
    world_facts::fill_riches(*riches_, entry);
    hint_->text(tr("ui.body.hint")).visible(shown.has("index"));
    survey_hint_->text(tr("ui.orbs.discovery_hint")).visible(shown.has("index"));
}

void BodyScreen::show_numbers(const Record& entry) {
    numbers_->free_children();
    if (List range = entry.list("temperature_k"); range.size() >= 2) {
        double low = range.at(0).real(), high = range.at(1).real();
        numbers_->add<SysChip>(kelvin(low) + "–" + kelvin(high) + " K", CYAN, (low + high) / 2 >= MILD ? "fire" : "snow");
    }
    Text group = entry.text("class");
    if (group.empty()) return;
    Text name = tr_or("ui.body.class." + group, text::replace(group, "_", " "));
    numbers_->add<SysChip>(name, MUTED, BodyPresets::is_stellar(entry) ? "star" : "planet");
}

void BodyScreen::refresh_scan() {
    if (!Sim::started()) return;

    Text id = BodyLogic::current_id();
    Record task = BodyLogic::active_scan(id);
    bool scanned = BodyLogic::is_scanned(id), offered = !scanned && task.empty();
    int64_t science = int64_t(BodyLogic::science_value(id));
    scan_->text(tr("ui.scan")).visible(offered);
    if (offered && !UiKit::is_cta(*scan_) && visible_in_tree()) UiKit::set_cta(scan_.get());
    progress_->visible(!task.empty());
    if (!task.empty()) progress_->value(Clock::task_progress(task)).time_left(Clock::task_remaining(task));
    globe_->scan(task.empty() ? -1 : Clock::task_progress(task));

    Text offer = fmt(tr("ui.body.scan_hint"), science, Clock::format_duration(Clock::tier_duration(1)));
    Text done = tr("ui.body.scanned") + " · " + fmt(tr("ui.body.reward"), science);
    status_->text(scanned ? done : offered ? offer : tr("ui.body.scanning"));
    UiKit::style_label(*status_, UiKit::Role::Caption, scanned ? LIME : MUTED);
}

// The other worlds of this system, as far as they are known.
void BodyScreen::fill_picker() {
    const List bodies = SystemGen::ensure(SystemLogic::current_index()).list("bodies");
    std::vector<MenuItem> worlds;
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i) {
        Record body = bodies.at(i);
        bool known = body.flag("scanned") && Data::has_entry(body.text("id")) && !FleetLogic::is_devoured(body);
        if (known) worlds.push_back({body.text("name"), i, {}, true});
    }
    picker_->visible(worlds.size() > 1);
    picker_->items(std::move(worlds));
    const Record shown = BodyLogic::section();
    if (shown.has("index") && shown.whole("system") == SystemLogic::current_index()) picker_->value(shown.get("index"));
}

void BodyScreen::reward(const Record& task) {
    Text id = task.record("payload").text("body");
    if (task.text("kind") != "scan" || id != BodyLogic::current_id() || !visible_in_tree()) return;
    toast_->text(fmt(tr("ui.body.reward"), int64_t(BodyLogic::science_value(id)))).opacity(1).show();
    after(TOAST_SECONDS, [this] { UiKit::fade(*toast_, 1, 0, 1, [this] { toast_->hide(); }); });
    refresh_scan();
}


void BodyScreen::resized() { fit(); }

// Facts at the left and the world beside them, or below it on upright screens.
void BodyScreen::fit() {
    if (!panel_ || width() < 2) return;

    const bool upright = height() > 1.1f * width();
    const float wide = upright ? width() - 2 * EDGE : std::min(clamp(PANEL_SHARE * width(), NARROWEST, WIDEST), width() * 0.5f);
    const float most = upright ? UPRIGHT_SHARE * height() : height() - 2 * EDGE, content = column_->least_height(wide - FRAME);
    const float high = std::min(content + FRAME, most), pick = touch(40);
    scroll_->min_height(high - FRAME);
    panel_->rect({EDGE, upright ? height() - high - EDGE : EDGE, wide, high});

    const float list = upright ? 0.6f * width() : clamp(0.2f * width(), 180.0f, 260.0f);
    picker_->rect({width() - list - EDGE, EDGE, list, pick});
    const Rect above = {0, pick + EDGE, width(), height() - high - pick - 3 * EDGE};
    const Rect room = upright ? above : Rect{wide + 2 * EDGE, 0, width() - wide - 2 * EDGE, height()};
    globe_->rect(room);
    hint_->rect({room.x, room.bottom() - 26, room.w, 22});
    toast_->rect({room.x, room.y + pick + EDGE, room.w, 40});
}
