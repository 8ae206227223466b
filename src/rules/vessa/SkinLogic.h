// Coats of the Vessa and lines of the fleet: what they cost, who owns them, and the trophies won by deeds.
// Owner of the sections `skins_owned` and `fleet_skin`. The kind is "vessa" or "fleet" everywhere.
#pragma once
#include "base/palette.h"
#include "base/terms.h"

#include <vector>

namespace SkinLogic {

enum class Rarity : uint8_t { Common, Rare, Epic, Legendary };

// A coat or a line.
struct Skin {
    Text id;
    Text race;                                         // whose taste a coat is
    Text cls, owner;                                   // of a line: the ships that wear it, and who flies them
    Rarity rarity = Rarity::Common;
    bool base = false, coming = false, trophy = false; // base: had from the beginning
    int64_t price = 0;
    Colour light = palette::CYAN;                      // of her windows and engines in that coat

    bool empty() const { return id.empty(); }
    bool coat() const { return cls.empty(); }
    bool offered() const { return coat() || trophy || owner == "player"; }     // to players
    Colour colour() const;                             // of its rarity
    Colour accent() const;                             // the same, and blue for common ones
};
const std::vector<Skin>& coats();
const Skin& item(const Text& kind, const Text& id);    // empty when unknown
List ids(const Text& kind, const Text& cls = {});      // that players can have; cls: of lines

bool owned(const Text& kind, const Text& id);
Text current(const Text& kind, const Text& cls = "heavy");
bool is_applied(const Text& kind, const Text& id);
Text check_buy(const Text& kind, const Text& id);
bool buy(const Text& kind, const Text& id);
Text check_apply(const Text& kind, const Text& id);
bool apply(const Text& kind, const Text& id);

double trophy_value(const Text& id);
int64_t trophy_need(const Text& id);
Text trophy_text(const Text& id);

void advance();                                        // repairs what is worn and grants trophies

}

template <> inline constexpr std::array WORDS<SkinLogic::Rarity>{"common", "rare", "epic", "legendary"};
