// Where the Vessa is within her system: the flight to a body, the deployment there, and the orbit that follows.
// Owner of `orbit` in the section `ship`.
#pragma once
#include "base/values.h"

namespace VessaOrbit {

constexpr const char *KIND = "vessa_orbit", *DEPLOY_KIND = "vessa_deploy", *MISSION_FLAG = "vessa_orbit";
constexpr double DEPLOY_CONFIRM_SECONDS = 86400;       // screens ask before an order that takes this long
constexpr double BASE_SECONDS = 60, PER_ORBIT = 30, EDGE_PER_ORBIT = 10, DRIVE_CUT = 0.1, MIN_SECONDS = 30;

Record state();                                        // settled on every access
int64_t body_in(int64_t system);                       // the body she orbits there, -1 for none
bool is_orbiting(int64_t system, int64_t index);       // she or a sister orbits the body or its host
bool is_moving();
Text phase();                                          // "flight", "deploy" or empty
bool is_deploying();
bool is_deploying_at(int64_t system, int64_t index);

int64_t deploys_done();
int64_t next_deploy_number(int64_t system = -1, int64_t index = -1);
double deploy_seconds(int64_t n);
double familiar_seconds();
bool is_familiar(int64_t system, int64_t index);
double next_deploy_seconds(int64_t system = -1, int64_t index = -1);

Record deploy_task();
int64_t target();
double progress();
double remaining_seconds();

int64_t orbit_rank(int64_t system, int64_t index);     // planets before this one; -1 for no body
int64_t edge_steps(int64_t system, int64_t index);
double move_seconds(int64_t system, int64_t index);

Text check_move(int64_t system, int64_t index);
Text check_leap(int64_t system, int64_t index);        // the same if she drops what she is about
Record start_move(int64_t system, int64_t index);
void reconcile();
void place(int64_t system, int64_t index);             // at once, for developer set-ups

}
