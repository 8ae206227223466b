#include "rules/profile/AvatarLogic.h"

#include "rules/core/Sim.h"
#include "rules/profile/ProfileLogic.h"

#include "base/catalogue.h"
#include "base/random.h"
#include "base/text.h"

namespace AvatarLogic {

namespace {

Catalogue portraits("data/avatars.json");

}


List ids(const Text& gender) {
    List all;
    for (auto [id, light] : portraits().record("lights"))
        if (text::starts(id, gender)) all.append(id);
    return all;
}

Text light(const Text& id) { return portraits().record("lights").text(id); }


Text current() {
    Text id = ProfileLogic::profile().text("avatar");
    return light(id).empty() ? Text() : id;
}

bool set_avatar(const Text& id) {
    if (light(id).empty()) return false;

    ProfileLogic::profile().set("avatar", id);
    ProfileLogic::save();
    Sim::state_changed("profile");
    return true;
}

bool adopt_legacy_avatar() { return current().empty() && set_avatar(Sim::state().record("profile").text("avatar")); }


// Captains have faces that suit them, and no two of one world the same. Everybody else gets one by their name.
Text rival_avatar(const Text& rival_id) {
    if (Text worn = portraits().record("worn").text(rival_id); !worn.empty()) return worn;

    List all = ids();
    return all.at(hash_text("avatar|" + rival_id) % int64_t(all.size()));
}

}
