// The named people of the game: who they are, how they get on with the player, and whom the player has met.
// Owner of the section `npc`.
#pragma once
#include "base/colour.h"
#include "base/terms.h"

#include <vector>

namespace NpcLogic {

constexpr int64_t REL_MIN = -10, REL_MAX = 10;
constexpr int64_t PER_RACE = 40;
constexpr Colour FALLBACK_COLOR = Colour::hex(0x5b7cff);

// Catalogue, in the order of the file.
struct Person {
    Text id, name, race, gender, role, role_key, temperament, bio_key, faction;
    Text atlas;                                        // sheet with their face, unless they have one of their own
    int64_t cell = 0;

    bool empty() const { return id.empty(); }
};
const std::vector<Person>& all();
const Person& get_npc(const Text& id);                 // empty when there is none
List races();
std::vector<Person> of_race(const Text& race);
Colour race_color(const Text& race);

Text display_name(const Person& npc);
Text role_text(const Person& npc);
Text race_text(const Text& race);
Text temperament_text(const Person& npc);
Text bio_text(const Person& npc);

Record section();

int64_t relation(const Text& id);                      // -10 to 10
int64_t add_relation(const Text& id, int64_t delta);   // the new relation
enum class Band : uint8_t { Hostile, Wary, Neutral, Friendly, Devoted };
Band relation_band(int64_t relation);
Text relation_key(int64_t relation);
Text relation_text(const Text& id);

bool is_met(const Text& id);
void mark_met(const Text& id);
int64_t met_count(const Text& race = {});

}

template <> inline constexpr std::array WORDS<NpcLogic::Band>{"hostile", "wary", "neutral", "friendly", "devoted"};
