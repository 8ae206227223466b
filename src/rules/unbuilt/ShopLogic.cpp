// The shop sells nothing and no effect runs; what players are given is kept for them.
#include "rules/shop/ShopLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Sim.h"

#include "base/text.h"
#include "base/translate.h"

namespace ShopLogic {

Record shop() {
    Record section = Sim::state().ensure_record("shop");
    section.ensure_record("bought");
    Record daily = section.ensure_record("daily");
    if (!daily.has("last")) daily.set("last", -1);
    if (!daily.has("streak")) daily.set("streak", 0);
    return section;
}

Record inventory() { return Sim::state().ensure_record("inventory"); }
Record unlocks() { return Sim::state().ensure_record("unlocks"); }

Record item(const Text&) { return {}; }
bool exists(const Text&) { return false; }
Text item_name(const Text& id) { return tr_or("shop.item." + id, id); }
Record effect_of(const Text&) { return {}; }
List inventory_list() { return {}; }
bool use(const Text&, const Record&) { return false; }

void add_item(const Text& id, int64_t n) {
    if (Sim::started() && n > 0) inventory().add(id, n);
}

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

Text group_of(const Text&) { return {}; }
Record find_task(int64_t id) { return Clock::task(id); }
Text task_name(const Record& task) { return task.text("kind"); }

Text check_daily() { return "claimed"; }

}
