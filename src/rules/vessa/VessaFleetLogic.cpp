#include "rules/vessa/VessaFleetLogic.h"

#include "base/numbers.h"
#include "base/rows.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Answers.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <algorithm>
#include <map>

namespace VessaFleetLogic {

namespace {

constexpr const char *FRONTIER = "vessa_frontier", *ANCIENT = "sys_ancient", *RELIC = "core_relic";
constexpr int64_t MAX_LEVEL = 5;
constexpr double SISTER_PRICE = 0.5;                   // of a level, against the main mothership
constexpr double BUILD_SECONDS = 3600;
constexpr size_t MAX_KNOWN_TYPES = 400;

// Ships of older saves that have grown into motherships.
const Record OLD_SHIPS{{"vessa_colony", FRONTIER}, {"vessa_forge", "vessa_forge"}, {"vessa_citadel", "vessa_cyber"}};

Record new_vessa(const Text& id, const Text& type, const Text& state) {
    return {{"id", id},          {"type", type},  {"main", false}, {"level", 1},      {"state", state},
            {"name", ""},        {"home_system", -1}, {"body", -1}, {"task", 0},      {"level_task", 0},
            {"deploys", 0},      {"deployed_bodies", List()}, {"target_system", -1}, {"target_body", -1}};
}

void add(Record own, const Record& vessa) {
    own.record("vessas").set(vessa.text("id"), vessa);
    own.list("order").append(vessa.text("id"));
}

Text add_sister(Record own, const Text& type, const Text& state) {
    int64_t number = own.whole("next", 2);
    Text id = "k" + std::to_string(number);
    own.set("next", number + 1);
    add(own, new_vessa(id, type_def(type).empty() ? Text(FRONTIER) : type, state));
    return id;
}

// As far as deck and colonies of an older save have come.
int64_t earned_level() {
    int64_t level = 1, modules = int64_t(VessaLogic::deck().record("mods").size());
    for (Record step : VessaLogic::levels())
        if (step.whole("modules") <= modules) level = std::max(level, step.whole("level"));

    std::map<int64_t, int64_t> colonies;
    for (auto [key, value] : Sim::state().record("colonies"))
        if (Record colony = value; colony.text("control") != "moon") ++colonies[colony.whole("system")];
    for (auto [system, n] : colonies)
        level = std::max(level, VessaLogic::level_for_planets(std::min(n, VessaLogic::max_planets())));
    return level;
}

void take_in_old_ships(Record own) {
    if (own.flag("legacy_done")) return;

    own.set("legacy_done", true);
    for (auto [id, n] : FleetLogic::take_legacy_vessas()) {
        Text type = OLD_SHIPS.text(id, FleetLogic::ship(id).text("legacy_vessa", FRONTIER));
        for (int64_t i = 0; i < n.whole(); ++i) add_sister(own, type, "hangar");
    }
}

void add_flagship(Record own) {
    Record flagship = new_vessa(MAIN_ID, FRONTIER, "orbit");
    flagship.set("main", true);
    flagship.set("level", earned_level());
    add(own, flagship);
}

// A damaged save may have lost her, or the order in which ships joined.
void mend(Record own) {
    Record all = own.ensure_record("vessas");
    List known, joined = own.ensure_list("order");
    for (const Value& id : joined)
        if (all.has(id.text()) && !known.has(id)) known.append(id);
    own.set("order", known);
    if (all.record(MAIN_ID).missing()) add_flagship(own);
    for (auto [id, vessa] : all)
        if (!own.list("order").has(id)) own.list("order").append(id);
}

void create(Record own) {
    own.set("v", 1);
    own.set("vessas", Record());
    own.set("order", List());
    own.set("next", 2);
    own.set("legacy_done", false);
    add_flagship(own);
    take_in_old_ships(own);
}

bool is_ancient(int64_t system) {
    for (Record object : MegaLogic::objects())
        if (object.text("id") == RELIC && object.whole("system") == system) return true;
    int64_t bodies = int64_t(SystemGen::ensure(system).list("bodies").size());
    for (int64_t body = 0; body < bodies; ++body)
        if (NativesLogic::kind(system, body) == "ruins") return true;
    return false;
}

void sum_up(Record sum, const Record& bonuses) {
    for (auto [key, value] : bonuses) sum.add(key, value.real());
}

Record type_tr(const Record& vessa) {
    Text type = vessa.text("type");
    return {{"type", type}, {"type_tr", "vessa.type." + type}};
}

void finish_construction(Record vessa) {
    vessa.set("state", "hangar");
    Sim::log_event("log.vessa_constructed", type_tr(vessa));
    Sim::state_changed("vessa");
}

void finish_deploy(Record own) {
    int64_t system = own.whole("target_system", -1), body = own.whole("target_body", -1);
    own.set("state", "orbit");
    own.set("home_system", system);
    own.set("body", body);
    if (!is_familiar(own.text("id"), system, body)) own.ensure_list("deployed_bodies").append(familiar_key(system, body));
    Sim::log_event("log.vessa_home", type_tr(own));
    Sim::state_changed("vessa");
}

void finish(const Orders::Done& done) {
    Record own = done.order;
    if (own.text("state") == "building") finish_construction(own);
    else if (own.text("state") == "moving") finish_deploy(own);
}

void finish_level(const Orders::Done& done) {
    Record vessa = done.order;
    if (int64_t level = vessa.whole("level", 1); level < MAX_LEVEL) {
        vessa.set("level", level + 1);
        Record told = type_tr(vessa);
        told.set("level", level + 1);
        Sim::log_event("log.vessa_level_done", told);
    }
    Sim::state_changed("vessa");
}

const Orders orders({BUILD_KIND, VessaOrbit::DEPLOY_KIND}, "vessa.fleet.vessas.*.task", finish);
const Orders levels({LEVEL_KIND}, "vessa.fleet.vessas.*.level_task", finish_level);

Record next_level(const Record& vessa) { return VessaLogic::level_def(level_of(vessa.text("id")) + 1); }

bool can_rise(const Text& id) { return !vessa(id).empty() && level_of(id) < MAX_LEVEL; }

List deploy_minutes() {
    static const List usual = List::of(5, 5, 240, 1440, 7200, 14400);
    List given = catalogue()().list("deploy_minutes");
    return given.empty() ? usual : given;
}

double level5_mult() { return catalogue()().record("meta").real("level5_mult", 1.5); }

Text sys_type_of_star(const Text& star_id) {
    for (auto [type, stars] : catalogue()().record("sys_types"))
        if (stars.list().has(star_id)) return type;
    return {};
}

bool shipyard_ok() { return StationLogic::yard_built(current_system()) >= 1; }

}


Catalogue& catalogue() {
    static Catalogue file("data/vessa_types.json");
    return file;
}

List types() { return catalogue()().list("types"); }

List type_ids() {
    List ids;
    for (Record type : types()) ids.append(type.text("id"));
    return ids;
}

Record type_def(const Text& id) { return row_with(id, types()); }

double familiar_seconds() { return catalogue()().real("familiar_minutes", 5) * 60; }

double passive_cap() { return catalogue()().record("meta").real("passive_cap", 0.3); }

Record pl_types() { return catalogue()().record("pl_types"); }

// Whatever its star is: where ruins or the relic lie, a system is ancient.
Text sys_type(int64_t system) {
    if (!Sim::started()) return {};

    Record contents = SystemGen::ensure(system);
    Text key = fmt("%d|%d|%s|%d", Sim::seed(), system, contents.text("star_id", "star_m"),
                   contents.list("bodies").size());
    static auto& known = *new Answers<Text>(MAX_KNOWN_TYPES);
    return known.get(
        key, [&] { return is_ancient(system) ? Text(ANCIENT) : sys_type_of_star(StarInfluence::star_id(system)); });
}


Record fleet() {
    Record deck = VessaLogic::deck();
    if (deck.empty()) return {};

    Record own = deck.ensure_record("fleet");
    if (own.whole("v") < 1) create(own);
    else if (own.record("vessas").record(MAIN_ID).missing() || own.list("order").size() != own.record("vessas").size()) mend(own);
    return own;
}

List vessas() {
    Record own = fleet();
    List all;
    for (Text id : own.list("order"))
        if (own.record("vessas").has(id)) all.append(own.record("vessas").record(id));
    return all;
}

Record vessa(const Text& id) { return fleet().record("vessas").record(id); }

Record main() { return vessa(MAIN_ID); }

int64_t count() { return int64_t(vessas().size()); }

int64_t count_type(const Text& type) {
    int64_t n = 0;
    for (Record vessa : vessas()) n += vessa.text("type") == type && vessa.text("state") != "building";
    return n;
}

int64_t count_type_all(const Text& type) {
    int64_t n = 0;
    for (Record vessa : vessas()) n += vessa.text("type") == type;
    return n;
}

int64_t current_system() { return Sim::state().record("galaxy").whole("current_system"); }

Record task_by_id(int64_t id) { return id > 0 ? Clock::task(id) : Record(); }

int64_t level_of(const Text& id) { return clamp<int64_t>(vessa(id).whole("level", 1), 1, MAX_LEVEL); }

Text name_of(const Record& vessa) {
    const Text type = vessa.text("type"), name = tr("vessa.type." + type);
    int64_t number = 0, all = 0;
    for (Record other : vessas()) {
        if (other.text("type") != type) continue;
        ++all;
        if (other.text("id") == vessa.text("id")) number = all;
    }
    return all > 1 ? fmt("%s %d", name, number) : name;
}


int64_t home_system(const Record& vessa) {
    if (!vessa.flag("main")) return vessa.text("state") == "orbit" ? vessa.whole("home_system", -1) : -1;

    int64_t here = current_system();
    return main_controls(here) ? here : -1;
}

// A sister on station comes first; the Vessa herself holds the system where she is.
Record vessa_for_system(int64_t system) {
    for (Record sister : vessas())
        if (!sister.flag("main") && home_system(sister) == system) return sister;
    return system == current_system() ? main() : Record();
}

bool system_taken(int64_t system, const Text& except_id) {
    Record holder = vessa_for_system(system);
    if (!holder.empty() && holder.text("id") != except_id) return true;
    for (Record other : vessas())
        if (other.text("id") != except_id && other.text("state") == "moving" &&
            other.whole("target_system", -1) == system)
            return true;
    return false;
}

bool main_controls(int64_t system) { return vessa_for_system(system).flag("main"); }


double level_mult(const Record& vessa) { return vessa.whole("level", 1) >= MAX_LEVEL ? level5_mult() : 1; }

Record star_bonus(const Text& type, const Text& sys) {
    Record star = type_def(type).record("star"), bonus = star.record("any").copy();
    for (auto [key, value] : star.record(sys)) bonus.set(key, value);
    return bonus;
}

Record planet_bonus(const Text& type, const Text& pl) {
    Record sum;
    for (auto [condition, bonuses] : type_def(type).record("planet")) {
        bool others = text::starts(condition, "!") && condition != "!" + pl;
        if (condition == "any" || condition == pl || others) sum_up(sum, bonuses);
    }
    return sum;
}

Record type_passive(const Text& type, const Text& pl) {
    Record passive = type_def(type).record("passive"), sum;
    sum_up(sum, passive.record("any"));
    sum_up(sum, passive.record(pl));
    return sum;
}

double global_bonus(const Text& key) {
    double sum = 0;
    for (Record vessa : vessas())
        if (int64_t home = home_system(vessa); home >= 0)
            sum += star_bonus(vessa.text("type"), sys_type(home)).real(key) * level_mult(vessa);
    return sum;
}


Record build_cost(const Text& type) { return FuelLogic::vessa_price(type_def(type).record("cost").copy()); }

double build_seconds(const Text& type) {
    return type_def(type).real("seconds", BUILD_SECONDS) * FleetLogic::speed_factor("vessa_build");
}

List needs(const Text& type) {
    List missing;
    for (const Text& node : {type_def(type).text("node"), Text(GATE_NODE)})
        if (!node.empty() && !ResearchLogic::is_done(node) && !missing.has(node)) missing.append(node);
    return missing;
}

Record lacking(const Record& cost) {
    Record missing;
    for (auto [resource, amount] : cost)
        if (double lack = amount.real() - Sim::get_resource(resource); lack > 0) missing.set(resource, lack);
    return missing;
}

Text check_construct(const Text& type) {
    if (!Sim::started()) return "no_game";
    Record wanted = type_def(type);
    if (wanted.empty()) return "unknown";
    if (!needs(type).empty()) return "locked";
    int64_t most = wanted.whole("max");
    if (most > 0 && count_type_all(type) >= most) return "max";
    if (!shipyard_ok()) return "shipyard";
    for (Record vessa : vessas())
        if (vessa.text("state") == "building") return "busy";
    return Sim::can_afford(build_cost(type)) ? "" : "resources";
}

Record construct(const Text& type) {
    if (!check_construct(type).empty() || !Sim::spend(build_cost(type))) return {};

    Text id = add_sister(fleet(), type, "building");
    Record task = orders.begin({BUILD_KIND, build_seconds(type), {{"type", type}, {"vessa", id}}, "ship"}, {}, {id});
    Sim::log_event("log.vessa_construct_start", type_tr(vessa(id)));
    Sim::state_changed("vessa");
    return task;
}


Record level_cost(const Text& id) {
    Record own = vessa(id), price;
    if (!can_rise(id)) return price;

    double share = own.flag("main") ? 1 : SISTER_PRICE;
    for (auto [resource, amount] : next_level(own).record("cost"))
        price.set(resource, to_whole(std::ceil(amount.real() * share)));
    return price;
}

double level_seconds(const Text& id) {
    return can_rise(id) ? next_level(vessa(id)).real("seconds", BUILD_SECONDS) * FleetLogic::speed_factor("vessa_build")
                        : 0;
}

Record level_needs(const Text& id) {
    if (!can_rise(id)) return {};

    Record own = vessa(id), next = next_level(own), needs{{"tech", next.text("tech")}};
    int64_t home = home_system(own);
    if (own.flag("main")) {
        needs.set("modules", next.whole("modules"));
        needs.set("have", VessaLogic::deck().record("mods").size());
    } else {
        needs.set("planets", level_of(id) + 1);
        needs.set("have", home < 0 ? 0 : ControlLogic::used(home));
    }
    return needs;
}

Text check_level(const Text& id) {
    if (!Sim::started()) return "no_game";
    Record own = vessa(id);
    if (own.empty()) return "unknown";
    if (own.text("state") == "building") return "building";
    if (level_of(id) >= MAX_LEVEL) return "max";
    if (!levels.running({id}).empty()) return "busy";

    Record needs = level_needs(id);
    Text tech = needs.text("tech");
    if (!tech.empty() && !ResearchLogic::is_done(tech)) return "tech";
    if (needs.whole("have") < needs.whole("modules")) return "modules";
    if (needs.whole("have") < needs.whole("planets")) return "planets";
    return Sim::can_afford(level_cost(id)) ? "" : "resources";
}

Record start_level(const Text& id) {
    if (!check_level(id).empty() || !Sim::spend(level_cost(id))) return {};

    Record task = levels.begin({LEVEL_KIND, level_seconds(id), {{"vessa", id}, {"level", level_of(id) + 1}}, "ship"}, {}, {id});
    Sim::state_changed("vessa");
    return task;
}


Text familiar_key(int64_t system, int64_t body) { return std::to_string(system) + ":" + std::to_string(body); }

bool is_familiar(const Text& id, int64_t system, int64_t body) {
    return vessa(id).list("deployed_bodies").has(familiar_key(system, body));
}

double deploy_base_seconds(int64_t n) {
    List minutes = deploy_minutes();
    return minutes.at(clamp<int64_t>(n, 1, int64_t(minutes.size())) - 1).real() * 60;
}

double deploy_seconds(const Text& id, int64_t system, int64_t body) {
    Record own = vessa(id);
    double transit = home_system(own) == system ? TRANSIT_SAME : TRANSIT_FAR;
    double setting_up =
        is_familiar(id, system, body) ? familiar_seconds() : deploy_base_seconds(own.whole("deploys") + 1);
    return transit + setting_up * FleetLogic::speed_factor(VessaOrbit::DEPLOY_KIND);
}

Text check_deploy(const Text& id, int64_t system, int64_t body) {
    if (!Sim::started()) return "no_game";
    Record own = vessa(id);
    if (own.empty()) return "unknown";
    if (own.flag("main")) return "main";
    if (own.text("state") == "building") return "building";
    if (own.text("state") == "moving") return "busy";

    Record galaxy = Sim::state().record("galaxy");
    bool known = galaxy.list("visited").has(system) || galaxy.list("known").has(system) || system == current_system();
    if (!known) return "no_system";
    Record contents = SystemGen::ensure(system), target = contents.list("bodies").at(body);
    if (target.missing() || FleetLogic::is_devoured(target) || target.text("kind") == "belt") return "no_body";
    if (!target.flag("scanned") && !contents.flag("scanned")) return "not_scanned";
    return system_taken(system, id) ? "vessa_present" : "";
}

Record start_deploy(const Text& id, int64_t system, int64_t body) {
    if (!check_deploy(id, system, body).empty()) return {};

    double seconds = deploy_seconds(id, system, body);
    Record own = vessa(id);
    if (!is_familiar(id, system, body)) own.add("deploys", 1);
    Record task = orders.begin(
        {VessaOrbit::DEPLOY_KIND, seconds, {{"vessa", id}, {"system", system}, {"body", body}}, "ship"},
        Record{{"state", "moving"}, {"home_system", -1}, {"body", -1}, {"target_system", system}, {"target_body", body}}, {id});
    Sim::log_event("log.vessa_send", type_tr(own));
    Sim::state_changed("vessa");
    return task;
}

bool orbiting(int64_t system, int64_t index) {
    int64_t host = SystemGen::ensure(system).list("bodies").at(index).record().whole("parent", -1);
    for (Record sister : vessas()) {
        if (sister.flag("main") || home_system(sister) != system) continue;
        int64_t body = sister.whole("body", -1);
        if (body >= 0 && (body == index || body == host)) return true;
    }
    return false;
}

}
