#include "rules/materials/MaterialsLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/core/Wallet.h"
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
constexpr const char* DARK_MATTER = "dark_matter";
constexpr double DARK_MATTER_CHANCE = 0.004;
constexpr int64_t MAX_DRAWS = 64;
constexpr double BASE_WEIGHT = 1.5;
const List BASE_RESOURCES = List::of("metal", "water", "volatiles", "energy");   // found in larger amounts
const List BASE_LOOT = List::of("metal", "water", "volatiles");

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

struct Find {
    Text id;
    double weight;
};

Find find_of(const Material& material) {
    double tier = double(std::max<int64_t>(material.tier, 1));
    return {material.id, 1 / (tier * tier)};
}

const Text& pick(const std::vector<Find>& finds, double share) {
    double left = 0;
    for (const Find& find : finds) left += find.weight;
    left *= share;
    for (const Find& find : finds) {
        left -= find.weight;
        if (left <= 0) return find.id;
    }
    return finds.back().id;
}

template <class Test>
std::vector<Find> droppable(Test test) {
    std::vector<Find> finds;
    for (const Material& material : all())
        if (!material.is_craftable() && is_unlocked(material.id) && test(material))
            finds.push_back(find_of(material));
    return finds;
}

// Dark matter is never drawn; it may lie beside the rest.
Record roll(std::vector<Find> finds, const List& more, int64_t seed, double units) {
    size_t before = finds.size();
    std::erase_if(finds, [](const Find& find) { return find.id == DARK_MATTER; });
    bool dark_matter = finds.size() < before;
    for (Text id : more) finds.push_back({id, BASE_WEIGHT});

    Record loot;
    Random random(seed);
    int64_t draws = finds.empty() ? 0 : clamp<int64_t>(to_whole(std::ceil(units)), 0, MAX_DRAWS);
    for (int64_t i = 0; i < draws; ++i) {
        Text id = pick(finds, random.real());
        loot.add(id, double(BASE_RESOURCES.has(id) ? random.whole(2, 6) : random.whole(1, 3)));
    }
    if (dark_matter && units > 0 && random.chance(DARK_MATTER_CHANCE)) loot.set(DARK_MATTER, 1.0);
    return loot;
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


Record store() {
    if (!Sim::started()) return {};

    Wallet::drain_old_materials();
    return Sim::state().ensure_record("resources");
}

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


Record roll_for_tags(const List& tags, int64_t seed, double units) {
    auto has_tag = [&](const Material& material) {
        for (Text tag : material.source_tags)
            if (tags.has(tag)) return true;
        return false;
    };
    return roll(droppable(has_tag), {}, seed, units);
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
