// The chapters of the story: what opens them, what they ask and bring, and how it all ends. Owner of the section `story`.
#pragma once
#include "base/catalogue.h"
#include "base/typed_record.h"

namespace StoryLogic {

constexpr int MOST_AT_ONCE = 40;           // chapters that a game far ahead of its story opens in one go

// Rows of the catalogue.
struct Chapter : TypedRecord {
    using TypedRecord::TypedRecord;

    Text id() const { return text("id"); }
    Text act() const { return text("act"); }
    Text speaker() const { return text("speaker"); }   // of the crew
    Text title_key() const { return text("title_key"); }
    Text body_key() const { return text("body_key"); }
    Record unlock() const { return record("unlock"); } // what opens it
    Record reward() const { return record("reward"); }
    List options() const { return record("choice").list("options"); }
};

Catalogue& catalogue();                    // data/story.json; tests replace it
List acts();
Record act_def(const Text& id);
List chapters();                           // in the order of the story
List chapters_of(const Text& act);
Chapter chapter_def(const Text& id);
int64_t total();
Record ending_def(const Text& id);
Text portrait(const Text& speaker);        // an icon

// Progress.
Record state();                            // {unlocked, choices, claimed, counters, ending}
int64_t chapter();                         // how many are open
bool is_unlocked(const Text& id);
Chapter current();                          // the last that opened
Chapter next_chapter();
bool check_advance();
Text advance();                            // the chapter that opened, or ""
int64_t reconcile();                       // opens all that are due; how many
Text objective_hint();

// What has been done. An answer once given counts as a flag of its name.
bool has_flag(const Text& name);
void note(const Text& counter, double amount = 1);
double counter(const Text& name);

// Conditions of chapters.
struct Progress {
    double have = 0, need = 1;
};
bool cond_valid(const Record& condition);  // has all that its type asks for
Progress cond_progress(const Record& condition);
bool check(const Record& condition);
Text hint(const Record& condition);

// Questions to the player, answered once.
List options_of(const Text& chapter);
Text choice_of(const Text& chapter);
bool choice_pending(const Text& chapter);
bool choose(const Text& chapter, const Text& option);

// Rewards: {resources, science, materials, items}.
Record reward_of(const Text& chapter);
bool is_claimed(const Text& chapter);
bool can_claim(const Text& chapter);
bool claim(const Text& chapter);
int64_t unclaimed_count();
Text reward_text(const Record& reward);    // "+40 Metal, +10 Science"

// Endings.
Record scores();                           // {symbiosis, empire, ascension}
Text ending();                             // "" until the last chapter is open; never changes afterwards

// How far the game has come.
int64_t visited_count();
int64_t research_total();
int64_t natives_count(const List& statuses);
int64_t treaties_count();

}
