// Chance events after trips and scans: which one comes up, what the player can answer, and what comes of it.
// Owner of the section `events` and of the game's `flags`. Whoever calls lends the generator, so that a saved game
// draws the same again.
#pragma once
#include "base/catalogue.h"
#include "base/colour.h"
#include "base/random.h"

#include <optional>

namespace EventLogic {

constexpr double REPEAT_COOLDOWN = 1200;   // seconds of game time until the same event may come again
constexpr double CHANCE_TRAVEL = 0.35, CHANCE_SCAN = 0.25;
constexpr double DEEP_SPACE_LY = 5;        // from here on a trip leads through deep space

// Catalogue.
Catalogue& catalogue();                    // data/events.json; tests replace it
List all_events();
Record get_event(const Text& id);
Record get_choice(const Record& event, const Text& choice);

// State.
Record section();                          // {seen, queue, rolls}
Record flags();
bool has_flag(const Text& flag);
void mark_seen(const Text& id);
bool was_seen_recently(const Text& id);
List pending();                            // events that wait for an answer, the next one first
Text next_pending();                       // stays there until it is answered or passed over
void enqueue(const Text& id);
void pass_over(const Text& id);

// Rolling.
Record context_for_task(const Record& task);           // empty when nothing can come of this task
List candidates(const Record& context);
Text roll(const Record& context, Random& rng);
Text pick(const List& events, Random& rng);            // by weight

// Choices.
Record missing_requirement(const Record& choice);      // {type, direction, level} or {type, resource, amount}
bool can_choose(const Record& choice);
Text requirement_label(const Record& missing);

struct Outcome {
    Text text_key;
    Record deltas;                         // what changed, signed, in the order it happened
    Text flag, follow_up;
    int64_t wormhole = -1;
};
std::optional<Outcome> resolve(const Text& event, const Text& choice, Random& rng);    // nothing: nothing was done

// For the dialog.
struct Remark {
    Record crew;
    Text key;                              // "" when nobody says anything
};
Text emoji_for(const Record& event);
Colour accent_for(const Record& event);
Remark pick_crew(const Record& event, Random& rng);

}
