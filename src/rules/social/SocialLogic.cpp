#include "rules/social/SocialLogic.h"

#include "base/catalogue.h"

namespace SocialLogic {

namespace {

Catalogue& roster() {
    static Catalogue file("data/captains.json");
    return file;
}

}


List captains() { return roster()().list("captains"); }

Record bot(const Text& public_id) {
    for (Record captain : captains())
        if (captain.text("public_id") == public_id) return captain;
    return {};
}

}
