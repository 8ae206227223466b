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
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/HalfRingLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/star/StarInfluence.h"
#include "screens/space/SpaceTexts.h"
#include "screens/system/cards/WorldFacts.h"
#include "screens/system/map/MapWindow.h"
#include "screens/system/marks/HalfRingView.h"

using namespace palette;

namespace {

constexpr float PICTURE = 170, UNBUILT = 0.4f;
constexpr const char* YIELDS[] = {"energy", "plasma", "tritium"};

Text percent(double share) { return text::fixed(100 * share, 0); }

Text brightness(double lum) { return lum >= 100 ? fmt_num(lum) : text::fixed(lum, lum >= 1 ? 1 : lum >= 0.01 ? 2 : 4); }

Text amount(const Text& what, double value) { return what == "tritium" ? text::fixed(value, 2) : fmt_amount(value); }

Text duration(double seconds) { return Clock::format_duration(seconds); }


LevelCard::Offer arcs(int64_t system) {
    const int64_t level = StarLogic::level(system), next = level + 1, tier = StarLogic::star_tier(system);
    const Text refusal = StarLogic::check_build(system);
    const bool rising = refusal == "building", done = refusal == "max";
    LevelCard::Offer offer{.id = "BuildArcs", .title = tr("space.collector.title"), .allowed = refusal.empty(), .rising = rising};
    if (level > 0) offer.level = fill(tr("space.collector.level"), {{"n", level}, {"max", StarLogic::MAX_LEVEL}});

    const StarSystem star = SystemGen::ensure(system);
    offer.lines.push_back({fill(tr("starfleet.arc.star"), {{"type", WorldFacts::star_name(star)}, {"tier", tier},
                                                           {"lum", brightness(StarLogic::star_of(system).real("lum"))}})});
    offer.lines.push_back({joined({fill(tr("starfleet.arc.capture"), {{"v", percent(StarLogic::capture(system))}}),
                                   fill(tr("starfleet.arc.activity"), {{"v", percent(StarLogic::activity(system))}}),
                                   fill(tr("starfleet.arc.energy"), {{"v", fmt_amount(StarLogic::energy_per_min(system))}})}), WHITE});
    if (done) {
        offer.lines.push_back({tr("space.collector.max"), CYAN});
        return offer;
    }
    const double caught = StarLogic::CAPTURE[size_t(next)];
    offer.lines.push_back({fill(tr("starfleet.arc.next"), {{"n", next}, {"cap", percent(caught)},
                                                           {"act", percent(StarLogic::ACTIVITY[size_t(next)])},
                                                           {"e", fmt_amount(StarLogic::whole_energy(system) * caught)},
                                                           {"time", duration(Clock::tier_duration(std::min<int64_t>(tier + 1, 4)))}})});
    if (!rising) offer.lines.push_back({SpaceTexts::arc_refusal(refusal, system), ORANGE});
    offer.price = StarLogic::cost(system);
    offer.act = tr(level > 0 ? "space.collector.upgrade" : "space.collector.build");
    offer.task = [system] { return Clock::task(StarLogic::arc(system).whole("pending_task")); };
    offer.start = [system] { StarLogic::start_build(system); };
    return offer;
}

// What still stands in the way of the next segment, all of it at once.
std::vector<LevelCard::Line> ring_conditions(int64_t system) {
    std::vector<LevelCard::Line> lines;
    auto need = [&](bool met, const Text& text) {
        if (!met) lines.push_back({"• " + text, ORANGE});
    };
    const Record plan = HalfRingLogic::cfg();
    const Text tech = plan.text("tech", "spc_halfring");
    const int64_t centre = plan.whole("min_cc", 4), yard = plan.whole("min_yard", 2);
    const int64_t best = StationLogic::best_cc(system), have = StationLogic::yard_built(system);
    need(ResearchLogic::is_done(tech), fmt(tr("space.ring.cond.tech"), tr("tech." + tech + ".name")));
    need(StationLogic::vessa_here(system), tr("space.ring.cond.vessa"));
    need(best >= centre, fmt(tr("space.ring.cond.colony"), centre, best));
    need(have >= yard, fmt(tr("space.ring.cond.yard"), yard, have));
    return lines;
}

// "Energy 20 → 48": what another segment changes.
Text ring_gain(int64_t system, int64_t level) {
    const Record now = HalfRingLogic::base_output(level), then = HalfRingLogic::base_output(level + 1);
    List gains;
    for (const char* what : YIELDS) {
        const double star = HalfRingLogic::star_mult(system, what);
        gains.append(
            fmt("%s %s → %s", StorageLogic::name_of(what), amount(what, star * now.real(what)), amount(what, star * then.real(what))));
    }
    return fmt(tr("ui.v5.space.up_to"), level + 1) + ": " + text::join(gains, " · ");
}

LevelCard::Offer ring(int64_t system) {
    const int64_t level = HalfRingLogic::level(system), most = HalfRingLogic::max_level(), next = level + 1;
    const Text refusal = HalfRingLogic::check_build(system);
    const bool rising = HalfRingLogic::building_segment(system) > 0, sweeping = HalfRingLogic::is_sweeping(system);
    LevelCard::Offer offer{.id = "BuildRing", .title = tr("space.ring.title"), .rising = rising};
    if (level > 0) offer.level = fmt(tr("space.ring.level"), level, most);

    auto share = [&](const char* what) { return fmt_amount(StarInfluence::base_mult(system, what)); };
    if (sweeping) offer.lines.push_back({tr("space.ring.sweep"), CYAN});
    else if (level == 0) offer.lines.push_back({fmt(tr("space.ring.star"), share("energy"), share("plasma"))});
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


Text station_effect(const Text& id, int64_t level) {
    const Record effect = StationLogic::def(id).record("effect");
    const double eff = StationLogic::eff(level);
    if (id == "sp_harvester_dock") {
        return fmt(tr("space.eff.harvest"), std::round(100 * effect.real("harvest", 0.2) * eff), effect.whole("extra_harvesters", 1));
    }
    if (id == "sp_shipyard")
        return fmt(tr("space.eff.shipyard"), std::round(100 * (effect.real("ship_discount", 0.1) + 0.05 * double(level - 1))));
    return id == "sp_defense" ? fmt(tr("space.eff.defense"), fmt_amount(effect.real("defense_ui", 40) * eff)) : Text();
}

LevelCard::Offer station(int64_t system, const Text& id, int64_t body) {
    const int64_t level = StationLogic::level(system, id, body), most = StationLogic::max_level(id), next = level + 1;
    const Text refusal = StationLogic::check_build(system, id, body);
    const bool rising = StationLogic::entry(system, id, body).whole("task") > 0, done = level >= most;
    const Text place = SystemGen::ensure(system).bodies().at(body).name();
    LevelCard::Offer offer{.id = fmt("%s:%d", id, body), .title = joined({tr(StationLogic::def(id).text("name_key")), place}),
                           .allowed = refusal.empty() && !rising && !done, .rising = rising};
    if (level > 0) offer.level = fmt(tr("space.st.level"), level, most);
    offer.lines.push_back({station_effect(id, std::max<int64_t>(level, 1)), WHITE});
    offer.act = done ? tr("ui.moons.max") : level > 0 ? fmt(tr("ui.moons.upgrade"), next) : tr("space.st.build");
    offer.task = [=] { return StationLogic::active_task(system, id, body); };
    offer.start = [=] { StationLogic::start_build(system, id, body); };
    if (rising || done) return offer;

    offer.lines.push_back({SpaceTexts::station_refusal(refusal, id, system), ORANGE});
    offer.price = StationLogic::cost_at(id, next, system);
    offer.seconds = StationLogic::time_at(id, next, system, body);
    return offer;
}

// Those that stand here, and the next one if there is a place for it. A kind that has none is shown too, and says why.
std::vector<LevelCard::Offer> stations(int64_t system) {
    constexpr int64_t MANY = 99;
    std::vector<LevelCard::Offer> offers;
    for (Text id : StationLogic::own_ids()) {
        const Record def = StationLogic::def(id);
        int64_t free = -1, standing = 0, limit = def.text("limit") == "system" ? def.whole("limit_n", 1) : MANY;
        List places = StationLogic::targets(system, id);
        for (Record station : StationLogic::built(system, id))             // it works on, also when its place no longer counts
            if (const int64_t body = station.whole("body", -1); !places.has(body)) places.append(body);
        for (const Value& body : places) {
            if (StationLogic::entry(system, id, body.whole()).empty()) {
                if (free < 0) free = body.whole();
                continue;
            }
            offers.push_back(station(system, id, body.whole()));
            ++standing;
        }
        if (standing == 0 || (free >= 0 && standing < limit)) offers.push_back(station(system, id, free));
    }
    return offers;
}

}


StarWorks::StarWorks(int64_t system, const Text& first) : Fluent(12), system_(system), arcs_first_(first == "collector") {}

MapWindow& StarWorks::open(Node& host, int64_t system, const Text& first) {
    const Text name = UiKit::is_phone() ? Text() : SystemGen::ensure(system).name();         // no room beside the title
    return MapWindow::open(host, {tr("space.title"), "star", name}, make<StarWorks>(system, first));
}

void StarWorks::build() {
    if (arcs_first_) arcs_ = &add<Column>(8);
    picture_ = &add<TextureRect>(Texture(), PictureFit::Whole).min_height(PICTURE);
    auto& head = add<Row>(10);
    pips_ = &head.add<LevelPips>().center_y();
    output_ = &head.add<Flow>(6).expand_x();
    ring_ = &add<Column>(8);
    UiKit::style_header(add<Label>(tr("space.stations")), UiKit::Role::Caption, CYAN).name("Stations");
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
