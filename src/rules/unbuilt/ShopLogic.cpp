// The shop sells nothing yet and no effect runs.
#include "rules/shop/ShopLogic.h"

#include "rules/core/Sim.h"

namespace ShopLogic {

Record shop() {
    Record section = Sim::state().ensure_record("shop");
    section.ensure_record("bought");
    Record daily = section.ensure_record("daily");
    if (!daily.has("last")) daily.set("last", -1);
    if (!daily.has("streak")) daily.set("streak", 0);
    return section;
}

Record unlocks() { return Sim::state().ensure_record("unlocks"); }

bool use(const Text&, const Record&) { return false; }

double dark_matter() { return Sim::get_resource("dark_matter"); }

void add_dark_matter(double amount) {
    Sim::add_resource("dark_matter", amount);
    Sim::state_changed("materials");
}

double effect_remaining(const Text&) { return 0; }
bool shield_active(const Text&) { return false; }
bool vessa_shield_active() { return false; }
int64_t colony_slots_bonus() { return 0; }
double speed_factor(const Text&) { return 1; }
void advance() {}

Text check_daily() { return "claimed"; }

}
