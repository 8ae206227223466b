// The doctrine that a captain follows, and the score and rank that his strength earns. Owner of the section `power`.
#pragma once
#include "base/values.h"

namespace PowerLogic {

extern const List DOCTRINES;
extern const Record SWITCH_COST;
extern const List RANKS;                               // {id, from}, weakest first

Record section();
Text doctrine();
double mult(Key what);                                 // "yield", "build", "defense" or "attack"
double mult_of(const Text& doctrine, Key what);
double cooldown_left();
Text check_doctrine(const Text& id);
bool set_doctrine(const Text& id);

List factors();                                        // {kind, id, value}
double tech();
double economy();
double military();
double total();
List top_factors(int64_t n = 5);
int64_t rank_index(double value = -1);                 // a negative value means the present total
Text rank_id(double value = -1);
double rank_progress(double value = -1);
Record scores();

}
