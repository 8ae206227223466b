// Starts the services, opens the window and shows the main screen.
#include "app/Entrance.h"
#include "base/files.h"
#include "base/log.h"
#include "kit/resources/ResourceCard.h"
#include "kit/widgets/HoverTip.h"
#include "platform/delivery/Delivery.h"
#include "platform/sound/Speech.h"
#include "platform/tree/Stage.h"
#include "platform/window/Device.h"
#include "platform/window/Window.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Loc.h"
#include "rules/core/Perf.h"
#include "rules/core/Sim.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/profile/Net.h"
#include "screens/achievements/AchievementToasts.h"
#include "screens/hub/HubScreen.h"
#include "screens/main/MainScreen.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <pwd.h>
#include <unistd.h>

namespace {

constexpr const char* TITLE = "Vantor Vessa";

// Some launchers don't say where it is, and the saved games are there all the same.
std::string home() {
    const char* said = std::getenv("HOME");
    if (said && *said) return said;
#ifndef __EMSCRIPTEN__
    if (const passwd* player = getpwuid(getuid())) return player->pw_dir;
#endif
    return ".";
}

std::string user_folder() {
    if (Text folder = DebugArgs::value("--user="); !folder.empty()) return std::string(folder.view());
    const char* data = std::getenv("XDG_DATA_HOME");
    return (data && *data == '/' ? data : home() + "/.local/share") + "/vantor-vessa";
}

// Counted from the program itself, wherever a link to it lies.
std::string packaged_folder() {
    std::error_code none;
    return std::filesystem::read_symlink("/proc/self/exe", none).parent_path() / GAME_FILES;
}

// It is installed beside the game's files, where menus look for it.
Image icon() {
    std::ifstream file(packaged_folder() + "/../../icons/hicolor/128x128/apps/vantor-vessa.png", std::ios::binary);
    return Image::decode(std::string(std::istreambuf_iterator<char>(file), {}));
}

Window::Options window_options() {
    Window::Options options{.title = TITLE, .icon = icon()};
    Text size = DebugArgs::value("--window=");
    std::sscanf(size.c_str(), "%fx%f", &options.size.x, &options.size.y);
    if (!DebugArgs::value("--shot=").empty() || !DebugArgs::value("--hub-shots=").empty()) options.display = Display::Offscreen;
    return options;
}

int write_picture(Window& window, const Text& file) {
    Image picture = window.picture();
    std::ofstream(file.c_str(), std::ios::binary) << picture.to_png();
    std::printf("screenshot %s -> %s\n", file.c_str(), picture ? "ok" : "error");
    return picture ? 0 : 1;
}

// Without the windows and notices that lie above the screen; a resource's card and new names for the player stay.
void hide_layers() {
    for (Layer* layer : stage().all<Layer>())
        if (!layer->find<ResourceCard>() && !dynamic_cast<AchievementToasts*>(layer)) layer->hide();
}

void show_frames(Window& window, int64_t count) {
    for (; count > 0; --count) {
        if (DebugArgs::has("--clean")) hide_layers();
        window.frame();
    }
}

// A picture of the game after so many frames, for whoever works on a view.
int take_picture(Window& window, const Text& file) {
    int64_t frames = 12;
    text::read_whole(DebugArgs::value("--shot-frames="), frames);
    show_frames(window, std::clamp<int64_t>(frames, 1, 600));
    return write_picture(window, file);
}

// One of each section of the headquarters.
int take_hub_pictures(Window& window, MainScreen& main, const Text& folder) {
    std::filesystem::create_directories(folder.c_str());
    main.show_screen("hub");
    show_frames(window, 30);
    auto* hub = dynamic_cast<HubScreen*>(main.screen("hub"));
    int failed = 0;
    for (Text section : hub ? hub->sections() : List()) {
        hub->show_section(section, false);
        show_frames(window, 25);
        failed += write_picture(window, fmt("%s/%s_%s.png", folder, DebugArgs::value("--hub-prefix="), section));
    }
    return failed;
}

// Browsers clear the storage of pages that weren't visited for a while, unless they are asked not to.
void keep_what_was_built(const Text& section) {
    static bool asked = false;
    if (asked || section != "colonies" || Sim::state().record("colonies").empty()) return;
    asked = true;
    device::keep_for_long();
}

void follow_application(Notice notice) {
    if (notice == Notice::WindowFocusOut || notice == Notice::Paused) Sim::went_to_background();
    if (notice == Notice::WindowFocusIn || notice == Notice::Resumed) Sim::came_to_foreground();
    if (notice == Notice::CloseRequest) Sim::about_to_close();
}

}

int main([[maybe_unused]] int count, [[maybe_unused]] char** arguments) {
#ifdef DEVELOPER
    List switches;
    for (int i = 1; i < count; ++i) switches.append(arguments[i]);
    DebugArgs::set(switches);
#endif
    packaged::set_root(packaged_folder());
    user::set_root(user_folder());
    user::after_write = device::keep_files;
    Loc::send_for = delivery::send_for;
    Loc::locale_changed.connect(device::speak);
    Loc::start(device::language());
    if (Text locale = DebugArgs::value("--locale="); !locale.empty()) Loc::set_locale(locale);

    speech::use_program("speech-dispatcher");

    Stage stage;
    Window window(stage, window_options());
    if (window.display() == Display::None) {           // nobody would see the game, and it would keep others from opening it
        device::warn(TITLE, "This game needs a graphics driver with OpenGL ES 3.");
        return 1;
    }
    window.strength_found.connect([&](bool weak) {
        Perf::set_lite(weak);
        window.low_power(weak);
        stage.root().redraw_all();
    });
    stage.service_step.connect([](double dt) {
        Clock::step(dt);
        Net::step();
    });
    stage.service_notice.connect(follow_application);
    Sim::state_changed.connect(keep_what_was_built);
    Loc::locale_changed.connect([&] { stage.tell_all(Notice::Translated); });
    WeeklyEvents::follow_calendar();
    Sim::start();

    auto& entrance = stage.root().add<Entrance>(window);
    stage.root().add<HoverTip>();
    if (Text file = DebugArgs::value("--shot="); !file.empty()) return take_picture(window, file);
    if (Text folder = DebugArgs::value("--hub-shots="); !folder.empty() && entrance.game())
        return take_hub_pictures(window, *entrance.game(), folder);
    window.run();
    return 0;
}
