// The worlds where a landing is worth while: who lives there, who governs, what a first victory pays, and what the
// campaign has won so far. Owner of the section `surface_campaign`.
#pragma once
#include "base/values.h"

namespace Worlds {

constexpr const char* SECTION = "surface_campaign";
constexpr double VESSA_RESERVE_LIMIT = 6;              // D₂ that one first victory sends to the Vessa at most
constexpr int64_t CAMPAIGN_WINS = 6, MOST_RANKS = 3;

int64_t biome_of(const Text& body_id);                 // 0 to 6
Record describe(int64_t system, int64_t body);         // the dossier; empty when the body offers no operation
Record visible_planet(int64_t system, int64_t body);   // the dossier, when the system map may mark the body
int64_t available_planet(int64_t system);              // the body to offer first; -1 when there is none

bool research(const Text& branch = "recon");           // buys its next rank with intel
Record finish(int64_t system, int64_t body, const Record& result);   // the report of a sortie that ended; empty when refused
Record collect_d2(int64_t system, int64_t body);       // what had no room before; the report of that world, brought up to date

// The campaign as a whole.
Record section();                                      // made on first use
int64_t chapter();                                     // 0 to 5
bool is_completed();

}
