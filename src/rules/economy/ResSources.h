// Where a resource comes from and what it is spent on, read from the catalogues; and what things are called.
#pragma once
#include "base/values.h"

namespace ResSources {

List sources(const Text& resource);                    // rows {kind, icon, title, text, go, reqs}
List uses(const Text& resource);                       // the same with `top`: shown while the list is short
bool disabled(const Text& resource);                   // the game does not have it
bool hidden(const Text& resource);                     // not discovered yet

Text building_name(const Text& id);
Text ship_name(const Text& id);
Text tech_name(const Text& id);
Text vessa_module_name(const Text& id);
Text res_name(const Text& id);
Text building_tech(const Record& building);            // that opens it; "" for none

}
