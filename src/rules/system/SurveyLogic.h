// Deep surveys find how rich a planet is, bio surveys study its life level by level.
// Owner of the section `surveys` and of the counter `bio_points`.
#pragma once
#include "base/values.h"

namespace SurveyLogic {

constexpr const char* DEEP_KIND = "survey_deep";
constexpr const char* BIO_KIND = "survey_bio";

Record section();                                      // body key -> entry
Record get_entry(const Text& key);
Record active_task(const Text& key, const Text& kind);
double time_factor(const Text& kind);                  // of every survey and scout flight

// What is known of a body.
bool is_deep_done(int64_t system, int64_t body);
int64_t bio_level(int64_t system, int64_t body);
bool has_flag(int64_t system, int64_t body, const Text& flag);
double richness(int64_t system, int64_t body);         // 1 until the deep survey is done
double richness_roll(int64_t system, int64_t body);    // what it will turn out to be
bool natives_revealed(int64_t system, int64_t body);
bool has_life(int64_t system, int64_t body);

double bio_points();
double bio_science_bonus();                            // on the science of every colony

Record deep_cost(int64_t system, int64_t body);
double deep_seconds(int64_t system, int64_t body);
double deep_reward();
Text check_deep(int64_t system, int64_t body);
Record start_deep(int64_t system, int64_t body);       // the started task; empty when refused

int64_t max_bio_level();
Record bio_cost(int64_t system, int64_t body);
double bio_seconds(int64_t system, int64_t body);
Record bio_reward(int64_t system, int64_t body);       // science and bio_points of the next level
Text check_bio(int64_t system, int64_t body);
Record start_bio(int64_t system, int64_t body);

}
