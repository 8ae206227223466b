// What captains remember of the player, in the profile: a new game keeps it. Owner of the profile's section `bots`.
#pragma once
#include "rules/bots/BotBrain.h"

namespace BotMemory {

constexpr int64_t MAX_PEERS = 160, MAX_PROMISES = 6, REL_MIN = -5, REL_MAX = 5;

Record section();                                      // {peers, chat, world, trade}, healed on every access
Record world();                                        // what BotWorld and trade keep of the world

// One captain's memory: {rel, deals, gifts, grudges, msgs, last, topic, entity, offer, promises, asked, recent, lang, trade}.
Record peer(const Text& id);                           // made when missing
bool has_peer(const Text& id);
int64_t rel(const Text& id);                           // -5 to 5
void add_rel(const Text& id, int64_t delta);
void record_deal(const Text& id);
void record_gift(const Text& id, int64_t amount);      // from the player
void record_grudge(const Text& id);

// A message of the player.
void bind_refs(const Text& id, Analysis& message);     // "the same again" means what was talked about
int64_t note_message(const Text& id, const Analysis& message);          // how often this has come in a row
std::optional<Language> language(const Text& id);      // in which the player last wrote

void set_offer(const Text& id, const Record& terms, const Text& role);
Record last_offer(const Text& id);                     // {give, get, role, t}; empty after a day

void add_promise(const Text& id, const Text& kind, const Record& data);
List open_promises(const Text& id);                    // {kind, data, t, done}, oldest first

// Phrases said lately, by their hashes.
List recent(const Text& id);
List chat_recent();
void push_recent(const Text& id, int64_t hash);
void push_chat_recent(int64_t hash);

// "What do you remember of me?" and "forget me".
enum class Command { None, Recall, ForgetAll, ForgetTopic, ForgetThis };
Command command(const Text& message);
void forget(const Text& id, Command scope);
Text recall_text(const Text& id, Language language);
Text forget_reply(Command scope, Language language);

}
