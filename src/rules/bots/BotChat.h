// A captain's answer to a message of the player.
#pragma once
#include "rules/bots/BotVoice.h"
#include "rules/social/People.h"

struct BotReply {
    Text text;                                         // never empty
    double delay = 0;                                  // seconds until it is sent
    double hold = 0;                                   // an offended captain says nothing for so long first
    Record action;                                     // an offer under it, see BotTrade
};

namespace BotChat {

enum class Channel { Letters, Chat };

BotReply reply(const Captain& captain, const Text& message, Channel channel);
BotReply after_action(const Captain& captain, const Record& action);    // when the player has accepted

// A cry for help is always answered, and no mood holds back what a captain is.
enum class Matter { Talk, Apology, Identity, Cry };
Matter matter_of(const Text& message, const Text& captain);

bool is_friendly(Arch arch);

std::optional<Language> players_language();            // of the interface, if captains speak it
inline Language ui_language() { return players_language().value_or(Language::English); }
Text player_nick(Language language);
VoiceOptions options_for(const Captain& captain, int64_t seed);

}
