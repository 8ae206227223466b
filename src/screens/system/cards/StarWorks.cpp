#include "screens/system/cards/StarWorks.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/widgets/Chip.h"
#include "platform/widgets/Picture.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/HalfRingLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/star/StarInfluence.h"
#include "screens/space/SpaceTexts.h"
#include "screens/star/StarPortrait.h"
#include "screens/system/cards/WorldFacts.h"
#include "screens/system/map/MapWindow.h"
#include "screens/system/marks/HalfRingView.h"

#include <set>

using namespace palette;

namespace {

constexpr float PICTURE = 170, STAR = 3, UNBUILT = 0.4f;
constexpr const char* YIELDS[] = {"energy", "plasma", "tritium"};

Text percent(double share) { return text::fixed(100 * share, 0); }

Text brightness(double lum) { return lum >= 100 ? fmt_num(lum) : text::fixed(lum, lum >= 1 ? 1 : lum >= 0.01 ? 2 : 4); }

Text amount(const Text& what, double value) { return what == "tritium" ? text::fixed(value, 2) : fmt_amount(value); }

LevelCard::Line reason(const Refusal& refusal) { return {refusal.text, ORANGE, refusal.way}; }

LevelCard::Offer arcs(int64_t system) {
    const int64_t level = StarLogic::level(system), next = level + 1, tier = StarLogic::star_tier(system);
    const Text refusal = StarLogic::check_build(system);
    const bool rising = refusal == "building", done = refusal == "max";
    LevelCard::Offer offer{.id = "BuildArcs", .title = tr("space.collector.title"), .allowed = refusal.empty(), .rising = rising};
    if (level > 0) offer.level = fill(tr("space.collector.level"), {{"n", level}, {"max", StarLogic::MAX_LEVEL}});

    const StarSystem star = SystemGen::ensure(system);
    offer.lines.push_back({fill(tr("starfleet.arc.star"), {{"type", WorldFacts::star_name(star)}, {"tier", tier},
                                                           {"lum", brightness(star.star().light())}})});
    offer.lines.push_back({joined({fill(tr("starfleet.arc.capture"), {{"v", percent(StarLogic::capture(system))}}),
                                   fill(tr("starfleet.arc.activity"), {{"v", percent(StarLogic::activity(system))}}),
                                   fill(tr("starfleet.arc.energy"), {{"v", fmt_amount(StarLogic::energy_per_min(system))}})}), WHITE});
    if (done) {
        offer.lines.push_back({tr("space.collector.max"), CYAN});
        return offer;
    }
    offer.lines.push_back({fill(tr("starfleet.arc.next"), {{"n", next}, {"cap", percent(StarLogic::CAPTURE[size_t(next)])},
                                                           {"act", percent(StarLogic::ACTIVITY[size_t(next)])},
                                                           {"e", fmt_amount(StarLogic::energy_at(system, next))},
                                                           {"time", Clock::format_duration(StarLogic::build_seconds(system))}})});
    if (!rising) offer.lines.push_back(reason(SpaceTexts::arc_refusal(refusal, system)));
    offer.price = StarLogic::cost(system);
    offer.act = tr(level > 0 ? "space.collector.upgrade" : "space.collector.build");
    offer.task = [system] { return StarLogic::active_task(system); };
    offer.start = [system] { StarLogic::start_build(system); };
    return offer;
}

// What still stands in the way of the next segment, all of it at once.
std::vector<LevelCard::Line> ring_conditions(int64_t system) {
    std::vector<LevelCard::Line> lines;
    auto need = [&](bool met, const Text& text, const Destination& way = {}) {
        if (!met) lines.push_back({"• " + text, ORANGE, way});
    };
    const HalfRingLogic::Plan plan = HalfRingLogic::cfg();
    const int64_t centre = StationLogic::best_cc(system), yard = StationLogic::yard_built(system);
    need(ResearchLogic::is_done(plan.tech()), fmt(tr("space.ring.cond.tech"), tr("tech." + plan.tech() + ".name")),
         {"research", "tech", plan.tech()});
    need(StationLogic::vessa_here(system), tr("space.ring.cond.vessa"));
    need(centre >= plan.min_cc(), fmt(tr("space.ring.cond.colony"), plan.min_cc(), centre));
    need(yard >= plan.min_yard(), fmt(tr("space.ring.cond.yard"), plan.min_yard(), yard));
    return lines;
}

// "Energy 20 → 48": what another segment changes.
Text ring_gain(int64_t system, int64_t level) {
    List gains;
    for (const char* what : YIELDS) {
        auto at = [&](int64_t lvl) { return amount(what, HalfRingLogic::star_mult(system, what) * HalfRingLogic::base_output(lvl, what)); };
        gains.append(fmt("%s %s → %s", StorageLogic::name_of(what), at(level), at(level + 1)));
    }
    return labelled(fmt(tr("ui.v5.space.up_to"), level + 1), text::join(gains, " · "));
}

LevelCard::Offer ring(int64_t system) {
    const int64_t level = HalfRingLogic::level(system), most = HalfRingLogic::max_level(), next = level + 1;
    const Text refusal = HalfRingLogic::check_build(system);
    const bool rising = HalfRingLogic::building_segment(system) > 0, sweeping = HalfRingLogic::is_sweeping(system);
    LevelCard::Offer offer{.id = "BuildRing", .title = tr("space.ring.title"), .rising = rising};
    if (level > 0) offer.level = fmt(tr("space.ring.level"), level, most);

    const StarInfluence::Factors& star = StarInfluence::factors(system);
    if (sweeping) offer.lines.push_back({tr("space.ring.sweep"), CYAN});
    else if (level == 0) offer.lines.push_back({fmt(tr("space.ring.star"), fmt_amount(star.energy), fmt_amount(star.plasma))});
    if (level >= most) return offer;

    offer.lines.push_back({ring_gain(system, level), WHITE});
    const std::vector<LevelCard::Line> conditions = ring_conditions(system);
    offer.lines.insert(offer.lines.end(), conditions.begin(), conditions.end());
    if (refusal == "resources") offer.lines.push_back({tr("space.err.resources"), ORANGE});
    offer.price = HalfRingLogic::cost_at(next, system);
    offer.seconds = HalfRingLogic::build_seconds(next, system);
    offer.allowed = refusal.empty();
    offer.act = level > 0 ? fmt(tr("space.ring.upgrade"), next) : tr("space.ring.build");
    offer.task = [system] { return HalfRingLogic::active_task(system); };
    offer.start = [system] { HalfRingLogic::start_build(system); };
    return offer;
}


Text yard_effect(int64_t system, int64_t level) {
    const double discount = FleetLogic::ship_discount(system, level);
    return joined({fmt(tr("space.eff.shipyard"), std::round(100 * discount)),
                   discount < FleetLogic::MAX_DISCOUNT ? Text() : tr("space.eff.shipyard_most")});
}

Text station_effect(const StationLogic::Type& type, int64_t system, int64_t level) {
    const double eff = StationLogic::eff(level);
    if (type.id == "sp_harvester_dock") return fmt(tr("space.eff.harvest"), std::round(100 * type.harvest * eff), type.harvesters);
    if (type.id == "sp_shipyard") return yard_effect(system, level);
    if (type.id != "sp_defense") return {};
    return fmt(tr("space.eff.defense"), fmt_amount(StationLogic::defense_at(level) * ThreatLogic::defense_mult(system)));
}

LevelCard::Offer station(Place at, const StationLogic::Type& type) {
    const StationLogic::Station standing = StationLogic::entry(at, type.id);
    const int64_t level = standing.level(), next = level + 1;
    const Text id = type.id, refusal = StationLogic::check_build(at, id);
    const bool rising = standing.task() > 0, done = level >= type.max_level;
    LevelCard::Offer offer{.id = StationLogic::uid(id, at.body), .title = joined({tr(type.name_key), SystemGen::body(at).name()}),
                           .allowed = refusal.empty(), .rising = rising};
    if (level > 0) offer.level = fmt(tr("space.st.level"), level, type.max_level);
    offer.lines.push_back({station_effect(type, at.system, std::max<int64_t>(level, 1)), WHITE});
    offer.act = done ? tr("ui.moons.max") : level > 0 ? fmt(tr("ui.moons.upgrade"), next) : tr("space.st.build");
    offer.task = [at, id] { return StationLogic::active_task(at, id); };
    offer.start = [at, id] { StationLogic::start_build(at, id); };
    if (rising || done) return offer;

    offer.lines.push_back(reason(SpaceTexts::station_refusal(refusal, id, at.system)));
    offer.price = StationLogic::cost_at(id, next, at.system);
    offer.seconds = StationLogic::time_at(id, next, at);
    return offer;
}

// Those that stand here, and the next one if there is a place for it. A kind that has none is shown too, and says why.
std::vector<LevelCard::Offer> stations(int64_t system) {
    std::vector<LevelCard::Offer> offers;
    for (Text id : StationLogic::own_ids()) {
        const StationLogic::Type& type = StationLogic::def(id);
        std::set<int64_t> bodies;
        for (Place at : StationLogic::targets(system, type.id)) bodies.insert(at.body);
        for (const auto& station : StationLogic::built(system, type.id)) bodies.insert(station.body());    // its place may count no longer
        int64_t free = -1, standing = 0;
        for (int64_t body : bodies) {
            if (StationLogic::entry({system, body}, type.id).empty()) {
                if (free < 0) free = body;
                continue;
            }
            offers.push_back(station({system, body}, type));
            ++standing;
        }
        if (standing == 0 || (free >= 0 && (type.most == 0 || standing < type.most))) offers.push_back(station({system, free}, type));
    }
    return offers;
}

}


StarWorks::StarWorks(int64_t system, const Text& first) : Fluent(12), system_(system), arcs_first_(first == "collector") {}

MapWindow& StarWorks::open(Node& host, int64_t system, const Text& first) {
    const MapWindow::Head head = {"space.title", "star", SystemGen::ensure(system).name(), false};
    return MapWindow::open(host, head, [system, first] { return make<StarWorks>(system, first); });
}

void StarWorks::build() {
    if (arcs_first_) arcs_ = &add<Column>(8);
    auto& view = add<Node>().clip(true).min_height(PICTURE);
    view.add<StarPortrait>(SystemGen::ensure(system_).star()).zoom(STAR).pin({0.5f, 0.5f});
    picture_ = &view.add<TextureRect>(Texture(), PictureFit::Cover).cover();
    auto& head = add<Row>(10);
    pips_ = &head.add<LevelPips>().center_y();
    output_ = &head.add<Flow>(6).expand_x();
    ring_ = &add<Column>(8);
    UiKit::style_header(add<Label>(), UiKit::Role::Caption, CYAN).name("Stations");
    stations_ = &add<Column>(8);
    if (!arcs_first_) arcs_ = &add<Column>(8);

    auto soon = [this] { later_once("refresh", [this] { refresh(); }); };
    Sim::state_changed.connect(this, soon);
    Sim::resources_changed.connect(this, soon);
    Clock::tick.connect(this, [this] { refresh(); });
    refresh();
}

void StarWorks::translated() { refresh(); }

void StarWorks::refresh() {
    if (!ring_ || !Sim::started()) return;

    const std::vector<LevelCard::Offer> around = {arcs(system_)}, half_ring = {ring(system_)}, docks = stations(system_);
    List state;
    for (const auto* offers : {&around, &half_ring, &docks})
        for (const LevelCard::Offer& offer : *offers) state.append(offer.state());
    if (shown_.anew(state)) {
        find<Label>("Stations")->text(capitals(tr("space.stations")));
        fill(*arcs_, around);
        fill(*ring_, half_ring);
        fill(*stations_, docks);
        show_ring();
    }
    for (Column* list : {arcs_.get(), ring_.get(), stations_.get()})
        for (LevelCard* card : list->children<LevelCard>()) card->refresh();
}

void StarWorks::fill(Column& list, const std::vector<LevelCard::Offer>& offers) {
    list.free_children();
    for (const LevelCard::Offer& offer : offers) list.add<LevelCard>(offer);
}

void StarWorks::show_ring() {
    const int64_t level = HalfRingLogic::level(system_);
    picture_->texture(HalfRingView::hero_texture(std::max<int64_t>(HalfRingView::tier_for_level(level), 1), std::max<int64_t>(level, 1)));
    picture_->opacity(level > 0 ? 1 : UNBUILT);
    pips_->show(level, HalfRingLogic::max_level(), HalfRingLogic::building_segment(system_) > 0);
    output_->free_children();
    for (const char* what : YIELDS) {
        if (level <= 0) break;
        const Text value = fmt("+%s", amount(what, HalfRingLogic::output(system_, what)));
        output_->add<Chip>(Chip::Content{.prefix = StorageLogic::name_of(what), .value = value, .caption = tr("ui.v5.space.per_min"),
                                                   .edge = HalfRingLogic::is_sweeping(system_) ? MUTED : NEON_BLUE,
                                                   .size = UiKit::readable(13)});
    }
}
