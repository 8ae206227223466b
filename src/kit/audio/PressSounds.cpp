#include "kit/audio/PressSounds.h"

#include "base/text.h"
#include "kit/audio/AudioHub.h"
#include "kit/widgets/NeonButton.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Stage.h"

namespace {

constexpr double GESTURE = 0.6;                        // seconds without scrolling that end a gesture
constexpr float WORTH_A_SOUND = 4;                     // units of content beyond the area

struct Watched { bool already = false; };
struct LastScroll { double seconds = -GESTURE - 1; };

bool scrolls(const Event& event) {
    if (event.kind == Event::Wheel) return event.mouse == Mouse::WheelUp || event.mouse == Mouse::WheelDown;
    return event.kind == Event::TouchMove || (event.kind == Event::Move && event.holds(Mouse::Left));
}

}


void PressSounds::entered() {
    stage().node_added.connect(this, [this](Node* node) { watch(*node); });
    for (Button* button : stage().all<Button>()) watch(*button);
}

void PressSounds::watch(Node& node) {
    auto* button = dynamic_cast<Button*>(&node);
    if (!button || std::exchange(button->attached<Watched>().already, true)) return;
    button->pressed.connect(this, [this, alive = Handle<Button>(button)] {
        if (alive) pressed(*alive);
    });
}

void PressSounds::pressed(Button& button) {
    if (button.meta().flag("audio_skip")) return;
    auto* neon = dynamic_cast<NeonButton*>(&button);
    AudioHub::sfx(button_sound(button.name(), button.text(), neon && neon->variant() == NeonButton::Tab));
}

Text PressSounds::button_sound(const Text& name, const Text& caption, bool is_tab) {
    if (is_tab) return "tab_switch";
    Text sign = text::trim(caption);
    bool closes = text::starts(name, "Close") || text::starts(name, "Back") || sign == "✕" || sign == "×" || sign == "✖";
    return closes ? "ui_close" : "ui_confirm";
}


bool PressSounds::input_first(const Event& event) {
    if (!scrolls(event)) return false;
    Node* under = stage().node_at(event.window);
    if (!under) return false;
    auto* area = dynamic_cast<Scroll*>(under);
    if (!area) area = under->above<Scroll>();
    if (area) scrolled(*area);
    return false;
}

void PressSounds::scrolled(Scroll& area) {
    const double now = stage().seconds();
    const double before = std::exchange(area.attached<LastScroll>().seconds, now);
    if (now - before > GESTURE && area.content().y > area.page().y + WORTH_A_SOUND) AudioHub::sfx("scroll_soft");
}
