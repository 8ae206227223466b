// The terms in which captains and their phrases are told apart: languages, tempers, tones, and what a phrase can name.
#pragma once
#include "base/terms.h"
#include "base/text.h"

enum class Language : uint8_t { Russian, English };

enum class Arch : uint8_t { Any, Silent, Chatty, Trader, Mentor, Whiner, Boaster, Troll, Strategist, Newbie, Donor, Romantic,
                            Paranoid, Explorer, Raider };
inline constexpr std::array ARCHS{"any", "silent", "chatty", "trader", "mentor", "whiner", "boaster", "troll", "strategist",
                                  "newbie", "donor", "romantic", "paranoid", "explorer", "raider"};

enum class Tone : uint8_t { Neutral, Warm, Dry, Playful, Sharp, Serious };
inline constexpr std::array TONES{"neutral", "warm", "dry", "playful", "sharp", "serious"};

enum class Slot : uint8_t { Nick, Res, Amount, Price, Building, Ship, Planet, System, Clan, Tech, N };
inline constexpr std::array SLOTS{"nick", "res", "amount", "price", "building", "ship", "planet", "system", "clan", "tech", "n"};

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

constexpr const char* code(Language language) { return language == Language::Russian ? "ru" : "en"; }
constexpr const char* name_of(Arch arch) { return ARCHS[size_t(arch)]; }

Arch arch_named(std::string_view name);                // also by what older lists call it: "merchant"; Any when unknown
