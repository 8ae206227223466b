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
#include "rules/battle/BattleLogic.h"
#include "rules/core/Clock.h"
#include "screens/fleet/BattleTexts.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

constexpr float TUG = 10, STRIP = 6;
constexpr double LIKELY = 0.7, MOSTLY = 0.5, WORTH_A_RANGE = 0.005, WORTH_A_LINE = 0.01, NEARLY_WHOLE = 0.05, ONE_PROMOTION = 0.5;

bool detailed = false;                                 // whoever asked once wants to know it of every battle

Colour colour_of(const Text& verdict) {
    if (verdict == "crushing" || verdict == "favored") return CYAN;
    return verdict == "hopeless" ? RED : verdict == "risky" ? ORANGE : verdict == "no_fleet" ? MUTED : WHITE;
}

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

Text ships_at_risk(const Record& forecast) {
    List parts;
    for (auto [ship, mean] : forecast.record("exp_lost")) {
        const int64_t likely = nearest_whole(mean.real()), worst = forecast.record("worst_lost").whole(ship, likely);
        if (worst <= 0) continue;
        parts.append(likely >= worst ? fmt("%s ×%d", BattleTexts::ship_name(ship), worst)
                                     : fmt("%s ×%d–%d", BattleTexts::ship_name(ship), likely, worst));
    }
    return text::join(parts, ", ");
}

Text line_name(const Text& line) { return tr("battle5.line." + line); }

}


BattleForecast::BattleForecast(const Record& forecast, Form form) : Fluent(5), forecast_(forecast), form_(form) { expand_x(); }

Text BattleForecast::percent(double share) { return fmt("%d %%", nearest_whole(100 * clamp(share, 0.0, 1.0))); }

Text BattleForecast::report_text(double accuracy, double seconds_left) {
    return fill(tr("recon.know"), {{"acc", nearest_whole(100 * accuracy)}, {"t", Clock::format_duration(std::max(seconds_left, 0.0))}});
}

void BattleForecast::build() {
    if (forecast_.empty()) return;
    if (forecast_.has("rough")) return add_guess();

    add_verdict();
    if (forecast_.text("knowledge") == "recon") add_report();
    if (forecast_.flag("escort")) return void(line(*this, tr("battle5.escort"), Role::Caption, HubKit::TEXT_SOFT));
    if (verdict() == "no_fleet") return void(line(*this, tr("battle5.no_fleet"), Role::Caption, HubKit::TEXT_SOFT));

    add_strengths();
    if (forecast_.text("kind") == "power") return;     // nobody counts ships there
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
    const Text guess = forecast_.text("rough", "even");
    auto& row = add<Row>(8);
    const Colour colour = guess == "stronger" ? ORANGE : guess == "weaker" ? CYAN : WHITE;
    UiKit::style_label(row.add<Label>(tr("recon.rough." + guess)).wrap().expand_x(), Role::Title, colour);
    HubKit::tag(row, {}, {}, tr("recon.by_estimate"), "dim").center_y();
    line(*this, tr(forecast_.flag("stale") ? "recon.stale_hint" : "recon.rough_hint"), Role::Caption, HubKit::TEXT_SOFT);
}

// Where neither side gets through the other, nobody wins; that isn't hopeless.
void BattleForecast::add_verdict() {
    const double win = forecast_.real("win_chance"), draw = forecast_.real("draw_chance");
    const bool undecided = draw > MOSTLY && verdict() != "no_fleet";
    const Text words = tr(undecided ? "p2.battle.draw" : "battle5.verdict." + verdict());
    auto& row = add<Row>(8);
    UiKit::style_label(row.add<Label>(words).wrap().expand_x().center_y(), Role::H1, undecided ? WHITE : colour_of(verdict()));
    auto& figure = UiKit::style_label(row.add<Label>(percent(undecided ? draw : win)).center_y(), Role::H2, win >= LIKELY ? CYAN : WHITE);
    figure.font(UiKit::FONT_MONO).name("Chance").tooltip(undecided ? Text() : tr("battle5.chance_tip")).pointer(Pointer::Pass);
}

void BattleForecast::add_report() {
    auto& report = line(*this, {}, Role::Caption, CYAN);
    auto tell = [&report, accuracy = forecast_.real("accuracy"), until = Clock::base_seconds() + forecast_.real("expires_in")] {
        report.text(report_text(accuracy, until - Clock::base_seconds()));
    };
    tell();
    UiKit::on_visible(*this, Clock::tick, [tell](double, double) { tell(); });

    const double low = forecast_.real("win_low"), high = forecast_.real("win_high");
    if (high - low < WORTH_A_RANGE) return;
    line(*this, fill(tr("recon.range"), {{"lo", percent(low)}, {"hi", percent(high)}}), Role::Caption, HubKit::TEXT_SOFT).name("Range");
}

void BattleForecast::add_strengths() {
    const double mine = forecast_.real("power_me"), theirs = forecast_.real("power_foe");
    add<TugBar>(mine, theirs).min_height(TUG);
    auto& row = add<Row>(8);
    UiKit::style_label(row.add<Label>(fill(tr("battle5.power_me"), {{"v", fmt_num(mine)}})).expand_x(), Role::Caption);
    UiKit::style_label(row.add<Label>(fill(tr("battle5.power_foe"), {{"v", fmt_num(theirs)}})), Role::Caption, MUTED);
}

void BattleForecast::add_odds(Node& column) {
    const double win = forecast_.real("win_chance"), draw = forecast_.real("draw_chance"), lose = forecast_.real("lose_chance");
    column.add<Drawing>([win, draw, lose](Canvas& canvas, Vec2 size) {
        float x = 0;
        for (auto [share, colour] : {std::pair{win, NEON_BLUE}, std::pair{draw, MUTED}, std::pair{lose, RED}}) {
            const float wide = float(share) * size.x;
            if (wide > 1) canvas.rect({x, 0, wide - 1, size.y}, colour.with_alpha(0.85f));
            x += wide;
        }
    }).min_height(STRIP);
    const double rounds = forecast_.real("avg_rounds"), whole = nearest(rounds);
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
    if (const Text advice = forecast_.text("advice"); !advice.empty())
        line(*this, fill(tr("battle5.advice"), {{"line", line_name(advice)}, {"foe", line_name(forecast_.text("foe_main"))}}), Role::Body, CYAN);
}

void BattleForecast::add_enemy(Node& column) {
    List parts;
    for (const char* name : BattleLogic::LINES)
        if (const double share = forecast_.record("foe_lines").real(name); share >= WORTH_A_LINE) parts.append(line_name(name) + " " + percent(share));
    if (parts.empty()) return;

    const Text about = forecast_.text("knowledge") == "recon" ? "≈ " : "";
    line(column, fill(tr("battle5.foe_mix"), {{"v", about + text::join(parts, "  ·  ")}}), Role::Caption, HubKit::TEXT_SOFT);
}

void BattleForecast::add_gains(Node& column) {
    if (const Text price = BattleTexts::goods(forecast_.record("risk_cost")); !price.empty())
        line(column, fill(tr("battle5.risk_cost"), {{"v", price}}), Role::Caption, HubKit::TEXT_SOFT);
    const Text seen = BattleTexts::goods(forecast_.record("recon_loot")), expected = BattleTexts::goods(forecast_.record("exp_loot"));
    if (forecast_.text("knowledge") == "recon" && !seen.empty()) line(column, fill(tr("recon.loot_est"), {{"v", seen}}), Role::Caption, HubKit::TEXT_SOFT);
    if (!expected.empty()) line(column, fill(tr("battle5.exp_loot"), {{"v", expected}}), Role::Caption, HubKit::TEXT_SOFT);
    if (const double risen = forecast_.real("exp_promoted"); risen >= ONE_PROMOTION)
        line(column, "★ " + fill(tr("battle5.exp_promo"), {{"n", nearest_whole(risen)}}), Role::Caption, CYAN);
}
