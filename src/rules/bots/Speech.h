// The terms in which captains and their phrases are told apart: languages, tempers, tones, and what a phrase can name.
#pragma once
#include "base/terms.h"
#include "base/text.h"

enum class Language : uint8_t { Russian, English };
enum class Arch : uint8_t { Any, Silent, Chatty, Trader, Mentor, Whiner, Boaster, Troll, Strategist, Newbie, Donor, Romantic,
                            Paranoid, Explorer, Raider };
enum class Tone : uint8_t { Neutral, Warm, Dry, Playful, Sharp, Serious };
enum class Slot : uint8_t { Nick, Res, Amount, Price, Building, Ship, Planet, System, Clan, Tech, N };

template <> inline constexpr std::array WORDS<Language>{"ru", "en"};
template <> inline constexpr std::array WORDS<Arch>{"any", "silent", "chatty", "trader", "mentor", "whiner", "boaster", "troll",
                                                    "strategist", "newbie", "donor", "romantic", "paranoid", "explorer", "raider"};
template <> inline constexpr std::array WORDS<Tone>{"neutral", "warm", "dry", "playful", "sharp", "serious"};
template <> inline constexpr std::array WORDS<Slot>{"nick", "res", "amount", "price", "building", "ship", "planet", "system", "clan",
                                                    "tech", "n"};

Arch arch_named(std::string_view name);                // also by what older lists call it: "merchant"; Any when unknown

// Some of a few things, by their place in the enumeration.
template <class Thing> class Some {
public:
    constexpr Some() = default;
    constexpr Some(std::initializer_list<Thing> things) {
        for (Thing thing : things) add(thing);
    }
    constexpr void add(Thing thing) { bits_ |= uint16_t(1u << unsigned(thing)); }
    constexpr bool has(Thing thing) const { return bits_ >> unsigned(thing) & 1; }
    constexpr bool holds(Some others) const { return (others.bits_ & ~bits_) == 0; }
    constexpr bool empty() const { return bits_ == 0; }

private:
    uint16_t bits_ = 0;
};

struct Goods {
    Text res;
    int64_t amount = 0;

    static Goods of(const Record& stored) { return {stored.text("res"), stored.whole("amt")}; }
    Record stored() const { return amount > 0 ? Record{{"res", res}, {"amt", amount}} : Record{{"res", res}}; }
    bool operator==(const Goods&) const = default;
};

struct Terms { Goods give, get; };                     // of a trade, as the player sees it
