#include "screens/system/wheel/SpecTexts.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"

RadialSpec spec_of(const Text& id, const Text& emoji, const Colour& accent, const Text& title) {
    RadialSpec spec;
    spec.id = id;
    spec.emoji = emoji;
    spec.accent = accent;
    spec.title = title;
    return spec;
}

RadialSpec label_of(const Text& id, const Text& title, const Colour& accent) {
    RadialSpec spec = spec_of(id, {}, accent, title);
    spec.kind = "label";
    return spec;
}

void show_work(RadialSpec& spec, double progress, double seconds_left) {
    spec.progress = clamp(progress, 0.0, 1.0);
    spec.time_left = seconds_left;
    spec.disabled = true;
}

void allow(RadialSpec& spec, const Text& refusal, const Text& if_allowed, const Text& if_refused) {
    spec.disabled = !refusal.empty();
    spec.variant = refusal.empty() ? "primary" : "ghost";
    spec.sub = refusal.empty() ? if_allowed : if_refused;
}
