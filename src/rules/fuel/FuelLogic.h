// Fuel: kinds, stock and burning, what it changes in prices, and how it pays for flights. Owner of the section `fuel`.
#pragma once
#include "base/catalogue.h"

namespace FuelLogic {

constexpr const char* AUTO = "auto";
extern const List PAY_MODES;                           // "auto", "vantorium", "classic"

// The document and the kinds of fuel.
Catalogue& catalogue();                                // data/fuel.json
Record doc();
Record section_cfg(Key name);
void set_override(int64_t value);                      // -1 none, 0 off, 1 on
bool enabled();
List fuel_ids();
Record def(const Text& id);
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
Text colony_consumer(const Text& key);
double colony_base_units(int64_t cc_level);
Text selection(const Text& consumer);
bool set_selection(const Text& consumer, const Text& fuel);
Text resolve(const Text& consumer);
bool in_grace();
struct Supply { double power = 1; bool starved = false; };
Supply preview(const Text& consumer);
void consume(const Text& consumer, double minutes, double units = 1, double ended_ago = 0);    // minutes
double wear(const Text& consumer);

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
Record travel_cfg();
Record flights_cfg();
Text pay_mode();
bool set_pay_mode(const Text& mode);
struct Trip { double time_mult = 1; bool starved = false, paid = false; };
Trip trip_preview(const Text& consumer, double base_units);
Trip trip_pay(const Text& consumer, double base_units);
double expedition_units(double seconds);

}
