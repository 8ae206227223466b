#include "platform/text/Font.h"
#include "platform/tree/Stage.h"

#include "base/translate.h"
#include "platform/layout/Layout.h"
#include "platform/text/Face.h"
#include "platform/textures/TextureSource.h"
#include "platform/tree/Extras.h"
#include "platform/tree/Layer.h"
#include "platform/tree/StageWork.h"

#include <algorithm>

namespace {

constexpr int MOST_ROUNDS = 8;                         // of layout and put-off calls in one frame
constexpr double BEAT = 0.1, SLEEPING_BEAT = 20, AWAKE_FOR = 60;   // seconds
constexpr double MOVING_PICTURE = 0.19, SHARED_PICTURE = 0.95;         // behind other windows; frames may come a little early

Stage* current = nullptr;

constexpr Vec2 LARGEST_PHONE = {1000, 500};            // on its side; no window on a desktop is as small
constexpr float NARROWEST_DESKTOP = 960;               // unfolded phones and halves of tablets are narrower
constexpr float WIDEST_UPRIGHT = 500;                  // with its keyboard up a phone can be wider than high
constexpr float USUAL_PHONE = 360, SHORT_SIDE = 16 / 9.0f, LONG_SIDE = 2.166f;         // how much longer than the other

// An upright window shows 640 units across, a wide one 1280 until it is larger than an ordinary screen. A phone that is
// turned keeps its scale, and so do all sizes; its height doesn't tell, since keyboards and browsers take of it.
float usual_scale(Vec2 pixels) {
    if (pixels.y > pixels.x || pixels.x <= WIDEST_UPRIGHT) return pixels.x / 640;
    if (Stage::is_flat_phone(pixels)) return std::clamp(USUAL_PHONE, pixels.x / LONG_SIDE, pixels.x / SHORT_SIDE) / 640;
    if (pixels.x < 1280) return pixels.x / 1280;
    return std::max(1.0f, std::min(pixels.x / 1920, pixels.y / 1080));
}

}

float (*Stage::scale_for)(Vec2 pixels) = usual_scale;

bool Stage::is_flat_phone(Vec2 pixels) {
    const bool lies = pixels.x > std::max(pixels.y, WIDEST_UPRIGHT);
    return lies && (pixels.x < NARROWEST_DESKTOP || (pixels.x < LARGEST_PHONE.x && pixels.y < LARGEST_PHONE.y));
}

Stage& stage() { return *current; }

Stage* stage_if_any() { return current; }

Stage::Stage() : work_(std::make_unique<Work>(*this)) {
    current = this;
    work_->root = make<Node>().release();
    work_->root->cover();
    work_->root->enter();
    work_->root->update_seen();
    translations::locale_changed.connect(this, [this] {
        letters_changed();
        tell_all(Notice::Translated);
    });
    letters_came.connect(this, [this] { letters_changed(); });
}

Stage::~Stage() {
    root().vanish();
    root().leave();
    root().free();
    destroy_freed();
    current = nullptr;
}

Node& Stage::root() { return *work_->root; }

int64_t Stage::frames() const { return work_->frames; }

double Stage::seconds() const { return work_->seconds; }


// One frame

bool Stage::frame(double dt, Compositor* compositor) {
    ++work_->frames;
    work_->seconds += dt;
    work_->beat(dt);
    Layout::begin_frame();
    work_->schedule.begin_frame();

    work_->input.run();
    const bool pressed = work_->input.presses();       // a page made anew would take the button from below the finger
    if (!pressed) service_step(dt);
    work_->schedule.run_timers(dt, pressed, [](const Owner* owner) {
        auto* node = dynamic_cast<const Node*>(owner);
        return node && !node->runs();
    });
    work_->tweens.run(dt);
    step_nodes(dt);
    settle();
    look_around();
    work_->input.rest(dt);
    destroy_freed();

    if (compositor) {
        settled();
        take_snapshots();
    }
    work_->painter.record(work_->order, order());
    work_->painter.list(order(), size());
    const float scale = work_->scale * work_->density;
    const Vec2 shown = work_->pixels / work_->scale;   // not rounded to units: the last row of pixels belongs to it
    const bool changed = compositor ? work_->paints(dt) && compositor->draw(drawn(), shown, scale) : work_->painter.changed();
    if (changed) work_->since_picture = 0;
    work_->painter.shown();
    if (compositor) Texture::Source::read_wanted();
    frame_drawn();
    return changed;
}

bool Stage::Work::alone() const { return seconds - std::max(touched, watched) >= AWAKE_FOR; }

double Stage::Work::pace() const { return alone() ? SLEEPING_BEAT : BEAT; }

void Stage::Work::beat(double dt) {
    since_beat += dt;
    beats = !behind && since_beat >= pace();
    if (beats) since_beat = std::fmod(since_beat, pace());
}

// Behind other windows all clocks and countdowns share a picture a second. What keeps moving gets five.
bool Stage::Work::paints(double dt) {
    const bool changed_before = std::exchange(changed, painter.changed());
    since_picture += dt;
    return !behind || since_picture > (changed_before && changed ? MOVING_PICTURE : SHARED_PICTURE);
}

bool Stage::beats() const { return work_->beats; }

bool Stage::awake() const { return !work_->behind && !work_->alone(); }

void Stage::stay_awake() { work_->watched = work_->seconds; }

double Stage::idle() const {
    const Work& work = *work_;
    if (work.tweens.count() > 0 || work.input.held() != 0 || Texture::Source::reading()) return 0;
    return std::min(work.schedule.due(), work.behind ? SLEEPING_BEAT : std::max(work.pace() - work.since_beat, 0.0));
}

double Stage::untouched() const { return work_->seconds - work_->touched; }

// From parents to children, as the tree is when the first one steps.
void Stage::step_nodes(double dt) {
    auto collect = [this](auto& self, Node& node) -> void {
        if (node.steps_) work_->steppers.push_back(&node);
        for (Node* child : node.children_) self(self, *child);
    };
    if (std::exchange(work_->steppers_stale, false)) {
        work_->steppers.clear();
        collect(collect, root());
    }
    for (Node* node : work_->steppers)
        if (node->in_tree_ && node->steps_ && node->runs()) node->step(dt);
    std::erase_if(work_->steppers, [](Node* node) { return !node->steps_; });
}

void Stage::settle() {
    for (int round = 0; round < MOST_ROUNDS; ++round) {
        if (Layout::marked(root(), work_->free_ones)) Layout::run(root(), work_->free_ones, size());
        if (!work_->schedule.run_calls()) return;
    }
}

// Things may have moved under a resting pointer, or out of sight.
void Stage::look_around() {
    if (!std::exchange(work_->look_around, false)) return;
    work_->input.find_hovered();
    for (Node* node : std::vector<Node*>(work_->watchers)) {
        const bool on_screen = !node->rect_on_screen().empty();
        if (std::exchange(node->on_screen_, on_screen) == on_screen) continue;
        node->tell(on_screen ? Notice::OnScreen : Notice::OffScreen);
    }
}

void Stage::destroy_freed() {
    while (!work_->freed.empty()) {
        std::vector<Node*> now;
        now.swap(work_->freed);
        for (Node* node : now) delete node;
    }
}

void Stage::take_snapshots() {
    if (work_->snapshots.empty()) return;
    std::vector<Handle<Snapshot>> now;
    now.swap(work_->snapshots);
    for (auto& snapshot : now)
        if (snapshot) snapshot->take();
}


// Who is here

void Stage::came(Node& node) {
    work_->census.came(node);
    work_->steppers_stale = true;
    if (node.layer_) free_of_parent(node, true);
    if (node.watches_screen_) work_->watchers.push_back(&node);
}

void Stage::went(Node& node) {
    moved();
    work_->census.went(node);
    work_->steppers_stale = true;
    if (node.layer_) free_of_parent(node, false);
    if (node.watches_screen_) std::erase(work_->watchers, &node);
}

void Stage::free_of_parent(Node& node, bool free) {
    if (free) work_->free_ones.push_back(&node);
    else std::erase(work_->free_ones, &node);
    work_->layers_stale = true;
}

void Stage::reordered() {
    work_->census.reordered();
    work_->steppers_stale = work_->layers_stale = true;
    moved();
}

void Stage::moved() {
    work_->look_around = true;
    work_->order.stale();
    work_->painter.list_changed();
}

// Of equal ones the last that came stands on top.
const std::vector<Node*>& Stage::layers() {
    if (std::exchange(work_->layers_stale, false)) {
        auto& layers = work_->layers;
        layers.clear();
        for (Node* node : work_->free_ones)
            if (node->layer_) layers.push_back(node);
        auto number = [](Node* node) { return static_cast<Layer*>(node)->number(); };
        std::stable_sort(layers.begin(), layers.end(), [&](Node* a, Node* b) { return number(a) < number(b); });
    }
    return work_->layers;
}

const std::vector<DrawOrder::Seen>& Stage::order() {
    return work_->order.list(root(), layers(), size(), work_->scale * work_->density);
}

const std::vector<Node*>& Stage::list(Census::Kind kind) { return work_->census.list(root(), kind); }

std::vector<Node*> Stage::group(std::string_view name) { return work_->census.group(root(), name); }

int Stage::group_size(std::string_view name) { return int(work_->census.group(root(), name).size()); }

void Stage::tell_all(Notice notice) {
    if (notice == Notice::WindowFocusOut) work_->input.let_go();
    if (notice == Notice::WindowFocusOut || notice == Notice::Paused) work_->behind = true;
    if (notice == Notice::WindowFocusIn || notice == Notice::Resumed) {
        work_->behind = false;
        work_->touched = work_->seconds;
    }
    service_notice(notice);
    root().broadcast(notice);
}

void Stage::pause(bool paused) { work_->paused = paused; }

bool Stage::paused() const { return work_->paused; }


// Later

void Stage::later(const Owner* owner, std::function<void()> what) { work_->schedule.later(owner, std::move(what)); }

void Stage::later_once(const Owner* owner, Key name, std::function<void()> what) {
    work_->schedule.later_once(owner, name, std::move(what));
}

void Stage::after_frames(const Owner* owner, int frames, std::function<void()> what) {
    work_->schedule.after_frames(owner, frames, std::move(what));
}

Timer Stage::after(const Owner* owner, double seconds, std::function<void()> what) {
    return work_->schedule.start(owner, seconds, false, std::move(what));
}

Timer Stage::every(const Owner* owner, double seconds, std::function<void()> what) {
    return work_->schedule.start(owner, seconds, true, std::move(what));
}

int Stage::tweens_running() const { return work_->tweens.count(); }


// Window

// While somebody writes, a keyboard on the screen makes the window lower. Then the device may be turned, too: it becomes about as
// wide as it was high. Whoever has a mouse has a keyboard of his own, and changes the window himself.
Vec2 Stage::whole_of(Vec2 pixels) const {
    const Vec2 before = work_->whole;
    if (!typing() || work_->input.by_mouse()) return pixels;
    if (pixels.x == before.x) return {pixels.x, std::max(pixels.y, before.y)};

    const bool had_keyboard = work_->pixels.y < before.y;
    const bool turned = had_keyboard && std::fabs(pixels.x - before.y) < std::fabs(pixels.x - before.x);
    return turned ? Vec2{pixels.x, std::max(pixels.y, before.x)} : pixels;
}

void Stage::resize(Vec2 pixels) {
    const Vec2 whole = whole_of(pixels);
    const float scale = std::max(scale_for(whole), 0.01f);
    resize(pixels, {std::round(pixels.x / scale), std::round(pixels.y / scale)});
    work_->whole = whole;
}

void Stage::resize(Vec2 pixels, Vec2 units) {
    if (pixels == work_->pixels && units == work_->size) return;
    if (pixels.x != work_->pixels.x) root().broadcast(Notice::WindowResizing);
    work_->pixels = work_->whole = pixels;
    work_->size = units;
    work_->since_picture = HUGE_VAL;                   // it shows nothing until it is painted, also behind others
    const float scale = units.x > 0 ? pixels.x / units.x : 1;
    if (std::exchange(work_->scale, scale) != scale) letters_changed();
    Layout::moved(root());
    moved();
    later_once(this, "resized", [this] { tell_all(Notice::WindowResized); });
}

Vec2 Stage::pixels() const { return work_->pixels; }

Vec2 Stage::whole() const { return work_->whole; }

Vec2 Stage::size() const { return work_->size; }

float Stage::scale() const { return work_->scale; }

void Stage::density(float real_pixels) {
    if (std::exchange(work_->density, real_pixels) != real_pixels) letters_changed();
}

// Another language brings other faces for the same characters, another scale other distances between lines.
void Stage::letters_changed() {
    set_text_scale(work_->scale * work_->density);
    Layout::all_changed(root());
    root().redraw_all();
    moved();
}

float Stage::density() const { return work_->density; }


// Pointer and focus

void Stage::send(const Event& event) {
    work_->touched = work_->seconds;
    work_->input.send(event);
}

void Stage::pointer_left() { work_->input.pointer_left(); }

Node* Stage::node_at(Vec2 point) {
    order();
    return work_->order.at(point);
}

Node* Stage::focused() const { return work_->input.focus().owner(); }

bool Stage::focus_kept() const { return work_->input.focus().is_kept(); }

bool Stage::typing() const { return focused() && focused()->takes_text(); }

Vec2 Stage::pointer() const { return work_->input.pointer(); }

bool Stage::holds(Mouse button) const { return work_->input.held() >> int(button) & 1; }

Cursor Stage::cursor() const { return work_->input.cursor(); }


// Drawing

const std::vector<Drawn>& Stage::drawn() const { return work_->painter.drawn(); }

std::vector<std::pair<Text, int>> Stage::busiest() {
    std::vector<std::pair<Text, int>> found;
    for (const DrawOrder::Seen& seen : order()) {
        const Node& node = *seen.node;
        const int times = std::exchange(seen.node->recordings_, 0);
        if (times > 0) found.emplace_back(node.name().empty() ? Text(typeid(node).name()) : node.name(), times);
    }
    std::stable_sort(found.begin(), found.end(), [](auto& a, auto& b) { return a.second > b.second; });
    return found;
}
