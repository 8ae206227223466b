// The goods of the catalogue, the bag they lie in, and the tasks that they may speed up.
#include "base/rows.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/shop/ShopLogic.h"
#include "rules/vessa/SkinLogic.h"
#include "rules/vessa/VessaFleetLogic.h"

namespace {

constexpr const char* COAT = "skin_";                  // begins the ids of coats

Text plain_id(const Text& id) { return text::ends(id, ShopLogic::EXCHANGED) ? text::cut(id, 0, int64_t(text::length(id)) - 2) : id; }

// A coat as the shop sells it; empty for those that can't be bought.
Record coat(const SkinLogic::Skin& skin) {
    if (skin.empty() || skin.base || skin.coming) return {};

    const Record pattern = ShopLogic::catalogue()().record("skin");
    Record price = pattern.record("price").copy();
    if (skin.price > 0) price.set("dm", skin.price);
    return {{"id", COAT + skin.id}, {"category", "cosmetics"}, {"icon", pattern.text("icon", "crown")}, {"price", price}, {"limit", 1},
            {"once", true}, {"effect", Record{{"type", "unlock"}, {"key", "skin:" + skin.id}, {"skin", skin.id}}}};
}

// Where the name of what a task works on is found.
Text name_key(const Text& kind, const Text& field, const Text& value) {
    if (kind == "vessa_build" && field == "module") return "vessa.m." + value;
    if (kind == "colony_build" && (field == "module" || field == "building")) return "colony.b." + value + ".name";
    if ((kind == "fleet_build" || kind == "fleet_repair") && field == "ship") return "starfleet.ship." + value + ".name";
    if (field == "vessa") return "vessa.type." + VessaFleetLogic::vessa(value).type;
    if (field == "district") return "district." + value;
    return field == "tech" ? "tech." + value + ".name" : Text();
}

}


Catalogue& ShopLogic::catalogue() {
    static Catalogue file("data/shop.json");
    return file;
}

Record ShopLogic::shop() {
    Record section = Sim::state().ensure_record("shop");
    section.ensure_record("bought");
    Record daily = section.ensure_record("daily");
    if (!daily.has("last")) daily.set("last", -1);
    if (!daily.has("streak")) daily.set("streak", 0);
    return section;
}

Record ShopLogic::unlocks() { return Sim::state().ensure_record("unlocks"); }

double ShopLogic::dark_matter() { return Sim::get_resource("dark_matter"); }

void ShopLogic::add_dark_matter(double amount) {
    Sim::add_resource("dark_matter", amount);
    Sim::state_changed("materials");
}


List ShopLogic::goods() {
    List all = catalogue()().list("items").shallow_copy();
    for (const SkinLogic::Skin& skin : SkinLogic::coats())
        if (const Record sold = coat(skin); !sold.empty()) all.append(sold);
    return all;
}

Record ShopLogic::item(const Text& id) {
    static Rows items(ShopLogic::catalogue(), "items");
    return text::starts(id, COAT) ? coat(SkinLogic::item("vessa", text::cut(id, int64_t(text::length(COAT))))) : items.find(plain_id(id));
}

bool ShopLogic::exists(const Text& id) { return !item(id).empty(); }

Text ShopLogic::item_name(const Text& id) {
    const Effect effect = effect_of(id);
    if (effect.use == Use::Coat) return tr("shop.skin_prefix") + " " + tr("skin." + effect.rules.text("skin"));
    return tr_or("shop.item." + plain_id(id), id);
}

ShopLogic::Effect ShopLogic::effect_of(const Text& id) {
    const Record rules = item(id).record("effect");
    return {named(rules.text("type"), Use::None), named(rules.text("mode"), Leap::None), rules.text("group"), rules.real("seconds"), rules};
}


Record ShopLogic::inventory() { return Sim::state().ensure_record("inventory"); }

int64_t ShopLogic::owned(const Text& id) { return Sim::started() ? inventory().whole(id) : 0; }

void ShopLogic::add_item(const Text& id, int64_t n) {
    if (Sim::started() && n > 0) inventory().add(id, n);
}

bool ShopLogic::take_item(const Text& id, int64_t n) {
    if (owned(id) < n) return false;

    inventory().add(id, -n);
    if (owned(id) <= 0) inventory().erase(id);
    return true;
}

std::vector<ShopLogic::Stack> ShopLogic::inventory_list() {
    std::vector<Stack> all;
    for (Record one : goods())
        for (const Text& id : {one.text("id"), one.text("id") + EXCHANGED})
            if (const int64_t count = owned(id); count > 0) all.push_back({id, count});
    return all;
}

int64_t ShopLogic::unopened_packs() {
    int64_t packs = 0;
    for (const Stack& one : inventory_list())
        if (effect_of(one.id).use == Use::Pack) packs += one.count;
    return packs;
}


Text ShopLogic::group_of(const Text& kind) {
    const Record groups = ShopLogic::catalogue()().record("task_groups");
    if (groups.has(kind)) return kind;
    for (auto [group, rule] : groups)
        if (rule.record().list("kinds").has(kind)) return group;
    for (auto [group, rule] : groups)
        for (Text prefix : rule.record().list("prefixes"))
            if (text::starts(kind, prefix)) return group;
    return {};
}

Text ShopLogic::task_name(const Record& task) {
    const Text kind = task.text("kind"), group = group_of(kind);
    const Text general = fmt("%s #%d", group.empty() ? kind : tr("shop.grp." + group), task.whole("id"));
    const Record payload = task.record("payload");
    for (const char* field : {"name", "building", "module", "tech", "direction", "ship", "district", "vessa", "body_name"}) {
        const Text value = payload.text(field);
        if (value.empty()) continue;

        const Text key = name_key(kind, field, value);
        const Text known = Data::has_entry(value) ? Data::display_name(value) : value;
        return general + ": " + (has_tr(key) ? tr(key) : known);
    }
    return general;
}
