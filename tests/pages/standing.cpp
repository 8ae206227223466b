// Where the player stands: achievements, league and leaderboards.
#include "base/catalogue.h"
#include "base/files.h"
#include "kit/pictures/UiBackground.h"
#include "rules/achievements/AchievementLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/rating/RatingLogic.h"
#include "rules/shop/ShopLogic.h"
#include "screens/achievements/AchievementPanel.h"
#include "screens/achievements/AchievementToasts.h"
#include "screens/hub/HubScreen.h"
#include "screens/profile/Lobby.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

void play(bool late) {
    for (const Text& file : user::list()) user::remove(file);
    reset_catalogues();
    if (late) late_game::build();
    else Sim::new_game(7);
    ProfileLogic::set_nick("LateShip");
    AvatarLogic::set_avatar("f01");
    RatingLogic::advance();
    if (late) {
        Clock::skip(7 * 86400);
        RatingLogic::advance();
        for (auto [id, tier] : {std::pair{"keeps_the_lamp", 1}, {"takes_the_gap", 4}, {"back_by_supper", 2}, {"catches_comets", 2},
                                {"sends_postcards", 2}, {"clears_the_street", 1}})
            ProfileLogic::section("achievements").ensure_record("got").set(id, tier);
    }
    AchievementLogic::advance();
    if (late) AchievementLogic::set_title("never_home");
    Sim::save();
}

void from_lobby(Node& root, bool late, const char* door, const char* then = "") {
    play(late);
    auto& lobby = root.add<Lobby>(false, "assets/art/keyart/load_06.webp");
    lobby.after_frames(2, [&lobby, door] { lobby.find<Button>(door)->press(); });
    if (*then) lobby.after(0.5, [&lobby, then] { lobby.find<Button>(then)->press(); });
}

HubScreen& section(Node& root, bool late, const char* name) {
    play(late);
    root.add<UiBackground>().set_screen("hub");
    root.add<Node>().cover().backdrop(true);
    auto& hub = root.add<Margin>(10, 72, 10, 78).cover().add<HubScreen>();
    hub.show_section(name);
    return hub;
}

Page pages[] = {{"achievements", [](Node& root) { from_lobby(root, true, "achievements"); }, 2},
                {"achievements_new", [](Node& root) { from_lobby(root, false, "achievements"); }, 2},
                {"achievement_card", [](Node& root) { from_lobby(root, true, "achievements", "never_home"); }, 2},
                {"achievement_titles", [](Node& root) { from_lobby(root, true, "achievements", "Titles"); }, 2},
                {"achievement_toasts", [](Node& root) {
                     from_lobby(root, true, "stats");
                     root.after(1, [&root] {
                         AchievementToasts::present(root, List::of("diamond_doorstop", "never_home", "keeps_the_lamp"));
                     });
                 }, 1.5},
                {"league", [](Node& root) { section(root, true, "rating"); }, 2},
                {"league_new", [](Node& root) { section(root, false, "rating"); }, 2},
                {"boards_hub", [](Node& root) {
                     auto& hub = section(root, true, "rating");
                     hub.after_frames(5, [&hub] { hub.find<Button>("Boards")->press(); });
                 }, 2},
                {"boards", [](Node& root) { from_lobby(root, true, "rating"); }, 2},
                {"shop_claimed", [](Node& root) {
                     auto& hub = section(root, true, "shop");
                     ShopLogic::claim_daily();
                     ShopLogic::buy("plasma_cask", ShopLogic::Pay::DarkMatter);
                     hub.after(0.6, [&hub] { hub.find<NeonButton>("plasma")->press(); });
                 }, 2},
                {"shop_late", [](Node& root) { section(root, true, "shop"); }, 2}};

}
