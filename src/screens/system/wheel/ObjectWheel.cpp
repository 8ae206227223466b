#include "screens/system/wheel/ObjectWheel.h"

#include "base/clock.h"
#include "base/text.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "screens/cyber/CyberLegend.h"
#include "screens/fleet/BattleReport.h"
#include "screens/pirates/LairReport.h"
#include "screens/pirates/PiratePanel.h"
#include "screens/system/map/MapWindow.h"
#include "screens/system/marks/CometView.h"
#include "screens/system/marks/HalfRingView.h"
#include "screens/system/marks/LairMarker.h"
#include "screens/system/marks/MegaMarker.h"
#include "screens/system/marks/NexusView.h"
#include "screens/system/marks/OrbitalView.h"
#include "screens/system/marks/WaveMarker.h"
#include "screens/system/wheel/ObjectActions.h"

namespace {

constexpr float FAR = 1e9f, MARKER = 16, STAR = 26, EXPEDITION = 10, BETWEEN_NAMES = 4;
constexpr float SMALLER_SUNS = 0.68f;                  // of the largest one's radius
constexpr int64_t DOUBLE_TAP = 450;                    // milliseconds
constexpr std::string_view NODE = "nexus:", CONTACT = "cyber:";   // before the id of one

Text id_after(std::string_view kind, const Text& thing) {
    return text::starts(thing, kind) ? Text(thing.view().substr(kind.size())) : Text();
}

// A chance is fought out once for each state of the enemy, not on every glance at the wheel.
struct Odds {
    Text state;
    Battle::Forecast forecast;

    const Battle::Forecast& of(const List& now, const std::function<Battle::Forecast()>& fight) {
        if (Text told = canonical(now); told != state) *this = {told, fight()};
        return forecast;
    }
};

}

ObjectWheel::ObjectWheel(SystemMap& map, std::function<Rect()> safe) : map_(&map), safe_(std::move(safe)) {
    cover().pointer(Pointer::Ignore);
}

void ObjectWheel::build() {
    comet_ = &map_->add<CometView>(*map_);
    mega_ = &map_->add<MegaMarker>(*map_);
    lair_ = &map_->add<LairMarker>(*map_);
    lair_->report_waits.connect(this, [this](const Record& report) { open_report(report); });
    nexus_ = &map_->add<NexusView>(*map_);
    waves_ = &map_->add<WaveMarker>(*map_);
    map_->marks_hook = [this] {
        std::vector<Rect> marks = nexus_->marks();
        for (const Rect& mark : waves_->marks()) marks.push_back(mark.grown(BETWEEN_NAMES));
        for (const Rect& mark : {lair_->mark(), lair_->close_up(), waves_->close_up(), mega_->mark(), comet_->name_place()})
            if (!mark.empty()) marks.push_back(mark.grown(BETWEEN_NAMES));
        return marks;
    };
    waves_->report_waits.connect(this, [this] { open_wave_report(); });
    ring_ = &HalfRingView::attach(*map_);
    orbital_ = &map_->add<OrbitalView>(*map_);
    wheel_ = &add<PlanetRadial>(PlanetRadial::Host{
        .specs = [this] { return thing_.specs(); },
        .anchor = [this] { return thing_.spot(); },
        .info = [this] { return thing_.info(); },
        .safe = safe_,
    });
    wheel_->closed.connect(this, [this] { nexus_->select({}); });
    for (BattleMarker* enemies : std::initializer_list<BattleMarker*>{lair_.get(), waves_.get()})
        enemies->fleet_sent.connect(this, [this] { wheel_->close(); });    // the flight and the fight are seen on the map
}

void ObjectWheel::open_star() {
    if (!map_->star_screen().shown()) map_->show_all(true);
    Thing thing = star(-1);
    if (!wheel_->is_open() || wheel_->key() != thing.key) toggle(std::move(thing));
}

void ObjectWheel::open_machines() {
    const std::vector<CyberLogic::Contact> contacts = CyberLogic::contacts();
    if (!contacts.empty() && waves_->contact_screen(contacts[0].id).shown()) toggle(machines(contacts[0].id));
    else Navigator::open_hub("factions");              // they are elsewhere, or still to come
}

bool ObjectWheel::open(const Text& thing) {
    const MapSpot spot = thing == "vessa" ? map_->vessa_screen() : thing == "station" ? ring_->station_screen()
                       : thing == "comet" ? comet_->comet_screen() : thing == "mega" ? mega_->mega_screen()
                       : thing == "pirate" ? lair_->lair_screen()
                       : text::starts(thing, NODE) ? nexus_->node_screen(id_after(NODE, thing)) : MapSpot();
    return spot.shown() && tap(spot.at);
}

void ObjectWheel::close() {
    if (wheel_) wheel_->close(true);
}

// A second tap closes what the first one opened, unless both are one double tap.
void ObjectWheel::toggle(Thing thing) {
    if (wheel_->is_open() && wheel_->key() == thing.key) {
        if (wall::milliseconds() - opened_at_ > DOUBLE_TAP) wheel_->close();
        return;
    }
    thing_ = std::move(thing);
    opened_at_ = wall::milliseconds();
    opened();
    nexus_->select(id_after(NODE, thing_.key));
    wheel_->open(thing_.key);
}


// Whatever lies nearer to the tap than a world's middle comes before that world.
bool ObjectWheel::tap(Vec2 point) {
    int64_t body = map_->body_at(point);
    float world_distance = body < 0 ? FAR : map_->body_screen(body).at.distance(point);
    if (tap_marker(point, std::min(UiKit::px(MARKER), world_distance))) return true;

    Thing thing = thing_at(point, world_distance);
    if (int64_t station = thing.key.empty() ? orbital_->station_at(point) : -1; station >= 0) {
        if (orbital_->station_screen(station).at.distance(point) < world_distance) {
            station_chosen(station);
            return true;
        }
    }
    if (thing.key.empty()) thing = star_at(point, body >= 0);
    if (thing.key.empty()) return false;
    toggle(std::move(thing));
    return true;
}

bool ObjectWheel::tap_marker(Vec2 point, float reach) {
    if (auto body = map_->scouts_drawn().nearest(point, reach)) {
        scout_chosen(*body);
        return true;
    }
    auto expedition = map_->expeditions_drawn().nearest(point, reach);
    if (int64_t body = orbital_->carrier_at(point, reach); body >= 0 && !expedition) {
        station_chosen(body);
        return true;
    }
    if (!expedition && lair_->has_group_at(point, reach)) {
        toggle(pirates());
        return true;
    }
    if (!expedition) return false;
    auto spot = [this, key = *expedition] {
        auto at = map_->expeditions_drawn().at(key);
        return at ? MapSpot{*at, EXPEDITION} : MapSpot();
    };
    toggle({"expedition:" + *expedition, ObjectActions::expedition, spot, ObjectActions::expedition_info});
    return true;
}

ObjectWheel::Thing ObjectWheel::thing_at(Vec2 point, float world_distance) const {
    const int64_t system = map_->scene().system;
    auto meant = [&](const MapSpot& spot) { return spot.has(point) && spot.at.distance(point) < world_distance; };
    auto choose = [this](int64_t body) { body_chosen(body); };
    if (meant(map_->deployed_marker())) {
        const VessaFleetLogic::Vessa sister = map_->sister();
        return {"sister:" + sister.id, [sister, choose] { return ObjectActions::sister(sister, choose); },
                [this] { return map_->deployed_marker(); }, [sister] { return ObjectActions::sister_info(sister); }};
    }
    if (meant(map_->vessa_screen())) {
        return {"vessa", [this, system, choose] { return ObjectActions::vessa({system, last_body_}, choose); },
                [this] { return map_->vessa_screen(); }, ObjectActions::vessa_info};
    }
    if (meant(ring_->station_screen())) {
        return {"station", [this, system] { return ObjectActions::half_ring(system, [this](const Text& first) { works_chosen(first); }); },
                [this] { return ring_->station_screen(); }, [system] { return ObjectActions::half_ring_info(system); }};
    }
    if (meant(comet_->comet_screen())) {
        return {"comet", [system] { return ObjectActions::comet(system); },
                [this] { return comet_->comet_screen(); }, [system] { return ObjectActions::comet_info(system); }};
    }

    // Pirates hide behind structures: a press means whatever it is nearer to.
    const MapSpot lair = lair_->lair_screen();
    const bool near_lair = meant(lair);
    if (near_lair) world_distance = lair.at.distance(point);
    if (Text node = nexus_->node_at(point); !node.empty() && nexus_->node_screen(node).at.distance(point) <= world_distance)
        return nexus_node(node);
    if (meant(mega_->mega_screen())) {
        return {"mega", [system] { return ObjectActions::megastructure(system); },
                [this] { return mega_->mega_screen(); }, [system] { return ObjectActions::megastructure_info(system); }};
    }
    if (const Text contact = waves_->contact_at(point); !contact.empty() && meant(waves_->contact_screen(contact)))
        return machines(contact);
    return near_lair ? pirates() : Thing();
}

ObjectWheel::Thing ObjectWheel::nexus_node(const Text& id) const {
    return {Text(NODE) + id, [id] { return ObjectActions::nexus_node(id); }, [this, id] { return nexus_->node_screen(id); },
            [id] { return ObjectActions::nexus_info(id); }};
}

ObjectWheel::Thing ObjectWheel::machines(const Text& contact) const {
    auto specs = [this, contact, odds = Odds()]() mutable {
        const List state = List::of(CyberLogic::contact_info(contact).count, CyberLogic::check_attack(contact), FleetLogic::strike_group());
        return ObjectActions::machines(contact, odds.of(state, [&] { return ObjectActions::machines_odds(contact); }), *map_);
    };
    return {Text(CONTACT) + contact, specs, [this, contact] { return waves_->contact_screen(contact); },
            [contact] { return ObjectActions::machines_info(contact); }};
}

ObjectWheel::Thing ObjectWheel::pirates() const {
    auto specs = [this, odds = Odds()]() mutable {
        const PirateLogic::Siege lair = lair_->current_lair();
        const List state = List::of(lair.id, lair.level, lair.stage, lair.cleared, FleetLogic::strike_group());
        const Battle::Forecast& forecast = odds.of(state, [&] { return ObjectActions::lair_odds(lair.id); });
        return ObjectActions::pirates(lair, forecast.win, [this] { open_pirate_window(); });
    };
    return {"pirates", specs, [this] { return lair_->lair_screen(); },
            [this] { return ObjectActions::pirates_info(lair_->current_lair()); }};
}

void ObjectWheel::open_pirate_window() const {
    MapWindow::open(*map_, {"pirates.title", "pirate", {}}, [system = map_->scene().system] {
        auto panel = make<PiratePanel>(PiratePanel::System);
        PiratePanel& pirates = *panel;
        pirates.set_system(system);
        pirates.replay_started.connect(&pirates, [&pirates] { pirates.above<MapWindow>()->close(); });     // the flight is seen on the map
        return panel;
    });
}

void ObjectWheel::open_report(const Record& report) {
    if (report_ || !visible_in_tree() || Navigator::current()->modal_open()) return;
    report_ = &MapWindow::open(*map_, {"pirates.title", "sword", {}}, [report] { return make<LairReport>(report); });
    report_->closed.connect(this, [serial = report.whole("serial", -1)] { PirateLogic::acknowledge_report(serial); });
}

// Several are told one after the other.
void ObjectWheel::open_wave_report() {
    if (report_ || !visible_in_tree() || Navigator::current()->modal_open()) return;
    const Battle::Report battle = CyberLogic::take_pending_report();
    report_ = &MapWindow::open(*map_, {"cyber.last_battle", "robot", tr(battle.target())}, [battle] { return make<BattleReport>(battle); });
}

// One sun of several, or the only one.
ObjectWheel::Thing ObjectWheel::star_at(Vec2 point, bool on_world) const {
    const int64_t sun = on_world ? -1 : map_->scene().stellar_component_at(point);
    const MapSpot spot = map_->star_screen();
    bool hit = spot.shown() && spot.at.distance(point) <= std::max(spot.radius, STAR);
    return sun >= 0 || (hit && !on_world) ? star(sun) : Thing();
}

ObjectWheel::Thing ObjectWheel::star(int64_t sun) const {
    const int64_t system = map_->scene().system;
    auto spot = [this, sun] {
        auto suns = map_->scene().stellar_components();
        if (sun < 0 || sun >= int64_t(suns.size())) return map_->star_screen();
        return MapSpot{suns[size_t(sun)].at, std::max(5.0f, map_->scene().star_radius * (sun == 0 ? 1 : SMALLER_SUNS))};
    };
    Text id = sun < 0 ? Text() : map_->scene().stellar_components()[size_t(sun)].id;
    return {fmt("star:%d", sun), [this, system, id] {
                return ObjectActions::star(system, id, [this] { influence_chosen(); }, [this](const Text& first) { works_chosen(first); });
            }, spot,
            [system, id] { return ObjectActions::star_info(system, id); }};
}
