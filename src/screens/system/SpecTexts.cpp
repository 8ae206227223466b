#include "screens/system/SpecTexts.h"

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

Text joined(std::initializer_list<Text> parts) {
    List filled;
    for (const Text& part : parts)
        if (!part.empty()) filled.append(part);
    return text::join(filled, " · ");
}

Text refusal_text(const Text& code, std::initializer_list<const char*> families) {
    for (const char* family : families) {
        Text key = fmt("%s.%s", family, code);
        if (has_tr(key)) return tr(key);
    }
    return fmt(tr("ui.pmenu.err.generic"), code);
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
