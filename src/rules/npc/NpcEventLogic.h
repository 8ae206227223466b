// Encounters: every half hour somebody has something to say, and the answer is remembered.
// Owner of `ev` in the section `npc`.
#pragma once
#include "base/random.h"

namespace NpcEventLogic {

// Catalogue.
List events();
Record get_event(const Text& id);

// State.
Record st();
Text pending();
bool has_pending();
Record pending_event();
double next_at();
void set_next_at(double base_seconds);
Text choice_made(const Text& event);
List history(int64_t limit = 10);                      // newest first
void reset();

// Schedule.
bool is_eligible(const Record& event);
List eligible();
Text pick(const List& events, Random rng);
bool advance();                                        // true when an encounter has begun
bool force_pending(const Text& event, bool replace = false);
extern Text force_event;                               // developer switch: the next one to come

int64_t faction_rep(const Text& faction);
int64_t colonies_count();
bool natives_peaceful();

// What an answer changed. Names are those of the catalogue, amounts are signed.
struct Applied {
    Record resources, materials, rep, items;
    Record buff;                                       // {id, seconds}
    int64_t marauder = 0, relation = 0;
    bool has_marauder = false, has_relation = false;
    Text follow_up;
};

struct Result {
    bool ok = false;
    Text reason;                                       // of a refusal
    Text event, choice, npc, result_key, text;
    Applied applied;
    double mind_val = 0;
    Text mind_line;
};

// Answers to the pending encounter.
Text block_reason(const Record& event, const Record& choice);   // "" when the choice is open
bool all_blocked(const Record& event);
Text choice_block(const Text& event, int64_t choice);
Result choose(int64_t choice);
Result walk_away();                                    // only when no choice is open

// Texts of the dialogs.
Text title_text(const Record& event);
Text body_text(const Record& event);
Text hint_text(const Record& choice);
Text name_res(const Text& id);
Text name_mat(const Text& id);
Text name_fac(const Text& id);
Text name_fx(const Text& id);
Text name_item(const Text& id);
Text signed_(double v);                                // "+3", "−3"

}
