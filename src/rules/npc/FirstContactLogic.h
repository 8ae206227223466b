// The first meeting with each faction and each native people: one at a time, one answer, remembered for good.
// Owner of the section `first_contact`. A contact is "f:" and a faction, or "n:" and a native people.
#pragma once
#include "rules/npc/NpcAtlasLib.h"

#include <vector>

namespace FirstContactLogic {

struct Entry {
    Text id, name, line, background;
    bool of_faction = false;                           // else a native people
    int64_t relation = 0;

    bool empty() const { return id.empty(); }
};

struct Option {
    Text id, label_key;                                // "greet", "gift", "wary"
    Record cost;
    int64_t relation = 0, science = 0;                 // what it changes
};

struct Result {
    bool ok = false;
    Text reason;                                       // of a refusal
    int64_t relation = 0, science = 0;                 // what has changed
    Record cost;
    Text text;
};

Record st();
bool seen(const Text& id);
int64_t mood(const Text& id);                          // of a native people
void reset();                                          // as if nobody had been met

extern Text forced;                                    // developer switch: goes before the stored one
Text pending();
bool has_pending();
Text next_candidate();
bool check();                                          // whether a contact is waiting after this call
void postpone(const Text& id = {});                    // "later": offered again after the usual pause

Text normalize(const Text& raw);                       // of a developer's switch, which needn't say of which kind it is
bool is_valid(const Text& id);
Entry entry(const Text& id);                           // empty when there is none
NpcAtlasLib::Cell portrait_pick(const Text& id);       // who speaks for them
std::vector<Option> options(const Text& id);
Text block_reason(const Option& option);
Result choose(const Text& option, const Text& id = pending());

}
