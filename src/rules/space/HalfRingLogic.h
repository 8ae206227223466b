// The half ring around a star, built segment by segment: energy, plasma and tritium as the star allows.
// Its records are the map `ring` of the section `space`.
#pragma once
#include "base/typed_record.h"
#include "rules/core/Clock.h"
#include "rules/economy/EnergyLogic.h"

namespace HalfRingLogic {

inline constexpr const char* ID = "star_halfring";
inline constexpr int64_t MAX_LEVEL = 5;
inline constexpr double ROTATION = 21600;              // seconds of one turn

// What the catalogue says of it.
struct Plan : TypedRecord {
    using TypedRecord::TypedRecord;

    Text tech() const { return text("tech", "spc_halfring"); }
    int64_t min_cc() const { return whole("min_cc", 4); }                   // levels of a command centre and of a yard in the system
    int64_t min_yard() const { return whole("min_yard", 2); }
};

Plan cfg();
Record ring(int64_t system);
int64_t level(int64_t system);                         // finished segments
int64_t building_segment(int64_t system);
int64_t max_level();
Record cost_at(int64_t lvl, int64_t system = -1);      // without a system nothing makes it cheaper or quicker
double build_seconds(int64_t lvl, int64_t system = -1);

Text check_build(int64_t system);
Clock::Task start_build(int64_t system);
Clock::Task active_task(int64_t system);

// `what` is energy, plasma or tritium.
double base_output(int64_t lvl, const char* what);     // per minute, before the star has its say
bool is_sweeping(int64_t system);
double star_mult(int64_t system, const char* what);
double output(int64_t system, const char* what);       // per minute, now
inline double energy_per_min(int64_t system) { return output(system, "energy"); }
Record income_per_min();                               // plasma and tritium of all rings
EnergyLogic::Figures energy_provider();
int64_t advance(int64_t system);                       // settled minutes
void advance_all();

double angle(int64_t system, double t);

}
