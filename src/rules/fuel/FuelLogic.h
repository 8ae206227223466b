// Fuel: kinds, stock and burning, what it changes in prices, and how it pays for flights. Owner of the section `fuel`.
#pragma once
#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/typed_record.h"
#include "rules/core/places.h"

namespace FuelLogic {

constexpr const char* AUTO = "auto";
extern const List PAY_MODES;                           // "auto", "vantorium", "classic"

struct Fuel : TypedRecord {
    using TypedRecord::TypedRecord;

    Text res() const { return text("res"); }           // the resource that holds it
    bool known() const { return flag("known"); }       // from the start
    bool automatic() const { return flag("auto"); }    // burnt where no other one was chosen
    double power() const { return real("power", 1); }  // of what burns it
    double burn_per_min() const { return real("burn_per_min"); }
    double wear() const { return real("wear"); }       // by unit
    double decay_per_day() const { return clamp(real("decay_per_day"), 0.0, 1.0); }        // as a share of the stock
};

// The document and the kinds of fuel.
Catalogue& catalogue();                                // data/fuel.json
Record doc();
Record section_cfg(Key name);
void set_override(int64_t value);                      // -1 none, 0 off, 1 on
bool enabled();
List fuel_ids();
Fuel def(const Text& id);                              // missing when unknown
Text res_of(const Text& id);                           // the resource that holds it
bool is_reactor(const Text& building);
double eco_share();

// Discovery and stock.
Record section();
bool is_known(const Text& id);
List known_ids();
bool discover(const Text& id);
bool visible_resource(const Text& resource);
double stock(const Text& id);
void start_clock();                                    // at the first use or question: the grace period, and decay

// Burning. Consumers are "fleet", "vessa" and each colony.
Text colony_consumer(Place at);
double colony_base_units(int64_t cc_level);
Text selection(const Text& consumer);
bool set_selection(const Text& consumer, const Text& fuel);
Text resolve(const Text& consumer);
bool in_grace();
struct Supply { double power = 1; bool starved = false; };
Supply preview(const Text& consumer);
void consume(const Text& consumer, double minutes, double units = 1);

// Prices: part of the ancient knowledge is paid in fuel.
Record overlay_quanta(const Record& cost, const Text& fuel);
Record research_price(const Text& node, const Text& branch, const Record& cost);
Text devourer_fuel(int64_t tier);
Record vessa_price(const Record& cost);
Record building_price(int64_t step, const Record& cost);
Record ship_price(const Text& ship, const Record& cost);
Record synth_def();
double expedition_quanta(int64_t n, int64_t band);

// Vantorium.
Record vantorium_cfg();
bool discover_with_log();
double grant_vantorium(double amount);
double on_arrival(int64_t system);
double trophy(Key chance_key, Key amount_key, double roll, double roll2);
double dock_vantorium_per_min(int64_t system, int64_t level, double eff_ratio);

// Flights.
struct Travel : TypedRecord {                          // paid in vantorium
    using TypedRecord::TypedRecord;

    double intra_per_ly() const { return real("intra_per_ly", 0.15); }
    double intra_min() const { return real("intra_min", 0.5); }
    double intra_time_mult() const { return clamp(real("intra_time_mult", 1), 0.1, 1.0); }
    double galaxy(const Text& id) const { return record("galaxy").real(id); }              // the way there
};
Travel travel_cfg();

struct Flights : TypedRecord {                         // on other fuel
    using TypedRecord::TypedRecord;

    double vessa_per_ly() const { return real("vessa_per_ly"); }
    double vessa_galaxy() const { return real("vessa_galaxy"); }
    double expedition_per_hour() const { return real("expedition_per_hour"); }
    double speed(const Text& fuel) const { return record("speed").real(fuel, 1); }         // share of the usual time
    double cost_mult(const Text& fuel) const { return record("cost_mult").real(fuel, 1); }
};
Flights flights_cfg();

Text pay_mode();
bool set_pay_mode(const Text& mode);
struct Trip {
    double time_mult = 1;
    bool starved = false, paid = false;
    Record fuel = {};                                  // that it takes
};
Trip trip_preview(const Text& consumer, double base_units);
Trip trip_pay(const Text& consumer, double base_units);
double expedition_units(double seconds);

}
