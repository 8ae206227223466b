// Which kinds of the catalogue a body shows.
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/journal/JournalSlots.h"
#include "rules/system/OrbitalSurvey.h"
#include "rules/system/PlanetRenewLogic.h"

#include <cmath>
#include <limits>
#include <map>

using JournalSlots::Source;

namespace JournalLogic {

namespace {

constexpr double LEAST_LIGHT = 0.0001, LEAST_HOST = 0.01;

// A world that was struck and born anew is another one.
struct Derived {
    Text body;
    int64_t era = 0;
    List kinds;
};
std::map<std::pair<int64_t, int64_t>, Derived> derived;
const OnReset hook([] { derived.clear(); });


struct Site {
    int64_t system, index;
    Record star, body, host;
    Text star_id;
};

bool listed(const Record& rule, const char* name, const Text& id) { return !rule.has(name) || rule.list(name).has(id); }

bool within(const Record& rule, const char* least, const char* most, double value) {
    constexpr double ANY = std::numeric_limits<double>::max();
    return value >= rule.real(least, -ANY) && value <= rule.real(most, ANY);
}

bool is_among_them(const Record& rule, const Site& site) {
    bool is_moon = site.body.text("kind") == "moon";
    return is_moon == (rule.text("host", "body") == "moon") && listed(rule, "ids", site.body.text("id")) &&
           listed(rule, "moon_types", site.body.text("moon_type")) && listed(rule, "parent_ids", site.host.text("id")) &&
           listed(rule, "stars", site.star_id);
}

bool lies_within(const Record& rule, const Site& site) {
    double orbit = site.body.real("orbit_au", 1);
    double light = std::max(site.star.real("lum", 1), LEAST_LIGHT);
    return within(rule, "x_min", "x_max", orbit / std::sqrt(light)) && within(rule, "a_min", "a_max", orbit) &&
           within(rule, "moon_a_min", "moon_a_max", site.body.real("moon_a"));
}

bool is_of_size(const Record& rule, const Site& site) {
    double size = site.body.real("radius_rel", 1);
    if (!within(rule, "r_min", "r_max", size)) return false;
    if (!rule.has("ratio_min")) return true;
    return !site.host.empty() && size / std::max(site.host.real("radius_rel", 1), LEAST_HOST) >= rule.real("ratio_min");
}

bool is_as_warm(const Record& rule, const Site& site) {
    if (!rule.has("t_min") && !rule.has("t_max")) return true;
    return within(rule, "t_min", "t_max", OrbitalSurvey::temperature_k({site.system, site.index}));
}

bool matches(const Record& kind, const Site& site) {
    Record rule = kind.record("rule");
    if (!is_among_them(rule, site) || !lies_within(rule, site) || !is_of_size(rule, site) || !is_as_warm(rule, site)) return false;
    if (!rule.has("p")) return true;
    return JournalSlots::random(fmt("rule:%d:%d:%s", site.system, site.index, kind.text("id"))).chance(rule.real("p"));
}

Record saved(int64_t system) { return Sim::state().record("systems").record(text::number(double(system))); }

}


List derived_kinds(int64_t system, int64_t index) {
    Record contents = saved(system);
    List bodies = contents.list("bodies");
    Record body = bodies.at(index);
    if (body.empty()) return {};

    Derived& known = derived[{system, index}];
    if (known.body == body.text("id") && known.era == PlanetRenewLogic::era(body)) return known.kinds;

    Record host = body.text("kind") == "moon" ? bodies.at(body.whole("parent", -1)).record() : Record();
    Site site{system, index, contents.record("star"), body, host, GalaxyGen::ensure().at(system).text("star_id")};
    known = {body.text("id"), PlanetRenewLogic::era(body), {}};
    for (Record kind : catalogue().get().list("kinds"))
        if (kind.has("rule") && matches(kind, site)) known.kinds.append(kind.text("id"));
    return known.kinds;
}

List body_kinds(int64_t system, int64_t index) {
    Record body = saved(system).list("bodies").at(index);
    if (body.empty()) return {};

    List kinds;
    if (int64_t size = SystemGen::moon_class(body)) kinds.append(fmt("moon_m%d", size));
    else if (const Source source = JournalSlots::source_of(body.text("id")); source == Source::Body || source == Source::Comet)
        kinds.append(body.text("id"));
    for (Text kind : derived_kinds(system, index)) kinds.append(kind);
    return kinds;
}

}
