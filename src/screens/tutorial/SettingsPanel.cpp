#include "screens/tutorial/SettingsPanel.h"

#include "base/translate.h"
#include "kit/audio/AudioHub.h"
#include "kit/DesktopInput.h"
#include "kit/Motion.h"
#include "kit/widgets/Menus.h"
#include "kit/widgets/Pieces.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "platform/widgets/Choice.h"
#include "platform/widgets/Range.h"
#include "platform/window/Device.h"
#include "rules/core/Loc.h"
#include "rules/core/Version.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/profile/Net.h"
#include "rules/tutorial/TipLogic.h"
#include "screens/colony/art/BuildingStyle.h"
#include "screens/profile/AvatarPicker.h"
#include "screens/profile/LobbyDoors.h"
#include "screens/tutorial/CodexSheet.h"
#include "screens/tutorial/GiftCode.h"
#include "screens/tutorial/PlanetGuide.h"

namespace {

LobbyDoors::Offer door("settings", "gear", [] { return Owned<Node>(new SettingsPanel(true)); });

constexpr float WIDEST = 480, LABEL = 120;

struct Link { const char *title, *address; };
constexpr Link VOICE_LINKS[] = {{"eSpeak NG", "https://github.com/espeak-ng/espeak-ng"},
                                {"GPL 3", "https://www.gnu.org/licenses/gpl-3.0.html"}};

void show_state(NeonButton& button, bool on) {
    button.variant(on ? NeonButton::Primary : NeonButton::Ghost).accent(on ? palette::NEON_BLUE : palette::MUTED);
    button.text(tr(on ? "tips.settings.on" : "tips.settings.off"));
}

// What is heard at the new level.
void play_sample(const Text& channel) {
    if (channel == "sfx") AudioHub::sfx("ui_confirm");
    if (channel == "voice") AudioHub::voice("construction_complete", -1, {}, true);
}

}

SettingsPanel::SettingsPanel(bool in_lobby) : Fluent("tips.settings.title", "gear", WIDEST), in_lobby_(in_lobby) {
    name("SettingsPanel");
    closed.connect(this, [] {
        AudioHub::sfx("ui_close");
        AudioHub::save_settings();
    });
}

void SettingsPanel::fill() {
    add_switch("TipsToggle", tr("tips.settings.tips"), tr("tips.settings.tips_desc"), TipLogic::is_enabled(), TipLogic::set_enabled);
    add_switch("RealToggle", tr("tips.settings.real"), tr("tips.settings.real_desc"), TipLogic::real_enabled(), TipLogic::set_real_enabled);
    add_switch("MotionToggle", tr("settings.reduce_motion"), tr("settings.reduce_motion_line"), UiKit::reduce_motion(),
               UiKit::set_reduce_motion);
    if (Net::client::can_opt_in())
        add_switch("OnlineToggle", tr("settings.online"), tr("settings.online_desc"), Net::client::enabled(), [](bool on) {
            Net::client::set_opt_in(on);
            Net::start();
        });
    add_buildings();
    add_switch("AudioToggle", tr("settings.audio.sound"), tr("settings.audio.sound_desc"), AudioHub::is_enabled(), [](bool on) {
        AudioHub::set_enabled(on);
        AudioHub::save_settings();
    });
    for (const char* channel : {"sfx", "voice", "ambience"}) add_volume(channel);
    add_credits();
    add_language();
    add_avatar();
    add_rule();
    content->add<GiftCode>();
    if (DesktopInput::has_keys()) add_keys();
    add_rule();
    add_tour();
    add_guides();
    add_reset();
}

void SettingsPanel::add_rule() { content->add<ColourRect>(palette::LINE).min_height(1); }

Row& SettingsPanel::add_row(const Text& name, const Text& title, const Text& line) {
    auto& row = content->add<Row>(12).name(name);
    auto& words = row.add<Column>(2).expand_x().center_y();
    UiKit::style_label(words.add<Label>(title).wrap());
    UiKit::style_label(words.add<Label>(line).wrap(), UiKit::Role::Caption, palette::MUTED);
    return row;
}

void SettingsPanel::add_switch(const Text& name, const Text& title, const Text& line, bool on, std::function<void(bool)> setter) {
    auto& button = add_row(name, title, line).add<NeonButton>().name("Switch").accessible(title);
    button.least_height(UiKit::touchable(40)).min_width(84).center_y();
    show_state(button, on);
    button.pressed.connect(this, [&button, on, setter = std::move(setter)]() mutable {
        on = !on;
        setter(on);
        show_state(button, on);
    });
}

void SettingsPanel::add_buildings() {
    auto& row = add_row("BuildingStyle", tr("settings.building_style"), tr("settings.building_style_desc"));
    auto& tabs = row.upright_below().add<Row>(8).center_y();
    for (Text style : BuildingStyle::ALL) {
        auto& tab = tabs.add<NeonButton>(tr("settings.building_style." + style), NeonButton::Tab);
        tab.least_height(UiKit::touchable(40)).name(style);
        tab.active(style == BuildingStyle::current());
        tab.pressed.connect(this, [&tabs, style] {
            BuildingStyle::choose(style);
            for (NeonButton* other : tabs.children<NeonButton>()) other->active(other->name() == style);
        });
    }
}

void SettingsPanel::add_volume(const Text& channel) {
    auto& row = content->add<Row>(12).name("Volume_" + channel);
    Text title = tr("settings.audio." + channel);
    UiKit::style_label(row.add<Label>(title).min_width(LABEL).center_y());
    auto& slider = row.add<Slider>(0.0f, 1.0f, 0.05f).expand_x().center_y().min_height(UiKit::touchable(28)).accessible(title);
    slider.look(UiKit::bevel_style(palette::GRAPHITE, palette::LINE),
                UiKit::bevel_style(palette::NEON_BLUE.with_alpha(0.5f), palette::NEON_BLUE), palette::WHITE);
    slider.value(float(AudioHub::volume(channel)));
    slider.changed.connect(this, [channel](float volume) { AudioHub::set_volume(channel, volume); });
    slider.drag_ended.connect(this, [channel] {
        AudioHub::save_settings();
        play_sample(channel);
    });
}

// Who speaks, and under which licence.
void SettingsPanel::add_credits() {
    auto& head = content->add<NeonButton>("©  " + tr("settings.audio.voice"));
    head.accent(palette::MUTED).least_height(UiKit::touchable(40)).name("VoiceCredits");
    auto& credits = content->add<Column>(8).visible(false);
    UiKit::style_label(credits.add<Label>(tr("settings.audio.credits")).wrap(), UiKit::Role::Caption, palette::MUTED);
    auto& links = credits.add<Row>(8);
    for (const Link& link : VOICE_LINKS) {
        auto& button = links.add<NeonButton>(link.title).least_height(UiKit::touchable(40)).expand_x();
        button.pressed.connect(this, [&link] { device::open_address(link.address); });
    }
    head.pressed.connect(this, [&credits] { credits.visible(!credits.visible()); });
}

void SettingsPanel::add_language() {
    auto& row = content->add<Row>(12);
    UiKit::style_label(row.add<Label>(tr("tips.settings.language")).expand_x().center_y());
    auto& language = row.add<Choice>().name("Language").min_size(190, UiKit::touchable(40)).center_y();
    std::vector<MenuItem> items;
    for (Text code : Loc::locales()) items.push_back({.text = Loc::display_name(code), .value = code});
    language.items(std::move(items));
    if (!language.value(Loc::locale())) language.index(0);
    language.text_style(UiKit::text_style(UiKit::Role::Body));
    language.menu_style(UiKit::menu_style()).focus_box(UiKit::bevel_style({0, 0, 0, 0}, palette::WHITE, 6, 2));
    language.chosen.connect(this, [this, &language] {
        later([code = language.value()] { Loc::set_locale(code); });
    });
}

// In the lobby it can be changed; from the game the way leads there.
void SettingsPanel::add_avatar() {
    auto& row = content->add<Row>(12).name("AvatarRow");
    row.add<AvatarView>(AvatarLogic::current(), UiKit::touchable(48)).center_y();
    UiKit::style_label(row.add<Label>(tr("avatar.title")).expand_x().center_y());
    auto& button = row.add<NeonButton>(tr(in_lobby_ ? "avatar.change" : "lobby.to_lobby"));
    button.least_height(UiKit::touchable(40)).center_y().name("AvatarChange");
    button.pressed.connect(this, [this] {
        if (in_lobby_) {
            add<AvatarPicker>().closed.connect(this, [this] { refill(); });
            return;
        }
        close();
        Navigator::current()->open_lobby();
    });
}

void SettingsPanel::add_keys() {
    add_rule();
    auto& keys = content->add<Column>(4).name("DesktopKeys");
    UiKit::style_label(keys.add<Label>(tr("desktop.keys.title")));
    for (const char* line : {"nav", "arrows", "zoom", "fullscreen", "back", "wheel"})
        UiKit::style_label(keys.add<Label>(tr(Text("desktop.keys.") + line)).wrap(), UiKit::Role::Caption, palette::MUTED);
}

void SettingsPanel::add_tour() {
    auto& row = add_row("TourRow", tr("tips.tour.restart"), tr("tips.tour.restart_desc"));
    auto& restart = row.add<NeonButton>(tr("tips.tour.restart_btn")).least_height(UiKit::touchable(40)).min_width(84).center_y();
    restart.pressed.connect(this, [this] {
        TipLogic::tour_restart();
        close();
    });
}

void SettingsPanel::add_guides() {
    auto add = [this](const char* name, const char* title, const char* emoji, std::function<void()> open) {
        auto& button = content->add<NeonButton>(tr(title)).emoji(emoji).least_height(UiKit::touchable(44)).name(name);
        button.pressed.connect(this, [this, open = std::move(open)] {
            open();
            close();
        });
    };
    add("OpenTypes", "tips.types.open", "planet", [this] { PlanetGuide::open(*parent(), in_lobby_); });
    add("OpenCodex", "tips.settings.codex", "telescope", [this] { parent()->add<CodexSheet>(in_lobby_); });
}

// What was read is forgotten only at the second press.
void SettingsPanel::add_reset() {
    auto& reset = content->add<NeonButton>(tr(reset_armed_ ? "tips.settings.reset_confirm" : "tips.settings.reset"));
    reset.accent(reset_armed_ ? palette::ORANGE : palette::MUTED).least_height(UiKit::touchable(40)).name("Reset");
    reset.pressed.connect(this, [this] { reset_tips(); });
    auto note = [this](const Text& text) {
        UiKit::style_label(content->add<Label>(text).wrap().text_align(Align::Center), UiKit::Role::Caption, palette::MUTED);
    };
    if (std::exchange(was_reset_, false)) note(tr("tips.settings.reset_done"));
    note(fmt(tr("tips.settings.progress"), TipLogic::seen_ids().size(), TipLogic::all_tips().size()));
    note(fmt(tr("settings.version"), GAME_VERSION));
}

void SettingsPanel::reset_tips() {
    if (reset_armed_) TipLogic::reset();
    was_reset_ = reset_armed_;
    reset_armed_ = !reset_armed_;
    refill();
}
