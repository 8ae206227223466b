// Encounters: every half hour somebody has something to say, and the answer is remembered.
// Owner of `ev` in the section `npc`.
#pragma once
#include "base/random.h"
#include "base/typed_record.h"

namespace NpcEventLogic {

// What an answer changes. Amounts are signed.
struct Effects {
    Record resources, materials, rep, items;
    Text buff;                                         // an effect that lasts some seconds
    double buff_seconds = 0;
    int64_t marauder = 0, relation = 0;
    Text follow_up;                                    // the encounter that comes of it
};

// Catalogue.
struct Choice : TypedRecord {
    using TypedRecord::TypedRecord;

    Text id() const { return text("id"); }
    Text label_key() const { return text("label_key"); }
    Text result_key() const { return text("result_key"); }
    Record resources() const { return record("cost").record("resources"); }
    Record materials() const { return record("cost").record("materials"); }
    Effects promised() const;
};
struct Event : TypedRecord {
    using TypedRecord::TypedRecord;

    Text id() const { return text("id"); }
    Text npc() const { return text("npc"); }           // who speaks
    Text kind() const { return text("kind", "encounter"); }
    Text background() const { return text("bg"); }
    Record trigger() const { return record("trigger"); }
    List choices() const { return list("choices"); }
    Choice choice(const Text& id) const;               // missing when there is none
};
List events();
Event get_event(const Text& id);

// State.
Record st();
Text pending();
bool has_pending();
Event pending_event();
double next_at();
void set_next_at(double base_seconds);
Text choice_made(const Text& event);
List history(int64_t limit = 10);                      // newest first
void reset();

// Schedule.
bool is_eligible(const Event& event);
Text pick(const List& events, Random rng);
bool advance();                                        // true when an encounter has begun
bool force_pending(const Text& event, bool replace = false);
extern Text force_event;                               // developer switch: the next one to come

int64_t faction_rep(const Text& faction);
int64_t colonies_count();

struct Result {
    bool ok = false;
    Text reason;                                       // of a refusal
    Text event, choice, npc, result_key, text;
    Effects applied;
    double mind_val = 0;                               // how it was taken, and what was said to it
    Text mind_line;
};

// Answers to the pending encounter.
Text block_reason(const Event& event, const Choice& choice);    // "" when the choice is open
bool all_blocked(const Event& event);
Result choose(int64_t choice);
Result walk_away();                                    // only when no choice is open

// Texts of the dialogs.
Text title_text(const Event& event);
Text body_text(const Event& event);
Text hint_text(const Choice& choice);
Text name_res(const Text& id);
Text name_mat(const Text& id);
Text name_fac(const Text& id);
Text name_fx(const Text& id);
Text name_item(const Text& id);

}
