// Chance events after trips and scans: which one comes up, what the player can answer, and what comes of it.
// Owner of the section `events` and of the game's `flags`. Whoever calls lends the generator, so that a saved game
// draws the same again.
#pragma once
#include "base/catalogue.h"
#include "base/colour.h"
#include "base/random.h"
#include "rules/core/Clock.h"

#include <optional>
#include <vector>

namespace EventLogic {

constexpr double REPEAT_COOLDOWN = 1200;   // seconds of game time until the same event may come again
constexpr double CHANCE_TRAVEL = 0.35, CHANCE_SCAN = 0.25;
constexpr double DEEP_SPACE_LY = 5;        // from here on a trip leads through deep space

// Catalogue.
struct Need {                              // of a choice: a level of research, or a stock
    Text direction, resource;
    int64_t level = 1;
    double amount = 1;

    bool empty() const { return direction.empty() && resource.empty(); }
};
struct Result {                            // what may come of a choice
    Text text_key;
    double weight = 1;
    Record effects = {};
};
struct Choice {
    Text id, label_key;
    Need need = {};
    std::vector<Result> results = {};
};
struct Event {
    Text id, archetype, tone, title_key, text_key;
    double weight = 1;
    Text where = "random", there = {};     // "star_class" and the class, "travel" and how far
    Record levels = {};                    // of research that it takes, by direction
    bool only_follows = false;             // another event
    std::vector<Choice> choices = {};

    bool empty() const { return id.empty(); }
};
Catalogue& catalogue();                    // data/events.json; tests replace it
const std::vector<Event>& all_events();
const Event& get_event(const Text& id);    // empty when there is none
Choice get_choice(const Event& event, const Text& id);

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
struct Occasion {                          // a trip, or else a scan
    bool trip = false, deep_space = false;
    int64_t system = -1;
    Text star_class = {};
    List body_classes = {};

    bool empty() const { return system < 0; }
};
Occasion context_for_task(const Clock::Task& task);    // empty when nothing can come of this task
std::vector<Event> candidates(const Occasion& occasion);
Text roll(const Occasion& occasion, Random& rng);
Text pick(const std::vector<Event>& events, Random& rng);      // by weight

// Choices.
Need missing_requirement(const Choice& choice);        // the part that is not met
bool can_choose(const Choice& choice);
Text requirement_label(const Need& need);
struct Range {                             // of what a choice may change, over all its results
    Text id;
    double low = 0, high = 0;
};
std::vector<Range> event_ranges(const Choice& choice);

struct Outcome {
    Text text_key;
    Record deltas;                         // what changed, signed, in the order it happened
    Text flag, follow_up;
    int64_t wormhole = -1;
};
std::optional<Outcome> resolve(const Text& event, const Text& choice, Random& rng);    // nothing: nothing was done

// For the dialog.
struct Remark {
    Text speaker, name_key, direction;     // of the crew
    Text key;                              // "" when nobody says anything
};
Text emoji_for(const Event& event);
Colour accent_for(const Event& event);
Remark pick_crew(const Event& event, Random& rng);

}
