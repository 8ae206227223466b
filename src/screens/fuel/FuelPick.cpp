#include "screens/fuel/FuelPick.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "rules/core/Sim.h"
#include "rules/fuel/FuelLogic.h"

namespace {

constexpr float LETTERS = 13, SIDE = 14;

Text stocks() {
    Text line;
    for (Text fuel : FuelLogic::known_ids())
        line = line + "  " + FuelPick::label_of(fuel) + " " + fmt_num(std::floor(FuelLogic::stock(fuel)));
    return line.empty() ? line : " ·" + line;
}

}

FuelPick::FuelPick(const Text& consumer) : consumer_(consumer) {
    text_size(UiKit::readable(LETTERS)).least_height(UiKit::touchable(36));
    wrap().hide();
}

void FuelPick::build() {
    NeonButton::build();
    pressed.connect(this, [this] { take_next(); });
    refresh();
}

// A short line says only how much there is of what will burn.
void FuelPick::resized() { show_choice(); }

List FuelPick::choices() {
    List all = List::of(FuelLogic::AUTO);
    for (Text fuel : FuelLogic::known_ids()) all.append(fuel);
    return all;
}

Text FuelPick::label_of(const Text& choice) {
    return choice == FuelLogic::AUTO ? tr("fuel.auto") : tr("res." + FuelLogic::res_of(choice));
}

void FuelPick::refresh() {
    visible(FuelLogic::enabled() && !consumer_.empty());
    show_choice();
}

// Owners may have hidden it.
void FuelPick::show_choice() {
    if (!visible() || !Sim::started()) return;

    Text choice = FuelLogic::selection(consumer_), label = label_of(choice), burnt = FuelLogic::resolve(consumer_);
    if (choice == FuelLogic::AUTO && !burnt.empty()) label = bracketed(label, label_of(burnt));
    const Text words = labelled(tr("fuel.pick"), label), all = words + stocks();
    const float room = width() - 2 * SIDE;
    const bool fits = UiKit::FONT_DISPLAY.width(all, UiKit::readable(LETTERS)) <= room;
    text(fits || burnt.empty() ? all : words + "  ·  " + fmt_num(std::floor(FuelLogic::stock(burnt))));
    tooltip(tr("fuel.pick.hint"));
}

void FuelPick::take_next() {
    if (!FuelLogic::enabled() || consumer_.empty()) return;

    List all = choices();
    int64_t next = (all.find(FuelLogic::selection(consumer_)) + 1) % int64_t(all.size());
    FuelLogic::set_selection(consumer_, all.at(next).text());
    refresh();
}
