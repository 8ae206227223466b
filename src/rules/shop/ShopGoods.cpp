// The goods of the catalogue, the bag they lie in, and the tasks that they may speed up.
#include "base/short_texts.h"
#include "base/table.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/shop/ShopLogic.h"
#include "rules/vessa/SkinLogic.h"
#include "rules/vessa/VessaFleetLogic.h"

namespace ShopLogic {

namespace {

constexpr const char* COAT = "skin_";                  // begins the ids of coats

Record dark(double price) { return price > 0 ? Record{{"dark_matter", price}} : Record(); }

Effect read_effect(const Record& row) {
    Effect effect = {.use = named(row.text("type"), Use::None), .leap = named(row.text("mode"), Leap::None), .group = row.text("group"),
                     .seconds = row.real("seconds"), .hours = row.real("hours"), .gives = Reward::of(row)};
    if (effect.use == Use::Slot) effect.of = "build";  // unless it says otherwise
    for (const char* what : {"effect", "slot", "res"}) effect.of = row.text(what, effect.of);
    for (const char* much : {"factor", "per_min", "min"}) effect.amount = row.real(much, effect.amount);
    for (const char* given : {"give", "give_materials"})
        for (auto [id, amount] : row.record(given)) effect.gives.resources.set(id, amount);
    if (row.has("amount")) effect.gives.resources.set("plasma", row.get("amount"));
    return effect;
}

Item read_item(const Record& row) {
    const Record price = row.record("price");
    const int64_t limit = row.whole("limit");
    return {row.text("id"), row.text("category"), row.text("icon", "gift"), read_effect(row.record("effect")),
            {dark(price.real("dm")), price.record("res")}, limit > 0 ? limit : -1, row.flag("once"), row.flag("dm_cap")};
}

Table<Item> table(catalogue(), "items", read_item);
Table<Category> category_table(catalogue(), "categories", [](const Record& row) { return Category{row.text("id"), row.text("icon")}; });

// As the shop sells it; empty for those that can't be bought.
Item coat(const SkinLogic::Skin& skin) {
    if (skin.empty() || skin.base || skin.is_coming) return {};
    const Record pattern = catalogue()().record("skin"), price = pattern.record("price");
    return {COAT + skin.id, "cosmetics", pattern.text("icon", "crown"), {.use = Use::Coat, .of = skin.id},
            {dark(skin.price > 0 ? double(skin.price) : price.real("dm")), price.record("res")}, 1, true};
}

Text plain_id(const Text& id) { return text::ends(id, EXCHANGED) ? text::cut(id, 0, int64_t(text::length(id)) - 2) : id; }

// Where the name of what a task works on is found.
Text name_key(const Text& kind, const Text& field, const Text& value) {
    if (kind == "vessa_build" && field == "module") return "vessa.m." + value;
    if (kind == "colony_build" && (field == "module" || field == "building")) return "colony.b." + value + ".name";
    if ((kind == "fleet_build" || kind == "fleet_repair") && field == "ship") return "starfleet.ship." + value + ".name";
    if (field == "vessa") return "vessa.type." + VessaFleetLogic::vessa(value).type;
    if (field == "district") return "district." + value;
    if (field == "material") return "mat." + value;
    return field == "tech" ? "tech." + value + ".name" : Text();
}

}


Catalogue& catalogue() {
    static Catalogue file("data/shop.json");
    return file;
}

Record shop() {
    Record section = Sim::state().ensure_record("shop");
    section.ensure_record("bought");
    Record daily = section.ensure_record("daily");
    if (!daily.has("last")) daily.set("last", -1);
    if (!daily.has("streak")) daily.set("streak", 0);
    return section;
}

double dark_matter() { return Sim::get_resource("dark_matter"); }

void add_dark_matter(double amount) {
    Sim::add_resource("dark_matter", amount);
    Sim::state_changed("materials");
}


const std::vector<Category>& categories() { return category_table.all(); }

Goods goods() {
    Goods all = table.all();
    for (const SkinLogic::Skin& skin : SkinLogic::coats())
        if (Item sold = coat(skin); !sold.empty()) all.push_back(sold);
    return all;
}

Item item(const Text& id) {
    return text::starts(id, COAT) ? coat(SkinLogic::item("vessa", text::cut(id, int64_t(text::length(COAT))))) : table.find(plain_id(id));
}

Effect effect_of(const Text& id) { return item(id).effect; }

bool exists(const Text& id) { return !item(id).empty(); }

Text item_name(const Text& id) {
    const Effect effect = effect_of(id);
    if (effect.use == Use::Coat) return labelled(tr("shop.skin_prefix"), tr("skin." + effect.of));
    return tr_or("shop.item." + plain_id(id), id);
}


Record inventory() { return Sim::state().ensure_record("inventory"); }

int64_t owned(const Text& id) { return Sim::started() ? inventory().whole(id) : 0; }

void add_item(const Text& id, int64_t n) {
    if (Sim::started() && n > 0) inventory().add(id, n);
}

bool take_item(const Text& id, int64_t n) {
    if (owned(id) < n) return false;

    inventory().add(id, -n);
    if (owned(id) <= 0) inventory().erase(id);
    return true;
}

std::vector<Stack> inventory_list() {
    std::vector<Stack> all;
    for (const Item& one : table.all())
        for (const Text& id : {one.id, one.id + EXCHANGED})
            if (const int64_t count = owned(id); count > 0) all.push_back({id, count});
    return all;
}

int64_t unopened_packs() {
    int64_t packs = 0;
    for (const Stack& one : inventory_list())
        if (effect_of(one.id).use == Use::Pack) packs += one.count;
    return packs;
}


Record task_groups() { return catalogue()().record("task_groups"); }

Text group_of(const Text& kind) {
    const Record groups = task_groups();
    if (groups.has(kind)) return kind;
    for (auto [group, rule] : groups)
        if (rule.record().list("kinds").has(kind)) return group;
    for (auto [group, rule] : groups)
        for (Text prefix : rule.record().list("prefixes"))
            if (text::starts(kind, prefix)) return group;
    return {};
}

Clock::Task find_task(int64_t id) { return Clock::task(id); }

Text subject_of(const Clock::Task& task) {
    const Record payload = task.payload();
    for (const char* field : {"name", "building", "module", "tech", "direction", "ship", "district", "vessa", "material", "body_name"}) {
        const Text value = payload.text(field);
        if (value.empty()) continue;

        const Text key = name_key(task.kind(), field, value);
        if (has_tr(key)) return tr(key);
        return Data::has_entry(value) ? Data::display_name(value) : value;
    }
    if (task.kind() == "space_build") return tr("space.st." + payload.text("id") + ".name");
    if (task.kind() == "moon_build") return tr("moon.b." + payload.text("id") + ".name");
    const Place world = Place::of(payload.text("key"));                        // surveys, and what natives are asked
    return world.empty() ? Text() : SystemGen::body(world).name();
}

Text task_name(const Clock::Task& task) {
    const Text kind = task.kind(), group = group_of(kind), subject = subject_of(task);
    const Text general = fmt("%s #%d", group.empty() ? kind : tr("shop.grp." + group), task.id());
    return subject.empty() ? general : labelled(general, subject);
}

}
