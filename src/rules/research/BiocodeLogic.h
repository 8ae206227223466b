// The biocode track: one stage after the other, each adding to all colonies. Owner of the section `biocode`.
#pragma once
#include "base/catalogue.h"

namespace BiocodeLogic {

Catalogue& track();                                    // data/biocode.json
List stages();
List chapters();
Record stage(const Text& id);
List stages_of(const Text& chapter);

Record state();
bool is_done(const Text& id);
int64_t level();                                       // finished stages
Record next_stage();
bool is_complete();
Record running_task();
Record running_stage();
double progress();
double remaining_seconds();

List missing_requires(const Record& stage);            // {dir, need, have}
List missing_materials(const Record& stage);           // {id, need, have}
double science_cost(const Record& stage);
double duration(const Record& stage);

Text check_start();
Record start();

double bonus(Key name);
bool has(Key flag);

}
