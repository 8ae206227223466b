#include "base/text.h"
#include "kit/Type.h"
#include "kit/pictures/UiBackground.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonEmoji.h"
#include "kit/widgets/NeonIcon.h"
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/NeonTab.h"
#include "platform/tree/Stage.h"
#include "tests/pages/pages.h"

namespace {

void sky(Node& root) {
    auto& sky = root.add<UiBackground>();
    sky.apply_sky(SkyLogic::make("star_g", 214, 0, 3));
    sky.set_screen("hub");
    root.add<Node>().cover().backdrop(true);
}

Column& panel(Node& page, const char* title, const char* icon, const Colour& accent) {
    auto& panel = page.add<NeonPanel>(accent).set_title(title, icon, "12").expand();
    return panel.add<Column>(12);
}

struct Shown {
    const char* state;
    const char* text;
    const char* emoji;
    NeonButton::Variant variant = NeonButton::Ghost;
    Colour accent = palette::CYAN;
};
constexpr Shown BUTTONS[] = {
    {"At rest", "Survey", "telescope"}, {"Pointer over it", "Survey", "telescope"}, {"Keyboard focus", "Survey", "telescope"},
    {"Tab", "Overview", "", NeonButton::Tab}, {"Chosen", "Overview", "", NeonButton::Tab}, {"Disabled", "Survey", "telescope"},
    {"Primary", "Launch", "ship", NeonButton::Primary, palette::NEON_BLUE}, {"Call to action", "Found colony", "flag", NeonButton::Primary},
    {"White", "Accept", "", NeonButton::White}, {"Danger", "Scuttle", "warning", NeonButton::Ghost, palette::RED},
    {"Danger, primary", "Open fire", "warning", NeonButton::Primary, palette::RED},
    {"Quiet", "Later", "", NeonButton::Ghost, palette::MUTED}};

// One of them is under the pointer, and held when `held`.
void buttons(Column& list, bool held) {
    auto& grid = list.add<Grid>(3, 12.0f, 8.0f).expand_x();
    for (const Shown& shown : BUTTONS) {
        auto& column = grid.add<Column>(3).expand_x();
        UiKit::style_label(column.add<Label>(shown.state), UiKit::Role::Caption, palette::MUTED);
        auto& button = column.add<NeonButton>(shown.text, shown.variant, shown.accent).emoji(shown.emoji).least_height(44);
        const Text state = shown.state;
        button.enabled(state != "Disabled");
        button.active(state == "Chosen");
        if (state == "Call to action") UiKit::set_cta(&button);
        if (state == "Keyboard focus") button.later([&button] { button.grab_focus(); });
        if (state != "Pointer over it") continue;
        button.after(0.3, [&button, held] {
            Event event;
            event.at = event.window = button.window_rect().center();
            stage().send(event);
            if (!held) return;
            event.kind = Event::Press;
            event.mouse = Mouse::Left;
            stage().send(event);
        });
    }
}

void meters(Column& list) {
    list.add<NeonProgress>(palette::CYAN, 8.0f).value(0.6);
    list.add<NeonProgress>(palette::LILAC, 10.0f).caption("Hull").amount("48 %").value(0.48);
    list.add<NeonProgress>(palette::ORANGE, 8.0f).range(0, 3000).time_left(754).value(900);
    list.add<NeonProgress>(palette::ORANGE, 8.0f).value(1);
    auto& tabs = list.add<Flow>(6);
    tabs.add<NeonTab>("star", "Stars", "3/12").active(true);
    tabs.add<NeonTab>("planet", "Worlds", "7/45");
    tabs.add<NeonTab>("ship", "Ships", "0/9").dim(true);
}

void texts(Column& list) {
    struct Shown { UiKit::Role role; const char* text; };
    const Shown shown[] = {{UiKit::Role::H1, "Helion Reach"}, {UiKit::Role::H2, "Звёздный предел"}, {UiKit::Role::Title, "Größe der Werft"},
                           {UiKit::Role::Body, "静かな空の下、灯りがひとつ。 조용한 하늘"}, {UiKit::Role::Caption, "Перезвоните позже, мостик занят"},
                           {UiKit::Role::Mono, "48.2K  9 310  1 204"}};
    for (const Shown& s : shown) UiKit::style_label(list.add<Label>(s.text), s.role);
    UiKit::style_label(list.add<Label>("A tidally mild ocean world under a clear G-type sun. Twin storm belts feed the northern shelf, "
                                       "where the first survey found metal-rich sand and a quiet coast for a landing field."))
        .wrap();
}

void emoji(Column& list) {
    auto& flow = list.add<Flow>(6).expand();
    for (Text id : NeonEmoji::ids()) flow.add<NeonIcon>(id, 30.0f).animated();
}

template <bool held> void kit(Node& root) {
    sky(root);
    auto& page = root.add<Margin>(24).cover().add<Row>(24);
    auto& left = page.add<Column>(24).expand();
    buttons(panel(left, "Controls", "settings", palette::CYAN), held);
    meters(panel(left, "Meters", "chip", palette::LILAC));
    auto& right = page.add<Column>(24).expand();
    texts(panel(right, "Texts", "book", palette::COSMIC));
    emoji(panel(right, "Emoji", "smile", palette::LIME));
}

Page pages[] = {{"kit", kit<false>}, {"kit_held", kit<true>, 0.5}};

}
