#include "screens/main/StartScreen.h"

#include "base/numbers.h"
#include "base/preferences.h"
#include "base/random.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/widgets/Menus.h"
#include "kit/widgets/NeonDialog.h"
#include "platform/canvas/Material.h"
#include "platform/widgets/Picture.h"
#include "rules/core/Loc.h"
#include "rules/core/Sim.h"

namespace {

constexpr int KEYART = 8;
constexpr const char* START_ART = "assets/art/loading/runtime_start.webp";
constexpr const char* LOADING_ART = "assets/art/loading/runtime_loading.webp";
constexpr Colour ART_TINT = {0.85f, 0.85f, 0.9f};
constexpr float ASIDE = 1.14f;                         // how large wide windows show the art, so that its subject stands beside the logo

}

// Streaks of light and a pulse on a track: something happens.
class StartScreen::LoadingView : public Fluent<LoadingView> {
public:
    LoadingView() { pointer(Pointer::Ignore).cover(); }

protected:
    void step(double dt) override {
        if (UiKit::reduce_motion()) return;

        phase_ += dt;
        waited_ += dt;
        if (waited_ < 0.05) return;
        waited_ = 0;
        redraw();
    }

    void draw(Canvas& canvas) override {
        double phase = phase_;
        for (int i = 0; i < 14; ++i) {
            float x = float(posmod(i * 0.137 + phase * (0.015 + i % 3 * 0.004), 1)) * width();
            float y = float(posmod(i * 0.237 + phase * 0.007, 1)) * height();
            canvas.line({x, y}, {x - 7, y + 3}, {0.54f, 0.82f, 1, 0.3f}, 1.2f);
        }
        float length = std::min(width() * 0.34f, 160.0f), u = float(std::sin(phase * 1.5) * 0.5 + 0.5);
        Vec2 center = {width() / 2, height() * 0.63f};
        canvas.line(center - Vec2{length / 2, 0}, center + Vec2{length / 2, 0}, {0.4f, 0.7f, 0.95f, 0.22f}, 2);
        Vec2 pulse = center + Vec2{(u - 0.5f) * length * 0.8f, 0};
        canvas.line(pulse - Vec2{12, 0}, pulse + Vec2{12, 0}, {0.45f, 0.85f, 1, 0.8f}, 3);
    }

private:
    double phase_ = 0, waited_ = 0;
};


StartScreen::StartScreen(bool loading) : loading_(loading) { cover().pointer(Pointer::Stop).name("StartScreen"); }

int StartScreen::next_art_index() {
    int64_t last = preferences::get("start", "art", -1).whole(-1);
    int64_t next = last < 0 ? decoration().whole(0, KEYART - 1) : (last + 1) % KEYART;
    preferences::set("start", "art", next);
    preferences::save();
    return int(next);
}

void StartScreen::add_art() {
    add<ColourRect>(palette::GRAPHITE).cover().pointer(Pointer::Ignore);
    Texture art = Texture::load(START_ART);
    if (!art) art = Texture::load(fmt("assets/art/keyart/load_%02d.webp", next_art_index() + 1));
    if (art) art_ = &add<TextureRect>(art, PictureFit::Cover).colour(ART_TINT).cover();
    if (loading_) {
        auto& view = add<LoadingView>();
        if (Texture picture = Texture::load(LOADING_ART)) view.add<TextureRect>(picture, PictureFit::Cover).cover().behind();
        loading_view_ = &view;
    }
    add<ColourRect>().material(Material::of("ui_shade")).cover().pointer(Pointer::Ignore);
}

void StartScreen::build() {
    add_art();
    if (loading_) {
        auto& label = add<Label>(tr("ui.start.preparing")).text_align(Align::Center);
        label.style({UiKit::FONT_MONO, 14, {0.78f, 0.9f, 1, 0.95f}}).anchors({0, 0, 1, 0}, 0, 14, 0, 38);
        preparing_ = &label;
    }

    auto& margin = add<Margin>(28, 60, 28, 48).cover();
    margin_ = &margin;
    auto& column = margin.add<Column>(12).align_x(Align::Center);
    column_ = &column;
    column.spacer(1);
    logo_ = &column.add<VantorLogo>(230, 48);
    column.spacer(2.2f);
    auto& tagline = column.add<Label>(tr("ui.start.tagline")).wrap().text_align(Align::Center);
    tagline.style({UiKit::FONT_REGULAR, UiKit::readable(15), palette::MUTED, {0, 0, 0, 0.95f}, 3});
    tagline_ = &tagline;

    add_buttons(column);
    add_language(column);
    if (!UiKit::reduce_motion()) column.animate().opacity(0, 1, 0.28).ease(UiKit::OUT);
}

void StartScreen::add_buttons(Node& column) {
    auto button = [&](const Text& text, NeonButton::Variant variant, const Colour& accent, float height, float size) -> NeonButton& {
        auto& button = column.add<NeonButton>(text, variant, accent);
        return button.text_size(UiKit::readable(size)).least_height(UiKit::touchable(height));
    };
    enter_ = &button(primary_text(), NeonButton::Primary, palette::NEON_BLUE, 60, 18);
    enter_->pressed.connect(this, [this] { dismiss(); });
    if (!Sim::has_save()) return;

    new_game_ = &button(tr("ui.start.new"), NeonButton::Ghost, palette::MUTED, 52, 14);
    new_game_->pressed.connect(this, [this] { ask_new_game(); });
}

void StartScreen::add_language(Node& column) {
    auto& language = column.add<Choice>().min_height(UiKit::touchable(44));
    std::vector<MenuItem> items;
    for (Text code : Loc::locales()) items.push_back({.text = Loc::display_name(code), .value = code});
    language.items(std::move(items)).value(Loc::locale());
    language.text_style({UiKit::FONT_DISPLAY, UiKit::readable(14)});
    for (auto state : {Button::State::Normal, Button::State::Hover, Button::State::Pressed, Button::State::HoverPressed}) {
        Colour edge = state == Button::State::Normal ? palette::NEON_BLUE.with_alpha(0.35f) : palette::NEON_BLUE;
        language.colours(state, UiKit::bevel_style(palette::GRAPHITE_2.with_alpha(0.6f), edge, 10), palette::WHITE);
    }
    language.menu_style(UiKit::menu_style());
    language.chosen.connect(this, [&language] { Loc::set_locale(language.value()); });
}

Text StartScreen::primary_text() const { return tr(Sim::has_save() ? "ui.start.continue" : "ui.start.new"); }

void StartScreen::translated() {
    if (!enter_) return;

    enter_->text(primary_text());
    tagline_->text(tr("ui.start.tagline"));
    if (new_game_) new_game_->text(tr("ui.start.new"));
    if (preparing_) preparing_->text(tr("ui.start.preparing"));
}

void StartScreen::resized() {
    if (!column_) return;

    bool wide = width() > 900, flat = height() < 540;
    if (art_ && wide) art_->anchors({0, (1 - ASIDE) / 2, ASIDE, ASIDE}, 0, 0, 0, 0);
    else if (art_) art_->cover();
    margin_->margins(28, flat ? 12 : 60, 28, flat ? 12 : 48);
    column_->gap(flat ? 5 : 12);
    float room = wide ? 520 : std::max(width() - 56, 120.0f), words = height() >= 650 ? 48 : 32;
    column_->min_width(room);
    while (words > 18 && VantorLogo::words_width(words) > room - 12) --words;
    logo_->sizes(clamp((height() - 260) * 0.45f, 48.0f, 230.0f), words);
}

void StartScreen::finish_loading() {
    loading_ = false;
    if (loading_view_) loading_view_->free();
    if (preparing_) preparing_->free();
}

// A running game is not thrown away by a slip of the finger.
void StartScreen::ask_new_game() {
    NeonDialog::Options options;
    options.title = tr("ui.start.new");
    options.text = tr("ui.start.new_warning");
    options.icon = "warning";
    options.danger = options.hold = true;
    NeonDialog::ask(*this, options, [this](bool yes) {
        if (!yes) return;
        Sim::new_game();
        Sim::save();
        dismiss();
    });
}

void StartScreen::dismiss() {
    if (std::exchange(leaving_, true)) return;

    dismissing();
    auto end = [this] {
        dismissed();
        free();
    };
    if (UiKit::reduce_motion()) end();
    else animate().opacity(0, 0.16).ease(UiKit::IN).done(end);
}
