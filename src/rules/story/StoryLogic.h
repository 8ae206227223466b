// The chapters of the story: what opens them, what they ask and bring, and how it all ends. Owner of the section `story`.
#pragma once
#include "base/catalogue.h"
#include "rules/core/Reward.h"

#include <vector>

namespace StoryLogic {

// Rows of the catalogue.
struct Option { Text id, label_key; };
struct Chapter {
    Text id, act, speaker, title_key, body_key;        // the speaker is one of the crew
    Record unlock;                         // what opens it
    Reward reward;
    std::vector<Option> options;           // answers to its question; most have none
    bool reveals_fortress = false;         // it speaks of one, so the map has to know one

    bool empty() const { return id.empty(); }
};
struct Act { Text id, name_key; };
struct Ending { Text id, name_key, text_key; };

Catalogue& catalogue();                    // data/story.json; tests replace it
const std::vector<Act>& acts();
const Act& act_def(const Text& id);
const std::vector<Chapter>& chapters();    // in the order of the story
std::vector<const Chapter*> chapters_of(const Text& act);
const Chapter& chapter_def(const Text& id);
int64_t total();                           // how many there are
const Ending& ending_def(const Text& id);
Text portrait(const Text& speaker);        // an icon

// Progress.
Record state();                            // {unlocked, choices, claimed, counters, ending}
int64_t chapter();                         // how many are open
bool is_unlocked(const Text& id);
const Chapter& current();                  // the last that opened
const Chapter& next_chapter();
bool check_advance();
Text advance();                            // the chapter that opened, or ""
int64_t reconcile();                       // opens all that are due; how many
Text objective_hint();                     // what the next chapter waits for

// What has been done. An answer once given counts as a flag of its name.
bool has_flag(const Text& name);
void note(const Text& counter, double amount = 1);
double counter(const Text& name);

// Conditions of chapters.
struct Progress {
    double have = 0, need = 1;

    bool done() const { return have >= need; }
    double share() const { return have / std::max(need, 0.001); }
};
bool cond_valid(const Record& condition);  // has all that its type asks for
Progress cond_progress(const Record& condition);
bool check(const Record& condition);
List open_parts(const Record& condition);  // all that is still to be done; several ways are one part
Text hint(const Record& condition);

// Questions to the player, answered once.
Text choice_of(const Text& chapter);
bool choice_pending(const Text& chapter);
bool choose(const Text& chapter, const Text& option);

// Rewards.
const Reward& reward_of(const Text& chapter);
bool is_claimed(const Text& chapter);
bool can_claim(const Text& chapter);
bool claim(const Text& chapter);
int64_t unclaimed_count();

// Endings.
Record scores();                           // {symbiosis, empire, ascension}
Text ending();                             // "" until the last chapter is open; never changes afterwards

// How far the game has come.
int64_t visited_count();
int64_t research_total();
int64_t natives_count(const List& statuses);
int64_t treaties_count();

}
