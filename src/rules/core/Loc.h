// The language of the interface: chosen at the start, switched at any time, remembered in `settings.json`.
#pragma once
#include "base/signal.h"
#include "base/translate.h"

namespace Loc {

extern Signal<Text> locale_changed;

const List& locales();                     // in the order of every selector: ru en zh es pt de fr ja ko tr
Text locale();
void set_locale(const Text& code);         // an unknown one becomes "en"
Text display_name(const Text& code);       // "Deutsch"

void start(const Text& system_locale);     // the saved choice, else the system's language, else English

}
