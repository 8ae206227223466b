#include "rules/bots/BotMemory.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/rows.h"
#include "rules/bots/BotChat.h"
#include "rules/bots/Wording.h"
#include "rules/core/healing.h"
#include "rules/profile/ProfileLogic.h"

namespace {

constexpr double REPEAT_WINDOW = 600, REFERENCE_WINDOW = 1800, OFFER_WINDOW = 86400;     // seconds
constexpr size_t MAX_PEERS = 160, MAX_PROMISES = 6, MAX_RECENT = 30, MAX_CHAT_RECENT = 240, MAX_ASKED = 24;
constexpr int64_t REL_MIN = -5, REL_MAX = 5, BIG_GIFT = 50;

const Record FRESH_SECTION = frozen({{"v", 1}, {"peers", Record()}, {"chat", Record()}, {"world", Record()}});
const Record FRESH_PEER = frozen({{"rel", 0}, {"deals", 0}, {"gifts", 0}, {"grudges", 0}, {"msgs", 0}, {"last", 0.0}, {"topic", ""},
                                  {"entity", Record()}, {"offer", Record()}, {"promises", List()}, {"asked", Record()},
                                  {"recent", List()}, {"lang", ""}, {"trade", Record()}});

void forget_oldest(Record all, Key time) {
    Text oldest = all.first();
    for (auto [name, one] : all)
        if (one.record().real(time) < all.record(oldest).real(time)) oldest = name;
    all.erase(oldest);
}

// Of the player, and what it does to the relation.
void note_deed(const Text& id, const char* deed, int64_t rel) {
    BotMemory::peer(id).add(deed, 1);
    BotMemory::add_rel(id, rel);
}

void note_goods(Record entity, const Extract& extract) {
    if (extract.res.empty() && !extract.amount) return;
    if (!extract.res.empty()) entity.set("res", extract.res);
    if (!extract.res2.empty()) entity.set("res2", extract.res2);
    if (extract.amount) entity.set("amount", *extract.amount);
    if (extract.price) entity.set("price", *extract.price);
    entity.set("t", wall::now());
}

bool refers_back(const Analysis& message) {
    static const Names russian = {"это", "этот", "эту", "этого", "этом", "тот", "ту", "того", "столько", "тоже", "те", "такое", "такой",
                                  "потом", "тогда", "его", "ее", "их"};
    static const Names english = {"it", "that", "this", "same", "those", "them", "then", "later"};
    const auto& words = message.language == Language::Russian ? russian : english;
    return std::any_of(message.tokens.begin(), message.tokens.end(), [&](const std::string& word) { return words.contains(word); })
        || Wording::has_any_word(message.norm, {"столько же", "то же", "the same", "same amount"});
}

}


Record BotMemory::section() {
    Record section = ProfileLogic::section("bots");
    heal(section, FRESH_SECTION);
    return section;
}

Record BotMemory::world() { return section().record("world"); }


Record BotMemory::peer(const Text& id) {
    Record peers = section().record("peers");
    if (peers.record(id).missing() && peers.size() >= MAX_PEERS) forget_oldest(peers, "last");
    return healed(peers, id, FRESH_PEER);
}

bool BotMemory::has_peer(const Text& id) { return !section().record("peers").record(id).missing(); }

int64_t BotMemory::rel(const Text& id) { return peer(id).whole("rel"); }

void BotMemory::add_rel(const Text& id, int64_t delta) { peer(id).set("rel", clamp(rel(id) + delta, REL_MIN, REL_MAX)); }

void BotMemory::record_deal(const Text& id) { note_deed(id, "deals", 1); }
void BotMemory::record_gift(const Text& id, int64_t amount) { note_deed(id, "gifts", amount >= BIG_GIFT ? 2 : 1); }
void BotMemory::record_grudge(const Text& id) { note_deed(id, "grudges", -1); }


void BotMemory::bind_refs(const Text& id, Analysis& message) {
    const Record entity = peer(id).record("entity");
    if (entity.empty() || wall::now() - entity.real("t") > REFERENCE_WINDOW || !refers_back(message)) return;
    if (message.extract.res.empty()) message.extract.res = entity.text("res");
    if (!message.extract.amount && entity.has("amount")) message.extract.amount = entity.whole("amount");
}

BotMemory::Heard BotMemory::note_message(const Text& id, const Analysis& message) {
    Record peer = BotMemory::peer(id);
    const double now = wall::now(), last = peer.real("last");
    peer.add("msgs", 1);
    peer.set("last", now);
    peer.set("lang", word_of(message.language));

    const Text said = fmt("%d", hash_text(message.norm));          // other words are another question
    Record asked = peer.record("asked");
    const Record before = asked.record(said);
    const bool again = !message.norm.empty() && !before.missing() && now - before.real("t") < REPEAT_WINDOW;
    const int64_t times = again ? before.whole("n") + 1 : 1;
    asked.set(said, Record{{"n", times}, {"t", now}});
    if (asked.size() > MAX_ASKED) forget_oldest(asked, "t");

    const Text family = message.family();
    if (family == "T" || (family == "H" && !message.extract.res.empty())) peer.set("topic", "trade");
    else if (family == "Q" || family == "S") peer.set("topic", "info");
    note_goods(peer.record("entity"), message.extract);
    return {times, peer.whole("msgs"), last > 0 ? now - last : -1};
}

Language BotMemory::language(const Text& id) {
    return named(has_peer(id) ? peer(id).text("lang") : Text(), BotChat::ui_language());
}

bool BotMemory::talks_trade(const Text& id) { return has_peer(id) && peer(id).text("topic") == "trade"; }


void BotMemory::set_offer(const Text& id, const Terms& terms, const Text& role) {
    peer(id).set("offer", Record{{"give", terms.give.stored()}, {"get", terms.get.stored()}, {"role", role}, {"t", wall::now()}});
}

Terms BotMemory::last_offer(const Text& id) {
    const Record offer = peer(id).record("offer");
    if (wall::now() - offer.real("t") > OFFER_WINDOW) return {};
    return {Goods::of(offer.record("give")), Goods::of(offer.record("get"))};
}

void BotMemory::add_promise(const Text& id, Promised kind, const Goods& goods) {
    push(peer(id).list("promises"), Record{{"kind", word_of(kind)}, {"data", goods.stored()}, {"t", wall::now()}, {"done", false}},
         MAX_PROMISES);
}

std::vector<BotMemory::Promise> BotMemory::open_promises(const Text& id, Promised kind) {
    std::vector<Promise> open;
    for (Record promise : peer(id).list("promises"))
        if (!promise.flag("done") && promise.text("kind") == word_of(kind)) open.emplace_back(promise);
    return open;
}


List BotMemory::recent(const Text& id) { return peer(id).list("recent"); }
List BotMemory::chat_recent() { return section().record("chat").ensure_list("recent"); }
void BotMemory::push_recent(const Text& id, int64_t hash) { push(recent(id), hash, MAX_RECENT); }
void BotMemory::push_chat_recent(int64_t hash) { push(chat_recent(), hash, MAX_CHAT_RECENT); }


void BotMemory::forget(const Text& id, Command scope) {
    Record peer = BotMemory::peer(id);
    if (scope == Command::ForgetAll) {
        Record fresh = FRESH_PEER.copy();
        fresh.set("lang", peer.text("lang"));
        section().record("peers").set(id, fresh);
    } else {
        for (const char* name : {"entity", "offer"}) peer.set(name, Record());
        if (scope == Command::ForgetTopic) {
            for (const char* name : {"asked", "trade"}) peer.set(name, Record());
            peer.set("topic", "");
            peer.set("promises", List());
        }
    }
    ProfileLogic::save();
}
