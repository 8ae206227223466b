// The shell around the game: sky, top bar, screens, station bar. It drives the periodic work, saves, and brings up what
// wants to be seen.
#pragma once
#include "kit/Navigator.h"
#include "kit/pictures/UiBackground.h"
#include "platform/window/Window.h"
#include "screens/main/Hud.h"
#include "screens/main/LogToasts.h"
#include "screens/main/NavBar.h"
#include "screens/profile/Lobby.h"

class DesktopShell;
class MenuBackdrop;
class TipLayer;

class MainScreen : public Fluent<MainScreen>, public Navigator {
public:
    explicit MainScreen(Window* window);               // null without one
    ~MainScreen() override;

    Text current_screen() const override { return current_; }
    void show_screen(const Text& name, bool remember = true) override;
    Node* screen(const Text& name) override;
    void open_storage(const Text& resource) override;
    void open_lobby() override;
    Text resource_at(Vec2 window_point) override;
    bool go_back();                                    // false when there is nowhere to go
    bool modal_open() const override;
    void covered(bool covered) override;
    void check_encounters();

protected:
    void build() override;
    void step(double dt) override;
    void notified(Notice notice) override;
    void translated() override;
    bool input_first(const Event& event) override;
    bool input_last(const Event& event) override;

private:
    void start_game();
    void open_screens();
    void start_sound();
    void add_shell();
    void place_nav();
    void follow_window();
    void make_screens_anew();
    void begin_anew();
    void show_lobby(bool loading);
    void start_timers();
    void advance_statistics();
    void warm_up(int64_t next);
    bool has_news() const;
    void welcome_back();
    Node& made(const Text& name);
    void switch_to(Node* old, Node& next, const Text& from, const Text& to);
    void open_clock();
    bool close_wheel();

    Window* window_;
    Text current_;
    float pixel_ = 0;                                  // of the phone that the screens were made for, in units; 0 on desktops
    std::vector<Text> history_;
    Handle<UiBackground> sky_;
    Handle<MenuBackdrop> backdrop_;
    Handle<Row> shell_;
    Handle<Column> layout_;
    Handle<Node> host_;
    Handle<Hud> hud_;
    Handle<NavBar> nav_;
    Handle<Lobby> lobby_;
    Handle<TipLayer> tips_;
    Timer reads_on_;
    double last_look_ = 0;                             // at whether he is back: long ago when the machine has slept
    std::unique_ptr<LogToasts> toasts_;
    std::unique_ptr<DesktopShell> desktop_;
};
