// Not built yet: answers as if there were none.
#include "rules/vessa/SkinLogic.h"

namespace SkinLogic {

Record st() { return {}; }
List vessa_list() { return {}; }
List vessa_ids() { return {}; }
List fleet_list(const Text&) { return {}; }
Record item(const Text&, const Text&) { return {}; }
// False here and in the next three tests, so an item falls into none of the four groups.
bool is_hidden(const Text&, const Text&) { return {}; }
bool is_coming(const Text&, const Text&) { return {}; }
bool is_base(const Text&, const Text&) { return {}; }
bool is_trophy(const Text&, const Text&) { return {}; }
// A price of 0 does not make an item obtainable: buy() returns false and owned() stays false.
int64_t price(const Text&, const Text&) { return {}; }
Text rarity(const Text&, const Text&) { return "common"; }
Colour rarity_color(const Text&) { return {}; }
bool owned(const Text&, const Text&) { return {}; }
// A fixed id for every pair, so a lookup has a key to work with; item() still answers it with an
// empty Record.
Text current(const Text&, const Text&) { return "forge"; }
bool is_applied(const Text&, const Text&) { return {}; }
Text check_buy(const Text&, const Text&) { return {}; }
bool buy(const Text&, const Text&) { return {}; }
Text check_apply(const Text&, const Text&) { return {}; }
bool apply(const Text&, const Text&) { return {}; }
double trophy_value(const Text&) { return {}; }
int64_t trophy_need(const Text&) { return {}; }
// Not the result of comparing trophy_value() with trophy_need(): both are 0, and 0 >= 0 would give
// true.
bool trophy_met(const Text&) { return {}; }
Text trophy_text(const Text&) { return {}; }
void reconcile() {}
void advance() {}

}
