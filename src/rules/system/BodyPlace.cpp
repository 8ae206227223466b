#include "rules/system/BodyPlace.h"

#include "rules/colony/ColonyLogic.h"

#include "base/text.h"

BodyPlace BodyPlace::of(const Text& key) {
    std::vector<Text> parts = text::split(key, ":");
    BodyPlace place;
    bool valid =
        parts.size() == 2 && text::read_whole(parts[0], place.system) && text::read_whole(parts[1], place.body);
    return valid ? place : BodyPlace();
}

Record BodyPlace::record() const { return ColonyLogic::body_info(system, body); }
