#include "screens/galaxy/GalaxyWheel.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "screens/galaxy/SpaceActions.h"
#include "screens/system/wheel/SpecTexts.h"

namespace {

constexpr float AROUND = 12, EDGE = 12;                // kept free about the thing, and to the border of the map

}

GalaxyWheel::GalaxyWheel(GalaxyMap& map, PirateMarks& pirates)
    : Fluent(Host{
          .specs = [this] { return actions(); },
          .anchor = [this] { return anchor(); },
          .info = [this] { return about(); },
          .safe = [this] { return room(); },
          .follow = [this](Vec2 point) { map_->bring_to(facts_.index, map_->place_of(facts_.index) + point - anchor().at); },
      }),
      map_(&map),
      pirates_(&pirates) {
    details_requested.connect(this, [this] { close(true); });
}

void GalaxyWheel::open_system(const SystemFacts& facts) {
    facts_ = facts;
    pirates_picked_ = Text();
    open(fmt("system:%d", facts.index));
}

void GalaxyWheel::open_pirates(const Text& group, const SystemFacts& facts) {
    facts_ = facts;
    pirates_picked_ = group;
    open("pirate:" + group);
}

// Beside the card, which comes next. A phone on its side has no room there.
Rect GalaxyWheel::room() const {
    const float card = UiKit::is_flat_phone() ? 0 : map_->chart().view.covered.x;
    return map_->rect().grown(-EDGE, -EDGE, -EDGE - card, -EDGE);
}

MapSpot GalaxyWheel::anchor() const {
    if (pirates_picked_.empty()) {
        return map_->chart().has(facts_.index) ? MapSpot{map_->place_of(facts_.index) + map_->position(), AROUND} : MapSpot();
    }
    const PirateMarks::Mark* mark = pirates_->find(pirates_picked_);
    return mark ? MapSpot{mark->at + map_->position(), AROUND} : MapSpot();
}

PlanetRadial::Info GalaxyWheel::about() const {
    const auto marker = map_->chart().markers.find(facts_.index);
    const Text built = marker == map_->chart().markers.end() ? Text() : marker->second.name;
    if (pirates_picked_.empty()) return {facts_.name, joined({built, facts_.star}), facts_.danger_text()};
    return {tr("pirates.title"), facts_.name, facts_.danger_text()};
}

// Whatever is chosen, the wheel makes way first.
RadialSpec GalaxyWheel::entry(const Text& id, const Text& icon, const Text& title, const Text& sub, std::function<void()> then) {
    RadialSpec spec;
    spec.id = id;
    spec.emoji = icon;
    spec.title = title;
    spec.sub = sub;
    spec.action = [this, then = std::move(then)] {
        close(true);
        then();
    };
    return spec;
}

std::vector<RadialSpec> GalaxyWheel::actions() {
    std::vector<RadialSpec> actions = {entry("details", "info", tr("ui.radial.details"), tr("ui.radial.details_hint"), [] {})};
    if (pirates_picked_.empty()) {
        add_ways(actions);
        return actions;
    }
    actions.push_back(entry("threats", "pirate", tr("ui.hub.factions"), {}, [] {
        Navigator::open_hub("factions");
    }));
    return actions;
}

void GalaxyWheel::add_ways(std::vector<RadialSpec>& actions) {
    if (facts_.here && !facts_.travelling) {
        actions.push_back(entry("system", "orbit", tr("ui.screen.system"), {}, [] {
            Navigator::go({"system"});
        }));
    }
    if (facts_.can_be_reached()) {
        actions.push_back(entry("travel", "travel", tr("ui.travel"), {}, [this] { travel_chosen(); }));
        allow(actions.back(), facts_.refusal, facts_.fare_text(), facts_.reason());
    }
    for (const SpaceAction& action : space_actions(facts_.index, *this)) {
        actions.push_back(entry(action.id, action.icon, action.text, action.text, action.run));
        actions.back().disabled = !action.enabled;
    }
}
