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
    static Record captain(const char* arch, bool online = true) {
        for (Record one : SocialLogic::captains())
            if (one.text("arch") == arch && one.text("server") == "andante" && SocialLogic::is_online(one) == online) return one;
        return {};
    }
    static Text id_of(const Record& captain) { return captain.text("public_id"); }
    static ChatMessage last_letter(const Record& captain) { return SocialLogic::dm_messages(id_of(captain)).back(); }
};
