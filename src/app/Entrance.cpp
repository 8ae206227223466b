#include "app/Entrance.h"

#include "base/files.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/widgets/NeonButton.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/pictures/VantorLogo.h"
#include "platform/widgets/Picture.h"
#include "platform/window/Device.h"
#include "platform/window/Window.h"
#include "screens/main/MainScreen.h"

namespace {

constexpr double LOOK_SECONDS = 1;

// The first catalogue that is missing, damaged or empty; "" when all are whole. A browser's pack arrives whole or not at all.
Text unreadable_catalogue() {
    if (device::browser()) return {};
    for (const Text& file : text::split(CATALOGUES, "|")) {
        auto content = packaged::read(file);
        const Value catalogue = content ? read_json(*content) : Value();
        if (catalogue.record().empty() && catalogue.list().empty()) return file;
    }
    return {};
}

}

Entrance::Entrance(Window& window) : window_(window) { name("Entrance").cover(); }

MainScreen* Entrance::game() const { return game_.get(); }

// Without its catalogues the game would take for lost what it doesn't know, and save that.
void Entrance::build() {
    if (Text file = unreadable_catalogue(); !file.empty())
        return close_game(tr("keep.incomplete"), fmt(tr("keep.incomplete.text"), file), false);

    const bool plays = window_.display() == Display::Screen;   // pictures are taken beside a running game
    if (plays && !user::claim()) return close_game(tr("keep.elsewhere"), tr("keep.elsewhere.text"), true);

    game_ = &add<MainScreen>(&window_);
    every(LOOK_SECONDS, [this] {
        if (game_ && user::taken_over()) close_game(tr("keep.elsewhere"), tr("keep.elsewhere.text"), true);
    });
}

void Entrance::close_game(const Text& title, const Text& text, bool can_take_over) {
    if (game_) game_->free();
    add<ColourRect>(palette::GRAPHITE).cover();
    if (Texture art = Texture::load("assets/art/keyart/load_04.webp"))
        add<TextureRect>(art, PictureFit::Cover).colour({0.45f, 0.45f, 0.5f}).cover();

    auto& column = add<Margin>(28).cover().add<Column>(16).align_x(Align::Center).min_width(std::min(520.0f, stage().size().x - 56));
    column.spacer(1);
    column.add<VantorLogo>(120, 30);
    UiKit::style_label(column.add<Label>(title).wrap().text_align(Align::Center), UiKit::Role::H2);
    UiKit::style_label(column.add<Label>(text).wrap().text_align(Align::Center), UiKit::Role::Body, palette::WHITE.with_alpha(0.85f));
    if (can_take_over) {
        auto& here = column.add<NeonButton>(tr("keep.here"), NeonButton::Primary, palette::NEON_BLUE).least_height(UiKit::touchable(56));
        here.pressed.connect(this, [] {
            user::claim(true);
            device::restart();
        });
    }
    column.spacer(1);
}
