#include "rules/bots/BotData.h"

#include "base/text.h"

namespace BotData {

namespace {

constexpr struct { const char *name, *archetype; } OTHER_NAMES[] = {
    {"braggart", "boaster"},   {"bragger", "boaster"},   {"show_off", "boaster"},    {"showoff", "boaster"},
    {"brag", "boaster"},       {"talker", "chatty"},     {"talkative", "chatty"},    {"joker", "troll"},
    {"prankster", "troll"},    {"veteran", "mentor"},    {"teacher", "mentor"},      {"newcomer", "newbie"},
    {"rookie", "newbie"},      {"noob", "newbie"},       {"complainer", "whiner"},   {"grumbler", "whiner"},
    {"raid", "raider"},        {"pirate", "raider"},     {"quiet", "silent"},        {"taciturn", "silent"},
    {"tactician", "strategist"}, {"scout", "explorer"},  {"dreamer", "romantic"},    {"generous", "donor"},
    {"giver", "donor"},        {"suspicious", "paranoid"}, {"merchant", "trader"},
};

}


Text canon_arch(const Text& name) {
    Text archetype = text::lower(text::trim(name));
    for (const auto& other : OTHER_NAMES)
        if (archetype == other.name) return other.archetype;
    return archetype;
}

}
