// The language of the interface: chosen at the start, switched at any time, remembered in `settings.json`.
#pragma once
#include "base/signal.h"
#include "base/translate.h"

#include <functional>

namespace Loc {

extern Signal<Text> locale_changed;

const List& locales();                     // in the order of every selector: ru en zh es pt de fr ja ko tr
Text locale();
void set_locale(const Text& code);         // an unknown one becomes "en"
Text display_name(const Text& code);       // "Deutsch"

// In a browser each language has a table of its own, which comes when it is first asked for. The application tells how.
extern std::function<void(const std::string& table, std::function<void()> arrived)> send_for;

void start(const Text& system_locale);     // the saved choice, else the system's language, else English

}
