#include "screens/system/marks/WaveMarker.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/pictures/CosmicAtlas.h"
#include "rules/core/Clock.h"
#include "screens/cyber/CyberLegend.h"

namespace {

constexpr Colour ACID = Colour::hex(0xff3355), ELITE = Colour::hex(0xffc44d), BONE = Colour::hex(0xe4e2d6);
constexpr float TAP_REACH = 22, NAME = 62, LAP = 0.05f;               // LAP: radians a second
constexpr int64_t MOST_DRAWN = 7;

}

void WaveMarker::look() {
    CyberLogic::advance();
    CyberLegend::note_wave();
    const CyberLogic::Info info = CyberLogic::info();
    wave_.clear();
    if (info.live && info.system == scene().system) wave_ = info.contacts;
    if (CyberLogic::has_report()) report_waits();
}


// They circle the worlds they came to, each at its own distance, or the star.
MapSpot WaveMarker::place_of(const CyberLogic::Contact& contact, int number) const {
    const float radius = clamp(0.044f * std::min(width(), height()), 18.0f, 30.0f);
    const float turn = float(contact.angle) + LAP * clock() + 2.1f * float(number);
    const MapSpot world = map().body_screen(contact.body), star = map().star_screen();
    const bool at_world = world.shown();
    const Vec2 middle = at_world ? world.at : star.shown() ? star.at : size() / 2;
    const float orbit = at_world ? world.radius + 1.6f * radius + 14 + 6 * float(number % 3)
                                 : std::max(star.radius, 20.0f) + 40 + 14 * float(number);
    const Rect view = scene().camera.view_area();
    auto inside = [](float v, float from, float to) { return clamp(v, from, std::max(from, to)); };
    auto in_view = [&](Vec2 at) {
        return Vec2{inside(at.x, view.x + radius + 8, view.right() - radius - 8),
                    inside(at.y, view.y + radius + 8, view.bottom() - radius - 30)};
    };
    Vec2 at = in_view(middle + Vec2::from_angle(turn, orbit));       // those at the same edge keep apart, too

    const float apart = std::max(3.2f * radius + 14, UiKit::touchable(NAME));
    auto keep_off = [&](Vec2 other) {
        if (at.distance(other) >= apart) return;
        const Vec2 way = at - other;
        at = other + (way.length() < 0.5f ? Vec2::from_angle(turn) : way.normalized()) * apart;
    };
    for (int round = 0; round < 3; ++round) {          // who gives way to one may come too near to another
        if (!scene().vessa.empty()) keep_off(scene().vessa.center());
        for (const auto& [id, other] : places_) keep_off(other.at);
    }
    return {beside_controls(in_view(at), radius), radius};
}

void WaveMarker::place_all() {
    places_.clear();
    int number = 0;
    for (const CyberLogic::Contact& contact : wave_) {
        const MapSpot place = place_of(contact, number++);
        places_.push_back({contact.id, place});
    }
}

MapSpot WaveMarker::contact_screen(const Text& id) const {
    for (const auto& [contact, place] : places_)
        if (contact == id) return {place.at, std::max(place.radius + 8, TAP_REACH)};
    return {};
}

Text WaveMarker::contact_at(Vec2 point) const {
    Text found;
    float nearest = 1e9f;
    for (const auto& [id, place] : places_) {
        const float distance = place.at.distance(point);
        if (distance > std::max(place.radius + 8, TAP_REACH) || distance >= nearest) continue;
        nearest = distance;
        found = id;
    }
    return found;
}


bool WaveMarker::paint(Canvas& canvas) {
    places_.clear();
    marks_.clear();
    if (wave_.empty()) return false;

    place_all();
    const Text attacked = assault_.under_way() ? CyberLogic::sortie().contact() : Text();
    for (size_t i = 0; i < places_.size(); ++i) draw_contact(canvas, wave_[i], places_[i].second, places_[i].first != attacked);
    if (assault_.under_way()) assault_.draw(canvas);
    return true;
}

// The fleet on its way; then the battle, here and in the close-up. The saved sortie remembers its sounds.
void WaveMarker::follow_assault() {
    const CyberLogic::Sortie sortie = wave_.empty() ? CyberLogic::Sortie() : CyberLogic::sortie();
    const auto target = std::find_if(wave_.begin(), wave_.end(), [&](auto& contact) { return contact.id == sortie.contact(); });
    if (sortie.empty() || target == wave_.end()) assault_ = {};
    else if (!assault_.is(sortie)) {
        BattleSide machines = BattleSide::of_machines(target->type, target->count, target->elite);
        assault_ = {sortie, std::move(machines), sortie.arrives(), sortie.ends()};
    }
    for (const auto& [id, place] : places_)
        if (assault_.under_way() && id == sortie.contact()) assault_.follow(sortie, map(), place, clock());
}

// A wedge of its machines, from which rings go out. Those that fight have left it.
void WaveMarker::draw_contact(Canvas& canvas, const CyberLogic::Contact& contact, const MapSpot& place, bool at_rest) {
    const bool elite = contact.elite;
    const Colour colour = elite ? ELITE : ACID;
    const float ring = std::fmod(0.6f * clock() + 0.37f * float(contact.angle), 1.0f);
    canvas.disc(place.at, 1.5f * place.radius, colour.with_alpha(0.22f), colour.with_alpha(0));
    canvas.circle(place.at, place.radius * (1.15f + 0.55f * ring), colour.with_alpha(0.5f * (1 - ring)), 1.6f);

    const Texture art = CosmicAtlas::ship(contact.type, elite);
    const int64_t count = contact.type == "swarm" ? 1 : clamp<int64_t>(contact.count, 1, MOST_DRAWN);
    const float side = (count == 1 ? 2.25f : 1.35f) * place.radius;
    for (int64_t i = 0; at_rest && i < count; ++i) {
        const float beside = (float(i) - float(count - 1) / 2) * 0.59f * place.radius;
        const Vec2 at = place.at + Vec2{beside, 0.42f * std::fabs(beside)};
        canvas.texture(art, {at - Vec2{side, side} / 2, {side, side}});
    }

    Text name = fill(tr("cyber.map.lvl"), {{"level", contact.level}});
    if (contact.count > 1) name = fmt("%s ×%d", name, contact.count);
    if (elite && !contact.name.empty()) name = contact.name + " · " + name;
    marks_.push_back(name_below(canvas, place, name, elite ? ELITE : BONE).merged(Rect(place.at, {}).grown(0.8f * place.radius)));
}
