// An evening among captains, whose clock stands still unless told to go on.
#pragma once
#include "base/clock.h"
#include "base/translate.h"
#include "rules/bots/BotWorld.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"

#include <gtest/gtest.h>

class Captains : public testing::Test {
protected:
    static constexpr double EVENING = 1.9e9 + 51000;       // half past ten in the zone below

    Captains() { begin(); }

    static void begin(const char* locale = "en") {
        translations::set_locale(locale);
        wall::pretend(EVENING);
        wall::pretend_zone(180);
        Sim::new_game(7);
        SocialLogic::open_peer = {};
    }
    static void pass(double seconds) {
        wall::advance(seconds);
        Clock::advance_to_now();
        SocialLogic::catch_up();
    }
    static Captain captain(Arch arch, bool online = true) {
        for (const Captain& one : SocialLogic::captains())
            if (one.arch == arch && one.server == "andante" && SocialLogic::is_online(one) == online) return one;
        return {};
    }
    static ChatMessage last_letter(const Captain& captain) { return SocialLogic::dm_messages(captain.id).back(); }
};
