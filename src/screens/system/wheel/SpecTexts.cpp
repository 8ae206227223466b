#include "screens/system/wheel/SpecTexts.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/economy/Price.h"
#include "rules/natives/NativesLogic.h"

Text price_of(const Record& cost, double seconds) {
    const Text price = Price::counted(cost);
    return joined({price.empty() ? price : fill(tr("rc.u.build"), {{"n", price}}), Clock::format_duration(seconds)});
}

void show_work(RadialSpec& spec, double progress) {
    spec.progress = clamp(progress, 0.0, 1.0);
    spec.disabled = true;
}

void show_work(RadialSpec& spec, const Clock::Task& task) {
    if (!task.empty()) show_work(spec, Clock::task_progress(task));
}

void show_running(RadialSpec& spec, const Clock::Task& task, const Text& name) {
    spec.live = fmt(tr("ui.pmenu.running"), name, Clock::format_duration(Clock::task_remaining(task)));
    show_work(spec, task);
}

Refusal with_price(const Refusal& why, const Text& price) {
    return {why.way.empty() ? joined({why.text, price}) : joined({price, why.text}), why.way};
}

void allow(RadialSpec& spec, const Text& refusal, const Text& if_allowed, const Refusal& if_refused) {
    spec.disabled = !refusal.empty();
    spec.sub = spec.disabled ? if_refused.text : if_allowed;
    if (spec.disabled) spec.way = if_refused.way;
}
