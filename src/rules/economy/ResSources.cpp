#include "rules/economy/Price.h"
#include "rules/economy/ResSources.h"

#include "base/digest.h"
#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/colony/Production.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/events/EventLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/missions/MissionLogic.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"

#include <set>

namespace {

constexpr size_t TOP_BUILD = 4, TOP_SHIP = 3, TOP_TECH = 3, TOP_VESSA = 2, TOP_CRAFT = 2;
constexpr const char* RARE_MATERIAL = "dark_matter";


// Whole amounts as everywhere; small ones with up to two decimals.
Text amount_text(double amount) {
    bool whole = amount >= 100 || nearly(amount, std::round(amount));
    return whole ? fmt_num(std::round(amount)) : text::trimmed(amount, 2);
}

using ResSources::Link;

Link screen(const char* name) { return {"screen", name}; }
Link hub(const char* section) { return {"hub", section}; }
Link hangar(const char* part) { return {"fleet", part}; }
const Link DECK = {"deck", {}};

// To a station that gives it, else to a world of this system where one could.
Link station_for(const Text& resource) {
    if (const Place at = OrbitalLogic::source_of(resource); !at.empty()) return {"orbital", at.key()};
    const int64_t here = GalaxyLogic::current_index();
    for (int64_t body : FleetLogic::live_body_indices(here)) {
        const Place at = {here, body};
        if (OrbitalLogic::open_resources(at).has(resource) && !is_one_of(OrbitalLogic::check_build(at), {"body", "scan"}))
            return {"orbital", at.key()};
    }
    return screen("system");
}

// Where a kind of source or use is at home. What comes by itself or is spent by itself has no place.
Link go_for_kind(const Text& kind) {
    static const std::pair<List, Link> PLACES[] = {{List::of("colony", "build", "upgrade", "people", "deep"), screen("colony")},
                                                     {List::of("vessa"), DECK},
                                                     {List::of("craft"), screen("ship")},
                                                     {List::of("ships"), screen("fleet")},
                                                     {List::of("harvest", "asteroid"), hangar("asteroids")},
                                                     {List::of("expedition"), hangar("expedition")},
                                                     {List::of("research"), screen("research")},
                                                     {List::of("biocode"), {"branch", "biocode"}},
                                                     {List::of("mega", "doors", "travel"), screen("galaxy")},
                                                     {List::of("trade"), {"deal", "faction_trade"}},
                                                     {List::of("deals", "battle"), hub("factions")},
                                                     {List::of("shop"), hub("shop")},
                                                     {List::of("mission"), hub("daily")},
                                                     {List::of("event", "upkeep", "fuel"), {}}};
    for (auto& [kinds, place] : PLACES)
        if (kinds.has(kind)) return place;
    return screen("system");
}

Text missing_tech(const Text& id) { return id.empty() || ResearchLogic::is_done(id) ? Text() : id; }

// The rows of a card, and which kinds have one.
class Rows {
public:
    void add(const Text& kind, const char* icon, const Text& title, const Text& text, const Link& to, const Text& tech = {},
             bool top = true) {
        rows_.push_back({kind, icon, title, text, to, tech, top});
    }
    bool has(const Text& kind) const {
        return std::any_of(rows_.begin(), rows_.end(), [&](const ResSources::Row& row) { return row.kind == kind; });
    }

    // What the resource's own record names and nothing above has told.
    void add_listed(const Text& kind, const char* titles, const char* texts) {
        Text text_key = texts + kind;
        if (has_tr(text_key)) add(kind, "info", tr(titles + kind), tr(text_key), go_for_kind(kind));
    }
    void add_first(const ResSources::Row& row) { rows_.insert(rows_.begin(), row); }
    const std::vector<ResSources::Row>& all() const { return rows_; }

private:
    std::vector<ResSources::Row> rows_;
};

double sum_of(const std::vector<ColonyLogic::Flow>& flows, const Text& resource) {
    double sum = 0;
    for (const ColonyLogic::Flow& flow : flows)
        if (ColonyLogic::resource_of(flow.resource) == resource) sum += flow.amount;
    return sum;
}

// How often each resource is given anywhere below a key that promises something.
void count_rewards(const Value& value, Record counts, bool promised = false) {
    static const List PROMISES = List::of("reward", "rewards", "claim_reward", "loot", "give", "gain");
    if (value.kind() == Kind::List)
        for (const Value& item : value.list()) count_rewards(item, counts, promised);
    if (value.kind() != Kind::Record) return;

    for (auto [key, item] : value.record()) {
        if (promised && item.is_number() && item.real() > 0) counts.add(key, 1);
        else count_rewards(item, counts, promised || PROMISES.has(key));
    }
}

Record rewards_in(const Record& content) {
    Record counts;
    count_rewards(content, counts);
    return counts;
}

Digest<Record> event_rewards(EventLogic::catalogue(), rewards_in), mission_rewards(MissionLogic::catalogue(), rewards_in);

bool needs_fuel_rules(const ColonyLogic::Building& building) { return building.by_fuel_rules && !FuelLogic::enabled(); }

// Buildings with what they make or cost of a resource.
using Found = std::pair<const ColonyLogic::Building*, double>;

template <class Amount> std::vector<Found> by_step(Amount amount_of, bool hidden_too) {
    std::vector<Found> found;
    for (const ColonyLogic::Building& building : ColonyLogic::buildings(hidden_too))
        if (double amount = amount_of(building); amount > 0 && !needs_fuel_rules(building)) found.emplace_back(&building, amount);
    std::stable_sort(found.begin(), found.end(), [](const Found& a, const Found& b) {
        return a.first->step != b.first->step ? a.first->step < b.first->step : a.second > b.second;
    });
    return found;
}

double made_by(const ColonyLogic::Level& level, const Text& resource) {
    return sum_of(level.yields, resource) + (resource == "energy" ? level.energy_gen : 0);
}

// Where it brings most: colonies differ by light, ground and people.
double made_at_best(const ColonyLogic::Building& building, const Text& resource, const std::vector<ColonyLogic::Prospects>& colonies) {
    double best = 0;
    for (const ColonyLogic::Prospects& colony : colonies)
        if (building.needs_group.empty() || ColonyLogic::body_groups(colony.picture.site.body_id).has(building.needs_group))
            best = std::max(best, made_by(colony.effect_of({building.id, {}, 1}), resource));
    return best > 0 ? best : made_by(building.effect_at(1), resource);
}

void add_colonies(Rows& rows, const Text& resource) {
    const ColonyLogic::Common common = ColonyLogic::common_now();
    std::vector<ColonyLogic::Prospects> colonies;
    for (Place key : ColonyLogic::keys()) colonies.emplace_back(key, common);
    auto made = [&](const ColonyLogic::Building& building) {           // the command centre gives a little of everything
        const bool makes = building.id != ColonyLogic::CC_ID && made_by(building.effect_at(1), resource) > 0;
        return makes ? made_at_best(building, resource, colonies) : 0;
    };
    for (const auto& [building, amount] : by_step(made, false)) {
        Text line = fill(tr("rc.s.building"), {{"n", amount_text(amount)}, {"cc", std::max<int64_t>(building->step, 1)}});
        if (!building->needs_group.empty()) line = line + " · " + tr("rc.s.deposit");
        rows.add("colony", "build", ResSources::building_name(building->id), line, {"building", building->id},
                 missing_tech(ResSources::building_tech(*building)));
    }
}

void add_deck(Rows& rows, const Text& resource) {
    for (const VessaLogic::Module& module : VessaLogic::modules()) {
        double made = module.gains.yield.real(resource), orbit = 0;
        for (const VessaLogic::Module::Scoop& scoop : module.scoops)
            if (scoop.resource == resource) orbit += scoop.amount;
        if (made <= 0 && orbit <= 0) continue;
        Text line = fill(tr(made > 0 ? "rc.s.vessa" : "rc.s.vessa_orbit"), {{"n", amount_text(made > 0 ? made : orbit)}});
        rows.add("vessa", "ring", ResSources::vessa_module_name(module.id), line, DECK);
    }
}

void add_stations(Rows& rows, const Text& resource) {
    double hourly = OrbitalLogic::yields().real(resource);
    if (hourly <= 0) return;

    const double best = OrbitalLogic::level_def(OrbitalLogic::max_level()).level_mult;
    Text line = fill(tr("rc.s.station_line"), {{"n", amount_text(hourly)}, {"m", amount_text(hourly * best)}});
    rows.add("station", "orbit", tr("rc.s.station"), line, station_for(resource));
}

// The first ship of each role speaks for it.
template <class Visit> void each_role(Visit visit) {
    std::set<FleetLogic::Role> told;
    for (const FleetLogic::Ship& ship : FleetLogic::ships())
        if (ship.buildable && told.count(ship.role) == 0 && visit(ship)) told.insert(ship.role);
}

void add_harvesters(Rows& rows, const Text& resource) {
    each_role([&](const FleetLogic::Ship& ship) {
        const double gather = FleetLogic::rate_of(ship, &FleetLogic::Ship::gather).real(resource),
                     mine = FleetLogic::rate_of(ship, &FleetLogic::Ship::mine).real(resource);
        if (gather <= 0 && mine <= 0) return false;
        Text line = fill(tr(gather > 0 ? "rc.s.gather" : "rc.s.mine"), {{"n", amount_text(std::max(gather, mine))}});
        rows.add("harvest", "ship", ResSources::ship_name(ship.id), line, {"ship", ship.id}, missing_tech(ship.need_node));
        return true;
    });
}

void add_recipe(Rows& rows, const Text& resource) {
    const MaterialsLogic::Material& material = MaterialsLogic::def(resource);
    if (!material.is_craftable()) return;
    Record values = {{"list", Price::listed(material.recipe)}, {"t", Clock::format_duration(MaterialsLogic::craft_seconds(resource))}};
    rows.add("craft", "build", tr("res.src.craft"), fill(tr("rc.s.craft"), values), {"workshop", resource});
}

void add_adventures(Rows& rows, const Text& resource) {
    static const List BROUGHT = List::of("metal", "water", "he3", "ancient_knowledge", "tech_core", "biomodule", "dark_matter");
    if (BROUGHT.has(resource) || is_one_of(resource, ExpeditionLogic::MATERIAL_POOL))
        rows.add("expedition", "expedition", tr("res.src.expedition"), tr("rc.s.expedition"), hangar("expedition"));
    const MaterialsLogic::Material& material = MaterialsLogic::def(resource);
    if (resource == RARE_MATERIAL || (!material.source_tags.empty() && material.random)) {
        Text line = tr(resource == RARE_MATERIAL ? "rc.s.asteroid_rare" : "rc.s.asteroid");
        rows.add("asteroid", "asteroid", tr("res.src.asteroid"), line, hangar("asteroids"));
    }
    auto counted = [](const char* key, int64_t count) { return fill(tr(key), {{"n", count}}); };
    if (int64_t count = event_rewards().whole(resource))
        rows.add("event", "info", tr("res.src.event"), counted("rc.s.event", count), go_for_kind("event"));
    if (int64_t count = mission_rewards().whole(resource))
        rows.add("mission", "check", tr("res.src.mission"), counted("rc.s.mission", count), hub("daily"));
    int64_t claims = 0;
    for (Record object : MegaLogic::catalogue()().list("objects")) claims += object.record("claim_reward").real(resource) > 0;
    if (claims > 0) rows.add("mega", "megastructure", tr("res.src.mega"), counted("rc.s.mega", claims), go_for_kind("mega"));
}

void add_shop(Rows& rows, const Text& resource) {
    int64_t packs = 0;
    double best = 0;
    for (const ShopLogic::Item& item : ShopLogic::goods()) {
        if (item.effect.use == ShopLogic::Use::Income && item.effect.of != resource) continue;         // an income takes long to sum up
        const double amount = ShopLogic::gains(item.id).resources.real(resource);
        packs += amount > 0;
        best = std::max(best, amount);
    }
    if (packs > 0)
        rows.add("shop", "gift", tr("res.src.shop"), fill(tr("rc.s.shop"), {{"n", packs}, {"max", amount_text(best)}}), hub("shop"));
    else if (resource == RARE_MATERIAL) rows.add("shop", "gift", tr("res.src.shop"), tr("rc.s.shop_dm"), hub("shop"));
    if (resource == RARE_MATERIAL || ShopLogic::catalogue()().record("daily").record("base").has(resource))
        rows.add("daily", "calendar", tr("rc.s.daily"), tr("rc.s.daily_text"), hub("shop"));
}

void add_lock(Rows& rows, const Text& resource) {
    int64_t level = MaterialsLogic::def(resource).research_level;
    if (level <= 0 || !Sim::started() || Sim::research_level("resources") >= level) return;

    const Text next = ResearchLogic::legacy_next("resources");
    rows.add_first({"locked", "lock", tr("rc.s.locked"), ResearchLogic::level_needed("resources", level), {"tech", next}, next});
}

Text cost_line(const char* key, double amount) { return fill(tr(key), {{"n", fmt_num(amount)}}); }

void use_in_buildings(Rows& rows, const Text& resource) {
    size_t place = 0;
    auto price = [&](const ColonyLogic::Building& building) {
        return (building.id == ColonyLogic::CC_ID ? ColonyLogic::FOUND_COST : ColonyLogic::build_cost(building.id)).real(resource);
    };
    for (const auto& [building, cost] : by_step(price, true))
        rows.add("build", "build", ResSources::building_name(building->id), cost_line("rc.u.build", cost), {"building", building->id},
                 missing_tech(ResSources::building_tech(*building)), place++ < TOP_BUILD);
    for (const ColonyLogic::Building& building : ColonyLogic::buildings(true)) {
        const double eaten = sum_of(building.effect_at(1).consumes, resource) + sum_of(building.fuel, resource);
        if (eaten <= 0 || needs_fuel_rules(building)) continue;
        const Text line = fill(tr("rc.u.upkeep"), {{"n", amount_text(eaten)}});
        rows.add("upkeep", "bolt", ResSources::building_name(building.id), line, {"building", building.id});
    }
}

void use_in_ships(Rows& rows, const Text& resource) {
    size_t place = 0;
    each_role([&](const FleetLogic::Ship& ship) {
        double cost = FleetLogic::build_cost(ship.id).real(resource) + ship.materials.real(resource);
        if (cost <= 0) return false;
        rows.add("ship", "ship", ResSources::ship_name(ship.id), cost_line("rc.u.ship", cost), {"ship", ship.id},
                 missing_tech(ship.need_node), place++ < TOP_SHIP);
        return true;
    });
}

void use_in_techs(Rows& rows, const Text& resource) {
    std::vector<ResearchLogic::Tech> found;
    for (const ResearchLogic::Tech& tech : ResearchLogic::techs())
        if (tech.cost.real(resource) > 0 && ResearchLogic::revealed(tech.id)) found.push_back(tech);
    std::stable_sort(found.begin(), found.end(), [&](const ResearchLogic::Tech& a, const ResearchLogic::Tech& b) {
        return a.tier != b.tier ? a.tier < b.tier : a.cost.real(resource) < b.cost.real(resource);
    });
    bool only_open = found.size() > TOP_TECH;
    size_t place = 0;
    for (const ResearchLogic::Tech& tech : found) {
        if (only_open && ResearchLogic::is_done(tech.id)) continue;
        const Text line = cost_line("rc.u.tech", ResearchLogic::cost_of(tech.id).real(resource));
        rows.add("tech", "science", ResSources::tech_name(tech.id), line, {"tech", tech.id}, {}, place++ < TOP_TECH);
    }
}

void use_in_space(Rows& rows, const Text& resource) {
    size_t place = 0;
    for (const VessaLogic::Module& module : VessaLogic::modules()) {
        const double cost = VessaLogic::module_cost(module.id).real(resource);
        if (cost <= 0) continue;
        rows.add("vessa", "ring", ResSources::vessa_module_name(module.id), cost_line("rc.u.vessa", cost), DECK, {}, place++ < TOP_VESSA);
    }
    int64_t hulls = 0;
    for (const VessaFleetLogic::Type& type : VessaFleetLogic::types()) hulls += type.cost.real(resource) > 0;
    if (hulls > 0)
        rows.add("vessa", "ring", tr("rc.u.vessatype"), fill(tr("rc.u.vessatype_text"), {{"n", hulls}}), screen("ship"), {}, place == 0);

    int64_t level = 0;
    for (const OrbitalLogic::Level& step : OrbitalLogic::levels()) {
        ++level;
        double cost = step.cost.real(resource);
        if (cost <= 0) continue;
        rows.add("station", "orbit", tr("rc.s.station"), fill(tr("rc.u.station"), {{"l", level}, {"n", fmt_num(cost)}}), screen("system"),
                 {}, level == 1);
        break;
    }
}

void use_elsewhere(Rows& rows, const Text& resource) {
    size_t place = 0;
    for (const MaterialsLogic::Material& material : MaterialsLogic::all()) {
        double amount = material.recipe.real(resource);
        if (amount <= 0) continue;
        const Text line = cost_line("rc.u.craft", amount);
        rows.add("craft", "build", StorageLogic::name_of(material.id), line, {"workshop", material.id}, {}, place++ < TOP_CRAFT);
    }
    bool dark = resource == RARE_MATERIAL;
    int64_t priced = 0;
    for (Record item : ShopLogic::catalogue()().list("items")) {
        Record price = item.record("price");
        priced += price.record("res").real(resource) > 0 || (dark && price.real("dm") > 0);
    }
    if (priced > 0) rows.add("shop", "gift", tr("res.src.shop"), fill(tr("rc.u.shop"), {{"n", priced}}), hub("shop"));
    if (dark) rows.add("skins", "crown", tr("res.use.skins"), tr("rc.u.skins"), {"coats", "vessa"});
    if (resource == "plasma") rows.add("travel", "wormhole", tr("res.use.travel"), tr("rc.u.travel"), screen("galaxy"));
}

// The record's words for what the rows above are called.
Text row_kind(const Text& listed) {
    static const Record KINDS = {{"build", "build"}, {"upgrade", "build"}, {"ships", "ship"},   {"vessa", "vessa"},   {"research", "tech"},
                                 {"craft", "craft"},
                                 {"station", "station"}, {"upkeep", "upkeep"}, {"shop", "shop"}, {"skins", "skins"}, {"travel", "travel"}};
    return KINDS.text(listed);
}

}

std::vector<ResSources::Row> ResSources::sources(const Text& resource) {
    if (disabled(resource)) return {};

    Rows rows;
    add_colonies(rows, resource);
    add_deck(rows, resource);
    add_stations(rows, resource);
    add_harvesters(rows, resource);
    add_recipe(rows, resource);
    add_adventures(rows, resource);
    add_shop(rows, resource);
    for (Text kind : StorageLogic::def(resource).sources)
        if (!rows.has(kind)) rows.add_listed(kind, "res.src.", "rc.k.");
    add_lock(rows, resource);
    return rows.all();
}

std::vector<ResSources::Row> ResSources::uses(const Text& resource) {
    if (disabled(resource)) return {};

    Rows rows;
    use_in_buildings(rows, resource);
    use_in_ships(rows, resource);
    use_in_techs(rows, resource);
    use_in_space(rows, resource);
    use_elsewhere(rows, resource);
    for (Text kind : StorageLogic::def(resource).uses)
        if (!rows.has(row_kind(kind))) rows.add_listed(kind, "res.use.", "rc.uk.");
    return rows.all();
}

bool ResSources::disabled(const Text& resource) {
    const StorageLogic::Resource& known = StorageLogic::def(resource);
    return known.empty() || (known.by_fuel_rules && !FuelLogic::enabled());
}

bool ResSources::hidden(const Text& resource) {
    if (disabled(resource)) return true;
    bool unseen = StorageLogic::def(resource).needs_discovery && Sim::started() && Sim::get_resource(resource) <= 0;
    return unseen && !FuelLogic::visible_resource(resource);
}

Text ResSources::building_name(const Text& id) { return tr_or("colony.b." + id + ".name", id); }

Text ResSources::ship_name(const Text& id) { return tr_or("starfleet.ship." + id + ".name", text::id_to_words(id)); }

Text ResSources::building_tech(const ColonyLogic::Building& building) {
    return building.tech.empty() ? ResearchLogic::tech_of_building(building.id) : building.tech;
}

Text ResSources::tech_name(const Text& id) { return tr_or(ResearchLogic::node(id).name_key, id); }

Text ResSources::vessa_module_name(const Text& id) { return tr_or("vessa.m." + id, id); }

Text ResSources::res_name(const Text& id) { return StorageLogic::name_of(id); }
