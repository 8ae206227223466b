#include "base/clock.h"
#include "base/files.h"
#include "base/log.h"
#include "base/random.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "platform/window/Window.h"
#include "rules/core/Perf.h"
#include "tests/pages/pages.h"
#include "tests/pages/text_walk.h"

#include <algorithm>
#include <cstdio>
#include <fstream>

namespace {

struct Request {
    Vec2 size = {1920, 1080};
    std::string language = "en", folder = ".";
    bool busy = false;                                 // no pictures, but who draws itself anew all the time
    bool read = false;                                 // no pictures, but the texts that nobody could read
    bool weak = false;                                 // as without a graphics card
    bool turned = false;                               // opened upright and then laid down, or the other way round
    std::vector<std::string> names;
};

Request read(int count, char** arguments) {
    Request request;
    for (int i = 1; i < count; ++i) {
        std::string argument = arguments[i];
        if (argument.rfind("--size=", 0) == 0) std::sscanf(argument.c_str(), "--size=%fx%f", &request.size.x, &request.size.y);
        else if (argument.rfind("--language=", 0) == 0) request.language = argument.substr(11);
        else if (argument.rfind("--folder=", 0) == 0) request.folder = argument.substr(9);
        else if (argument == "--busy") request.busy = true;
        else if (argument == "--read") request.read = true;
        else if (argument == "--weak") request.weak = true;
        else if (argument == "--turned") request.turned = true;
        else request.names.push_back(argument);
    }
    return request;
}

// The same moment for every picture, so that two of them only differ in what has been changed.
void stop_clocks() {
    constexpr double NOW = 1.9e9;
    constexpr int64_t RUNNING = 3'600'000;             // milliseconds
    wall::back_to_real();
    wall::advance(double(RUNNING - wall::milliseconds()) / 1000);
    wall::pretend(NOW);
    decoration() = Random(7);
}

void pass(Stage& stage, double seconds) {
    for (double time = 0; time < seconds; time += 1.0 / 60) {
        wall::advance(1.0 / 60);
        stage.frame(1.0 / 60);
    }
}

// Animated drawings take twenty pictures a second. Whoever takes more keeps the whole device awake.
void name_busy(const Page& page, const Request& request) {
    constexpr int FRAMES = 120, OFTEN = FRAMES * 2 / 5;
    Stage stage;
    stage.resize(request.size);
    page.fill(stage.root());
    pass(stage, page.seconds);
    stage.busiest();
    for (int i = 0; i < FRAMES; ++i) stage.frame(1.0 / 60);
    for (const auto& [name, times] : stage.busiest())
        if (times >= OFTEN) std::printf("%s: %s %d of %d frames\n", page.name, name.c_str(), times, FRAMES);
}

void name_unreadable(const Page& page, const Request& request) {
    stop_clocks();
    Stage stage;
    stage.resize(request.size);
    page.fill(stage.root());
    pass(stage, page.seconds);
    for (const Text& finding : unreadable_texts_to_the_end(stage)) std::printf("%s: %s\n", page.name, finding.c_str());
    for (const Text& finding : out_of_reach(stage)) std::printf("%s: %s\n", page.name, finding.c_str());
    if (!UiKit::is_handheld()) return;
    for (const Text& finding : too_small_for_phones(stage)) std::printf("%s: %s\n", page.name, finding.c_str());
}

bool paint(const Page& page, const Request& request) {
    stop_clocks();
    Stage stage;
    Window window(stage, {page.name, request.turned ? Vec2{request.size.y, request.size.x} : request.size, Display::Offscreen});
    page.fill(stage.root());
    pass(stage, page.seconds);
    if (request.turned) window.place({Vec2(), request.size});
    window.frame(0);
    if (request.turned) {
        pass(stage, 1);
        window.frame(0);
    }
    Image picture = window.picture();
    if (!picture) return false;

    std::ofstream(request.folder + "/" + page.name + ".png", std::ios::binary) << picture.to_png();
    return true;
}

}

int main(int count, char** arguments) {
    Request request = read(count, arguments);
    packaged::set_root(SOURCE_FOLDER);
    user::set_root(request.folder + "/user");
    Perf::set_lite(request.weak);
    Compositor::smooth(!request.weak);
    translations::load();
    translations::set_locale(request.language);
    for (Page* page : Page::all()) {
        bool wanted = request.names.empty() || std::count(request.names.begin(), request.names.end(), page->name) > 0;
        if (wanted && request.busy) name_busy(*page, request);
        else if (wanted && request.read) name_unreadable(*page, request);
        else if (wanted && !paint(*page, request)) std::printf("%s: no picture\n", page->name);
    }
    for (const Text& line : logged::lines()) std::printf("%s\n", line.c_str());
    return 0;
}
