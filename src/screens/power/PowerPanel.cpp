#include "screens/power/PowerPanel.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Visible.h"
#include "kit/widgets/NeonToast.h"
#include "platform/layout/Scroll.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"

using namespace palette;
using HubKit::u;

namespace {

using PowerLogic::Doctrine;
using PowerLogic::Factor;
using PowerLogic::Gain;
using PowerLogic::Side;

constexpr const char* KIND_ICONS[] = {"tech.points", "eco.income", "doctrine.military"};
constexpr const char* DOCTRINE_ICONS[] = {"doctrine.economy", "doctrine.balance", "doctrine.military"};
constexpr Gain GAINS[] = {PowerLogic::Yield, PowerLogic::Build, PowerLogic::Defense, PowerLogic::Attack};
constexpr size_t MOST_FACTORS = 40;
constexpr double NEUTRAL = 0.001;
constexpr float TWO_IN_A_ROW = 480, THREE_IN_A_ROW = 700;              // so much room do scores and doctrines need beside each other

double switch_energy() { return PowerLogic::SWITCH_COST.real("energy"); }

Text gain_text(Doctrine doctrine, Gain gain) {
    return fmt("%s ×%s", tr("ui.power.m." + word_of(gain)), text::trimmed(PowerLogic::mult_of(doctrine, gain), 2));
}

Text kind_name(size_t kind) { return tr("ui.v5.power." + word_of(Side(kind))); }

}

PowerPanel::PowerPanel() : Fluent(u(10)) { expand_x(); }

Text PowerPanel::tradeoff_text(Doctrine doctrine) {
    List parts;
    for (Gain gain : GAINS) parts.append(gain_text(doctrine, gain));
    return text::join(parts, " · ");
}

Text PowerPanel::factor_name(const Text& id) {
    if (!text::starts(id, "research_")) return tr("ui.power.f." + id);
    return labelled(tr("ui.power.f.research"), tr("dir." + text::cut(id, 9)));
}

std::vector<HubKit::ActionCard::Label> PowerPanel::effect_tags(Doctrine doctrine) {
    std::vector<HubKit::ActionCard::Label> tags;
    for (Gain gain : GAINS) {
        double by = PowerLogic::mult_of(doctrine, gain) - 1;
        if (std::fabs(by) < NEUTRAL) continue;
        bool helps = gain == PowerLogic::Build ? by < 0 : by > 0;
        tags.push_back({gain_text(doctrine, gain), helps ? "lit" : "gold", {}});
    }
    if (tags.empty()) tags.push_back({tr("ui.v5hub.power.neutral"), "dim", {}});
    return tags;
}

// --- what it is made of

void PowerPanel::build() {
    for (size_t i = 0; i < KINDS; ++i) open_[i] = meta().flag(KIND_ICONS[i]);
    title_ = &UiKit::style_header(add<Label>()).visible(!meta().flag("hub_embedded"));
    const bool flat = UiKit::is_flat_phone();          // little of the page is seen there: what can be chosen comes first
    if (!flat) add_top();
    add_doctrines();
    if (flat) add_top();
    factor_header_ = &add<HubKit::SectionHeader>();
    factors_ = &add<Column>(u(6));
    name_all();
    resized();
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    every(1, [this] {
        if (visible_in_tree()) refresh();
    });
    refresh();
}

void PowerPanel::add_top() {
    top_ = &add<Row>(u(10)).upright_below(u(TWO_IN_A_ROW));
    add_rings(*top_);
    add_total(*top_);
}

void PowerPanel::add_rings(Node& top) {
    auto& row = top.add<HubKit::GlassBox>(8.0f).expand_x().add<Row>(u(8)).center_y();
    for (size_t i = 0; i < KINDS; ++i) {
        ring_buttons_[i] = &row.add<HubKit::Pressable>().expand_x();
        ring_buttons_[i]->pressed.connect(this, [this, i] { inspect(i); });
        rings_[i] = &ring_buttons_[i]->add<HubKit::Ring>(70.0f, HubKit::rovideze(int(i))).pointer(Pointer::Ignore);
    }
}

void PowerPanel::add_total(Node& top) {
    auto& column = top.add<HubKit::GlassBox>(12.0f, 0.35f).expand_x(0.9f).add<Column>(u(4)).center_y();
    caption_ = &HubKit::label(column, "", 11, MUTED).text_align(Align::Center);
    total_ = &HubKit::label(column, "0", 30, CYAN, true).text_align(Align::Center);
    rank_ = &HubKit::label(column, "", 15).font(UiKit::FONT_DISPLAY).text_align(Align::Center).shorten();
    progress_ = &column.add<NeonProgress>(NEON_BLUE);
    rank_note_ = &HubKit::label(column, "", 12, MUTED).wrap().text_align(Align::Center);
}

void PowerPanel::add_doctrines() {
    doctrine_header_ = &add<HubKit::SectionHeader>();
    doctrine_header_->name("Course");
    doctrines_ = &add<Box>(false, u(8));
    for (size_t i = 0; i < DOCTRINES; ++i) {
        cards_[i] = &doctrines_->add<HubKit::ActionCard>(DOCTRINE_ICONS[i]).expand_x();
        cards_[i]->pressed.connect(this, [this, i] { choose(Doctrine(i)); });
    }
    note_ = &HubKit::note(*this, "", MUTED);
}

void PowerPanel::name_all() {
    title_->text(capitals(tr("ui.power.title")));
    caption_->text(tr("ui.v5hub.power.total"));
    doctrine_header_->title(tr("ui.power.doctrine"));
    factor_header_->title(tr("ui.power.factors"));
    for (size_t i = 0; i < KINDS; ++i) {
        Text tip = kind_name(i) + " · " + tr("ui.power.factors");
        ring_buttons_[i]->tooltip(tip).accessible(tip);
    }
}

void PowerPanel::resized() {
    if (!top_) return;
    doctrines_->upright(width() < UiKit::touchable(THREE_IN_A_ROW));
    scores_shown_ = factors_shown_ = {};
}

void PowerPanel::translated() {
    if (!top_) return;
    name_all();
    scores_shown_ = factors_shown_ = {};
    refresh();
}

// --- scores

void PowerPanel::refresh() {
    if (!in_tree() || !factors_) return;

    const Factors factors = PowerLogic::top_factors(MOST_FACTORS);
    Text now;
    for (const Factor& factor : factors) now = now + fmt("|%s %s", factor.id, factor.value);
    if (scores_shown_.anew(now, word_of(PowerLogic::doctrine()), std::ceil(PowerLogic::cooldown_left()),
                           Sim::can_afford(PowerLogic::SWITCH_COST)))
        show_scores(factors);
    if (factors_shown_.anew(now, open_[0], open_[1], open_[2])) show_factors(factors);
}

void PowerPanel::show_scores(const Factors& factors) {
    std::array<double, KINDS> values;
    for (size_t i = 0; i < KINDS; ++i) values[i] = nearest(PowerLogic::sum_of(factors, Side(i)));
    const double scale = std::max(1.0, *std::max_element(values.begin(), values.end()));
    for (size_t i = 0; i < KINDS; ++i) {
        rings_[i]->caption(kind_name(i)).value(fmt_num(values[i])).ratio(values[i] / scale).dim(values[i] <= 0);
        ring_buttons_[i]->tooltip(fmt(tr("ui.power." + word_of(Side(i))), fmt_num(values[i])));
    }
    show_rank(PowerLogic::sum_of(factors));
    for (size_t i = 0; i < DOCTRINES; ++i) show_doctrine(i);
    show_note();
}

void PowerPanel::show_rank(double power) {
    const size_t rank = size_t(PowerLogic::rank_index(power)), ranks = PowerLogic::RANKS.size();
    const double total = nearest(power);
    total_->text(fmt_num(total));
    rank_->text(capitals(fmt("%s · %d/%d", tr(fmt("power.rank.%s", PowerLogic::RANKS[rank].id)), rank + 1, ranks)));
    progress_->value(PowerLogic::rank_progress(total));
    if (rank + 1 >= ranks) {
        rank_note_->text(tr("ui.v5hub.power.max_rank"));
        return;
    }
    const PowerLogic::Rank& next = PowerLogic::RANKS[rank + 1];
    rank_note_->text(fmt(tr("ui.v5hub.power.to_next"), tr(fmt("power.rank.%s", next.id)), fmt_num(std::max(next.from - total, 0.0))));
}

// --- doctrines

void PowerPanel::show_doctrine(size_t index) {
    const Doctrine doctrine = Doctrine(index);
    const bool current = doctrine == PowerLogic::doctrine();
    double wait = PowerLogic::cooldown_left();
    HubKit::ActionCard::Label tag = {fmt_num(switch_energy()), Sim::can_afford(PowerLogic::SWITCH_COST) ? "base" : "gold", "res.energy"};
    if (wait > 0) tag = {Clock::format_duration(wait), "gold", "state.timer"};
    if (current) tag = {tr("ui.v5hub.power.current"), "lit", {}};

    Text name = tr("ui.power.doc." + word_of(doctrine));
    cards_[index]->title(name).tag(tag).tags(effect_tags(doctrine)).selected(current);
    cards_[index]->dim(!current && Sim::started() && !PowerLogic::check_doctrine(doctrine).empty());
    cards_[index]->tooltip(tr("ui.power.doc." + word_of(doctrine) + ".desc") + "\n" + tradeoff_text(doctrine));
}

void PowerPanel::show_note() {
    double wait = PowerLogic::cooldown_left();
    if (wait > 0) note_->text(fmt(tr("ui.power.cooldown"), Clock::format_duration(wait)));
    else note_->text(fmt(tr("ui.power.switch_cost"), to_whole(switch_energy()), to_whole(PowerLogic::COOLDOWN / 3600)));
    note_->colour(wait > 0 || !Sim::can_afford(PowerLogic::SWITCH_COST) ? ORANGE : MUTED);
}

void PowerPanel::choose(Doctrine doctrine) {
    if (doctrine == PowerLogic::doctrine()) return;

    const Text refusal = PowerLogic::check_doctrine(doctrine);
    if (refusal.empty()) {
        if (PowerLogic::set_doctrine(doctrine))
            NeonToast::toast(*this, fmt(tr("ui.power.switched"), tr("ui.power.doc." + word_of(doctrine))));
    } else if (refusal == "cooldown") {
        NeonToast::toast(*this, fmt(tr("ui.power.cooldown"), Clock::format_duration(PowerLogic::cooldown_left())), ORANGE);
    } else if (refusal == "resources") {
        NeonToast::toast(*this, tr("ui.v5hub.power.no_energy"), ORANGE);
    }
    scores_shown_ = {};
    refresh();
}

// --- factors

void PowerPanel::show_factors(const Factors& factors) {
    factors_->free_children();
    factor_header_->count(factors.empty() ? Text() : fmt("%d", int64_t(factors.size())));
    if (factors.empty()) {
        factors_->add<HubKit::EmptyState>("tech.points", tr("ui.power.no_factors"), tr("ui.hq.hint.factors"));
        return;
    }
    double scale = 1;
    for (const Factor& factor : factors) scale = std::max(scale, factor.value);
    for (size_t i = 0; i < KINDS; ++i) add_group(i, factors, scale);
}

void PowerPanel::add_group(size_t kind, const Factors& factors, double scale) {
    const double sum = PowerLogic::sum_of(factors, Side(kind));
    if (sum <= 0) return;

    auto& head = factors_->add<HubKit::ActionCard>(KIND_ICONS[kind], kind_name(kind), 44.0f);
    head.tag({fmt_num(sum), open_[kind] ? "lit" : "base", {}}).selected(open_[kind], true);
    head.pressed.connect(this, [this, kind] { unfold(kind, !open_[kind]); });
    heads_[kind] = &head;
    if (!open_[kind]) return;
    for (const Factor& factor : factors)
        if (factor.side == Side(kind))
            factors_->add<HubKit::ProgressRow>(factor_name(factor.id), factor.value / scale, fmt_num(factor.value));
}

// Headquarters make the panel anew when a phone is turned, with the same notes.
void PowerPanel::unfold(size_t kind, bool open) {
    open_[kind] = open;
    meta().set(KIND_ICONS[kind], open);
    refresh();
}

void PowerPanel::inspect(size_t kind) {
    unfold(kind, true);
    later([this, kind] {
        Node* target = heads_[kind] ? static_cast<Node*>(heads_[kind].get()) : factor_header_.get();
        if (auto* scroll = above<Scroll>()) scroll->reveal(*target);
    });
}
