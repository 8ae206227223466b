// The report that the mothership writes about a body it orbits: seven sections, each open up to a level.
// Owner of the section `orbital_surveys`. The report itself is built from the living game whenever it is shown.
#pragma once
#include "base/values.h"

#include <vector>

namespace OrbitalSurvey {

constexpr const char* KIND = "survey_orbit";
constexpr int64_t MAX_LEVEL = 5;

const List& sections();   // "general" "physical" "atmosphere" "resources" "life" "hazards" "anomalies"

Record section();                                      // body key -> entry
Record get_entry(const Text& key);

int64_t current_level();                               // what research reaches today
int64_t section_level(const Text& section);
bool has_report(int64_t system, int64_t body);
int64_t report_level(int64_t system, int64_t body);
int64_t stored_level(int64_t system, int64_t body, const Text& section);
bool can_refine(int64_t system, int64_t body);

Record cost(int64_t system = -1, int64_t body = -1);
double seconds(int64_t system = -1, int64_t body = -1);
Text check(int64_t system, int64_t body);
Record start(int64_t system, int64_t body);            // the started task; empty when refused
Record active_task(int64_t system, int64_t body);
double progress(int64_t system, int64_t body);
int64_t grant_capped(int64_t system, int64_t body, int64_t cap);   // what a scout brings home
void debug_complete(int64_t system, int64_t body);

// Physics of a body.
struct Atmosphere { Text pressure; List gases; };
double radius_rel(int64_t system, int64_t body);       // Earth is 1, as for mass and gravity
double mass(int64_t system, int64_t body);
double gravity(int64_t system, int64_t body);
double temperature_k(int64_t system, int64_t body);
double year_days(int64_t system, int64_t body);
double day_hours(int64_t system, int64_t body);
bool tidally_locked(int64_t system, int64_t body);
bool has_atmosphere(int64_t system, int64_t body);
Atmosphere atmosphere(int64_t system, int64_t body);

// The report in the language of the player.
struct Row { Text id, label, value; int64_t need = 1; bool open = false, is_new = false; };
struct Section { Text id; int64_t level = 0; std::vector<Row> rows; };
struct Deposit { Text res; bool mat = false; double total = 0, left = 0; bool infinite = false; double rich = 0; };

std::vector<Section> report(int64_t system, int64_t body, const Record& levels = {});
int64_t open_rows(const std::vector<Section>& report);
List groups(int64_t system, int64_t body, bool with_hidden = false);
std::vector<Deposit> deposits(int64_t system, int64_t body, bool with_hidden = false);

}
