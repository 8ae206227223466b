// Where the Vessa is within her system: the flight to a body, the deployment there, and the orbit that follows.
// Owner of `orbit` in the section `ship`.
#pragma once
#include "base/terms.h"
#include "rules/core/Clock.h"
#include "rules/core/places.h"

namespace VessaOrbit {

constexpr const char *KIND = "vessa_orbit", *DEPLOY_KIND = "vessa_deploy", *MISSION_FLAG = "vessa_orbit";
constexpr double DEPLOY_CONFIRM_SECONDS = 86400;       // screens ask before an order that takes this long
constexpr double BASE_SECONDS = 60, PER_ORBIT = 30, EDGE_PER_ORBIT = 10, DRIVE_CUT = 0.1, MIN_SECONDS = 30;

enum class Phase : uint8_t { Rest, Flight, Deploy };

// Where she is and what she is about. Of bodies, -1 is the edge of the system.
struct Orbit {
    int64_t system = -1, body = -1, from = -1, target = -1;
    int64_t task = 0, number = 0;                      // number: of her deployments, the one under way
    Phase phase = Phase::Rest;

    bool flies_to(Place at) const { return task > 0 && at.system == system && at.body == target; }
};

Orbit now();
Record state();                                        // as saved, settled on every access
int64_t body_in(int64_t system);                       // the body she orbits there, -1 for none
bool is_orbiting(Place at);                            // she or a sister orbits the body or its host
bool is_moving();
bool is_deploying();
bool is_deploying_at(Place at);

int64_t deploys_done();
int64_t next_deploy_number(Place at = {});
double deploy_seconds(int64_t n);
double familiar_seconds();
bool is_familiar(Place at);
double next_deploy_seconds(Place at = {});

double progress();                                     // of what she is about
double remaining_seconds();

int64_t orbit_rank(Place at);                          // planets before this one; -1 for no body
int64_t edge_steps(Place at);
int64_t orbit_steps(Place at, int64_t from);           // on the way there from another body; from the edge for -1
double move_seconds(Place at);
double seconds_to_moor(Place at);                      // there, once she is in the system; what she is about ends first

Text check_move(Place at);
Text check_leap(Place at);                             // the same if she drops what she is about
Clock::Task start_move(Place at);
void reconcile();
void set_end(int64_t task, double ends_at);            // of what she is about, if this is her task
void place(Place at);                                  // at once, for developer set-ups

}

template <> inline constexpr std::array WORDS<VessaOrbit::Phase>{"", "flight", "deploy"};
