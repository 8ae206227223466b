// What a player means: the intent of a message, and the goods that it names. In Russian and English, as people really type.
#pragma once
#include "rules/bots/Speech.h"

#include <optional>
#include <string>
#include <vector>

struct Extract {
    Text res, res2;
    std::optional<int64_t> amount, price;
    Text word;                                         // that the player wants explained
};

struct Analysis {
    Text raw;
    Language language = Language::Russian;
    std::vector<std::string> tokens;
    std::string norm;
    Text intent = "NONE";                              // or UNCLEAR, SYS_NUMBER_ONLY, or one of intents.json
    bool unsure = false, question = false, friendly = false;
    bool denies = false;                               // the amount: "i don't have 230 metal"
    bool about_amount = false;                         // the intent: "buy 230 metal", but not "buy it for 230 metal"
    Extract extract;
    Text foreign;                                      // locale of a language that captains don't speak

    Text family() const;                               // "T" of T_OFFER
};

namespace BotBrain {

struct Context {
    Language language = Language::Russian;             // when no word tells it
    bool trading = false;                              // what was talked about last
};

Analysis analyze(const Text& message, const Context& context = {});

Extract extract(const std::vector<std::string>& words, std::string_view intent = {});

}
