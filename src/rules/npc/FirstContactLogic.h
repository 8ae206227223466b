// The first meeting with each faction and each native people: one at a time, one answer, remembered for good.
// Owner of the section `first_contact`. A contact is "f:" and a faction, or "n:" and a native people.
#pragma once
#include "rules/npc/NpcAtlasLib.h"

#include <vector>

namespace FirstContactLogic {

struct Entry {
    Text id, kind, key;                                // kind "f" or "n"
    Record cfg;
    Text name, line;
    List tags;
    Text bg;
};

struct Option {
    Text id, label_key;                                // "greet", "gift", "wary"
    Record cost;
    int64_t delta = 0, rep = 0, mood = 0, science = 0;
};

struct Result {
    bool ok = false;
    Text reason, id, option;
    int64_t rep = 0, mood = 0, science = 0;            // what changed
    Record cost;
    Text text;
};

Record st();
bool seen(const Text& id);
Text choice_made(const Text& id);
int64_t mood(const Text& id);

extern Text forced;                                    // developer switch: goes before the stored one
Text pending();
bool has_pending();
Text next_candidate();
bool check();                                          // whether a contact is waiting after this call
void postpone(const Text& id = {});                    // "later": offered again after the usual pause

bool is_valid(const Text& id);
Text normalize(const Text& raw);
Entry entry(const Text& id);
std::vector<Option> options(const Text& id);
Text block_reason(const Option& option);
NpcAtlasLib::Cell portrait_pick(const Text& id);
Result choose(const Text& option, const Text& id = {});
void reset();

}
