// The doctrine that a captain follows, and the score and rank that his strength earns. Owner of the section `power`.
#pragma once
#include "base/terms.h"

#include <vector>

namespace PowerLogic {

enum class Doctrine : uint8_t { Economy, Balanced, Military };
enum Gain : uint8_t { Yield, Build, Defense, Attack };                 // build multiplies times, the others amounts
enum class Side : uint8_t { Tech, Economy, Military };
constexpr size_t SIDES = 3;

struct Rank { const char* id; double from; };
inline constexpr std::array RANKS = {
    Rank{"drifter", 0},     Rank{"settler", 150},  Rank{"pioneer", 400},  Rank{"colonist", 900},    Rank{"governor", 1800},
    Rank{"magnate", 3500},  Rank{"regent", 6500},  Rank{"archon", 12000}, Rank{"sovereign", 22000}, Rank{"ascendant", 40000},
};

constexpr double COOLDOWN = 6 * 3600;                  // between two doctrines
extern const Record SWITCH_COST;

Record section();
Doctrine doctrine();
double mult(Gain gain);
double mult_of(Doctrine doctrine, Gain gain);
double cooldown_left();
Text check_doctrine(Doctrine wanted);
bool set_doctrine(Doctrine wanted);

struct Factor {
    Side side;
    Text id;
    double value;

    friend bool operator==(const Factor&, const Factor&) = default;
};
using Factors = std::vector<Factor>;
Factors factors();
Factors top_factors(size_t n = 5);
double sum_of(const Factors& factors);
double sum_of(const Factors& factors, Side side);
double tech();
double economy();
double military();
double total();

int64_t rank_index(double value = -1);                 // a negative value means the present total
Text rank_id(double value = -1);
double rank_progress(double value = -1);

}

template <> inline constexpr std::array WORDS<PowerLogic::Doctrine>{"economy", "balanced", "military"};
template <> inline constexpr std::array WORDS<PowerLogic::Gain>{"yield", "build", "defense", "attack"};
template <> inline constexpr std::array WORDS<PowerLogic::Side>{"tech", "economy", "military"};
