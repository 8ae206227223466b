// Coats of the Vessa and lines of the fleet: what they cost, who owns them, and the trophies won by deeds.
// Owner of the sections `skins_owned` and `fleet_skin`. The kind is "vessa" or "fleet" everywhere.
#pragma once
#include "base/colour.h"

namespace SkinLogic {

Record st();

// A coat or a line.
struct Skin {
    Text id, rarity;
    Text race;                                         // whose taste a coat is
    Text cls, owner;                                   // of a line: the ships that wear it, and who flies them
    bool base = false, hidden = false, coming = false;                 // base: had from the beginning
    int64_t price = 0;

    bool empty() const { return id.empty(); }
};
Skin item(const Text& kind, const Text& id);           // empty when unknown
List ids(const Text& kind, const Text& cls = {});      // that players can have
bool is_coming(const Text& kind, const Text& id);
bool is_trophy(const Text& kind, const Text& id);
int64_t price(const Text& kind, const Text& id);
Text rarity(const Text& kind, const Text& id);         // "common", "rare", "epic" or "legendary"
Colour rarity_color(const Text& rarity);
Colour light(const Text& coat);                        // of her windows and engines in that coat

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
