// The first meeting with each faction and each native people: one at a time, one answer, remembered for good.
// Owner of the section `first_contact`. A contact is "f:" and a faction, or "n:" and a native people.
#pragma once
#include "rules/npc/NpcFaces.h"

#include <vector>

namespace FirstContactLogic {

struct Contact {
    Text id, name, line, background;
    bool of_faction = false;                           // else a native people
    int64_t relation = 0;
    NpcFaces::Face face;                               // of who speaks for them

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

extern Text forced;                                    // developer switch: goes before the stored one
Text pending();
bool has_pending();
Text next_candidate();
bool check();                                          // whether a contact is waiting after this call
void postpone(const Text& id = {});                    // "later": offered again after the usual pause

Text normalize(const Text& raw);                       // of a developer's switch, which needn't say of which kind it is
Contact contact(const Text& id);                       // empty when there is none
std::vector<Option> options(const Text& id);
Text block_reason(const Option& option);
Result choose(const Text& option, const Text& id = pending());

}
