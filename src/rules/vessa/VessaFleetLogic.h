// The Vessa and her sister motherships: their types, levels and stations, and the bonuses of the systems they hold.
// Owner of the entry `fleet` of the section `vessa`.
#pragma once
#include "base/catalogue.h"

namespace VessaFleetLogic {

constexpr const char* MAIN_ID = "k1";
constexpr const char* GATE_NODE = "eng_heavyyards";
constexpr const char *BUILD_KIND = "vessa_construct", *LEVEL_KIND = "vessa_level";
constexpr double MIN_SPEED = 0.7;
constexpr double TRANSIT_SAME = 120, TRANSIT_FAR = 600;

// --- the catalogue of types

Catalogue& catalogue();                                // tests replace it
List types();
List type_ids();
Record type_def(const Text& id);
double familiar_seconds();
double passive_cap();
Record pl_types();
Text sys_type(int64_t system);

// --- the motherships

Record fleet();
List vessas();                                         // the main one first
Record vessa(const Text& id);
Record main();
int64_t count();
int64_t count_type(const Text& type);                  // without those under construction
int64_t count_type_all(const Text& type);
int64_t current_system();
Record task_by_id(int64_t id);                         // the running task; empty when gone
int64_t level_of(const Text& id);
Text name_of(const Record& vessa);                      // her type, numbered where there are several

// --- who holds which system

int64_t home_system(const Record& vessa);              // -1 when she holds none
Record vessa_for_system(int64_t system);
bool system_taken(int64_t system, const Text& except_id = {});
bool main_controls(int64_t system);

// --- bonuses

double level_mult(const Record& vessa);
Record star_bonus(const Text& type, const Text& sys);
Record planet_bonus(const Text& type, const Text& pl);
Record type_passive(const Text& type, const Text& pl);
double global_bonus(const Text& key);

// --- construction and levels

Record build_cost(const Text& type);
double build_seconds(const Text& type);
List needs(const Text& type);                          // research still missing
Record lacking(const Record& cost);
Text check_construct(const Text& type);
Record construct(const Text& type);

Record level_cost(const Text& id);
double level_seconds(const Text& id);
Record level_needs(const Text& id);
Text check_level(const Text& id);
Record start_level(const Text& id);

// --- sending sisters to other systems

Text familiar_key(int64_t system, int64_t body);
bool is_familiar(const Text& id, int64_t system, int64_t body);
double deploy_base_seconds(int64_t n);
double deploy_seconds(const Text& id, int64_t system, int64_t body);
Text check_deploy(const Text& id, int64_t system, int64_t body);
Record start_deploy(const Text& id, int64_t system, int64_t body);
bool orbiting(int64_t system, int64_t index);          // a sister orbits this body or its host

}
