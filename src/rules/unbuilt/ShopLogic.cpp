// The shop sells nothing yet.
#include "rules/shop/ShopLogic.h"

#include "rules/core/Sim.h"

namespace ShopLogic {

// Fills in only what is absent, so it can be called repeatedly: a stored streak of 4 survives,
// while a missing one becomes 0. last starts at -1, which stays distinct from a stored 0.
Record shop() {
    Record section = Sim::state().ensure_record("shop");
    section.ensure_record("bought");
    Record daily = section.ensure_record("daily");
    if (!daily.has("last")) daily.set("last", -1);
    if (!daily.has("streak")) daily.set("streak", 0);
    return section;
}

Record unlocks() { return Sim::state().ensure_record("unlocks"); }

double dark_matter() { return Sim::get_resource("dark_matter"); }

// The change is announced after the amount is added, so that a listener reading dark_matter()
// finds the new total.
void add_dark_matter(double amount) {
    Sim::add_resource("dark_matter", amount);
    Sim::state_changed("materials");
}

Text check_daily() { return "claimed"; }

}
