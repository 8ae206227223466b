#include "rules/materials/MaterialsLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/shop/ShopLogic.h"

#include "base/numbers.h"
#include "base/table.h"
#include "base/text.h"

#include <algorithm>
#include <cmath>

namespace MaterialsLogic {

namespace {

constexpr const char* KIND = "material_craft";

Material read_material(const Record& row) {
    Material material = {.id = row.text("id"), .group = row.text("group"), .tier = row.whole("tier", 1),
                         .research_level = row.whole("need_resources_level"), .in_asteroids = row.flag("asteroids"),
                         .recipe = row.record("recipe"), .craft_seconds = row.real("craft_seconds")};
    material.color = Colour::from(row.text("color"), material.color);
    return material;
}

Table<Material>& table() {
    static Table<Material> materials(catalogue(), "materials", read_material);
    return materials;
}

Record cost_of(const Text& id, int64_t n) {
    Record cost;
    for (auto [part, amount] : def(id).recipe) cost.set(part, amount.real() * double(n));
    return cost;
}

void finish(const Orders::Done& done) {
    const Record craft = done.order;
    const Text id = craft.text("id");
    if (def(id).empty()) return;

    add(id, craft.real("n", 1));
    Sim::log_event("log.material_crafted", {{"material", id}, {"material_tr", "mat." + id}});
    Sim::state_changed("materials");
}

const Orders workshop({KIND}, "material_crafts.#", finish);

}


Catalogue& catalogue() {
    static Catalogue file("data/materials.json");
    return file;
}

const std::vector<Material>& all() { return table().all(); }

const Material& def(const Text& id) { return table().find(id); }

std::vector<Material> of_group(const Text& group) {
    std::vector<Material> found;
    for (const Material& material : all())
        if (material.group == group) found.push_back(material);
    return found;
}

Colour color(const Text& id) { return def(id).color; }

bool is_unlocked(const Text& id) { return !def(id).empty() && Sim::research_level("resources") >= def(id).research_level; }


void add(const Text& id, double amount) {
    if (def(id).empty()) return;

    Sim::add_resource(id, std::max(amount, -std::max(Sim::get_resource(id), 0.0)));
    Sim::state_changed("materials");
}

void grant(const Record& loot) {
    for (auto [id, found] : loot) Sim::add_resource(id, found.real());
    Sim::state_changed("materials");
}


Record crafts() { return Sim::started() ? Sim::state().ensure_record("material_crafts") : Record(); }

Record craft_of(const Text& id) {
    for (auto [key, craft] : crafts())
        if (craft.record().text("id") == id) return craft;
    return {};
}

double progress(const Text& id) {
    const Record craft = craft_of(id);
    return craft.empty() ? 0 : Clock::task_progress(Clock::task(craft.whole("task")));
}

Text check_craft(const Text& id, int64_t n) {
    if (!Sim::started()) return "no_game";
    if (def(id).empty()) return "unknown";
    if (!def(id).craftable()) return "not_craftable";
    if (!is_unlocked(id)) return "locked";
    if (!craft_of(id).empty()) return "busy";
    return Sim::can_afford(cost_of(id, n)) ? "" : "resources";
}

double craft_seconds(const Text& id) { return def(id).craft_seconds * ShopLogic::speed_factor(KIND); }

Record start_craft(const Text& id, int64_t n) {
    if (!check_craft(id, n).empty() || !Sim::spend(cost_of(id, n))) return {};

    Record task = workshop.begin({KIND, craft_seconds(id) * double(n), {{"material", id}, {"n", n}}},
                                 Record{{"id", id}, {"task", 0}, {"n", n}});
    Sim::state_changed("materials");
    return task;
}

}
