#include "screens/main/MenuBackdrop.h"

#include "base/random.h"
#include "base/text.h"
#include "kit/Motion.h"
#include "platform/tree/Stage.h"

namespace {

constexpr float LEVEL = 0.3f;
constexpr double OUT = 0.12, IN = 0.35;

}

MenuBackdrop::MenuBackdrop() : Fluent(Texture(), PictureFit::Cover), seed_(decoration().whole(0, 5)) {
    cover().opacity(0).pointer(Pointer::Ignore).name("MenuBackdrop");
}

Text MenuBackdrop::file_for(const Text& screen) const {
    std::vector<Text> upright;
    if (stage().size().y > stage().size().x)
        for (const char* suffix : {"_p", "_p2", "_p3"})
            if (Text file = fmt("assets/menu_bg/%s%s.webp", screen, suffix); Texture::exists(file)) upright.push_back(file);
    return upright.empty() ? fmt("assets/menu_bg/%s.webp", screen) : upright[size_t(seed_) % upright.size()];
}

void MenuBackdrop::show_screen(const Text& name) {
    screen_ = name;
    if (Text file = file_for(name); !(file == file_)) show_file(file);
}

void MenuBackdrop::notified(Notice notice) {
    if (notice == Notice::WindowResized && !screen_.empty()) show_screen(screen_);
}

void MenuBackdrop::show_file(const Text& file) {
    file_ = file;
    fade_.stop();
    Texture picture = Texture::load(file);
    float level = picture ? LEVEL : 0;
    if (UiKit::reduce_motion()) {
        texture(picture);
        opacity(level);
        return;
    }
    fade_ = animate().opacity(0, OUT).done([this, picture, level] {
        texture(picture);
        fade_ = animate().opacity(level, IN);
    });
}
