#include "rules/colony/ColonyLogic.h"

#include "rules/control/PlanetControl.h"
#include "rules/core/Data.h"
#include "rules/galaxy/SystemGen.h"

#include "base/digest.h"
#include "base/numbers.h"

#include <algorithm>

namespace ColonyLogic {

const List SUPER_GROUPS = List::of("metal", "water");

namespace {

constexpr int64_t HABITABLE_MIN = 3;
constexpr double MIN_RATE = 0.1;
const List EARTHLIKE_GROUPS = List::of("metal", "water", "volatiles");

void join(List groups, const List& more) {
    for (Text group : more)
        if (!groups.has(group)) groups.append(group);
}

// Resource tag -> its groups, and body id -> its role, in the order of the file.
struct Places {
    Record groups_of_tag, role_of_body;
};

Digest<Places> places(catalogue(), [](const Record& file) {
    Places known;
    for (auto [group, tags] : file.record("resource_groups"))
        for (Text tag : tags.list()) known.groups_of_tag.ensure_list(tag).append(group);
    for (auto [role, definition] : file.record("body_roles").record("roles"))
        for (Text body : definition.record().list("bodies")) known.role_of_body.set(body, role);
    return known;
});

}


Body body_info(Place at) { return SystemGen::body(at); }

List body_groups(const Text& body_id) {
    List groups;
    for (Text tag : Data::get_entry(body_id).resources()) join(groups, places().groups_of_tag.list(tag));
    if (is_earthlike_body(body_id)) join(groups, EARTHLIKE_GROUPS);
    join(groups, role_def(body_id).list("groups"));
    return groups;
}

List colony_groups(Place at) {
    List groups = body_groups(get_colony(at).body_id());
    if (control_class(at) == WorldClass::Super) join(groups, SUPER_GROUPS);
    return groups;
}

bool is_habitable(const Text& body_id) { return Data::get_entry(body_id).habitability() >= HABITABLE_MIN; }

bool is_earthlike_body(const Text& body_id) { return Data::get_entry(body_id).habitability() >= EARTHLIKE_MIN; }

bool is_earthlike(Place at) { return is_earthlike_body(get_colony(at).body_id()); }

Text role(const Text& body_id) {
    if (is_habitable(body_id)) return "life";

    List groups = body_groups(body_id);
    if (groups.has("energy") || groups.has("he3")) return "energy";
    return groups.has("metal") || groups.has("exotic") ? "mining" : "gas_ice";
}

Record role_def(const Text& body_id) {
    return catalogue()().record("body_roles").record("roles").record(places().role_of_body.text(body_id));
}

double rich_of(const Text& body_id, const Text& resource) {
    return std::max(role_def(body_id).record("rich").real(resource, 1), 0.0);
}

double rich_rate(const Text& body_id, const Text& resource) {
    double share = catalogue()().record("body_roles").real("rate_share", 0.5);
    return std::max(1 + (rich_of(body_id, resource) - 1) * share, MIN_RATE);
}

Record dep_cfg() { return catalogue()().record("deposits"); }

Record upkeep_cfg() { return catalogue()().record("life_upkeep"); }

double life_mult_of(const Text& body_id) { return clamp(role_def(body_id).real("life_mult", 1), 0.0, 2.0); }

WorldClass control_class(Place at) {
    return get_colony(at).empty() ? WorldClass::None : PlanetControl::control_class(at);
}

}
