#include "screens/main/MainScreen.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/audio/AudioHub.h"
#include "kit/pictures/IconLib.h"
#include "kit/widgets/Fields.h"
#include "kit/widgets/NeonDialog.h"
#include "platform/delivery/Delivery.h"
#include "platform/sound/SoundOutput.h"
#include "platform/tree/Stage.h"
#include "platform/window/Device.h"
#include "rules/bots/BotWorld.h"
#include "rules/core/Absence.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Economy.h"
#include "rules/core/ModalQueue.h"
#include "rules/core/Sim.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/profile/Net.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/tutorial/TipLogic.h"
#include "screens/achievements/AchievementBadge.h"
#include "screens/achievements/AchievementToasts.h"
#include "screens/economy/StoragePanel.h"
#include "screens/events/EventDirector.h"
#include "screens/main/DesktopShell.h"
#include "screens/main/MenuBackdrop.h"
#include "screens/main/ReturnSheet.h"
#include "screens/main/SaveNotice.h"
#include "screens/main/Screens.h"
#include "screens/main/Switches.h"
#include "screens/missions/MissionTracker.h"
#include "screens/npc/FirstContactDialog.h"
#include "screens/npc/NpcEventDialog.h"
#include "screens/system/map/MapWindow.h"
#include "screens/system/wheel/PlanetRadial.h"
#include "screens/tutorial/TipLayer.h"
#include "screens/tutorial/TourOverlay.h"

namespace {

constexpr double AUTOSAVE_SECONDS = 15, PUMP_SECONDS = 0.5, PRESENT = 10;
constexpr double READS_ON = 20;                        // seconds that visitors give who follows the news to their place
constexpr size_t LONGEST_HISTORY = 32;
constexpr float ABOVE_KEYBOARD = 0.8f;                 // of the window's height, at most
constexpr float LOWEST_DESKTOP = 540;                  // a tablet on its side is lower once its keyboard is up

int64_t place_of(const Text& screen) {
    int64_t place = Screens::stations().find(Screens::station_of(screen));
    return place < 0 ? int64_t(Screens::stations().size()) : place;
}

}

MainScreen::MainScreen(Window* window) : window_(window) { name("Main").cover(); }

MainScreen::~MainScreen() = default;

void MainScreen::build() {
    start_game();
    start_sound();
    add_shell();
    toasts_ = std::make_unique<LogToasts>(*this);
    if (window_ && DesktopInput::is_desktop()) desktop_ = std::make_unique<DesktopShell>(*window_);

    bool direct = DebugArgs::has("--no-start") || !DebugArgs::value("--screen=").empty() || !DebugArgs::value("--hub-shots=").empty();
    Sim::entered = direct && !DebugArgs::has("--start");
    if (!Sim::entered) show_lobby(true);
    delivery::when_complete([this] { open_screens(); });
}

// In a browser this waits for what code reads at once, while the lobby is there already.
void MainScreen::open_screens() {
    start_timers();
    show_screen("system");
    Sim::state_changed.connect(this, [this](const Text& section) {
        if (section == "all") later_once("game", [this] { begin_anew(); });
    });
    Switches::apply(*this);
    add<EventDirector>();
    tips_ = &add<TipLayer>(*this);
    after_frames(1, [this] {
        IconLib::preload_all();
        warm_up(0);
    });
}

void MainScreen::start_game() {
    ProfileLogic::memory_only = !DebugArgs::value("--shot=").empty();
    ProfileLogic::apply_server_slot();
    if (!Sim::started() && !Sim::load()) Sim::new_game();
    AvatarLogic::adopt_legacy_avatar();
    Net::start();
}

// Pictures of the game are taken in silence.
void MainScreen::start_sound() {
    if (!window_ || device::headless() || !sound_output::open()) return;
    AudioHub::start(*this);
    Economy::power_checked.connect(this, AudioHub::power_state);
}

void MainScreen::add_shell() {
    sky_ = &add<UiBackground>().name("Background");
    backdrop_ = &add<MenuBackdrop>().order(UiBackground::ORDER);
    add<Node>().cover().pointer(Pointer::Ignore).order(UiBackground::ORDER).backdrop(true);

    shell_ = &add<Row>(6).name("Margins").cover(10);
    layout_ = &shell_->add<Column>().name("Layout").expand_x();
    hud_ = &layout_->add<Hud>();
    hud_->back_pressed.connect(this, [this] { go_back(); });
    hud_->clock_pressed.connect(this, [this] { open_clock(); });
    hud_->avatar_pressed.connect(this, [this] { open_lobby(); });
    hud_->help_pressed.connect(this, [this] { if (tips_) tips_->open_settings(); });
    layout_->add<SaveNotice>();
    layout_->add<MissionTracker>();
    layout_->add<Node>().name("ToastTop");               // notices hang below it

    host_ = &layout_->add<Margin>(0, 8).name("ScreenHost").expand();
    nav_ = &layout_->add<NavBar>();
    nav_->chosen.connect(this, [](const Text& station) { go({station}); });
    pixel_ = UiKit::pixel();
    place_nav();
}

// A phone on its side has no height to give away: there the stations stand at the edge.
void MainScreen::place_nav() {
    Node& place = UiKit::is_flat_phone() ? static_cast<Node&>(*shell_) : *layout_;
    if (nav_->parent() == &place) return;

    nav_->move_to(place, &place == shell_.get() ? 0 : -1);
}

void MainScreen::show_lobby(bool loading) {
    Sim::entered = false;
    lobby_ = &add<Lobby>(loading);
    shell_->hide();
    lobby_->leaving.connect(this, [this] {
        if (Sim::waits()) Absence::see();              // there was nothing to miss
        Sim::entered = true;
        shell_->show();
        if (has_news()) ToastHub::shared->forget();    // they are told all at once
    });
}

void MainScreen::open_lobby() {
    Sim::autosave();
    if (!lobby_) show_lobby(false);
}

void MainScreen::start_timers() {
    every(Economy::TICK_SECONDS, [] { Economy::tick(); });
    every(AUTOSAVE_SECONDS, [] { Sim::autosave(); });
    every(Economy::STATISTICS_SECONDS, [this] {
        advance_statistics();
        BotWorld::tick_light();
    });
    every(PUMP_SECONDS, [this] {
        welcome_back();
        if (!nav_->visible() && !stage().typing()) follow_window();        // it was no keyboard that had made the window lower
        const bool writes = stage().typing() && stage().untouched() < PRESENT;
        ModalQueue::pump(modal_open() || writes || TipLogic::tour_active || reads_on_.running());
    });
    Economy::encounters_due.connect(this, [this] { check_encounters(); });
    Economy::journal_due.connect(this, [this] { toasts_->announce_finds(); });
    advance_statistics();
}

// Pictures of the game are taken without toasts, unless they are asked for.
void MainScreen::advance_statistics() {
    const List achieved = Economy::advance_statistics();
    if (DebugArgs::value("--shot=").empty() || DebugArgs::has("--toasts")) AchievementToasts::present(*this, achieved);
}

// Screens are made one after the other while the player looks at the first, so that none is waited for later.
void MainScreen::warm_up(int64_t next) {
    static const List names = List::of("system", "colony", "ship", "fleet", "research", "hub", "galaxy", "chat", "body", "united");
    if (next >= int64_t(names.size())) {
        if (lobby_) lobby_->finish_loading();
        auto& badge = add<AchievementBadge>("never_home", 8.0f);       // some machines take long to compile its shader
        badge.index(0).after_frames(3, [&badge] { badge.free(); });
        return;
    }
    made(names.at(next));
    after_frames(3, [this, next] { warm_up(next + 1); });
}


Node* MainScreen::screen(const Text& name) {
    if (!host_) return nullptr;
    for (Node* shown : host_->children())
        if (shown->meta().text("screen") == name) return shown;
    return nullptr;
}

Node& MainScreen::made(const Text& name) {
    if (Node* known = screen(name)) return *known;

    Owned<Node> fresh = Screens::make(name);
    fresh->hide();
    fresh->meta().set("screen", name);
    return host_->adopt(std::move(fresh));
}

void MainScreen::show_screen(const Text& name, bool remember) {
    for (MapWindow* window : stage().all<MapWindow>()) window->close();
    if (name == current_) return;

    Text from = current_;
    Node* old = from.empty() ? nullptr : screen(from);
    if (remember && !from.empty()) history_.push_back(from);
    if (history_.size() > LONGEST_HISTORY) history_.erase(history_.begin());

    Node& next = made(name);
    current_ = name;
    sky_->set_screen(name);
    sky_->set_dim(name == "body" ? 0.78f : 1);
    backdrop_->show_screen(Screens::station_of(name));
    for (Node* other : host_->children()) {
        if (other == &next || other == old) continue;
        other->hide();
        other->opacity(1);
        other->motion({});
    }
    next.to_top();
    switch_to(old, next, from, name);
    nav_->show_active(name, old != nullptr);
    hud_->show_title(name, !history_.empty() || Screens::parents().has(name));
}

void MainScreen::switch_to(Node* old, Node& next, const Text& from, const Text& to) {
    if (!old) {
        next.show();
        UiKit::fade(next, 0, 1);
        UiKit::open_screen(next);
        return;
    }
    int64_t way = place_of(to) - place_of(from);
    UiKit::switch_screens(old, next, way > 0 ? 1 : way < 0 ? -1 : 0, [this, gone = Handle<Node>(old), from] {
        if (gone && current_ != from) gone->hide();
    });
    AudioHub::sfx("tab_switch");
    UiKit::open_screen(next);
}

void MainScreen::open_storage(const Text& resource) {
    StoragePanel& panel = StoragePanel::open(*this);
    if (!resource.empty()) panel.expand(resource);
}

Text MainScreen::resource_at(Vec2 window_point) { return hud_ && hud_->visible_in_tree() ? hud_->resource_at(window_point) : Text(); }

// An open command wheel goes first: out of its group, then altogether.
bool MainScreen::close_wheel() {
    for (PlanetRadial* wheel : stage().all<PlanetRadial>()) {
        if (!wheel->is_open() || !wheel->visible_in_tree()) continue;
        wheel->back();
        return true;
    }
    return false;
}

bool MainScreen::go_back() {
    if (lobby_) return lobby_->go_back();
    if (auto* tour = stage().first_visible<TourOverlay>()) {
        tour->skip();
        return true;
    }
    if (!modal_open() && close_wheel()) return true;

    Text target = DesktopInput::back_target(current_, false, modal_open(), Screens::parents());
    if (target == "modal") return false;
    if (text::starts(target, "screen:")) {
        Text parent = text::cut(target, 7);
        if (!history_.empty() && history_.back() == parent) history_.pop_back();
        show_screen(parent, false);
        return true;
    }
    if (history_.empty()) return false;

    Text last = history_.back();
    history_.pop_back();
    show_screen(last, false);
    return true;
}

bool MainScreen::modal_open() const { return lobby_ || stage().focus_kept() || has_news(); }

// What happened while he was away is read before anything else opens. Pictures are taken without it.
bool MainScreen::has_news() const { return Sim::entered && DebugArgs::value("--shot=").empty() && Absence::is_due(); }

void MainScreen::covered(bool covered) {
    for (Node* part : {static_cast<Node*>(sky_.get()), static_cast<Node*>(backdrop_.get()), static_cast<Node*>(shell_.get())})
        part->opacity(covered ? 0 : 1);
}

// As soon as he touches the game again.
void MainScreen::welcome_back() {
    if (!Sim::entered || lobby_) return;
    const double now = Clock::base_seconds(), slept = now - std::exchange(last_look_, now);
    if (std::max(stage().untouched(), slept) > Absence::BREAK) Absence::expect_back();     // he may find a visitor, and answer him first
    if (stage().untouched() > PRESENT) return;
    if (!has_news()) {
        Absence::see();                                // each time, or the next summary lacks what he spent last
    } else if (!stage().focus_kept()) {
        Economy::tick();                               // what fell due meanwhile belongs into the same summary
        if (auto* news = ReturnSheet::greet(*this)) {
            ToastHub::shared->forget();
            news->followed.connect(this, [this] { reads_on_ = after(READS_ON, [] {}); });
        }
    }
}

// Whoever wants to speak to the player queues up until nothing else is open.
void MainScreen::check_encounters() {
    if (NpcEventLogic::has_pending() && !find<NpcEventDialog>())
        ModalQueue::enqueue("npc", this, [this] { if (NpcEventLogic::has_pending()) add<NpcEventDialog>(); });
    if (!stage().first_visible<FirstContactDialog>() && FirstContactLogic::check())
        ModalQueue::enqueue("first_contact", this, [this] { if (FirstContactLogic::has_pending()) add<FirstContactDialog>(); });
}

void MainScreen::open_clock() {
    auto line = [](const char* key, const Text& value) { return tr(key) + "    " + value + "\n"; };
    NeonDialog::Options options;
    options.title = tr("ui.ship.time");
    options.icon = "orbit";
    options.text = line("ui.time.base", Clock::format_duration(Clock::base_seconds())) +
                   line("ui.time.ship", Clock::format_duration(Clock::ship_seconds())) +
                   line("stats.row.gamma", text::fixed(Clock::gamma(), 2));
    options.buttons = {{"cancel", tr("ui.back"), "ghost"}, {"ship", tr("ui.screen.ship"), "primary"}};
    NeonDialog::confirm(*this, options).closed.connect(this, [this](const Text& id) {
        if (id == "ship") show_screen("ship");
    });
}


void MainScreen::follow_window() {
    place_nav();
    const bool lower = stage().pixels().y < ABOVE_KEYBOARD * stage().whole().y;
    const bool keyboard = lower && stage().typing() && (UiKit::is_handheld() || stage().pixels().y < LOWEST_DESKTOP);
    hud_->visible(!keyboard);                          // what is left above a keyboard belongs to who types
    nav_->visible(!keyboard);
    if (tips_) tips_->give_way(keyboard);
}

// A window that lies over the screens would go with the one that opened it, and what it asks: they wait until it is closed.
void MainScreen::step(double) {
    if (!host_ || UiKit::still_suits(pixel_) || Sheet::uppermost()) return;
    pixel_ = UiKit::pixel();
    make_screens_anew();
}

// The player stays with what he was looking at, and in the line that he was writing.
void MainScreen::make_screens_anew() {
    const UiKit::Writing writing(*host_);
    auto* shown = dynamic_cast<LinkTarget*>(screen(current_));
    Destination here = asked_.screen == current_ ? asked_ : shown ? shown->here() : Destination();
    here.screen = std::exchange(current_, Text());
    for (Node* old : host_->children()) old->free();
    go(here);
}

// Another game is at its star, wherever the last one was left, and nothing of that is still open.
void MainScreen::begin_anew() {
    for (Node* old : host_->children()) old->free();
    current_ = {};
    show_screen("system", false);
}

// A screen that is still being built says so in the new language.
void MainScreen::translated() {
    if (!host_) return;

    const Node* here = screen(current_);
    const bool again = here && here->name() == Screens::PLACEHOLDER;
    for (Node* shown : host_->children())
        if (shown->name() == Screens::PLACEHOLDER) shown->free();
    if (again) show_screen(std::exchange(current_, Text()), false);
}

void MainScreen::notified(Notice notice) {
    switch (notice) {
        case Notice::CloseRequest:
            if (desktop_) desktop_->store();
            [[fallthrough]];
        case Notice::Paused:
        case Notice::WindowFocusOut: Sim::save_on_lifecycle(notice == Notice::CloseRequest); break;
        case Notice::WindowResized:
            if (nav_) later_once("window", [this] { follow_window(); });
            break;
        case Notice::BackRequest:                      // nobody had anything to close
            if (!go_back() && (lobby_ || !modal_open())) device::leave_page();
            break;
        default: break;
    }
}

// Whatever window is open.
bool MainScreen::input_first(const Event& event) {
    if (event.kind != Event::KeyPress || event.repeat || !desktop_) return false;
    if (DesktopInput::key_action(event, {}).kind != DesktopInput::KeyAction::Fullscreen) return false;
    desktop_->toggle_fullscreen();
    return true;
}

bool MainScreen::input_last(const Event& event) {
    if (event.kind != Event::KeyPress || event.repeat || !DesktopInput::has_keys()) return false;

    DesktopInput::KeyAction action = DesktopInput::key_action(event, Screens::order());
    if (action.kind == DesktopInput::KeyAction::Back) return go_back();
    if (action.kind != DesktopInput::KeyAction::Screen || modal_open() || stage().typing()) return false;
    go({action.screen});
    return true;
}
