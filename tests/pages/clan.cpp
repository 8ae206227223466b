// The clan: founding one, and an evening in it.
#include "base/clock.h"
#include "base/palette.h"
#include "base/translate.h"
#include "platform/widgets/TextField.h"
#include "rules/core/Sim.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"
#include "rules/united/UnitedLogic.h"
#include "screens/united/UnitedScreen.h"
#include "tests/pages/pages.h"

namespace {

constexpr double EVENING = 1.9e9 + 51000;

const UnitedLogic::Done NOBODY_WAITS = [](const Text&) {};

UnitedLogic::Charter charter() {
    const Text locale = translations::locale();
    const Text name = locale == "ru" ? "Ночной чайник" : locale == "ja" ? "真夜中のやかん" : locale == "de" ? "Der Nachtkessel"
                                                                                              : "The Night Kettle";
    return {.name = name, .tag = "TEA", .emblem = "crest_storm_eye"};
}

void room(Node& root, void (*then)() = [] {}) {
    wall::pretend_zone(180);
    wall::pretend(EVENING);
    ProfileLogic::memory_only = true;
    ProfileLogic::profile().erase("sections");
    ProfileLogic::set_nick("LateShip");
    AvatarLogic::set_avatar("f01");
    Sim::new_game(7);
    for (const char* resource : {"metal", "energy"}) Sim::add_resource(resource, 1000);
    Sim::state().ensure_record("black_mirror").set("stage", 3);
    then();
    root.add<ColourRect>(palette::GRAPHITE).cover();
    root.add<Margin>(10).cover().add<UnitedScreen>().expand();
}

// Eight sit there, two more would come, and somebody talks too much.
void gather() {
    UnitedLogic::create(charter(), NOBODY_WAITS);
    size_t known = 0;
    for (const Captain& captain : SocialLogic::captains()) {
        if (known == 9 || captain.server != "andante" || captain.joins_clan != Captain::NEVER) continue;
        const Text& id = captain.id;
        SocialLogic::ask_for_friendship(id, wall::now());
        SocialLogic::accept_request(id);
        if (++known <= 7) UnitedLogic::invite(id);
    }
    const char* const roles[] = {"officer", "diplomat", "quartermaster"};
    const List members = UnitedLogic::current().list("members");
    for (int64_t i = 0; i < 3; ++i) UnitedLogic::set_role(members.at(i + 1).record().text("nick"), roles[i], NOBODY_WAITS);
    UnitedLogic::mute(UnitedLogic::members().back().nick, 10, NOBODY_WAITS);
}

void fill_in(Node& root) {
    room(root);
    root.after_frames(2, [&root] {
        for (auto [field, text] : Record{{"Name", charter().name}, {"Tag", "tea"}}) root.find<TextField>(field)->put(text.view());
        root.find<Button>("crest_storm_eye")->press();
    });
}

void choose(Node& root) {
    room(root, gather);
    root.after_frames(3, [&root] { root.find<Button>("Role")->press(); });
}

Page pages[] = {{"clan_roles", choose}, {"clan_founding", fill_in}, {"clan", [](Node& root) { room(root, gather); }},
                {"clan_alone", [](Node& root) { room(root, [] { UnitedLogic::create(charter(), NOBODY_WAITS); }); }}};

}
