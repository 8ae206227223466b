// Where a resource comes from and what it is spent on, read from the catalogues; and what things are called.
#pragma once
#include "rules/colony/Buildings.h"

#include <vector>

namespace ResSources {

struct Link { Text type, id; };                          // as ReqLink::go takes it
struct Row {
    Text kind, icon, title, text;
    Link to;                                           // without a type there is nowhere to go
    Text tech;                                         // that is still missing for it
    bool top = true;                                   // shown while the list is short
};

std::vector<Row> sources(const Text& resource);
std::vector<Row> uses(const Text& resource);
bool disabled(const Text& resource);                   // the game does not have it
bool hidden(const Text& resource);                     // not discovered yet

Text building_name(const Text& id);
Text ship_name(const Text& id);
Text tech_name(const Text& id);
Text vessa_module_name(const Text& id);
Text res_name(const Text& id);
Text building_tech(const ColonyLogic::Building& building);      // that opens it, "" for none

}
