#include "screens/system/wheel/SpecTexts.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Clock.h"
#include "rules/natives/NativesLogic.h"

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

Text price_of(const Record& cost, double seconds) {
    const Text price = NativesLogic::cost_text(cost);
    return joined({price.empty() ? price : fill(tr("rc.u.build"), {{"n", price}}), Clock::format_duration(seconds)});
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
