#include "screens/planetary_ops/FieldScreen.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubKit.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"
#include "rules/planetary_ops/FieldEconomy.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/Worlds.h"
#include "screens/planetary_ops/CommandKit.h"
#include "screens/planetary_ops/FieldBrush.h"
#include "screens/planetary_ops/FieldNews.h"

using namespace FieldColours;
using namespace Landing;

namespace {

constexpr double REFRESH = 0.18;

void meter(Canvas& canvas, const Rect& track, float share, const Colour& colour) {
    StyleBox box;
    box.all_radii(track.h / 2).fill = HubKit::TRACK;
    canvas.box(box, track);
    if (share <= 0) return;
    box.fill = colour;
    box.glow = colour.with_alpha(0.35f);
    box.glow_size = 4;
    canvas.box(box, {track.x, track.y, std::max(track.w * std::min(share, 1.0f), track.h), track.h});
}

// Without room for large buttons.
bool narrow() { return UiKit::is_phone() || stage().size().x < 1500; }

std::pair<int, float> arrangement() { return {UiKit::is_phone() ? 2 : narrow() ? 1 : 0, UiKit::readable(15)}; }

// What the sortie is for, and how far it is. In two lines where one would have to be tiny: on phones held sideways.
void draw_goal(Canvas& canvas, Vec2 size, const FieldNews::Goal& goal) {
    const float room = size.x - 8, width = std::min(room, 520.0f);
    const float full = UiKit::readable(16), two = 0.8f * full;
    float letters = HubKit::fit_size(UiKit::FONT_BOLD, goal.text, full, room, 10);
    std::vector<Text> lines = {goal.text};
    if (letters < two && size.y > 2.2f * two + 10) {
        letters = HubKit::fit_size(UiKit::FONT_BOLD, goal.text, two, 1.8f * room, 10);
        lines = break_text(UiKit::FONT_BOLD, letters, goal.text, room, 2).lines;
    }
    const Colour colour = goal.colour == LIME ? Colour::hex(0xc5eaa3) : goal.colour;
    const float further = 0.55f * letters * float(lines.size() - 1);
    float y = size.y / 2 - 5 - further;
    for (const Text& line : lines) {
        HubKit::draw_centered(canvas, UiKit::FONT_BOLD, {size.x / 2, y}, line, letters, colour);
        y += 1.1f * letters;
    }
    meter(canvas, {(size.x - width) / 2, size.y / 2 + letters * 0.5f + further, width, 5}, goal.share, goal.colour);
}

// Upright phones have room for two lines.
void draw_news(Canvas& canvas, Vec2 size, const FieldNews::Message& news) {
    const bool alarm = news.alarm, phone = UiKit::is_phone();
    const Colour ground = alarm ? Colour::hex(0x3a1014, 0.92f) : Colour::hex(0x081620, 0.88f);
    UiKit::draw_bevel_box(canvas, {{}, size}, ground, news.colour.with_alpha(alarm ? 0.9f : 0.28f), 6, 1);
    canvas.rect({6, 6, 3, size.y - 12}, news.colour);
    const Font& font = alarm ? UiKit::FONT_BOLD : UiKit::FONT_REGULAR;
    const float left = alarm ? 40 : 20, room = size.x - left - 8, full = UiKit::readable(15);
    const float letters = phone ? full : HubKit::fit_size(UiKit::FONT_BOLD, news.text, full, size.x - 44, 10);
    const std::vector<Text> lines = break_text(font, letters, news.text, phone ? room : 0, 2).lines;
    float y = size.y / 2 - 0.6f * letters * float(lines.size() - 1);
    for (const Text& line : lines) HubKit::draw_text(canvas, font, left, y, line, letters, news.colour), y += 1.2f * letters;
    if (!alarm) return;
    canvas.push({24, size.y / 2}, 0, {1.3f, 1.3f});
    const std::vector<Vec2> sign = {{-6, 5}, {0, -6}, {6, 5}};
    canvas.polyline(sign, news.colour, 1.7f, true);
    canvas.pop();
}

TextStyle small_letters() { return {UiKit::FONT_BOLD, UiKit::readable(13)}; }

}


// Integrity of the headquarters, alloy, and what the harvester carries.
class FieldScreen::Status : public Fluent<FieldScreen::Status> {
public:
    explicit Status(const Field& field) : field_(field) { pointer(Pointer::Ignore); }
    void refresh() {
        const Text load = field_.laden ? fmt(" · D₂ %d", field_.shipment) : Text();
        const Text now = fmt(tr("surface.field.status"), FieldNews::whole_up(field_.base_hp), field_.balance) + load;
        if (now == shown_) return;
        accessible(shown_ = now);
        redraw();
    }

protected:
    float content_width() override {
        const float letters = UiKit::readable(15);
        return UiKit::is_handheld() ? least_bar(letters) + STORES * letters : letters * 22;
    }
    float content_height(float) override { return UiKit::readable(15) + 18; }
    void draw(Canvas& canvas) override {
        const float letters = UiKit::readable(15), middle = size().y / 2, unit = letters / 15;
        const Colour health = health_colour(field_.base_hp);
        const float bar = std::max(least_bar(letters), std::min(size().x - STORES * letters, 118 * unit));
        HubKit::draw_text(canvas, UiKit::FONT_BOLD, 2, middle - 5, tr("surface.mark.hq"), letters, STONE);
        const Text percent = fmt_percent(double(FieldNews::whole_up(field_.base_hp)));
        HubKit::draw_text(canvas, UiKit::FONT_MONO, bar - UiKit::FONT_MONO.width(percent, letters), middle - 5, percent, letters, health);
        meter(canvas, {2, middle + letters * 0.5f, bar - 2, 5}, field_.base_hp / 100, health);
        const float gap = (UiKit::is_handheld() ? 12.0f : 18.0f) * unit;
        float x = bar + 2 * unit + gap;
        auto stock = [&](const Text& icon, const Text& text, const Colour& colour) {
            const float side = 26 * unit;
            HubKit::draw_glyph(canvas, icon, HubKit::tex(icon), {x, middle - side / 2, side, side}, colour);
            x += side + 6 * unit;
            x += HubKit::draw_text(canvas, UiKit::FONT_MONO, x, middle, text, letters * 1.15f, colour) + gap;
        };
        stock("res.superalloy", text::number(field_.balance), palette::WHITE);
        if (field_.laden) stock("res.he3", (UiKit::is_handheld() ? Text() : "D₂ ") + text::number(field_.shipment), GOLD);
    }

private:
    static constexpr float STORES = 8.8f;              // letters of room for what is in store, beside the bar
    static float least_bar(float letters) {            // its name and “100%” stand above it
        return UiKit::FONT_BOLD.width(tr("surface.mark.hq"), letters) + UiKit::FONT_MONO.width(fmt_percent(100.0), letters) + letters / 2;
    }

    const Field& field_;
    Text shown_;
};

// A unit as it looks on the field, its key, and how far its work is.
class FieldScreen::UnitButton : public Fluent<FieldScreen::UnitButton, Button> {
public:
    UnitButton(const Field& field, Unit unit, int key) : field_(field), unit_(unit), key_(key) { toggles(true); }
    Unit unit() const { return unit_; }
    void refresh() {
        visible(field_.here(unit_)).enabled(!field_.paused);
        on(field_.selection == unit_);
        text(FieldNews::name(field_, unit_));
        if (!shown_ || (unit_ == Unit::Reserve && *shown_ != field_.reserve_role)) show_machine();
        redraw();
    }

protected:
    void draw(Canvas& canvas) override {
        Button::draw(canvas);
        const Colour faint = ROUTE.with_alpha(0.75f);
        if (!UiKit::is_handheld()) HubKit::draw_text(canvas, UiKit::FONT_MONO, size().x - 14, 11, text::number(key_), 11, faint);
        const bool broken = unit_ == Unit::Harvester && field_.haul_delay > 0;
        if (const float share = work(); share > 0) canvas.rect({6, size().y - 6, (size().x - 12) * share, 3}, broken ? palette::RED : GOLD);
        if (!FieldOrders::lacks_work(field_, unit_)) return;
        canvas.disc({12, 12}, 9, GOLD.with_alpha(0.5f), GOLD.with_alpha(0));
        canvas.disc({12, 12}, 4, GOLD);
    }

private:
    void show_machine() {
        shown_ = field_.reserve_role;
        const Texture machine = CommandKit::machine(field_, unit_);
        const float high = UiKit::is_phone() ? 52.0f : narrow() ? 36.0f : 50.0f;
        icon(machine, high * machine.size().x / std::max(machine.size().y, 1.0f), narrow() ? 0.0f : 6.0f);
    }
    float work() const {
        if (unit_ == Unit::Harvester && field_.haul_delay > 0) return field_.haul_delay / Field::REPAIR_TIME;
        if (unit_ == Unit::Harvester) return FieldEconomy::harvest_share(field_);
        return unit_ == Unit::Engineer ? field_.construction_fraction() : 0;
    }

    const Field& field_;
    const Unit unit_;
    const int key_;
    std::optional<Landing::Vehicle> shown_;
};


void FieldScreen::build() {
    arrangement_ = arrangement();
    add<ColourRect>(Colour::hex(0x09141d)).cover();
    add<TextureRect>(FieldArt::get().terrain.cell(field_.biome), PictureFit::Cover).cover().opacity(0.16f);
    auto& column = add<Column>(6).cover(6);
    column.backdrop(true);
    add_header(column);
    map_ = &column.add<FieldMap>(field_).expand();
    map_->commanded.connect(this, [this](const FieldMap::Command& tap) { commanded(tap); });
    auto news = [this](Canvas& canvas, Vec2 size) { draw_news(canvas, size, FieldNews::latest(field_)); };
    news_ = &column.add<Drawing>(news).min_height(UiKit::readable(15) * (UiKit::is_phone() ? 2.2f : 1.0f) + 15);
    add_commands(column);
    refresh();
}

// A phone that is turned or folded, or a window that has grown.
void FieldScreen::notified(Notice notice) {
    if (notice == Notice::Ready) every(REFRESH, [this] { if (!field_.paused && !field_.catalogue_open) refresh(); });
    if (notice == Notice::WindowResized && arrangement() != arrangement_) later_once("arrange", [this] { arrange_anew(); });
}

void FieldScreen::arrange_anew() {
    free_children();
    units_.clear();
    orders_.clear();
    paused_ = leaving_ = false;
    build();
}

bool FieldScreen::input_last(const Event& event) {
    if (event.kind != Event::KeyPress || event.repeat || field_.ended || field_.catalogue_open) return false;
    if (event.place == 'p') {
        ordered("pause");
        return true;
    }
    const int key = event.place - '1';
    if (key < 0 || key >= int(units_.size())) return false;
    if (units_[size_t(key)]->visible()) unit_chosen(units_[size_t(key)]->unit());
    return true;
}

void FieldScreen::add_header(Node& column) {
    auto& panel = column.add<Panel>();
    CommandKit::surface(panel, 8);
    const bool phone = UiKit::is_phone();
    auto& lines = panel.add<Column>(6);
    auto& line = lines.add<Row>(phone ? 6.0f : 14.0f);
    status_ = &line.add<Status>(field_);
    if (phone) status_->expand();
    auto goal = [this](Canvas& canvas, Vec2 size) { draw_goal(canvas, size, FieldNews::goal(field_)); };
    goal_ = &(phone ? static_cast<Node&>(lines) : static_cast<Node&>(line)).add<Drawing>(goal);
    goal_->min_size(200, UiKit::readable(15) + 18).expand();
    auto add = [&](const char* order) {
        auto& button = line.add<Button>();
        CommandKit::button(button).min_size(phone ? UiKit::touchable(44) : 110.0f, UiKit::touchable(44)).center_y();
        button.pressed.connect(this, [this, order] { ordered(order); });
        return &button;
    };
    pause_ = add("pause");
    leave_ = add("leave");
    if (phone) leave_->text_style(small_letters());
}

// It is as high as the longest set of orders needs, so that the field never moves under the player's hand.
void FieldScreen::add_commands(Node& column) {
    auto& panel = column.add<Panel>();
    CommandKit::surface(panel, 8);
    const bool phone = UiKit::is_phone();
    auto& room = panel.add<Box>(phone, phone ? 8.0f : 20.0f);
    auto& units = room.add<Row>(6).align_y(Align::Begin);
    int key = 0;
    for (Unit unit : {Unit::Harvester, Unit::Engineer, Unit::Guard, Unit::Specialist, Unit::Reserve}) add_unit(units, unit, ++key);
    const float rows = 2 * UiKit::touchable(44) + 6;
    auto& orders = phone ? static_cast<Node&>(room.add<Grid>(3, 6).min_height(rows)) : room.add<Flow>(6).expand_x();
    for (const char* id : {"build", "camera", "mine", "halt", "reserve_d2", "train", "defend", "intercept", "secure", "supply_act"})
        add_order(orders, id);
    add_order(orders, "special");
}

void FieldScreen::add_unit(Node& row, Unit unit, int key) {
    auto& button = row.add<UnitButton>(field_, unit, key);
    CommandKit::button(button);
    if (UiKit::is_phone()) button.icon_above(true).shorten().text_style(small_letters()).min_size(60, UiKit::touchable(56)).expand_x();
    else if (narrow()) button.icon_above(true).min_size(98, 66);
    else button.min_size(150, 66);
    button.pressed.connect(this, [this, unit] { unit_chosen(unit); });
    units_.push_back(&button);
}

void FieldScreen::add_order(Node& orders, const Text& id) {
    auto& button = orders.add<Button>();
    const bool phone = UiKit::is_phone();
    const float wide = id == "supply_act" ? 37.5f : 30;    // a machine is wider than a sign
    CommandKit::button(button).icon(CommandKit::icon(id), wide, 3).icon_above(true);
    if (phone) button.text_style(small_letters()).expand_x();
    if (phone && (id == "special" || id == "train")) button.wrap();        // what they cost must be read, and how long it takes
    else if (phone) button.shorten();
    button.min_size(phone ? 66.0f : narrow() ? 80.0f : 96.0f, phone ? UiKit::touchable(44) : 66.0f);
    button.meta().set("audio_skip", true);             // the field answers what it takes
    button.pressed.connect(this, [this, id] { ordered(id); });
    orders_[id] = &button;
}

void FieldScreen::show_order(const Text& id, bool shown, bool enabled, const Text& text) {
    Button& button = *orders_.at(id);
    button.visible(shown);
    button.enabled(enabled && (!field_.paused || id == "camera"));
    if (!text.empty()) button.text(text);
}

void FieldScreen::focus_order(const Text& id) {
    if (Button* button = orders_.at(id); button->visible_in_tree()) button->grab_focus();
}

void FieldScreen::refresh() {
    status_->refresh();
    goal_->redraw();
    news_->redraw();
    const bool phone = UiKit::is_phone();
    if (std::exchange(paused_, field_.paused) != field_.paused) CommandKit::button(*pause_, field_.paused && !field_.evacuating);
    if (std::exchange(leaving_, field_.evacuating) != field_.evacuating) CommandKit::button(*leave_, field_.evacuating);
    const Text pause = tr(field_.paused ? "surface.field.resume" : "surface.field.pause");
    pause_->text(phone ? (field_.paused ? "▶" : "II") : pause).accessible(pause);
    leave_->text(tr(field_.evacuating ? "surface.field.confirm" : "surface.field.evacuate"));
    for (UnitButton* unit : units_) unit->refresh();
    refresh_orders();
    map_->refresh();
}

void FieldScreen::refresh_orders() {
    const Field& f = field_;
    const bool harvester = f.selection == Unit::Harvester, engineer = f.selection == Unit::Engineer;
    const bool fights = f.selection == Unit::Guard || f.selection == Unit::Reserve, raids = fights && !f.supply;
    show_order("build", engineer, true, tr("surface.build.title"));
    show_order("camera", f.drone_state != Drones::Docked && !f.ended, true, tr("surface.cam.title"));
    show_order("mine", harvester, !f.mining, tr("surface.order.mine"));
    show_order("halt", fights || harvester, !harvester || f.mining, tr("surface.order.halt"));
    const int limit = Worlds::VESSA_RESERVE_LIMIT, left = limit - f.reserved_d2;
    const Text reserve = f.reserve_d2_mode ? tr("surface.order.reserve_off") : fmt(tr("surface.order.reserve"), left);
    show_order("reserve_d2", harvester && !f.dossier.won, left > 0, left > 0 ? reserve : fmt(tr("surface.order.reserve_full"), limit));
    const Text assembly = fmt(tr("surface.order.assembly"), FieldNews::whole_up(Field::TRAIN_TIME - f.training_progress));
    show_order("train", engineer && f.workshop_done && !f.reserve_ready, true, f.training ? assembly : tr("surface.build.vehicles"));
    show_order("defend", raids, true, tr("surface.order.defend"));
    show_order("intercept", raids, f.raid_announced || !f.hostiles.empty(), tr("surface.order.intercept"));
    show_order("secure", raids, true, tr(f.mission == Mission::Siege ? "surface.order.station" : "surface.order.secure"));
    show_order("supply_act", fights && f.supply, true, f.supply ? FieldNews::supply_order(f) : Text());
    show_special();
}

// First it is hired, then chosen, then it does what only it can.
void FieldScreen::show_special() {
    const Field& f = field_;
    const int price = FieldOrders::specialist_price(f), wait = FieldNews::whole_up(f.ability_cooldown);
    const Text name = FieldNews::name(f, Unit::Specialist), ability = FieldNews::of_world("ability", f);
    if (!f.specialist_hired) show_order("special", true, f.balance >= price, name + fmt(" · %d", price));
    else if (f.selection != Unit::Specialist) show_order("special", true, true, name);
    else show_order("special", true, FieldOrders::can_use_special(f), wait > 0 ? ability + fmt(" · %d", wait) : ability);
}
