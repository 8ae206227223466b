#include "screens/system/wheel/PlanetRadial.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/Menus.h"
#include "kit/widgets/NeonButton.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "platform/input/InputRouter.h"
#include "platform/widgets/Choice.h"
#include "platform/widgets/Picture.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "screens/npc/NpcPortrait.h"
#include "screens/system/cards/SceneArt.h"

using namespace palette;
using UiKit::readable;

namespace {

constexpr size_t MOST = 8, CAPTION_LINES = 3;          // on the ring, inside it
constexpr double OPEN_SECONDS = 0.2, CLOSE_SECONDS = 0.12;
constexpr float SIDE = 56, SIDE_PHONE = 48, PLATE = 340, PLATE_FLAT = 200, LEAST_CAPTION = 50, LEAST_SAFE = 10;
constexpr float SCENE = 64, FACE = 64, LIST_WIDTH = 460, LIST_EDGE = 12;
constexpr float TURN = float(TAU);
constexpr const char *POLICIES = "policy", *MORE = "g_more";         // groups; the second of what has no place on the ring

bool is_policy(const Text& id) { return text::starts(id, "p_") || id == "break_pact" || id == "suppress"; }

// A landing comes first, where there can be one.
bool is_landing(const RadialSpec& spec) { return spec.id == "surface_operation" && !spec.disabled; }

bool is_off(const RadialSpec& spec) { return spec.disabled && !spec.progress; }

// The wheel knows one blue, and red for what does harm.
Colour accent_of(const RadialSpec& spec) { return spec.harms ? RED : NEON_BLUE.mix(CYAN, 0.35f); }

// Long words and captions make the letters smaller before they break apart or are cut.
float whole_words(const Font& font, const Text& caption, float size, float room) {
    constexpr float SMALLEST = 10;
    while (size > UiKit::px(SMALLEST) && break_text(font, size, caption, room).lines.size() > CAPTION_LINES) --size;
    if (List::of("ja", "zh").has(translations::locale())) return size;            // these break anywhere
    float widest = 0;
    for (const Text& word : text::split(caption, " ")) widest = std::max(widest, font.width(word, size));
    return widest <= room ? size : std::max(std::floor(size * room / widest), std::min(size, SMALLEST));
}

RadialSpec group_of(const Text& id, const Text& emoji, const Text& title, std::vector<RadialSpec> children) {
    RadialSpec group = {id, emoji, title, fmt(tr("ui.radial.policy_hint"), int64_t(children.size()))};
    for (const RadialSpec& child : children)
        if (child.progress) group.progress = child.progress;
    group.children = std::move(children);
    return group;
}

const RadialSpec* find(const std::vector<RadialSpec>& specs, const Text& id) {
    for (const RadialSpec& spec : specs)
        if (spec.id == id) return &spec;
    return nullptr;
}

// Also one ring deeper.
const RadialSpec* find_within(const std::vector<RadialSpec>& root, const Text& id) {
    if (const RadialSpec* entry = find(root, id)) return entry;
    for (const RadialSpec& group : root)
        if (const RadialSpec* child = find(group.children, id)) return child;
    return nullptr;
}

}


// Explains the thing, or the entry that has the focus.
class PlanetRadial::Plate : public Fluent<Plate, NeonPanel> {
public:
    Plate() { accent(NEON_BLUE).white_tick(false).padding(17).fill_alpha(0.9f).floating(true).pointer(Pointer::Stop); }

    void show_info(const Info& info, bool touch) {
        accent(NEON_BLUE);
        scene_->show_picture(UiKit::is_low_phone() ? Texture() : info.scene);
        show_people(info);
        title_->text(info.name).visible(!info.name.empty());
        detail_->colour(WHITE).visible(!info.status.empty());
        ReqLink::lead(*detail_, info.status, {});
        extra_->text(info.extra).visible(!info.extra.empty());
        hint_->text(tr(touch ? "ui.radial.hint_touch" : "ui.radial.hint_mouse")).show();
        go_->hide();
    }

    void show_entry(const RadialSpec& spec, const Text& whose) {
        bool off = is_off(spec), leads = !spec.children.empty();
        accent(off ? MUTED : accent_of(spec));
        scene_->hide();
        face_->hide();
        const bool low = UiKit::is_flat_phone();   // there is no height for a line of its own
        title_->text(whose).visible(!whose.empty() && !low);          // the ring covers the thing itself
        extra_->hide();
        hint_->hide();
        Colour ink = off ? MUTED.mix(WHITE, 0.35f) : WHITE;
        const Text said = low ? joined({whose, spec.sub}) : spec.sub;
        detail_->colour(spec.sub_color.value_or(ink)).visible(!said.empty());
        ReqLink::lead(*detail_, said, spec.way);
        const char* go = spec.id == "surface_operation" ? "surface.radial.battle" : leads ? "ui.radial.open" : "ui.radial.go";
        go_->text(tr(go)).visible(leads || spec.id == "back" || spec.id == "details" || (!spec.disabled && spec.action));
    }

    Signal<> go_pressed, list_pressed;
    Rect list_place() const { return list_->window_rect(); }
    NeonButton* go() const { return go_.get(); }

protected:
    void build_panel() override {
        auto& column = add<Column>(10);
        scene_ = &column.add<SceneArt>().min_height(SCENE);
        auto& row = column.add<Row>(12);
        face_ = &row.add<NpcPortrait>().min_size(FACE, FACE).center_y().hide();
        auto& words = row.add<Column>(5).expand_x().center_y();
        title_ = &words.add<Label>().wrap();
        UiKit::glow_text(*title_, CYAN, 0.6f).font_size(readable(18));
        detail_ = &words.add<Label>().font_size(readable(14)).wrap();
        extra_ = &words.add<Label>().font_size(readable(13)).colour(MUTED).wrap();
        hint_ = &words.add<Label>().font_size(readable(12)).colour(MUTED.with_alpha(0.8f)).wrap();

        // On phones along the lower edge, where the thumb finds each at its own place.
        const bool phone = UiKit::is_handheld();
        auto& buttons = (phone ? static_cast<Node&>(column) : row).add<Box>(!phone, UiKit::touchable(8));
        const float height = UiKit::on_phone(44, 34);
        list_ = &buttons.add<NeonButton>(tr("ui.radial.commands")).text_size(readable(12)).least_height(height);
        list_->pressed.connect(this, [this] { list_pressed(); });
        go_ = &buttons.add<NeonButton>(Text(), NeonButton::Primary, NEON_BLUE).text_size(readable(13)).least_height(height);
        go_->pressed.connect(this, [this] { go_pressed(); });
        if (phone) go_->expand_x();
    }

    void translated() override { list_->text(tr("ui.radial.commands")); }

private:
    void show_people(const Info& info) {
        face_->visible(!info.people_of.empty());
        if (info.people_of.empty() || people_ == info.people_seed) return;
        people_ = info.people_seed;
        face_->set_native(info.people_of, info.people_seed);
    }

    std::optional<int64_t> people_;                    // whose face was drawn last
    Handle<SceneArt> scene_;
    Handle<NpcPortrait> face_;
    Handle<Label> title_, detail_, extra_, hint_;
    Handle<NeonButton> list_, go_;
};


PlanetRadial::PlanetRadial(Host host) : host_(std::move(host)) { cover().pointer(Pointer::Ignore).hide(); }

void PlanetRadial::build() {
    buttons_ = &add<Node>().cover();
    plate_ = &add<Plate>();
    plate_->go_pressed.connect(this, [this] { activate(Text(focus_)); });
    plate_->list_pressed.connect(this, [this] { choose_from_list(); });
    lines_ = &add<Drawing>([this](Canvas& canvas, Vec2) { draw_lines(canvas); }).cover().pointer(Pointer::Ignore);

    auto later = [this] { later_once("refresh", [this] { refresh(); }); };
    Sim::state_changed.connect(this, later);
    Sim::resources_changed.connect(this, later);
    Clock::tick.connect(this, [this] { refresh(); });
}

void PlanetRadial::translated() {
    shown_ids_.clear();
    refresh();
}

// Up and down go round the ring, Enter does it, Escape goes back.
bool PlanetRadial::input_last(const Event& event) {
    if (!open_ || event.kind != Event::KeyPress) return false;

    if (const int steps = event.pressed(Keys::Down) - event.pressed(Keys::Up); steps != 0) step_focus(steps);
    else if (event.accept() && !focus_.empty()) activate(Text(focus_));
    else if (event.cancel()) back();
    else return false;
    return true;
}

void PlanetRadial::step_focus(int steps) {
    const int count = int(entries_.size());
    int at = steps > 0 ? -1 : 0;                       // nothing in focus: the first, or the last
    for (int i = 0; i < count; ++i)
        if (entries_[size_t(i)].id == focus_) at = i;
    if (count > 0) focus_on(entries_[size_t((at + steps + count) % count)].id);
}


// Opening and closing.
void PlanetRadial::open(const Text& key) {
    if (key != key_) group_ = focus_ = Text();
    key_ = key;
    touch_ = UiKit::is_handheld() || InputRouter::by_finger();
    entries_.clear();                                  // those of another thing must not stay when this one offers nothing
    shown_ids_.clear();
    open_ = true;
    show();
    refresh();
    if (const RadialSpec* first = entries_.empty() ? nullptr : &entries_.front(); first && is_landing(*first) && group_.empty()) {
        focus_on(first->id);
    }
    if (entries_.empty()) return close(true);
    fly_out();
}

void PlanetRadial::fly_out() {
    move_.stop();
    opened_ = 0;
    place();
    move_ = animate().run(0, 1, UiKit::reduce_motion() ? CLOSE_SECONDS : OPEN_SECONDS, [this](float k) {
        opened_ = k;
        place();
    }).ease(Ease::CubicOut);
}

void PlanetRadial::close(bool instant) {
    if (!open_ && !visible()) return;

    open_ = false;
    group_ = focus_ = Text();
    move_.stop();
    auto gone = [this] {
        opened_ = 0;
        hide();
        closed();
    };
    if (instant || !visible_in_tree()) return gone();
    move_ = animate().run(opened_, 0, CLOSE_SECONDS, [this](float k) {
        opened_ = k;
        place();
    }).ease(Ease::CubicIn).done([this, gone] {
        if (!open_) gone();
    });
}

void PlanetRadial::back() {
    if (group_.empty()) close();
    else enter_group(group_with(group_));              // "more" can hold groups of its own
}

NeonButton* PlanetRadial::order_on_offer() const { return plate_ && plate_->go()->visible_in_tree() ? plate_->go() : nullptr; }

MapSpot PlanetRadial::covered() const {
    if (!open_) return {};
    return {layout_.center, layout_.radius + side_ / 2, plate_ && plate_->visible() ? plate_->rect() : Rect()};
}


// What it offers.
std::vector<RadialSpec> PlanetRadial::root_entries(std::vector<RadialSpec> specs) const {
    std::vector<RadialSpec> root, policies;
    for (RadialSpec& spec : specs) (is_policy(spec.id) ? policies : root).push_back(std::move(spec));
    auto surface = std::find_if(root.begin(), root.end(), is_landing);
    if (surface != root.end()) std::rotate(root.begin(), surface, surface + 1);
    if (!policies.empty()) {
        RadialSpec group = group_of(POLICIES, "handshake", tr("ui.pmenu.policy"), std::move(policies));
        if (const Text terms = info().terms; !terms.empty()) group.sub = terms;
        root.insert(root.begin() + long(std::min(root.size(), MOST - 2)), std::move(group));
    }
    if (host_.show_details) root.push_back({"details", "info", tr("ui.radial.details"), tr("ui.radial.details_hint")});
    if (root.size() <= MOST) return root;

    std::vector<RadialSpec> rest(root.begin() + MOST - 1, root.end());
    root.resize(MOST - 1);
    root.push_back(group_of(MORE, {}, tr("ui.radial.more"), std::move(rest)));
    return root;
}

void PlanetRadial::take_entries() {
    std::vector<RadialSpec> root = root_entries(host_.specs());
    const RadialSpec* group = group_.empty() ? nullptr : find_within(root, group_);
    if (!group) group_ = Text();
    std::vector<RadialSpec> entries = group ? group->children : root;
    if (group) entries.push_back({"back", "reply", tr("ui.radial.back"), group->title});
    if (entries.empty()) return;

    root_ = std::move(root);
    entries_ = std::move(entries);
    if (!::find(entries_, focus_)) focus_ = Text();
}

void PlanetRadial::refresh() {
    if (!open_) return;

    take_entries();
    if (entries_.empty()) return;
    if (std::vector<Text> ids = item_ids(); ids != shown_ids_) {
        shown_ids_ = ids;
        make_buttons();
    }
    update_buttons();
    update_plate();
    place();
}

void PlanetRadial::make_buttons() {
    measured_width_ = 0;
    followed_ = false;                                 // another ring may need another place
    buttons_->free_children();
    side_ = UiKit::on_phone(SIDE_PHONE, SIDE);
    for (const RadialSpec& spec : entries_) {
        auto& button = buttons_->add<WheelButton>().name(spec.id).accessible(spec.title.empty() ? spec.id : spec.title);
        button.pointed_at.connect(this, [this, id = spec.id] {
            touch_ = false;
            focus_on(id);
        });
        button.pressed.connect(this, [this, id = spec.id](bool finger) {
            touch_ = finger;
            if (finger) press(id);
            else activate(id);
        });
    }
}

void PlanetRadial::update_buttons() {
    auto buttons = buttons_->children<WheelButton>();
    for (size_t i = 0; i < buttons.size() && i < entries_.size(); ++i) {
        const RadialSpec& spec = entries_[i];
        buttons[i]->look({spec.emoji, spec.id == MORE ? "•••" : "", accent_of(spec), is_off(spec), spec.id == focus_});
        buttons[i]->accessible(spec.title);
    }
}

void PlanetRadial::update_plate() {
    const RadialSpec* focused = ::find(entries_, focus_);
    if (focused) plate_->show_entry(*focused, info().name);
    else plate_->show_info(info(), touch_);
}

PlanetRadial::Info PlanetRadial::info() const {
    Info info = host_.info ? host_.info() : Info();
    if (group_ == POLICIES && !info.terms.empty()) info.extra = info.terms;
    return info;
}


// What the player does with it.
const RadialSpec* PlanetRadial::item(const Text& id) const {
    const RadialSpec* entry = ::find(entries_, id);
    return entry ? entry : find_within(root_, id);
}

std::vector<Text> PlanetRadial::item_ids() const {
    std::vector<Text> ids;
    for (const RadialSpec& spec : entries_) ids.push_back(spec.id);
    return ids;
}

void PlanetRadial::focus_on(const Text& id) {
    if (!open_ || id == focus_) return;

    if (!::find(entries_, id)) enter_group(group_with(id));        // a link may ask for what lies in another ring
    focus_ = id;
    update_buttons();
    update_plate();
    place();
}

void PlanetRadial::press(const Text& id) {
    if (id == focus_) activate(id);
    else focus_on(id);
}

bool PlanetRadial::activate(const Text& id) {
    if (id == "back") {
        back();
        return true;
    }
    const RadialSpec* spec = id.empty() ? nullptr : item(id);
    if (!spec) return false;
    if (!spec->children.empty()) {
        enter_group(id);
        return true;
    }
    if (id == "details") {
        details_requested();
        return true;
    }
    if (spec->disabled) {
        focus_on(id);
        return false;
    }
    if (!spec->action) return false;

    auto action = spec->action;                        // it may close the wheel and forget its entries
    action();
    refresh();
    return true;
}

// Empty for what stands on the first ring.
Text PlanetRadial::group_with(const Text& id) const {
    for (const RadialSpec& spec : root_)
        if (::find(spec.children, id)) return spec.id;
    return {};
}

void PlanetRadial::enter_group(const Text& id) {
    group_ = id;
    focus_ = Text();
    shown_ids_.clear();
    refresh();
    fly_out();
}

// The same entries with what they cost and bring, to be compared. Choosing there only explains.
void PlanetRadial::choose_from_list() {
    std::vector<MenuItem> items;
    for (const RadialSpec& spec : entries_) {
        Text title = spec.title.empty() ? spec.id : spec.title;
        const Text about = spec.sub.empty() ? Text() : "\n" + spec.sub;
        items.push_back({(spec.disabled ? "🔒 " + title : title) + about, spec.id});
    }
    MenuStyle style = UiKit::menu_style();
    style.wrap = true;
    style.widest = std::min(UiKit::readable(LIST_WIDTH), width() - 2 * LIST_EDGE);
    Menu::open(*this, plate_->list_place(), items, style).chosen.connect(this, [this, ids = item_ids()](int index) {
        if (::find(entries_, ids[size_t(index)])) focus_on(ids[size_t(index)]);
    });
}


// Where it stands. It follows its thing in every frame.
void PlanetRadial::step(double) {
    if (!visible_in_tree()) return;
    place();
    if (!host_.follow || followed_ || !open_ || opened_ < 0.99f) return;
    followed_ = true;
    if (layout_.center.distance(anchor_) > 4) host_.follow(layout_.center);
}

// On a phone that was turned the ring has another place, and its world comes there again.
void PlanetRadial::resized() {
    followed_ = false;
    later_once("place", [this] { place(); });
}

void PlanetRadial::place() {
    auto buttons = buttons_ ? buttons_->children<WheelButton>() : std::vector<WheelButton*>();
    if (buttons.empty()) return;

    MapSpot spot = host_.anchor();
    if (!spot.shown()) {
        if (open_) close(true);
        return;
    }
    Rect safe = host_.safe ? host_.safe() : area();
    if (safe.w <= LEAST_SAFE || safe.h <= LEAST_SAFE) safe = area();
    float wide = std::max(std::min(UiKit::touchable(UiKit::is_flat_phone() ? PLATE_FLAT : PLATE), safe.w - 8),
                          std::min(180.0f, width() - 16));
    anchor_ = spot.at;
    layout_ = WheelLayout::of({int(buttons.size()), anchor_, spot.radius + 0.1f * side_, side_, 0.14f * side_, safe,
                               {wide, highest_plate(wide)}, LEAST_CAPTION});
    fit_plate(safe);

    bool still = UiKit::reduce_motion();
    for (size_t i = 0; i < buttons.size(); ++i) {
        Vec2 at = still ? layout_.places[i] : anchor_.lerp(layout_.places[i], opened_);
        buttons[i]->rect({at - Vec2{side_, side_} / 2, {side_, side_}}).opacity(opened_).scale(still ? 1 : 0.55f + 0.45f * opened_);
    }
    plate_->rect(layout_.plate).opacity(opened_);
    lines_->redraw();
}

// The ring keeps room for the longest text: buttons that move with what the plate says dodge the mouse.
float PlanetRadial::highest_plate(float wide) {
    if (std::exchange(measured_width_, wide) == wide) return highest_plate_;

    const Info about = info();
    plate_->show_info(about, touch_);
    highest_plate_ = plate_->least_height(wide);
    for (const RadialSpec& spec : entries_) {
        plate_->show_entry(spec, about.name);
        highest_plate_ = std::max(highest_plate_, plate_->least_height(wide));
    }
    update_plate();
    return highest_plate_;
}

// It takes what it needs of its room, next to the ring. On handhelds it keeps to the edge, and so do its buttons.
void PlanetRadial::fit_plate(const Rect& safe) {
    Rect& plate = layout_.plate;
    const float high = plate_->least_height(plate.w), lowest = safe.bottom() - high;
    if (plate.bottom() <= layout_.center.y) plate.y = plate.bottom() - high;
    else plate.y = UiKit::is_handheld() ? lowest : std::min(plate.y, lowest);
    plate.h = high;
}

void PlanetRadial::draw_lines(Canvas& canvas) const {
    if (entries_.empty()) return;

    float drawn = UiKit::reduce_motion() ? layout_.radius : layout_.radius * opened_;
    canvas.circle(anchor_.lerp(layout_.center, opened_), drawn, NEON_BLUE.with_alpha(0.16f * opened_));
    if (layout_.center.distance(anchor_) > 6 && opened_ > 0.5f) canvas.line(anchor_, layout_.center, NEON_BLUE.with_alpha(0.25f * opened_));
    draw_caption(canvas);
    for (size_t i = 0; i < entries_.size(); ++i) draw_entry(canvas, i);
}

void PlanetRadial::draw_caption(Canvas& canvas) const {
    const RadialSpec* focused = ::find(entries_, focus_);
    if (!focused || !open_) return;

    float disc = std::max(layout_.radius * opened_ - 0.64f * side_, 26.0f);
    canvas.disc(layout_.center, disc, GRAPHITE.with_alpha(0.84f * opened_));
    canvas.circle(layout_.center, disc, NEON_BLUE.with_alpha(0.4f * opened_));

    const float inner = std::max(layout_.radius - 0.64f * side_, 26.0f), room = (UiKit::is_flat_phone() ? 1.85f : 1.65f) * inner;
    const Font& font = UiKit::FONT_BOLD;
    const Text& caption = focused->live.empty() ? focused->title : focused->live;
    const float size = whole_words(font, caption, readable(clamp(std::round(0.26f * inner), 13.0f, 17.0f)), room);
    TextLines lines = break_text(font, size, caption, room, CAPTION_LINES);
    Colour ink = (is_off(*focused) ? MUTED.mix(WHITE, 0.45f) : WHITE).with_alpha(opened_);
    float y = layout_.center.y - lines.height / 2 + font.ascent(size);
    for (const Text& line : lines.lines) {
        canvas.text(font, {layout_.center.x - lines.width / 2, y}, line, size, ink, Align::Center, lines.width);
        y += font.line_height(size);
    }
}

// A band that points at its button, and how far its work has come.
void PlanetRadial::draw_entry(Canvas& canvas, size_t index) const {
    const RadialSpec& spec = entries_[index];
    const int count = int(entries_.size());
    Colour accent = accent_of(spec);
    if (opened_ > 0.6f) {
        float angle = WheelLayout::angle(int(index), count), half = std::min(0.75f * TURN / 2 / float(count), 0.36f);
        bool focused = spec.id == focus_;
        canvas.arc(layout_.center, std::max(2.0f, layout_.radius * opened_ - 0.58f * side_), angle - half, angle + half,
                   (spec.disabled ? MUTED : accent).with_alpha(focused ? 0.9f : 0.32f), focused ? 3 : 1.5f);
    }
    if (!spec.progress || index >= layout_.places.size()) return;

    float done = float(clamp(*spec.progress, 0.0, 1.0)), width = std::max(2.0f, 0.05f * side_);
    canvas.circle(layout_.places[index], 0.4f * side_, {1, 1, 1, 0.12f * opened_}, width);
    if (done > 0.001f)
        canvas.arc(layout_.places[index], 0.4f * side_, -TURN / 4, TURN * (done - 0.25f), accent.with_alpha(0.95f * opened_), width);
}
