#include "screens/fleet/FleetFormation.h"

#include "base/numbers.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/vessa/FleetSkins.h"

#include <algorithm>

namespace FleetFormation {

namespace {

constexpr size_t COMBAT_PLACES = std::size(WEDGE), SUPPORT_PLACES = 2;

bool fights(const Text& ship) {
    Text role = FleetLogic::ship(ship).text("role");
    for (const char* known : {"heavy", "agile", "lance", "light", "escort", "fighter"})
        if (role == known) return true;
    return false;
}

std::vector<Text> known_ships(const Record& group) {
    std::vector<Text> ids;
    for (auto [id, count] : group)
        if (count.whole() > 0 && !FleetLogic::ship(id).empty()) ids.push_back(id);
    std::sort(ids.begin(), ids.end());
    return ids;
}

void draw_flame(Canvas& canvas, Vec2 at, Vec2 heading, float unit) {
    const Vec2 stern = at - heading * (0.44f * unit), spread = heading.across() * std::max(0.9f, 0.035f * unit);
    const Vec2 flame[] = {stern + spread, stern - spread, stern - heading * (0.42f * unit)};
    const Colour colours[] = {Colour::hex(0x82d8f6, 0.66f), Colour::hex(0x82d8f6, 0.66f), Colour::hex(0x397cbd, 0)};
    canvas.polygon(flame, colours);
}

void draw_ship(Canvas& canvas, const Text& ship, Vec2 at, Vec2 heading, float unit, bool combat) {
    draw_flame(canvas, at, heading, unit);
    const Vec2 side = heading.across();
    const Texture picture = Texture::load(FleetSkins::texture_for(ship));
    if (!picture) {
        const Vec2 hull[] = {at + heading * (0.39f * unit), at - heading * (0.29f * unit) + side * (0.23f * unit),
                             at - heading * (0.29f * unit) - side * (0.23f * unit)};
        canvas.polygon(hull, Colour::hex(0x82adc9));
        return;
    }
    const Vec2 natural = picture.size();
    const Vec2 size = natural * std::min((combat ? 1.29f : 1.43f) * unit / natural.x, 0.89f * unit / natural.y);
    canvas.push(at, heading.angle());
    canvas.texture(picture, {size / -2, size});
    canvas.pop();
}

}


// One of each kind first, then more of them in the same order.
Lanes split_group(const Record& group) {
    const std::vector<Text> ids = known_ships(group);
    Lanes lanes;
    auto add = [&](const Text& id, int64_t count) {
        bool combat = fights(id);
        auto& lane = combat ? lanes.combat : lanes.support;
        size_t places = combat ? COMBAT_PLACES : SUPPORT_PLACES;
        for (; count > 0 && lane.size() < places; --count) lane.push_back(id);
    };
    for (const Text& id : ids) add(id, 1);
    for (const Text& id : ids) add(id, group.whole(id) - 1);
    return lanes;
}

void paint(Canvas& canvas, const Record& group, Vec2 center, Vec2 heading, float unit) {
    const Lanes lanes = split_group(group);
    const Vec2 side = -heading.across();
    auto place = [&](Vec2 slot) { return center + (heading * slot.x + side * slot.y) * unit; };

    for (size_t i = lanes.combat.size(); i-- > 0;) draw_ship(canvas, lanes.combat[i], place(WEDGE[i]), heading, unit, true);
    const float behind = lanes.combat.empty() ? 0 : -1.56f;
    for (size_t i = 0; i < lanes.support.size(); ++i) {
        float across = lanes.support.size() == 1 ? 0 : i == 0 ? -0.64f : 0.64f;
        draw_ship(canvas, lanes.support[i], place({behind, across}), heading, unit, false);
    }
}

}
