// The texts that players read: tables i18n/*.csv with one column per language.
#pragma once
#include "base/signal.h"
#include "base/text.h"

Text tr(std::string_view key);                         // the key itself when there is no text
Text tr_or(std::string_view key, const Text& otherwise = {});
bool has_tr(std::string_view key);
Text capitals(std::string_view text);                  // a heading, by the rules of the current language

namespace translations {

const List& locales();                                 // ru en zh es pt de fr ja ko tr
void load();                                           // reads every packaged table; safe to call again
void forget();                                         // the tables are read anew on the next use
bool add_table(std::string_view csv);                  // more texts at run time; a known key keeps its text
Text locale();
bool set_locale(std::string_view code);                // also "de_AT", cut at "_" and "-"; false when unknown
extern Signal<> locale_changed;
Record row(std::string_view key);                      // all languages of a text, for tests

}
