// Coats of the Vessa and lines of the fleet: what they cost, who owns them, and the trophies won by deeds.
// Owner of the sections `skins_owned` and `fleet_skin`. The kind is "vessa" or "fleet" everywhere.
#pragma once
#include "base/colour.h"

namespace SkinLogic {

Record st();

List vessa_ids();
List fleet_list(const Text& cls = {});
Record item(const Text& kind, const Text& id);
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
