/*
 * Answers fuel questions as though fuel made no difference: factors are 1, amounts and times are
 * 0, and the price functions that are handed a cost return it unchanged. The setters drop their
 * arguments, so the getters beside them give the same answer before and after a call. Apart from
 * that there is the list of pay modes and one shared catalogue, built when it is first asked for.
 */
#include "rules/fuel/FuelLogic.h"

namespace FuelLogic {

// Filled during static initialisation, whose order across source files is not fixed, so another
// file's static initialiser must not read it.
const List PAY_MODES = List::of("auto", "vantorium", "classic");

Catalogue& catalogue() {
    // A function-local static is built on the first call and lives until the program exits, so the
    // returned reference stays valid and all callers share one Catalogue.
    static Catalogue file("data/fuel.json");
    return file;
}

Record section_cfg(Key) { return {}; }
void set_override(int64_t) {}
bool enabled() { return false; }
List fuel_ids() { return {}; }
Record def(const Text&) { return {}; }
Text res_of(const Text&) { return {}; }
double power_of(const Text&) { return 1; }
Text fuel_of_res(const Text&) { return {}; }
bool is_reactor(const Text&) { return false; }
double eco_share() { return 1; }
double grace_seconds() { return 0; }
Record section() { return {}; }
bool is_known(const Text&) { return false; }
List known_ids() { return {}; }
bool discover(const Text&) { return false; }
// True for any text, although is_known() is false for the same text: nothing is hidden for being
// unknown.
bool visible_resource(const Text&) { return true; }
double stock(const Text&) { return 0; }
Text colony_consumer(const Text&) { return {}; }
double colony_base_units(int64_t) { return 0; }
Text selection(const Text&) { return AUTO; }
bool set_selection(const Text&, const Text&) { return false; }
Text resolve(const Text&) { return {}; }
// A fixed true, not worked out from grace_seconds(), which is 0.
bool in_grace() { return true; }
// The key is written out so that a caller multiplying by "power" keeps its number: 250 * 1.0 is
// still 250.
Record preview(const Text&) { return Record{{"power", 1.0}}; }
// Gives the same record as preview() and takes nothing from any stock.
Record consume(const Text&, double, double) { return Record{{"power", 1.0}}; }
double wear(const Text&) { return 0; }
Text research_fuel(const Text&, const Text&) { return {}; }
Record overlay_quanta(const Record& cost, const Text&) { return cost; }
Record research_price(const Text&, const Text&, const Record& cost) { return cost; }
Text devourer_fuel(int64_t) { return {}; }
Record vessa_price(const Record& cost) { return cost; }
Record building_price(int64_t, const Record& cost) { return cost; }
Record ship_price(const Text&, const Record& cost) { return cost; }
Record synth_def() { return {}; }
double expedition_quanta(int64_t, int64_t) { return 0; }
Record vantorium_cfg() { return {}; }
bool is_vantor_system(int64_t) { return false; }
bool discover_with_log() { return false; }
double grant_vantorium(double) { return 0; }
double on_arrival(int64_t) { return 0; }
double trophy(Key, Key, double, double) { return 0; }
double dock_vantorium_per_min(int64_t, int64_t, double) { return 0; }
Record travel_cfg() { return {}; }
Record flights_cfg() { return {}; }
Text pay_mode() { return AUTO; }
bool set_pay_mode(const Text&) { return false; }
// A factor of 1.0 leaves a duration as it was, so 90 stays 90; trip_pay() answers alike.
Record trip_preview(const Text&, double) { return Record{{"time_mult", 1.0}}; }
Record trip_pay(const Text&, double) { return Record{{"time_mult", 1.0}}; }
double expedition_units(double) { return 0; }

}
