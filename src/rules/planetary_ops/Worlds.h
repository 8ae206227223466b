// The worlds where a landing is worth while: who lives there, who governs, what a first victory pays, and what the
// campaign has won so far. Owner of the section `surface_campaign`.
#pragma once
#include "rules/planetary_ops/Landing.h"

namespace Worlds {

using Landing::Dossier;
using Landing::Report;

constexpr const char* SECTION = "surface_campaign";
constexpr int VESSA_RESERVE_LIMIT = 6;                 // D₂ that one first victory sends to the Vessa at most
constexpr int CAMPAIGN_WINS = 6, MOST_RANKS = 3;

Dossier describe(Place at);                            // empty when the body offers no operation
Dossier visible_planet(Place at);                      // the same, when the system map may mark the body
int64_t available_planet(int64_t system);              // the body to offer first; -1 when there is none

bool research(Landing::Branch branch);                 // buys its next rank with intel
Report finish(Place at, Report report);                // settles a sortie that ended; as it was when the world is lost
Report collect_d2(Place at);                           // what had no room before; the report of that world, brought up to date

// The campaign as a whole.
Record section();                                      // made on first use
int chapter();                                         // 0 to 5
bool is_completed();
std::optional<Report> last_report(const Record& history);      // kept with a world
std::pair<Text, std::optional<Report>> latest_report();        // and its world, "system:body"

}
