// Deep surveys find how rich a planet is, bio surveys study its life level by level.
// Owner of the section `surveys` and of the counter `bio_points`.
#pragma once
#include "base/typed_record.h"
#include "rules/core/Clock.h"
#include "rules/core/places.h"

namespace SurveyLogic {

constexpr const char* DEEP_KIND = "survey_deep";
constexpr const char* BIO_KIND = "survey_bio";

// What is known of a body, as saved.
struct Survey : TypedRecord {
    using TypedRecord::TypedRecord;

    bool deep() const { return flag("deep"); }
    int64_t bio_level() const { return whole("bio_level"); }
};
Record section();                                      // by body key
Survey get_entry(Place at);
Clock::Task active_task(Place at, const Text& kind);
double time_factor(const Text& kind);                  // of every survey and scout flight

bool is_deep_done(Place at);
int64_t bio_level(Place at);
double richness(Place at);                             // 1 until the deep survey is done
double richness_roll(Place at);                        // what it will turn out to be
bool natives_revealed(Place at);
bool has_life(Place at);

double bio_points();
double bio_science_bonus();                            // on the science of every colony
double science_of_complete();                          // what each world adds to it that is studied to the end

Record deep_cost(Place at);
double deep_seconds(Place at);
double deep_reward();
Text check_deep(Place at);
Clock::Task start_deep(Place at);                      // the started task; empty when refused

int64_t max_bio_level();
Record bio_cost(Place at);
double bio_seconds(Place at);
struct Findings { double science = 0, points = 0; };   // points: of biology
Findings bio_reward(Place at);                         // of the next level
Text check_bio(Place at);
Clock::Task start_bio(Place at);

}
