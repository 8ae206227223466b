#include "rules/materials/MaterialsLogic.h"

#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/shop/ShopLogic.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/table.h"
#include "base/text.h"

#include <algorithm>
#include <cmath>

namespace MaterialsLogic {

namespace {

constexpr const char* KIND = "material_craft";

Material read_material(const Record& row) {
    Material material = {.id = row.text("id"), .group = row.text("group"), .tier = row.whole("tier", 1),
                         .research_level = row.whole("need_resources_level"), .source_tags = row.list("source_tags"),
                         .random = row.flag("random", true), .recipe = row.record("recipe"), .craft_seconds = row.real("craft_seconds")};
    material.color = Colour::from(row.text("color"), material.color);
    return material;
}

Table<Material>& table() {
    static Table<Material> materials(catalogue(), "materials", read_material);
    return materials;
}

// The parts of a recipe that are materials, and the others.
struct Needs {
    Record materials, resources;
};

Needs needs_of(const Text& id, int64_t n) {
    Needs needs;
    for (auto [part, amount] : def(id).recipe)
        (def(part).empty() ? needs.resources : needs.materials)
            .set(part, amount.real() * double(std::max<int64_t>(n, 1)));
    return needs;
}

void finish(const Orders::Done& done) {
    Record craft = done.order;
    Text id = craft.text("id");
    if (def(id).empty()) return;

    add(id, double(std::max<int64_t>(craft.whole("n", 1), 1)));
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

double amount(const Text& id) { return Sim::started() ? Sim::get_resource(id) : 0; }

void add(const Text& id, double change, bool capped) {
    if (def(id).empty() || !Sim::started()) return;

    Sim::add_resource(id, std::max(change, -std::max(amount(id), 0.0)), capped);
    Sim::state_changed("materials");
}

bool can_spend(const Record& cost) { return Sim::started() && Sim::can_afford(cost); }

bool spend(const Record& cost) {
    if (!can_spend(cost) || !Sim::spend(cost)) return false;

    Sim::state_changed("materials");
    return true;
}

void grant(const Record& loot) {
    for (auto [id, found] : loot) Sim::add_resource(id, found.real());
    Sim::state_changed("materials");
}


Record crafts() { return Sim::started() ? Sim::state().ensure_record("material_crafts") : Record(); }

Clock::Task pending_task(const Text& id) {
    for (auto [task, craft] : crafts())
        if (craft.record().text("id") == id) return Orders::task(task);
    return {};
}

double progress(const Text& id) {
    const Clock::Task task = pending_task(id);
    return task.empty() ? 0 : Clock::task_progress(task);
}

Text check_craft(const Text& id, int64_t n) {
    if (!Sim::started()) return "no_game";
    if (def(id).empty()) return "unknown";
    if (!def(id).is_craftable()) return "not_craftable";
    if (!is_unlocked(id)) return "locked";
    if (!pending_task(id).empty()) return "busy";

    Needs needs = needs_of(id, n);
    return can_spend(needs.materials) && Sim::can_afford(needs.resources) ? "" : "resources";
}

double craft_seconds(const Text& id) { return def(id).craft_seconds * ShopLogic::speed_factor(KIND); }

Clock::Task start_craft(const Text& id, int64_t n) {
    n = std::max<int64_t>(n, 1);
    Needs needs = needs_of(id, n);
    if (!check_craft(id, n).empty() || !spend(needs.materials)) return {};
    if (!Sim::spend(needs.resources)) {
        for (auto [part, price] : needs.materials) add(part, price.real());
        return {};
    }

    Clock::Task task = workshop.begin({KIND, craft_seconds(id) * double(n), {{"material", id}, {"n", n}}},
                                 Record{{"id", id}, {"task", 0}, {"n", n}});
    Sim::state_changed("materials");
    return task;
}

}
