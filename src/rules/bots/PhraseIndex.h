// All that captains know of language, in one block of memory. The build packs it from data/bots/talk, and the game reads it
// where it lies, so that opening the chat costs no time.
#pragma once
#include "rules/bots/Speech.h"

#include <memory>
#include <optional>
#include <span>

struct Run { uint32_t from = 0, count = 0; };          // so many consecutive items of a table

// When a phrase fits, by the words of time in it.
struct Hours {
    uint32_t hours = 0xFFFFFF;                         // a bit for each hour of the day
    uint8_t days = 0x7F;                               // Sunday is the first
    bool weekend = false;                              // begins on Friday at three

    static Hours of(std::string_view small_letters);
    bool fit(int64_t hour, int64_t weekday) const;
};

// Whose mouth words of trade fit into, by what they say.
struct Side {
    bool over = false;                                 // the sale is past: nobody offers with it
    bool buys = false, sells = false;                  // only a buyer, only a seller says this

    static Side of(std::string_view small_letters);
    bool fits(std::optional<bool> seller) const;       // who speaks; nothing: outside a negotiation
};

struct Phrase {
    enum Context : uint8_t { Always, Reply, Memory };  // fits only an answer; only who remembers the player

    Run text, plain;                                   // plain: in small letters
    uint32_t hash = 0;
    Hours hours;
    Side side;
    uint16_t length = 0;
    Some<Slot> slots;                                  // what it names
    Arch arch = Arch::Any;
    Tone tone = Tone::Neutral;
    Context context = Always;
    uint8_t stage = 0;                                 // of the story clan
    uint8_t tenths = 10;                               // of its weight
    bool of_mind = false, safe = false, asks = false;  // only for captains with a mind; for a cry for help; has a "?"
};

// What a player may mean. The keys are phrases that show it; Russian ones come first, as everywhere here.
struct Intent {
    Run code, group;
    int32_t prio = 0;
    Run keys[2], against[2];
    Some<Slot> expects;
};

struct Fact {                                          // an answer that captains know
    Run keys[2], answers[2];
};

struct Explanation { Run texts[2]; };                  // of a word of the captains' slang; none for rude ones
struct TypedSound { Run latin, russian; };             // how Russian is typed in Latin letters

// What words are looked up as.
enum class Lookup : uint32_t {
    Weight,                                            // how well a word is known: see KNOWN_WORD and the others
    KeyWord, KeyStart,                                 // numbers of intents
    FactStart,                                         // numbers of facts, by "ru:пол"
    Column,                                            // phrases, by "GRT_HELLO|ru"
    SlangWord, Resource, WeakResource, ShortResource,  // `from` is the number
    Numeral,                                           // `from` is the value
    RussianWord, EnglishWord, PlainLatin, TypedRussian, InBoth,
    RussianKey                                         // the letter on the same key, in `letters`
};

constexpr uint32_t KNOWN_WORD = 2, COMMON_WORD = 30, KEY_WORD = 100;

struct Entry {
    Run word;
    Lookup lookup = {};
    Run found;
};

// The tables, as vectors while they are packed and as views afterwards. `texts` holds runs of `letters`.
template <template <class> class Rows> struct PhraseTables {
    Rows<char> letters;
    Rows<Run> texts;
    Rows<uint32_t> numbers;
    Rows<Phrase> phrases;
    Rows<Intent> intents;
    Rows<Run> resources;
    Rows<Fact> facts;
    Rows<Explanation> slang;
    Rows<TypedSound> sounds;
    Rows<Entry> entries;                               // a hash table; its size is a power of two

    auto all() { return std::tie(letters, texts, numbers, phrases, intents, resources, facts, slang, sounds, entries); }
};

template <class Item> using Viewed = std::span<const Item>;

class PhraseIndex : public PhraseTables<Viewed> {
public:
    // What the block begins with. An index is stale when its files have other sizes now.
    static constexpr uint32_t VERSION = 2;
    static constexpr std::array SOURCES{"phrases_chat", "phrases_core", "phrases_deal", "phrases_more", "phrases_mind", "kb",
                                        "slang", "intents", "lang"};
    struct Head {
        char name[8] = {'c', 'a', 'p', 't', 'a', 'l', 'k', 0};
        uint32_t version = VERSION;
        int32_t sizes[SOURCES.size()] = {};
        Run tables[10];                                // places in the block
    };

    bool open(std::shared_ptr<const std::string_view> block);   // false when it can't be used

    std::string_view view(Run letters) const { return {this->letters.data() + letters.from, letters.count}; }
    std::string_view text(Run texts, size_t i) const { return view(this->texts[texts.from + i]); }
    Run find(Lookup lookup, std::string_view word) const;       // `count` is 0 when there is none
    bool has(Lookup lookup, std::string_view word) const { return find(lookup, word).count > 0; }
    uint32_t weight(std::string_view word) const { return find(Lookup::Weight, word).count; }

    static uint32_t place(Lookup lookup, std::string_view word);

private:
    std::shared_ptr<const std::string_view> block_;
};
