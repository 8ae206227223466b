// What captains know: their language, and the names of things as they type them.
#pragma once
#include "rules/bots/PhraseIndex.h"

namespace BotData {

const PhraseIndex& index();                            // packed by the build; packed here when a source has changed since
void use_index(std::string block);                     // tests: until `reset_catalogues`

Text res_name(const Text& id, Language language, const char* form = "nom");      // "gen", "acc" in Russian; else the id
Text game_name(const char* kind, const Text& id, Language language, bool accusative = false);      // "" when unknown
List game_ids(const char* kind);                       // "building", "ship", "tech"
bool names_thing(std::string_view normed);             // a building, ship, tech or place of the game, in any form

// The clan whose story the captains live through.
Text clan_name();
List clan_days();                                      // [day of the player's game, stage]

}

// What captains say in set words, where no phrase must be chosen: data/bots/fixed.json. With a seed one of several.
Text fixed_line(const char* name, Language language, int64_t seed = 0);
