#include "screens/fleet/BattleForecast.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Visible.h"
#include "kit/hub/HubParts.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/Pieces.h"
#include "platform/widgets/Picture.h"
#include "rules/core/Clock.h"
#include "screens/fleet/BattleTexts.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;
using Battle::Guess, Battle::Verdict;

namespace {

constexpr float TUG = 10, STRIP = 6;
constexpr double LIKELY = 0.7, MOSTLY = 0.5, WORTH_A_RANGE = 0.005, WORTH_A_LINE = 0.01, NEARLY_WHOLE = 0.05, ONE_PROMOTION = 0.5;

bool detailed = false;                                 // whoever asked once wants to know it of every battle

constexpr Colour COLOURS[] = {MUTED, RED, ORANGE, WHITE, CYAN, CYAN};          // by verdict

// Both strengths pull at one bar; the mark in the middle is where they are equal.
class TugBar : public Fluent<TugBar> {
public:
    TugBar(double mine, double theirs) : mine_(std::max(mine, 0.0)), theirs_(std::max(theirs, 0.0)) { pointer(Pointer::Ignore); }

protected:
    void build() override { share_.to(*this, mine_ + theirs_ > 0 ? float(mine_ / (mine_ + theirs_)) : 0.5f, 0); }

    void draw(Canvas& canvas) override {
        HubKit::rounded(canvas, area(), GRAPHITE.with_alpha(0.55f), 2);
        const float mine = std::round(width() * share_);
        if (mine > 0.5f) HubKit::rounded(canvas, {0, 0, mine, height()}, NEON_BLUE, 2);
        canvas.line({width() / 2, 0}, {width() / 2, height()}, WHITE.with_alpha(0.55f));
    }

private:
    double mine_, theirs_;
    UiKit::Gliding share_;
};

Text ships_at_risk(const Battle::Forecast& forecast) {
    List parts;
    for (auto [ship, mean] : forecast.lost) {
        const int64_t likely = nearest_whole(mean.real()), worst = forecast.worst_lost.whole(ship, likely);
        if (worst <= 0) continue;
        parts.append(likely >= worst ? fmt("%s ×%d", BattleTexts::ship_name(ship), worst)
                                     : fmt("%s ×%d–%d", BattleTexts::ship_name(ship), likely, worst));
    }
    return listed(parts);
}

Text line_name(Battle::Line line) { return tr("battle5.line." + word_of(line)); }

}


BattleForecast::BattleForecast(const Battle::Forecast& forecast, Form form) : Fluent(5), forecast_(forecast), form_(form) { expand_x(); }

Text BattleForecast::percent(double share) { return fmt_percent(fmt("%d", nearest_whole(100 * clamp(share, 0.0, 1.0))), true); }

void BattleForecast::build() {
    if (forecast_.empty()) return;
    if (forecast_.guess != Guess::None) return add_guess();

    add_verdict();
    if (forecast_.scouted) add_report();
    if (forecast_.escort) return void(line(*this, tr("battle5.escort"), Role::Caption, HubKit::TEXT_SOFT));
    if (forecast_.no_fleet) return void(line(*this, tr("battle5.no_fleet"), Role::Caption, HubKit::TEXT_SOFT));

    add_strengths();
    if (forecast_.counts_power) return;
    add_risk();
    if (form_ == Short) return;
    add_advice();
    add_details();
}

// The numbers behind it, for whoever wants them.
void BattleForecast::add_details() {
    auto& head = line(*this, {}, Role::Caption, NEON_BLUE).name("Details");
    details_ = &add<Column>(5);
    add_odds(*details_);
    add_enemy(*details_);
    add_gains(*details_);
    auto show = [this, &head] {
        head.text((detailed ? "▾ " : "▸ ") + tr("ui.radial.details"));
        details_->visible(detailed);
    };
    ReqLink::tap(head, [show] {
        detailed = !detailed;
        show();
    });
    show();
}

// Nobody has had a close look.
void BattleForecast::add_guess() {
    const Guess guess = forecast_.guess;
    auto& row = add<Row>(8);
    const Colour colour = guess == Guess::Stronger ? ORANGE : guess == Guess::Weaker ? CYAN : WHITE;
    UiKit::style_label(row.add<Label>(tr("recon.rough." + word_of(guess))).wrap().expand_x(), Role::Title, colour);
    HubKit::tag(row, {}, {}, tr("recon.by_estimate"), "dim").center_y();
    line(*this, tr(forecast_.stale ? "recon.stale_hint" : "recon.rough_hint"), Role::Caption, HubKit::TEXT_SOFT);
}

// Where neither side gets through the other, nobody wins; that isn't hopeless.
void BattleForecast::add_verdict() {
    const double win = forecast_.win, draw = forecast_.draw;
    const Verdict verdict = forecast_.verdict();
    const bool undecided = draw > MOSTLY && !forecast_.no_fleet;
    const Text words = tr(undecided ? "p2.battle.draw" : "battle5.verdict." + word_of(verdict));
    auto& row = add<Row>(8);
    UiKit::style_label(row.add<Label>(words).wrap().expand_x().center_y(), Role::H1, undecided ? WHITE : COLOURS[size_t(verdict)]);
    auto& figure = UiKit::style_label(row.add<Label>(percent(undecided ? draw : win)).center_y(), Role::H2, win >= LIKELY ? CYAN : WHITE);
    figure.font(UiKit::FONT_MONO).name("Chance").tooltip(undecided ? Text() : tr("battle5.chance_tip")).pointer(Pointer::Pass);
}

void BattleForecast::add_report() {
    auto& report = line(*this, {}, Role::Caption, CYAN);
    auto tell = [&report, accuracy = nearest_whole(100 * forecast_.accuracy), until = Clock::base_seconds() + forecast_.left] {
        report.text(fill(tr("recon.know"), {{"acc", accuracy}, {"t", Clock::format_duration(until - Clock::base_seconds())}}));
    };
    tell();
    UiKit::on_visible(*this, Clock::tick, [tell](double, double) { tell(); });

    const double low = forecast_.win_low, high = forecast_.win_high;
    if (high - low < WORTH_A_RANGE) return;
    line(*this, fill(tr("recon.range"), {{"lo", percent(low)}, {"hi", percent(high)}}), Role::Caption, HubKit::TEXT_SOFT).name("Range");
}

void BattleForecast::add_strengths() {
    const double mine = forecast_.power_me, theirs = forecast_.power_foe;
    add<TugBar>(mine, theirs).min_height(TUG);
    auto& row = add<Row>(8);
    UiKit::style_label(row.add<Label>(fill(tr("battle5.power_me"), {{"v", fmt_num(mine)}})).expand_x(), Role::Caption);
    UiKit::style_label(row.add<Label>(fill(tr("battle5.power_foe"), {{"v", fmt_num(theirs)}})), Role::Caption, MUTED);
}

void BattleForecast::add_odds(Node& column) {
    const double win = forecast_.win, draw = forecast_.draw, lose = forecast_.lose;
    column.add<Drawing>([win, draw, lose](Canvas& canvas, Vec2 size) {
        float x = 0;
        for (auto [share, colour] : {std::pair{win, NEON_BLUE}, std::pair{draw, MUTED}, std::pair{lose, RED}}) {
            const float wide = float(share) * size.x;
            if (wide > 1) canvas.rect({x, 0, wide - 1, size.y}, colour.with_alpha(0.85f));
            x += wide;
        }
    }).min_height(STRIP);
    const double rounds = forecast_.rounds, whole = nearest(rounds);
    const Text length = std::abs(rounds - whole) <= NEARLY_WHOLE ? text::number(to_whole(whole)) : fmt("%.1f", rounds);
    const Record odds = {{"win", percent(win)}, {"draw", percent(draw)}, {"lose", percent(lose)}, {"rounds", length}};
    line(column, fill(tr("battle5.odds"), odds), Role::Caption, HubKit::TEXT_SOFT);
}

void BattleForecast::add_risk() {
    const Text ships = ships_at_risk(forecast_);
    if (ships.empty()) line(*this, tr("battle5.risk_none"), Role::Body, CYAN);
    else line(*this, fill(tr("battle5.risk"), {{"v", ships}}), Role::Body);
}

void BattleForecast::add_advice() {
    if (forecast_.advice == Battle::OTHER) return;
    const Record lines = {{"line", line_name(forecast_.advice)}, {"foe", line_name(forecast_.foe_main)}};
    line(*this, fill(tr("battle5.advice"), lines), Role::Body, CYAN);
}

void BattleForecast::add_enemy(Node& column) {
    List parts;
    for (Battle::Line foe : Battle::LINES)
        if (const double share = forecast_.foes[foe]; share >= WORTH_A_LINE) parts.append(line_name(foe) + " " + percent(share));
    if (parts.empty()) return;

    const Text about = forecast_.scouted ? "≈ " : "";
    line(column, fill(tr("battle5.foe_mix"), {{"v", about + text::join(parts, "  ·  ")}}), Role::Caption, HubKit::TEXT_SOFT);
}

void BattleForecast::add_gains(Node& column) {
    if (const Text price = BattleTexts::goods(forecast_.risk_cost); !price.empty())
        line(column, fill(tr("battle5.risk_cost"), {{"v", price}}), Role::Caption, HubKit::TEXT_SOFT);
    const Text seen = BattleTexts::goods(forecast_.seen_loot), expected = BattleTexts::goods(forecast_.loot);
    if (forecast_.scouted && !seen.empty()) line(column, fill(tr("recon.loot_est"), {{"v", seen}}), Role::Caption, HubKit::TEXT_SOFT);
    if (!expected.empty()) line(column, fill(tr("battle5.exp_loot"), {{"v", expected}}), Role::Caption, HubKit::TEXT_SOFT);
    if (const double risen = forecast_.promoted; risen >= ONE_PROMOTION)
        line(column, "★ " + fill(tr("battle5.exp_promo"), {{"n", nearest_whole(risen)}}), Role::Caption, CYAN);
}
