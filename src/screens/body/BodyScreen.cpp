#include "screens/body/BodyScreen.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/pictures/UiBackground.h"
#include "kit/widgets/Menus.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Choice.h"
#include "platform/widgets/Picture.h"
#include "platform/window/Device.h"
#include "rules/body/BodyLogic.h"
#include "rules/body/ShownBody.h"
#include "rules/core/Data.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/SystemLogic.h"
#include "screens/body/BodyPanel.h"
#include "screens/body/BodyView.h"
#include "screens/body/PlanetMaps.h"

using namespace palette;

namespace {

constexpr float MARGIN = 16, UPRIGHT = 1.1f, TOAST_HEIGHT = 40, SHADE_HEIGHT = 190;
constexpr int BEHIND_BARS = UiBackground::ORDER + 1;
constexpr double TOAST_SECONDS = 3;

// What is written at the foot stays legible before bright rings.
void shade_foot(Canvas& canvas, Vec2 size) {
    const Vec2 corners[] = {{0, size.y - SHADE_HEIGHT}, {size.x, size.y - SHADE_HEIGHT}, size, {0, size.y}};
    const Colour clear = {0, 0, 0, 0}, dark = {0, 0.01f, 0.03f, 0.85f}, shades[] = {clear, clear, dark, dark};
    canvas.polygon(corners, shades);
}

bool is_listed(const Body& body) {
    return body.scanned() && Data::has_entry(body.id()) && !body.devoured();
}

}

BodyScreen::BodyScreen() { name("Body"); }

void BodyScreen::build() {
    view_ = &add<BodyView>().order(BEHIND_BARS);
    view_->add<Drawing>(shade_foot).cover().pointer(Pointer::Ignore);
    if (!device::phone()) add<Node>().order(BEHIND_BARS).backdrop(true);   // for glass
    hint_ = &add<Label>().text_align(Align::Center);
    hint_->pointer(Pointer::Ignore);
    TextStyle muted = UiKit::text_style(UiKit::Role::Caption, MUTED);
    muted.outline = GRAPHITE.with_alpha(0.7f);
    muted.outline_size = 2;
    hint_->style(muted);
    toast_ = &add<Label>().text_align(Align::Center);
    toast_->pointer(Pointer::Ignore).hide();
    UiKit::glow_text(*toast_, LIME).font_size(UiKit::font_size(UiKit::Role::Title));
    panel_ = &add<BodyPanel>();
    panel_->filled.connect(this, [this] { fit(); });
    add_picker();
    set_body(BodyLogic::current_id());
    listen();
    if (DebugArgs::enabled()) apply_switches();
}

// --body=b_ocean --body-quality=0 --body-camera=3.4,0.2,1 --body-scan
void BodyScreen::apply_switches() {
    int64_t quality = 0;
    if (text::read_whole(DebugArgs::value("--body-quality="), quality)) view_->quality(int(quality));
    const Text id = DebugArgs::value("--body=");
    set_body(id.empty() ? body_id_ : id);
    std::vector<float> pose;
    for (const Text& part : text::split(DebugArgs::value("--body-camera="), ",")) {
        double number = 0;
        if (text::read_real(part, number)) pose.push_back(float(number));
    }
    if (pose.size() == 3) view_->look_from(pose[0], pose[1], pose[2]);
    if (DebugArgs::has("--body-scan")) BodyLogic::start_scan(body_id_);
}

void BodyScreen::add_picker() {
    auto box = UiKit::bevel_style(GRAPHITE_2.with_alpha(0.9f), NEON_BLUE.with_alpha(0.5f)).all_margins(10);
    box.margin[2] = Choice::ARROW;
    picker_ = &add<Choice>().menu_style(UiKit::menu_style());
    picker_->colours(Button::State::Normal, box, WHITE).colours(Button::State::Hover, box, CYAN);
    picker_->text_style(UiKit::text_style(UiKit::Role::Body)).text_align(Align::Begin).shorten();
    picker_->focus_box(UiKit::bevel_style({0, 0, 0, 0}, WHITE, 6, 2));
    picker_->chosen.connect(
        this, [this](int) { SystemLogic::select_body({GalaxyLogic::current_index(), picker_->value().whole()}); });
}

void BodyScreen::listen() {
    Sim::state_changed.connect(this, [this](const Text& section) { follow_game(section); });
    PlanetMaps::arrived.connect(this, [this] { set_body(body_id_); });
    Clock::task_finished.connect(this, [this](const Clock::Task& task) { scan_finished(task); });
}

void BodyScreen::follow_game(const Text& section) {
    const bool another = BodyLogic::current_id() != body_id_ || BodyLogic::section().name() != shown_name_;
    if (section == "all" || (section == "body" && another))
        set_body(BodyLogic::current_id());
    else if (section == "body")
        panel_->refresh_scan();
    else if (section == "systems" && visible_in_tree())
        select_shown();
}

void BodyScreen::shown() {
    if (!view_) return;
    select_shown();
    panel_->refresh_scan();
    later_once("fit", [this] { fit(); });
}

void BodyScreen::translated() {
    picker_shown_ = {};
    if (view_) set_body(body_id_);
}

void BodyScreen::step(double) {
    if (!visible_in_tree()) return;
    if (still_ != UiKit::reduce_motion()) set_body(body_id_);
    const Clock::Task task = Sim::started() ? BodyLogic::active_scan(body_id_) : Clock::Task();
    view_->scan(task.empty() ? -1 : Clock::task_progress(task));
    panel_->refresh_scan();
}


void BodyScreen::set_body(const Text& id) {
    body_id_ = Data::has_entry(id) ? id : Text("b_earthlike");
    shown_name_ = BodyLogic::section().name();
    still_ = UiKit::reduce_motion();
    const BodyPreset preset = ShownBody::preset(body_id_);
    view_->show_body(preset, ShownBody::maps(preset));
    view_->stand_in(BodyLogic::section().system());
    hint_->text(tr("ui.body.hint"));
    select_shown();
    panel_->show_kind(body_id_);
    fit();
}

// The other worlds of this system, as far as they are known.
void BodyScreen::fill_picker() {
    std::vector<MenuItem> worlds;
    const Bodies bodies = Sim::started() ? SystemGen::ensure(GalaxyLogic::current_index()).bodies() : Bodies();
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i)
        if (is_listed(bodies.at(i))) worlds.push_back({bodies.at(i).name(), i, {}, true});
    picker_->visible(worlds.size() > 1);
    picker_->items(std::move(worlds));
}

void BodyScreen::select_shown() {
    const Bodies bodies = Sim::started() ? SystemGen::ensure(GalaxyLogic::current_index()).bodies() : Bodies();
    int64_t known = 0;
    for (Body body : bodies) known += body.scanned();
    if (picker_shown_.anew(Sim::started() ? GalaxyLogic::current_index() : -1, known)) {
        fill_picker();
        fit();
    }
    shown_name_ = BodyLogic::section().name();
    const bool world = BodyLogic::section().index() >= 0;      // else it is a star
    hint_->visible(world);
    for (int64_t i = 0; world && i < int64_t(bodies.size()); ++i)
        if (is_listed(bodies.at(i)) && bodies.at(i).name() == shown_name_)
            return void(picker_->value(i));
    picker_->index(-1);
    picker_->text(Data::display_name(body_id_));
}

void BodyScreen::scan_finished(const Clock::Task& task) {
    panel_->refresh_scan();
    if (!BodyLogic::is_scan_of(task, body_id_) || !BodyLogic::is_scanned(body_id_) || !visible_in_tree()) return;
    toast_->text(fmt(tr("ui.body.reward"), int64_t(BodyLogic::science_value(body_id_)))).opacity(1).show();
    after(TOAST_SECONDS - 1, [this] { UiKit::fade(*toast_, 1, 0, 1, [this] { toast_->hide(); }); });
}


void BodyScreen::resized() { fit(); }

// What is known at the left and the body beside it; on upright screens below and above.
void BodyScreen::fit() {
    if (!panel_ || !picker_ || !in_tree() || width() < 2 || height() < 2) return;

    const bool upright = height() > UPRIGHT * width();
    const float margin = UiKit::is_phone() ? std::max(MARGIN, UiKit::px(10)) : MARGIN, pick = UiKit::touchable(40);
    const float wide =
        upright ? width() - 2 * margin : std::min(clamp(0.32f * width(), 280.0f, 400.0f), 0.34f * width());
    const float high = std::min(panel_->height_for(wide), upright ? 0.42f * height() : height() - 2 * margin);
    panel_->scroll_height(high);
    panel_->rect({margin, upright ? height() - high - margin : margin, wide, high});

    const float list = std::max(UiKit::px(190), upright ? std::min(0.6f * width(), 200.0f) : clamp(0.2f * width(), 180.0f, 260.0f));
    picker_->rect({width() - list - margin, margin, list, pick});
    const float top = upright ? (picker_->visible() ? pick + 2 * margin : margin) : 0,
                left = upright ? 0 : wide + 2 * margin;
    const float hint = UiKit::font_size(UiKit::Role::Caption) + 10;
    const float foot = (upright ? height() - high - margin : height()) - 4 - hint;
    const Rect room = {left, top, width() - left, foot - (upright ? 0 : 2) - top};
    const Vec2 corner = window_rect(false).position();
    view_->rect({-corner, stage().size()});   // space does not end at the bars of the window
    view_->free_room(room.moved(corner));
    hint_->rect({upright ? margin : left, foot, width() - margin - (upright ? margin : left), hint});
    toast_->rect({room.x, room.y + 12, room.w, TOAST_HEIGHT});
}
