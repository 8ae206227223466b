// Coats of the Vessa and lines of the fleet: what they cost, who owns them, and the trophies won by deeds.
// Owner of the sections `skins_owned` and `fleet_skin`. The kind is "vessa" or "fleet" everywhere.
#pragma once
#include "base/palette.h"
#include "base/terms.h"

#include <vector>

namespace SkinLogic {

Record st();                                           // the section `skins_owned`

enum class Rarity : uint8_t { Common, Rare, Epic, Legendary };

// A coat or a line.
struct Skin {
    Text id;
    Text race;                                         // whose taste a coat is
    Text cls, owner;                                   // of a line: the ships that wear it, and who flies them
    Rarity rarity = Rarity::Common;
    bool base = false, is_coming = false, is_trophy = false;           // base: had from the beginning
    int64_t price = 0;
    Colour light = palette::CYAN;                      // of her windows and engines in that coat

    bool empty() const { return id.empty(); }
    bool coat() const { return cls.empty(); }
    bool offered() const { return coat() || is_trophy || owner == "player"; }  // to players
    Colour accent() const;                             // the colour of its rarity, and blue for common ones
};
const std::vector<Skin>& coats();
const Skin& item(const Text& kind, const Text& id);    // empty when unknown
List vessa_ids();                                      // of coats
List fleet_list(const Text& cls);                      // of lines that players can have
Colour rarity_color(Rarity rarity);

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

void reconcile();                                      // repairs what is worn and grants trophies
void advance();

}

template <> inline constexpr std::array WORDS<SkinLogic::Rarity>{"common", "rare", "epic", "legendary"};
