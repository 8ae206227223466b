// Which kinds of the catalogue a body shows.
#include "base/text.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/journal/JournalSlots.h"
#include "rules/system/OrbitalSurvey.h"
#include "rules/system/PlanetRenewLogic.h"

#include <cmath>
#include <limits>
#include <map>

namespace JournalLogic {

namespace {

constexpr double LEAST_LIGHT = 0.0001, LEAST_HOST = 0.01;

// A world that was struck and born anew is another one.
struct Derived {
    Text body;
    int64_t era = 0;
    List kinds;
};
std::map<Text, Derived> derived;                       // by the key of its place
const OnReset hook([] { derived.clear(); });


struct Site {
    Place at;
    Star star;
    Body body, host;
    Text star_id;
};

bool listed(const Record& rule, const char* name, const Text& id) { return !rule.has(name) || rule.list(name).has(id); }

bool within(const Record& rule, const char* least, const char* most, double value) {
    constexpr double ANY = std::numeric_limits<double>::max();
    return value >= rule.real(least, -ANY) && value <= rule.real(most, ANY);
}

bool is_among_them(const Record& rule, const Site& site) {
    return site.body.is_moon() == (rule.text("host", "body") == "moon") && listed(rule, "ids", site.body.id()) &&
           listed(rule, "moon_types", site.body.text("moon_type")) && listed(rule, "parent_ids", site.host.id()) &&
           listed(rule, "stars", site.star_id);
}

bool lies_within(const Record& rule, const Site& site) {
    const double orbit = site.body.orbit_au(), light = std::max(site.star.light(1), LEAST_LIGHT);
    return within(rule, "x_min", "x_max", orbit / std::sqrt(light)) && within(rule, "a_min", "a_max", orbit) &&
           within(rule, "moon_a_min", "moon_a_max", site.body.moon_orbit());
}

bool is_of_size(const Record& rule, const Site& site) {
    const double size = site.body.radius();
    if (!within(rule, "r_min", "r_max", size)) return false;
    if (!rule.has("ratio_min")) return true;
    return !site.host.empty() && size / std::max(site.host.radius(), LEAST_HOST) >= rule.real("ratio_min");
}

bool is_as_warm(const Record& rule, const Site& site) {
    if (!rule.has("t_min") && !rule.has("t_max")) return true;
    return within(rule, "t_min", "t_max", OrbitalSurvey::temperature_k(site.at));
}

bool matches(const KindDef& kind, const Site& site) {
    const Record rule = kind.rule();
    if (!is_among_them(rule, site) || !lies_within(rule, site) || !is_of_size(rule, site) || !is_as_warm(rule, site)) return false;
    return !rule.has("p") || JournalSlots::random(fmt("rule:%s:%s", site.at.key(), kind.id())).chance(rule.real("p"));
}

}


List derived_kinds(Place at) {
    const StarSystem system = JournalSlots::saved(at.system);
    const Body body = system.bodies().at(at.body);
    if (body.empty()) return {};

    Derived& known = derived[at.key()];
    const int64_t era = PlanetRenewLogic::era(body);
    if (known.body == body.id() && known.era == era) return known.kinds;

    const Site site = {at, system.star(), body, system.bodies().at(body.parent()), GalaxyGen::ensure().at(at.system).star_id()};
    known = {body.id(), era, {}};
    for (KindDef kind : catalogue()().list("kinds"))
        if (!kind.rule().missing() && matches(kind, site)) known.kinds.append(kind.id());
    return known.kinds;
}

List body_kinds(Place at) {
    const Body body = JournalSlots::saved(at.system).bodies().at(at.body);
    if (body.empty()) return {};

    List kinds;
    if (int64_t size = SystemGen::moon_class(body)) kinds.append(fmt("moon_m%d", size));
    else if (JournalSlots::is_own_kind(body.id())) kinds.append(body.id());
    for (Text kind : derived_kinds(at)) kinds.append(kind);
    return kinds;
}

}
