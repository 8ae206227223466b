// Fuel: kinds, stock and burning, what it changes in prices, and how it pays for flights. Owner of the section `fuel`.
#pragma once
#include "base/catalogue.h"
#include "base/terms.h"

#include <vector>

namespace FuelLogic {

constexpr const char* AUTO = "auto";
extern const List PAY_MODES;                           // "auto", "vantorium", "classic"

struct Fuel {
    Text id, resource;                                 // that holds it
    bool known = false, automatic = false;             // from the start; burnt where no other one was chosen
    double power = 1, burn = 0;                        // of what burns it; units a minute
    double wear = 0, decay = 0;                        // by unit; a day, as a share of the stock
    double flight_time = 1, flight_cost = 1;           // as shares
    double per_knowledge = 0;                          // of each ancient knowledge that it replaces in prices

    bool empty() const { return id.empty(); }
};

Catalogue& catalogue();                                // data/fuel.json
const std::vector<Fuel>& all();
const Fuel& def(const Text& id);                       // empty when unknown
void set_override(int64_t value);                      // -1 none, 0 off, 1 on
bool enabled();

// Discovery and stock.
Record section();
bool is_known(const Text& id);
List known_ids();
bool discover(const Text& id);
bool visible_resource(const Text& resource);
double stock(const Text& id);
void start_clock();                                    // at the first use or question: the grace period, and decay
bool in_grace();

// Burning. Consumers are "fleet", "vessa" and each colony.
Text colony_consumer(const Text& key);
double colony_base_units(int64_t cc_level);
Text selection(const Text& consumer);
bool set_selection(const Text& consumer, const Text& fuel);
Text resolve(const Text& consumer);
double eco_share();                                    // of its power that is left without fuel
struct Supply { double power = 1; bool starved = false; };
Supply preview(const Text& consumer);
void consume(const Text& consumer, double minutes, double units = 1, double ended_ago = 0);    // minutes

// Prices: part of the ancient knowledge is paid in fuel.
Record overlay_quanta(const Record& cost, const Text& fuel);
Record research_price(const Text& node, const Text& branch, const Record& cost);
Text devourer_fuel(int64_t tier);
Record vessa_price(const Record& cost);
Record building_price(int64_t step, const Record& cost);
Record ship_price(const Text& ship, const Record& cost);
double expedition_quanta(int64_t n, int64_t band);

// Vantorium.
enum class Finder : uint8_t { Expeditions, Pirates };
bool discover_with_log();
double grant_vantorium(double amount);
double on_arrival(int64_t system);
double trophy(Finder finder, double roll, double roll2);
double dock_vantorium_per_min(int64_t system, int64_t level, double eff_ratio);

// Flights.
Text pay_mode();
bool set_pay_mode(const Text& mode);
struct Trip { double time_mult = 1; bool starved = false, paid = false; };
Trip trip_preview(const Text& consumer, double base_units);
Trip trip_pay(const Text& consumer, double base_units);
double expedition_units(double seconds);
double vessa_units(double ly, bool intergalactic);
double vantorium_for(double ly);                       // that takes her there instead
double vantorium_to(const Text& galaxy);
double vantorium_time();                               // of such a flight, as a share

}

template <> inline constexpr std::array WORDS<FuelLogic::Finder>{"expeditions", "pirates"};
