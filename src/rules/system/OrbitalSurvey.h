// The report that the mothership writes about a body it orbits: seven sections, each open up to a level.
// Owner of the section `orbital_surveys`. The report itself is built from the living game whenever it is shown.
#pragma once
#include "base/typed_record.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/places.h"

#include <vector>

namespace OrbitalSurvey {

constexpr const char* KIND = "survey_orbit";
constexpr int64_t MAX_LEVEL = 5;

const List& sections();   // "general" "physical" "atmosphere" "resources" "life" "hazards" "anomalies"

// What is known of a body, as saved.
struct Entry : TypedRecord {
    using TypedRecord::TypedRecord;

    int64_t level() const { return whole("level"); }
    Record levels() const { return record("levels"); } // by section
    Record before() const { return record("prev"); }   // the last survey
};
Record section();                                      // by body key
Entry get_entry(Place at);

int64_t current_level();                               // what research reaches today
int64_t section_level(const Text& section);
bool has_report(Place at);
int64_t report_level(Place at);
int64_t stored_level(Place at, const Text& section);
bool can_refine(Place at);

Record cost();
double seconds();
Text check(Place at);
Clock::Task start(Place at);                           // the started task; empty when refused
Clock::Task active_task(Place at);
double progress(Place at);
int64_t grant_capped(Place at, int64_t cap);           // what a scout brings home
void debug_complete(Place at);

// Physics of a body.
struct Atmosphere { Text pressure; List gases; };
double radius_rel(Place at);                           // Earth is 1, as for mass and gravity
double mass(Place at);
double gravity(Place at);
double temperature_k(Place at);
double year_days(Place at);
double day_hours(Place at);
bool tidally_locked(Place at);
bool has_atmosphere(Place at);
Atmosphere atmosphere(Place at);

// The report in the language of the player.
struct Row { Text id, label, value; int64_t need = 1; bool open = false, is_new = false; };
struct Section { Text id; int64_t level = 0; std::vector<Row> rows; };
std::vector<Section> report(Place at, const Record& levels = {});         // as saved, or as it would read with these levels

// What can be dug for, with what lies below the surface if that is known.
struct Seam {
    ColonyLogic::Deposit ground;
    bool material = false;
    double rich = 0;                                   // compared with what a world of its size usually holds; 9 when endless
};
List groups(Place at, bool with_hidden = false);
std::vector<Seam> deposits(Place at, bool with_hidden = false);

}
