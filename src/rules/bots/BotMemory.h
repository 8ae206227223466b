// What captains remember of the player, in the profile: a new game keeps it. Owner of the profile's section `bots`.
#pragma once
#include "base/typed_record.h"
#include "rules/bots/BotBrain.h"

namespace BotMemory {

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
struct Heard {
    int64_t times = 1, talks = 1;                      // how often this has come in a row; all messages so far
    double gap = -1;                                   // seconds since the last one; -1 for the first
};
Heard note_message(const Text& id, const Analysis& message);
Language language(const Text& id);                     // in which the player last wrote, else that of the interface
bool talks_trade(const Text& id);                      // what was talked about last

void set_offer(const Text& id, const Terms& terms, const Text& role);
Terms last_offer(const Text& id);                      // none after a day

enum class Promised : uint8_t { Debt, Gift };          // to pay a loan back; to give what a captain has begged for
struct Promise : TypedRecord {
    using TypedRecord::TypedRecord;
    Goods goods() const { return Goods::of(record("data")); }
    double time() const { return real("t"); }
    void keep() { set("done", true); }
};
void add_promise(const Text& id, Promised kind, const Goods& goods);
std::vector<Promise> open_promises(const Text& id, Promised kind);      // oldest first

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

template <> inline constexpr std::array WORDS<BotMemory::Promised>{"debt", "ask_gift"};
