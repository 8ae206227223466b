// The orbital station of one body, for its command wheel.
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/pictures/SpaceBuilderArt.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/Price.h"
#include "rules/economy/StorageLogic.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/research/ResearchLogic.h"
#include "screens/space/SpaceTexts.h"
#include "screens/system/wheel/PlanetMenu.h"
#include "screens/system/wheel/SpecTexts.h"

using namespace palette;

namespace {

Text hourly(const Record& rates) { return rates.empty() ? tr("orb.none") : fmt(tr("orb.per_hour"), Price::text(rates)); }

Text hourly_at(Place at, int64_t level) {
    Record rates;
    for (auto [id, amount] : OrbitalLogic::open_resources(at)) rates.set(id, amount.real() * OrbitalLogic::level_def(level).level_mult);
    return hourly(rates);
}

Text state_of(Place at) {
    if (const OrbitalLogic::Work work = OrbitalLogic::work_at(at); work.is_building())
        return fmt(tr(work.building_to > 1 ? "orb.state.upgrading" : "orb.state.building"), Clock::format_duration(work.build_remaining));
    return tr(OrbitalLogic::is_exhausted(at) ? "orb.state.empty" : "orb.state.working");
}

Text stock_of(Place at) {
    List parts;
    for (auto [id, amount] : OrbitalLogic::open_resources(at)) {
        double left = OrbitalLogic::reserve_left(at, id);
        if (left > 0)
            parts.append(paired(StorageLogic::name_of(id), left >= ColonyLogic::Deposit::ENDLESS ? Text("∞") : fmt_amount(left)));
    }
    return parts.empty() ? tr("orb.state.empty") : text::join(parts, " · ");
}

Text price_of(int64_t level) {
    return joined({Price::text(OrbitalLogic::level_def(level).cost), Clock::format_duration(OrbitalLogic::level_def(level).build_seconds)});
}

// At gas giants stations are large enough to be seen: the yard, and the station of this level in it.
Texture yard_of(Place at) {
    return SpaceBuilderArt::is_gas_orbit(at) ? SpaceBuilderArt::station_backdrop(SpaceBuilderArt::orbital_body_id(at)) : Texture();
}

Texture station_of(Place at, int64_t level) {
    return SpaceBuilderArt::is_gas_orbit(at) ? SpaceBuilderArt::station(level) : Texture();
}

}

void PlanetMenu::add_station(Specs& list) {
    if (OrbitalLogic::exists(at_)) return add_standing_station(list);

    Text refusal = OrbitalLogic::check_build(at_);
    if (refusal == "body" || refusal == "empty" || refusal == "no_game") return;
    RadialSpec spec = {"orbital", "satellite", tr("orb.build")};
    allow(spec, refusal, price_of(1), SpaceTexts::orbital_refusal(refusal, 1));
    spec.action = [this, at = at_, name = info_.name()] {
        Text text = fmt(tr("orb.confirm.text"), name, hourly_at(at, 1), Clock::format_duration(OrbitalLogic::level_def(1).build_seconds),
                        OrbitalLogic::count() + 1, OrbitalLogic::limit());
        if (int64_t locked = OrbitalLogic::locked_level(at); locked > 0)
            text = text + "\n" + joined({tr("orb.locked"), ResearchLogic::level_needed("resources", locked)});
        ask({tr("orb.confirm.title"), "satellite", text, tr("orb.ok.build"), CYAN, OrbitalLogic::level_def(1).cost, false, yard_of(at),
             station_of(at, 1)},
            [at] { OrbitalLogic::start_build(at); });
    };
    list.push_back(std::move(spec));
}

// It has a ring of its own: how it is doing, and what can be done with it.
void PlanetMenu::add_standing_station(Specs& list) {
    const OrbitalLogic::Work work = OrbitalLogic::work_at(at_);
    RadialSpec spec = {"orbital", "satellite", tr("orb.name"),
                       joined({fmt(tr("orb.level"), std::max(OrbitalLogic::level(at_), work.building_to)), state_of(at_)})};
    RadialSpec state = {"state", "info", tr("orb.state"), state_of(at_)};
    if (work.is_building()) spec.progress = state.progress = work.build_progress;
    spec.children = {state, {"rate", "bolt", tr("orb.rate"), hourly(OrbitalLogic::rate_per_hour(at_))},
                     {"stock", "crate", tr("orb.stock"), stock_of(at_)}, station_upgrade(), station_end()};
    list.push_back(std::move(spec));
}

RadialSpec PlanetMenu::station_upgrade() {
    int64_t level = OrbitalLogic::level(at_), next = level + 1;
    RadialSpec spec = {"upgrade", "booster", tr("orb.upgrade")};
    Text refusal = level >= OrbitalLogic::max_level() ? Text("max") : OrbitalLogic::check_upgrade(at_);
    if (!refusal.empty()) {
        allow(spec, refusal, {}, SpaceTexts::orbital_refusal(refusal, level + 1));
        return spec;
    }
    allow(spec, {}, joined({fmt(tr("orb.lv_to"), level, next), price_of(next)}), {});
    spec.action = [this, next, at = at_] {
        const OrbitalLogic::Level& coming = OrbitalLogic::level_def(next);
        Text text = fmt(tr("orb.upgrade.text"), next, hourly_at(at, next), Clock::format_duration(coming.build_seconds));
        ask({fmt(tr("orb.upgrade.title"), next), "booster", text, tr("orb.ok.upgrade"), LIME, coming.cost, false,
             yard_of(at), station_of(at, next)},
            [at] { OrbitalLogic::start_upgrade(at); });
    };
    return spec;
}

RadialSpec PlanetMenu::station_end() {
    const Text refund = Price::text(OrbitalLogic::refund_of(std::max<int64_t>(OrbitalLogic::level(at_), 1)));
    return {"demolish", "cross", tr("orb.demolish"), fmt(tr("orb.demolish_sub"), refund), [this, at = at_] {
        ask({tr("orb.demolish.title"), "cross", tr("orb.demolish.text"), tr("orb.demolish")}, [at] { OrbitalLogic::demolish(at); });
    }};
}
