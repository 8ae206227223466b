#include "rules/vessa/VessaFleetLogic.h"

#include "base/numbers.h"
#include "base/table.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/control/ControlLogic.h"
#include "rules/control/PlanetControl.h"
#include "rules/core/Answers.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <algorithm>

namespace VessaFleetLogic {

namespace {

constexpr const char *FRONTIER = "vessa_frontier", *ANCIENT = "sys_ancient", *RELIC = "core_relic", *GATE_NODE = "eng_heavyyards";
constexpr const char *BUILD_KIND = "vessa_construct", *LEVEL_KIND = "vessa_level";
constexpr int64_t MAX_LEVEL = 5;
constexpr double SISTER_PRICE = 0.5;                   // of a level, against the main mothership
constexpr double BUILD_SECONDS = 3600;
constexpr size_t MAX_KNOWN_TYPES = 400;

// Ships of older saves that have grown into motherships.
const Record OLD_SHIPS{{"vessa_colony", FRONTIER}, {"vessa_forge", "vessa_forge"}, {"vessa_citadel", "vessa_cyber"}};

Record new_vessa(const Text& id, const Text& type, State state) {
    return {{"id", id},          {"type", type},  {"main", false}, {"level", 1},      {"state", word_of(state)},
            {"name", ""},        {"home_system", -1}, {"body", -1}, {"task", 0},      {"level_task", 0},
            {"deploys", 0},      {"deployed_bodies", List()}, {"target_system", -1}, {"target_body", -1}};
}

Record entry(const Text& id) { return fleet().record("vessas").record(id); }

Vessa read(const Record& saved) {
    return {.id = saved.text("id"), .type = saved.text("type"), .state = named(saved.text("state"), State::Hangar),
            .main = saved.flag("main"), .level = clamp<int64_t>(saved.whole("level", 1), 1, MAX_LEVEL),
            .post = {saved.whole("home_system", -1), saved.whole("body", -1)},
            .target = {saved.whole("target_system", -1), saved.whole("target_body", -1)},
            .task = saved.whole("task"), .level_task = saved.whole("level_task"), .deploys = saved.whole("deploys")};
}

Type read_type(const Record& row) {
    return {.id = row.text("id"), .rank = row.text("class", "common"), .node = row.text("node"), .cost = row.record("cost"),
            .star = row.record("star"), .planet = row.record("planet"), .passive = row.record("passive"),
            .seconds = row.real("seconds", BUILD_SECONDS), .max = row.whole("max")};
}

Table<Type>& type_table() {
    static Table<Type> table(catalogue(), "types", read_type);
    return table;
}

void add(Record own, const Record& vessa) {
    own.record("vessas").set(vessa.text("id"), vessa);
    own.list("order").append(vessa.text("id"));
}

Text add_sister(Record own, const Text& type, State state) {
    int64_t number = own.whole("next", 2);
    Text id = "k" + std::to_string(number);
    own.set("next", number + 1);
    add(own, new_vessa(id, type_def(type).empty() ? Text(FRONTIER) : type, state));
    return id;
}

// As far as deck and colonies of an older save have come.
int64_t earned_level() {
    int64_t level = 1, modules = int64_t(VessaLogic::modules_on_deck().size());
    for (const VessaLogic::Level& step : VessaLogic::levels())
        if (step.modules <= modules) level = std::max(level, step.level);

    std::map<int64_t, int64_t> colonies;
    for (auto [key, colony] : Sim::state().record("colonies"))
        if (colony.record().text("control") != word_of(WorldClass::Moon)) ++colonies[Place::of(key).system];
    for (auto [system, n] : colonies) level = std::max(level, VessaLogic::level_for_planets(std::min(n, VessaLogic::max_planets())));
    return level;
}

void take_in_old_ships(Record own) {
    if (own.flag("legacy_done")) return;

    own.set("legacy_done", true);
    for (auto [id, n] : FleetLogic::take_legacy_vessas()) {
        Text type = OLD_SHIPS.text(id, FleetLogic::ship(id).legacy_vessa);
        for (int64_t i = 0; i < n.whole(); ++i) add_sister(own, type, State::Hangar);
    }
}

void add_flagship(Record own) {
    Record flagship = new_vessa(MAIN_ID, FRONTIER, State::Orbit);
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
    if (MegaLogic::at_system(system).id == RELIC) return true;
    const int64_t bodies = int64_t(SystemGen::ensure(system).bodies().size());
    for (int64_t body = 0; body < bodies; ++body)
        if (NativesLogic::kind({system, body}) == NativesLogic::Life::Ruins) return true;
    return false;
}

// All that holds for a kind of planet: under "any", its own name, or "!" and another's.
Record matching(const Record& rules, const Text& pl) {
    Record sum;
    for (auto [condition, bonuses] : rules)
        if (condition == "any" || condition == pl || (text::starts(condition, "!") && condition != "!" + pl))
            for (auto [key, value] : bonuses.record()) sum.add(key, value.real());
    return sum;
}

Record type_tr(const Text& type) { return {{"type", type}, {"type_tr", "vessa.type." + type}}; }

void finish_construction(Record vessa) {
    vessa.set("state", word_of(State::Hangar));
    Sim::log_event("log.vessa_constructed", type_tr(vessa.text("type")));
    Sim::state_changed("vessa");
}

void finish_deploy(Record own) {
    const Vessa sister = read(own);
    own.set("state", word_of(State::Orbit));
    own.set("home_system", sister.target.system);
    own.set("body", sister.target.body);
    if (!is_familiar(sister.id, sister.target)) own.ensure_list("deployed_bodies").append(familiar_key(sister.target));
    Sim::log_event("log.vessa_home", type_tr(sister.type));
    Sim::state_changed("vessa");
}

void finish(const Orders::Done& done) {
    const State state = read(done.order).state;
    if (state == State::Building) finish_construction(done.order);
    else if (state == State::Moving) finish_deploy(done.order);
}

void finish_level(const Orders::Done& done) {
    Record vessa = done.order;
    if (int64_t level = vessa.whole("level", 1); level < MAX_LEVEL) {
        vessa.set("level", level + 1);
        Record told = type_tr(vessa.text("type"));
        told.set("level", level + 1);
        Sim::log_event("log.vessa_level_done", told);
    }
    Sim::state_changed("vessa");
}

const Orders orders({BUILD_KIND, VessaOrbit::DEPLOY_KIND}, "vessa.fleet.vessas.*.task", finish);
const Orders levels({LEVEL_KIND}, "vessa.fleet.vessas.*.level_task", finish_level);

const VessaLogic::Level& next_level(const Vessa& vessa) { return VessaLogic::level_def(vessa.level + 1); }

bool can_rise(const Vessa& vessa) { return !vessa.empty() && vessa.level < MAX_LEVEL; }

Text sys_type_of_star(const Text& star_id) {
    for (auto [type, stars] : catalogue()().record("sys_types"))
        if (stars.list().has(star_id)) return type;
    return {};
}

}


Catalogue& catalogue() {
    static Catalogue file("data/vessa_types.json");
    return file;
}

const std::vector<Type>& types() { return type_table().all(); }

const Type& type_def(const Text& id) { return type_table().find(id); }

double familiar_seconds() { return catalogue()().real("familiar_minutes", 5) * 60; }

double passive_cap() { return catalogue()().record("meta").real("passive_cap", 0.3); }

std::map<Text, PlanetKind> pl_types() {
    std::map<Text, PlanetKind> all;
    for (auto [pl, row] : catalogue()().record("pl_types")) all[pl] = {row.record().record("passive"), row.record().real("pop_growth")};
    return all;
}

// Whatever its star is: where ruins or the relic lie, a system is ancient.
Text sys_type(int64_t system) {
    if (!Sim::started()) return {};

    const StarSystem contents = SystemGen::ensure(system);
    static auto& known = *new Answers<Text>(MAX_KNOWN_TYPES);
    return known.get(fmt("%d|%s|%d", system, contents.star_id(), contents.bodies().size()), [&] {
        return is_ancient(system) ? Text(ANCIENT) : sys_type_of_star(StarInfluence::star_id(system));
    });
}


Record fleet() {
    Record deck = VessaLogic::deck();
    if (deck.empty()) return {};

    Record own = deck.ensure_record("fleet");
    if (own.whole("v") < 1) create(own);
    else if (own.record("vessas").record(MAIN_ID).missing() || own.list("order").size() != own.record("vessas").size()) mend(own);
    return own;
}

std::vector<Vessa> vessas() {
    const Record own = fleet(), saved = own.record("vessas");
    std::vector<Vessa> all;
    for (Text id : own.list("order"))
        if (saved.has(id)) all.push_back(read(saved.record(id)));
    return all;
}

Vessa vessa(const Text& id) {
    const Record saved = entry(id);
    return saved.empty() ? Vessa() : read(saved);
}

Vessa main() { return vessa(MAIN_ID); }

int64_t count() { return int64_t(vessas().size()); }

int64_t count_type(const Text& type) {
    int64_t n = 0;
    for (const Vessa& vessa : vessas()) n += vessa.type == type && vessa.state != State::Building;
    return n;
}

int64_t count_type_all(const Text& type) {
    int64_t n = 0;
    for (const Vessa& vessa : vessas()) n += vessa.type == type;
    return n;
}

Text name_of(const Vessa& vessa) {
    const Text name = tr("vessa.type." + vessa.type);
    int64_t number = 0, all = 0;
    for (const Vessa& other : vessas()) {
        if (other.type != vessa.type) continue;
        ++all;
        if (other.id == vessa.id) number = all;
    }
    return all > 1 ? fmt("%s %d", name, number) : name;
}


int64_t Vessa::home() const {
    if (!main) return state == State::Orbit ? post.system : -1;

    const int64_t here = GalaxyLogic::current_index();
    return main_controls(here) ? here : -1;
}

// A sister on station comes first; the Vessa herself holds the system where she is.
Vessa vessa_for_system(int64_t system) {
    for (const Vessa& sister : vessas())
        if (!sister.main && sister.home() == system) return sister;
    return system == GalaxyLogic::current_index() ? main() : Vessa();
}

bool system_taken(int64_t system, const Text& except_id) {
    const Vessa holder = vessa_for_system(system);
    if (!holder.empty() && holder.id != except_id) return true;
    for (const Vessa& other : vessas())
        if (other.id != except_id && other.state == State::Moving && other.target.system == system) return true;
    return false;
}

bool main_controls(int64_t system) { return vessa_for_system(system).main; }


double Vessa::level_mult() const { return level >= MAX_LEVEL ? catalogue()().record("meta").real("level5_mult", 1.5) : 1; }

double Vessa::star_bonus(int64_t system, Key bonus) const {
    return VessaFleetLogic::star_bonus(type, sys_type(system)).real(bonus) * level_mult();
}

Record star_bonus(const Text& type, const Text& sys) {
    Record star = type_def(type).star, bonus = star.record("any").copy();
    for (auto [key, value] : star.record(sys)) bonus.set(key, value);
    return bonus;
}

Record planet_bonus(const Text& type, const Text& pl) { return matching(type_def(type).planet, pl); }

Record type_passive(const Text& type, const Text& pl) { return matching(type_def(type).passive, pl); }

double global_bonus(const Text& key) {
    double sum = 0;
    for (const Vessa& vessa : vessas())
        if (int64_t home = vessa.home(); home >= 0) sum += vessa.star_bonus(home, key);
    return sum;
}


Record build_cost(const Text& type) { return FuelLogic::vessa_price(type_def(type).cost.copy()); }

double build_seconds(const Text& type) { return type_def(type).seconds * FleetLogic::speed_factor("vessa_build"); }

List needs(const Text& type) {
    List missing;
    for (const Text& node : {type_def(type).node, Text(GATE_NODE)})
        if (!node.empty() && !ResearchLogic::is_done(node) && !missing.has(node)) missing.append(node);
    return missing;
}

Text check_construct(const Text& type) {
    if (!Sim::started()) return "no_game";
    const Type& wanted = type_def(type);
    if (wanted.empty()) return "unknown";
    if (!needs(type).empty()) return "locked";
    if (wanted.max > 0 && count_type_all(type) >= wanted.max) return "max";
    if (StationLogic::yard_built(GalaxyLogic::current_index()) < 1) return "shipyard";
    for (const Vessa& vessa : vessas())
        if (vessa.state == State::Building) return "busy";
    return Sim::can_afford(build_cost(type)) ? "" : "resources";
}

Clock::Task construct(const Text& type) {
    if (!check_construct(type).empty() || !Sim::spend(build_cost(type))) return {};

    Text id = add_sister(fleet(), type, State::Building);
    Clock::Task task = orders.begin({BUILD_KIND, build_seconds(type), {{"type", type}, {"vessa", id}}, "ship"}, {}, {id});
    Sim::log_event("log.vessa_construct_start", type_tr(type));
    Sim::state_changed("vessa");
    return task;
}


Record level_cost(const Text& id) {
    const Vessa own = vessa(id);
    Record price;
    if (!can_rise(own)) return price;

    double share = own.main ? 1 : SISTER_PRICE;
    for (auto [resource, amount] : next_level(own).cost) price.set(resource, to_whole(std::ceil(amount.real() * share)));
    return price;
}

double level_seconds(const Text& id) {
    const Vessa own = vessa(id);
    return can_rise(own) ? next_level(own).seconds * FleetLogic::speed_factor("vessa_build") : 0;
}

LevelNeeds level_needs(const Text& id) {
    const Vessa own = vessa(id);
    if (!can_rise(own)) return {};

    const VessaLogic::Level& next = next_level(own);
    if (own.main) return {.tech = next.tech, .modules = next.modules, .have = int64_t(VessaLogic::modules_on_deck().size())};
    return {.tech = next.tech, .planets = own.level + 1, .have = own.home() < 0 ? 0 : ControlLogic::used(own.home())};
}

Text check_level(const Text& id) {
    if (!Sim::started()) return "no_game";
    const Vessa own = vessa(id);
    if (own.empty()) return "unknown";
    if (own.state == State::Building) return "building";
    if (own.level >= MAX_LEVEL) return "max";
    if (!levels.running({id}).empty()) return "busy";

    const LevelNeeds needs = level_needs(id);
    if (!needs.tech.empty() && !ResearchLogic::is_done(needs.tech)) return "tech";
    if (needs.have < needs.modules) return "modules";
    if (needs.have < needs.planets) return "planets";
    return Sim::can_afford(level_cost(id)) ? "" : "resources";
}

Clock::Task start_level(const Text& id) {
    if (!check_level(id).empty() || !Sim::spend(level_cost(id))) return {};

    Clock::Task task = levels.begin({LEVEL_KIND, level_seconds(id), {{"vessa", id}, {"level", vessa(id).level + 1}}, "ship"}, {}, {id});
    Sim::state_changed("vessa");
    return task;
}


bool is_familiar(const Text& id, Place at) { return entry(id).list("deployed_bodies").has(familiar_key(at)); }

double deploy_base_seconds(int64_t n) {
    static const List usual = List::of(5, 5, 240, 1440, 7200, 14400);
    const List given = catalogue()().list("deploy_minutes"), minutes = given.empty() ? usual : given;
    return minutes.at(clamp<int64_t>(n, 1, int64_t(minutes.size())) - 1).real() * 60;
}

double deploy_seconds(const Text& id, Place at) {
    const Vessa own = vessa(id);
    const double setting_up = is_familiar(id, at) ? familiar_seconds() : deploy_base_seconds(own.deploys + 1);
    return (own.home() == at.system ? TRANSIT_SAME : TRANSIT_FAR) + setting_up * FleetLogic::speed_factor(VessaOrbit::DEPLOY_KIND);
}

Text check_deploy(const Text& id, Place at) {
    if (!Sim::started()) return "no_game";
    const Vessa own = vessa(id);
    if (own.empty()) return "unknown";
    if (own.main) return "main";
    if (own.state == State::Building) return "building";
    if (own.state == State::Moving) return "busy";

    if (!GalaxyLogic::knows(at.system) && at.system != GalaxyLogic::current_index()) return "no_system";
    const Body target = SystemGen::body(at);
    if (target.missing() || target.devoured() || target.is_belt()) return "no_body";
    if (!target.scanned() && !SystemLogic::is_scanned(at.system)) return "not_scanned";
    return system_taken(at.system, id) ? "vessa_present" : "";
}

Clock::Task start_deploy(const Text& id, Place at) {
    if (!check_deploy(id, at).empty()) return {};

    double seconds = deploy_seconds(id, at);
    if (!is_familiar(id, at)) entry(id).add("deploys", 1);
    Clock::Task task = orders.begin({VessaOrbit::DEPLOY_KIND, seconds, {{"vessa", id}, {"system", at.system}, {"body", at.body}}, "ship"},
                               Record{{"state", word_of(State::Moving)}, {"home_system", -1}, {"body", -1},
                                      {"target_system", at.system}, {"target_body", at.body}}, {id});
    Sim::log_event("log.vessa_send", type_tr(vessa(id).type));
    Sim::state_changed("vessa");
    return task;
}

bool reaches(int64_t body, Place at) { return body >= 0 && at.body >= 0 && (body == at.body || body == SystemGen::body(at).parent()); }

bool orbiting(Place at) {
    for (const Vessa& sister : vessas())
        if (!sister.main && sister.home() == at.system && reaches(sister.post.body, at)) return true;
    return false;
}

}
