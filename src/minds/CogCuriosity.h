// What a character has met before, what it wants to know more about, and the questions it would ask.
#pragma once
#include "base/values.h"

namespace CogCuriosity {

Text topic_of(const Record& event);
double novelty(const Record& agent, const Text& topic);        // 1: never met
double gap(const Record& agent, const Text& topic);            // 1: half known, which itches most
double interest(const Record& agent, const Text& topic);

struct Meeting { Text key; double novelty = 0, gap = 0, lp = 0; };      // lp: how fast it learns
Meeting on_event(Record agent, const Record& event);

struct Question { Text topic, key; double strength = 0; };              // the key of a text, "cog.question.talk"
Question want(const Record& agent);                    // only looks; without a key
Question question(Record agent, double now = -1);      // with a time it counts as asked
Question gap_from_doubt(Record agent, const Text& ctx, double doubt, double now);

double explore_bonus(const Record& agent, const Text& option, const List& tags);
void note_choice(Record agent, const Text& option, const List& tags, double now);

}
