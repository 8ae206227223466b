// Home: the lobby and what it asks.
#include "base/catalogue.h"
#include "base/files.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/profile/ProfileLogic.h"
#include "screens/profile/AvatarPicker.h"
#include "screens/profile/Lobby.h"
#include "screens/profile/ProfileSheets.h"
#include "screens/tutorial/SettingsPanel.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

void forget_everything() {
    for (const Text& file : user::list()) user::remove(file);
    reset_catalogues();
}

void lobby_over(Node& root, const char* art) {
    forget_everything();
    late_game::build();
    Sim::save();
    ProfileLogic::set_nick("LateShip");
    AvatarLogic::set_avatar("f01");
    root.add<Lobby>(false, fmt("assets/art/keyart/%s.webp", art));
}

void lobby(Node& root) { lobby_over(root, "load_06"); }

void faces(Node& root, const char* gender) {
    lobby(root);
    auto& picker = root.add<AvatarPicker>();
    if (*gender) picker.after_frames(2, [&picker, gender] { picker.find<Button>(gender)->press(); });
}

// The very first evening: no name, no face, no game.
void lobby_new(Node& root) {
    forget_everything();
    root.add<Lobby>(true, "assets/art/keyart/load_04.webp");
}

void press_in_lobby(Node& root, const char* button) {
    lobby(root);
    root.after_frames(2, [&root, button] { root.find<Button>(button)->press(); });
}

void moved(Node& root) {
    press_in_lobby(root, "World");
    root.after(0.6, [&root] { root.find<WorldSheet>()->find<HubKit::Pressable>("largo")->press(); });
}

Page pages[] = {{"lobby", lobby, 1.8},
                {"lobby_new", lobby_new, 1.8},
                {"lobby_day", [](Node& root) { lobby_over(root, "load_07"); }, 1.8},
                {"lobby_orbit", [](Node& root) { lobby_over(root, "load_03"); }, 1.8},
                {"lobby_face", [](Node& root) { faces(root, ""); }, 1.8},
                {"lobby_faces", [](Node& root) { faces(root, "f"); }, 1.8},
                {"lobby_worlds", [](Node& root) { lobby(root); root.add<WorldSheet>(); }, 1.8},
                {"lobby_moved", moved, 2.4},
                {"lobby_nick", [](Node& root) { lobby(root); root.add<NickSheet>(); }, 1.8},
                {"lobby_settings", [](Node& root) { lobby(root); root.add<SettingsPanel>(true); }, 1.8},
                {"lobby_stats", [](Node& root) { press_in_lobby(root, "stats"); }, 1.8}};

}
