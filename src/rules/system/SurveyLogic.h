// Deep surveys find how rich a planet is, bio surveys study its life level by level.
// Owner of the section `surveys` and of the counter `bio_points`.
#pragma once
#include "rules/core/places.h"

namespace SurveyLogic {

constexpr const char* DEEP_KIND = "survey_deep";
constexpr const char* BIO_KIND = "survey_bio";

Record section();                                      // body key -> entry
Record get_entry(const Text& key);
Record active_task(const Text& key, const Text& kind);
double time_factor(const Text& kind);                  // of every survey and scout flight

// What is known of a body.
bool is_deep_done(Place at);
int64_t bio_level(Place at);
bool has_flag(Place at, const Text& flag);
double richness(Place at);                             // 1 until the deep survey is done
double richness_roll(Place at);                        // what it will turn out to be
bool natives_revealed(Place at);
bool has_life(Place at);

double bio_points();
double bio_science_bonus();                            // on the science of every colony

Record deep_cost(Place at);
double deep_seconds(Place at);
double deep_reward();
Text check_deep(Place at);
Record start_deep(Place at);                           // the started task; empty when refused

int64_t max_bio_level();
Record bio_cost(Place at);
double bio_seconds(Place at);
Record bio_reward(Place at);                           // science and bio_points of the next level
Text check_bio(Place at);
Record start_bio(Place at);

}
