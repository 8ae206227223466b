#include "screens/star/StarInfluencePanel.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Visible.h"
#include "kit/hub/HubWidgets.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/star/StarInfluence.h"
#include "screens/star/StarPortrait.h"
#include "screens/system/cards/WorldFacts.h"

using namespace palette;

namespace {

using StarInfluence::Factors;
struct Factor { double Factors::*value; const char *id, *icon; bool less_is_better; };
constexpr Factor FACTORS[] = {
    {&Factors::energy, "energy", "res.energy", false},     {&Factors::life, "life", "state.habitable", false},
    {&Factors::hazard, "hazard", "state.danger", true},    {&Factors::flare, "flare", "shop.solar_flare", true},
    {&Factors::science, "science", "res.science", false},  {&Factors::plasma, "plasma", "res.plasma", false},
    {&Factors::travel, "travel", "fleet.expedition", true}, {&Factors::build, "build", "shop.build_speed", true},
};
constexpr double EVEN = 0.04, STORMY = 0.1;

struct Verdict { Text value, tone; };                  // tones of a tag: "lit" helps, "gold" hinders

// Surveys note the radiation, and nothing suffers from it.
bool is_only_told(const Factor& factor) { return factor.value == &Factors::hazard; }

Verdict judge(const Factor& factor, double value) {
    if (factor.value == &Factors::flare)
        return {fmt(tr("ui.hubw.per_hour"), fmt_percent(std::round(value * 100))), value <= 0 ? "dim" : value < STORMY ? "" : "gold"};
    double by = value - 1;
    if (std::abs(by) <= EVEN) return {fmt_percent("±0"), "dim"};
    const char* tone = is_only_told(factor) ? "dim" : (by > 0) != factor.less_is_better ? "lit" : "gold";
    return {fmt_percent(fmt("%s%d", by > 0 ? "+" : "−", std::round(std::abs(by) * 100))), tone};
}

Text verdict_text(const Text& tone) {
    return tr(tone == "lit" ? "hubb.star.v.good" : tone == "gold" ? "hubb.star.v.bad" : "hubb.star.v.even");
}

Text amount(double value, const char* unit) {
    if (value <= 0) return "—";
    if (value >= 100000) return text::scientific(value, 1) + unit;
    return text::fixed(value, value >= 100 ? 0 : value >= 10 ? 1 : value >= 0.01 ? 2 : 3) + unit;
}

Text tone_of(double multiplier) { return std::abs(multiplier - 1) <= EVEN ? "dim" : multiplier > 1 ? "lit" : "gold"; }

}

StarInfluencePanel::StarInfluencePanel() : Fluent(HubKit::u(10)) { expand_x(); }

void StarInfluencePanel::build() {
    star_ = &HubWidgets::card(*this, {}, 0.3f);
    HubWidgets::sec(*this, tr("hubb.star.influence")).name("Influence");
    factors_ = &HubWidgets::vbox(*this);
    rule_ = &HubWidgets::lbl(*this, {}, UiKit::Role::Caption, ORANGE);

    HubWidgets::sec(*this, tr("hubb.star.event")).name("Weather");
    auto& row = HubWidgets::hbox(HubWidgets::card(*this), 12);
    ring_ = &row.add<HubKit::Ring>(58, ORANGE).expand_x(0);
    auto& lines = row.add<Column>(4);
    lines.expand_x().center_y();
    weather_ = &HubWidgets::lbl(lines, {}, UiKit::Role::Body, CYAN);
    event_ = &HubWidgets::lbl(lines, {}, UiKit::Role::Body);
    next_ = &HubWidgets::lbl(lines, {}, UiKit::Role::Caption, MUTED);
    world_ = &HubWidgets::vbox(*this);
    advice_ = &HubWidgets::lbl(HubWidgets::card(*this), {}, UiKit::Role::Caption, MUTED);

    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    every(1, [this] { if (visible_in_tree()) tick(); });
    refresh();
}

void StarInfluencePanel::shown() { refresh(); }

void StarInfluencePanel::translated() {
    if (auto* title = find<HubKit::SectionHeader>("Influence")) title->title(tr("hubb.star.influence"));
    if (auto* title = find<HubKit::SectionHeader>("Weather")) title->title(tr("hubb.star.event"));
    refresh();
}

void StarInfluencePanel::set_system(int64_t system) {
    if (system == system_) return;
    system_ = system;
    refresh();
}

void StarInfluencePanel::set_body(int64_t body) {
    if (body == body_) return;
    body_ = body;
    refresh();
}

void StarInfluencePanel::refresh() {
    if (!star_ || !Sim::started()) return;

    if (shown_.anew(system_, body_, StarInfluence::star_id(system_))) {
        star_->free_children();
        fill_star(*star_);
        fill_factors();
        fill_body();
        const Text special = StarInfluence::factors(system_).special, rule = tr("starinf.rule." + special);
        rule_->text(special == "scorch" ? fmt(rule, StarInfluence::scorch_au(system_)) : rule).visible(!special.empty());
    }
    tick();
    advice_->text(tr("hubb.star.adv." + advice()));
}


void StarInfluencePanel::fill_star(Node& card) {
    const StarSystem system = SystemGen::ensure(system_);
    const Star star = system.star();
    auto& head = HubWidgets::hbox(card, 12);
    head.add<StarPortrait>(star);
    auto& names = head.add<Column>(4);
    names.expand_x().center_y();
    HubWidgets::title(names, WorldFacts::star_name(system));
    const Text group = "ui.body.class." + word_of(Data::get_entry(StarInfluence::star_id(system_)).family());
    if (star.built()) HubWidgets::lbl(names, tr("nexus.kicker.nexus"), UiKit::Role::Caption, CYAN);
    else if (has_tr(group)) HubWidgets::lbl(names, tr(group), UiKit::Role::Caption, CYAN);
    Text about = tr("starinf.desc." + StarInfluence::factors(system_).about);
    if (!star.built()) HubWidgets::lbl(card, about, UiKit::Role::Body, WHITE.with_alpha(0.85f));

    auto& numbers = card.add<HubWidgets::AutoGrid>(118, 4);
    const double kelvin = star.kelvin();
    HubWidgets::stat(numbers, "state.burning", kelvin > 0 ? fmt("%d K", std::round(kelvin)) : Text("—"), tr("hubb.star.temp"));
    HubWidgets::stat(numbers, "sun", amount(star.light(), " L☉"), tr("hubb.star.lum"));
    HubWidgets::stat(numbers, "planet", amount(star.mass(), " M☉"), tr("hubb.star.mass"));
    HubWidgets::stat(numbers, "orbit", amount(star.radius(), " R☉"), tr("hubb.star.radius"));
}

void StarInfluencePanel::fill_factors() {
    factors_->free_children();
    auto& grid = factors_->add<HubWidgets::AutoGrid>(230, 4);
    const Factors& factors = StarInfluence::factors(system_);
    for (const Factor& factor : FACTORS) {
        const Verdict verdict = judge(factor, factors.*factor.value);
        auto& row = HubWidgets::hbox(HubWidgets::card(grid));
        row.add<NeonIcon>(factor.icon, HubKit::u(24)).ring().dim(verdict.tone == "dim");
        auto& texts = row.add<Column>(2);
        texts.expand_x().center_y();
        HubWidgets::lbl(texts, tr(fmt("ui.starinf.f.%s", factor.id)));
        const Colour ink = verdict.tone == "lit" ? LIME : verdict.tone == "gold" ? ORANGE : MUTED;
        const Text word = is_only_told(factor) ? tr("hubb.star.v.told") : verdict_text(verdict.tone);
        HubWidgets::lbl(texts, word, UiKit::Role::Caption, ink);
        HubWidgets::lbl(row, verdict.value, UiKit::Role::Mono, ink, false).center_y().expand_x(0);
    }
}

void StarInfluencePanel::fill_body() {
    world_->free_children();
    const double light = body_ < 0 ? -1 : StarInfluence::insolation({system_, body_});
    world_->visible(light >= 0);
    if (light < 0) return;

    HubWidgets::sec(*world_, tr("hubb.star.body"));
    auto& card = HubWidgets::card(*world_);
    HubWidgets::lbl(card, tr("starinf.zone." + StarInfluence::zone_label({system_, body_})));
    auto& tags = HubWidgets::flow(card);
    HubWidgets::tag(tags, "sun", fmt("×%.2f", light), tr("hubb.star.insol"), "lit");
    auto multiplier = [&](const char* icon, StarInfluence::Influence what, const char* caption) {
        double by = StarInfluence::body_mult({system_, body_}, what);
        HubWidgets::tag(tags, icon, fmt_percent(std::round(100 * by)), tr(caption), tone_of(by));
    };
    multiplier("res.energy", StarInfluence::Energy, "hubb.star.energy_s");
    multiplier("state.habitable", StarInfluence::Life, "hubb.star.life_s");
}

// The weather, by the second.
void StarInfluencePanel::tick() {
    if (!ring_ || !Sim::started()) return;

    const StarInfluence::Weather event = StarInfluence::active_event(system_);
    const double total = std::max(event.ends_at - event.starts_at, 1.0);
    const double left = std::max(event.ends_at - Clock::base_seconds(), 0.0), next = StarInfluence::next_event_in(system_);
    const bool calm = event.empty();
    ring_->dim(calm).ratio(calm ? 0 : left / total).value(calm ? Text("—") : Clock::format_duration(left));
    ring_->caption(tr(calm ? "hubb.star.calm_short" : "hubb.star.left"));
    weather_->text(tr(calm ? "ui.starinf.calm" : "hubb.star.ev_active")).colour(calm ? CYAN : ORANGE);
    event_->text(tr("starinf.ev." + event.kind)).visible(!calm);
    next_->text(next < 0 ? tr("ui.starinf.next_none") : fmt(tr("ui.starinf.next"), Clock::format_duration(next)));
}

// What matters most comes first.
Text StarInfluencePanel::advice() const {
    const Factors& factors = StarInfluence::factors(system_);
    if (!StarInfluence::active_event(system_).empty()) return "event";
    if (factors.special == "scorch") return "scorch";
    if (factors.hazard >= 2) return "hazard";
    if (factors.flare >= STORMY) return "flare";
    if (factors.life <= 0.4) return "life";
    return factors.energy >= 1.3 ? "energy" : "calm";
}
