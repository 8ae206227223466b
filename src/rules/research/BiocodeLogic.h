// The biocode track: one stage after the other, each adding to all colonies. Owner of the section `biocode`.
#pragma once
#include "base/catalogue.h"
#include "rules/core/Clock.h"

#include <vector>

namespace BiocodeLogic {

struct Stage {
    Text id, chapter;
    Record levels, materials, effects;                 // levels of research and materials that it asks for
    double science_cost = 0, seconds = 3600;

    bool empty() const { return id.empty(); }
};
struct Missing { Text id; int64_t need = 0; };           // a direction of research or a material

Catalogue& track();                                    // data/biocode.json
const std::vector<Stage>& stages();
List chapters();
const Stage& stage(const Text& id);                    // empty when unknown
std::vector<Stage> stages_of(const Text& chapter);

Record state();
bool is_done(const Text& id);
int64_t level();                                       // finished stages
const Stage& next_stage();                             // empty after the last
bool is_complete();
Clock::Task running_task();
const Stage& running_stage();
double progress();
double remaining_seconds();

std::vector<Missing> missing_requires(const Stage& stage);
std::vector<Missing> missing_materials(const Stage& stage);
double duration(const Stage& stage);

Text check_start();
Clock::Task start();

double bonus(Key name);
bool has(Key flag);

}
