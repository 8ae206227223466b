#include "rules/bots/Speech.h"

namespace {

struct Alias { const char* name; Arch arch; };
constexpr Alias ALIASES[] = {
    {"braggart", Arch::Boaster}, {"bragger", Arch::Boaster}, {"show_off", Arch::Boaster}, {"showoff", Arch::Boaster},
    {"brag", Arch::Boaster}, {"talker", Arch::Chatty}, {"talkative", Arch::Chatty}, {"joker", Arch::Troll},
    {"prankster", Arch::Troll}, {"veteran", Arch::Mentor}, {"teacher", Arch::Mentor}, {"newcomer", Arch::Newbie},
    {"rookie", Arch::Newbie}, {"noob", Arch::Newbie}, {"complainer", Arch::Whiner}, {"grumbler", Arch::Whiner},
    {"raid", Arch::Raider}, {"pirate", Arch::Raider}, {"quiet", Arch::Silent}, {"taciturn", Arch::Silent},
    {"tactician", Arch::Strategist}, {"scout", Arch::Explorer}, {"dreamer", Arch::Romantic}, {"generous", Arch::Donor},
    {"giver", Arch::Donor}, {"suspicious", Arch::Paranoid}, {"merchant", Arch::Trader}};

}

Arch arch_named(std::string_view name) {
    const Text plain = text::lower(text::trim(name));
    for (const Alias& alias : ALIASES)
        if (plain == alias.name) return alias.arch;
    return named(plain, Arch::Any);
}
