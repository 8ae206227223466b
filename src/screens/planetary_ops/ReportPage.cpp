#include "screens/planetary_ops/ReportPage.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "platform/tree/Stage.h"
#include "kit/hub/HubKit.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/planetary_ops/Worlds.h"
#include "screens/planetary_ops/FieldBrush.h"
#include "screens/planetary_ops/OperationTexts.h"

using namespace FieldColours;
using Landing::Report;
using Landing::SupplyPath;

namespace {

constexpr Colour SOFT = Colour::hex(0xa9bccb);

// A caption and its figure on one line, dots between them.
void add_figure(Node& in, const char* caption, int value, const Colour& colour) {
    auto paint = [name = tr(caption), figure = text::number(value), colour](Canvas& canvas, Vec2 size) {
        const float letters = UiKit::readable(16), middle = size.y / 2, right = size.x - UiKit::FONT_MONO.width(figure, letters);
        const float left = HubKit::draw_text(canvas, UiKit::FONT_REGULAR, 0, middle, name, letters, SOFT);
        if (right - left > 30) canvas.dashed({left + 8, middle + 5}, {right - 8, middle + 5}, 2, SOFT.with_alpha(0.3f));
        HubKit::draw_text(canvas, UiKit::FONT_MONO, right, middle, figure, letters, colour);
    };
    in.add<Drawing>(paint).min_height(UiKit::readable(16) + 12);
}

}

// It stands on a plinth of light and comes in with a slow turn of its rays.
class ReportPage::Trophy : public Fluent<ReportPage::Trophy> {
public:
    Trophy(const Text& id, bool fresh) : picture_(OperationArt::trophy(id)), name_(tr("surface.ui.trophy." + id)), fresh_(fresh) {
        min_height(std::min(440.0f, 0.42f * stage().size().y)).pointer(Pointer::Ignore);
    }

protected:
    void entered() override {
        if (!fresh_ || UiKit::reduce_motion()) return;
        UiKit::pop_in(*this, 0.25, 0.86f);
        steps(true);
    }
    void step(double dt) override {
        if (!fresh_ || UiKit::reduce_motion() || (waited_ += dt) < 0.05) return;
        turn_ += float(waited_) * 0.09f;
        waited_ = 0;
        redraw();
    }
    void draw(Canvas& canvas) override {
        const float side = std::min(size().y * 0.80f, size().x * 0.9f);
        const Vec2 middle = {size().x / 2, side * 0.52f}, foot = {middle.x, side * 0.96f};
        canvas.disc(middle, side * 0.62f, GOLD.with_alpha(0.30f), GOLD.with_alpha(0));
        for (int i = 0; i < 14; ++i) {
            const float angle = turn_ + float(TAU) * float(i) / 14, wide = 0.07f + 0.05f * float(i % 3);
            auto end = [&](float turn) { return middle + Vec2::from_angle(angle + turn, side * 0.66f); };
            const Vec2 ray[] = {middle, end(-wide), end(wide)};
            canvas.polygon(ray, std::vector<Colour>{GOLD.with_alpha(0.20f), GOLD.with_alpha(0), GOLD.with_alpha(0)});
        }
        canvas.ellipse(foot, side * 0.34f, side * 0.065f, Colour::hex(0x0a1218, 0.8f));
        canvas.push(foot, 0, {1, 0.19f});
        canvas.glow_arc({}, side * 0.34f, 0, float(TAU), LIME, {{2.5f, 9, 18}, {0.95f, 0.35f, 0.15f}});
        canvas.pop();
        canvas.texture(picture_, {middle.x - side * 0.47f, middle.y - side * 0.49f, side * 0.94f, side * 0.94f});
        const float letters = HubKit::fit_size(UiKit::FONT_DISPLAY, name_, UiKit::readable(26), size().x - 10, 14);
        HubKit::draw_centered(canvas, UiKit::FONT_DISPLAY, {middle.x, size().y - letters * 0.8f}, name_, letters, GOLD);
    }

private:
    Texture picture_;
    Text name_;
    bool fresh_;
    float turn_ = 0.1f;
    double waited_ = 0;
};

void ReportPage::fill_head(Node& column) {
    const Colour colour = report_.won() ? LIME : report_.outcome == Landing::Outcome::Defeat ? palette::RED : GOLD;
    text(column, tr("surface.ui.report") + " · " + dossier_.name, SOFT, 16);
    auto& headline = column.add<Label>(capitals(tr("surface.ui." + word_of(report_.outcome)))).wrap();
    headline.style({UiKit::FONT_DISPLAY, UiKit::readable(52), colour, {0, 0, 0, 0}, 0, colour.with_alpha(0.35f), 14});
    if (report_.supply_path != SupplyPath::None) text(column, tr("surface.won." + word_of(report_.supply_path)), {1, 1, 1, 1}, 18);
    column.add<Node>().min_height(room_for_sky());
}

void ReportPage::fill(Node& panes) {
    if (report_.won() && !report_.trophy.empty()) {
        auto& prize = pane(panes, 1.1f);
        prize.add<Trophy>(report_.trophy, report_.new_trophy);
        add_spoils(prize);
    }
    auto& figures = pane(panes);
    add_figures(figures);
    auto& after = pane(panes, 0.95f);
    add_deuterium(after);
    add_order(after);
}

void ReportPage::fill_footer(Node& row) {
    auto& open = button(row, tr("surface.ui.dossier"), true);
    open.expand_x();
    open.pressed.connect(this, [this] { dossier_asked(); });
    auto& back = button(row, tr("surface.ui.leave"));
    back.expand_x();
    back.pressed.connect(this, [this] { leave_asked(); });
}

void ReportPage::add_spoils(Node& in) {
    if (report_.first_win) text(in, tr("surface.ui.first_win"), LIME, 15).font(UiKit::FONT_BOLD).text_align(Align::Center);
    auto& goods = in.add<Flow>(14).justify(Align::Center);
    auto add = [&](const Text& icon, const Text& words, const Colour& colour) {
        auto& row = goods.add<Row>(6);
        row.add<TextureRect>(HubKit::tex(icon)).min_size(34, 34).center_y();
        text(row, words, colour, 17).font(UiKit::FONT_BOLD).wrap(Wrap::None).center_y();
    };
    for (auto [id, amount] : report_.rewards) add("res." + id, tr("res." + id) + "  +" + text::trimmed(amount.real(), 2), {1, 1, 1, 1});
    const Text intel = tr("surface.ui.intel") + fmt("  +%d", report_.intel_gained);
    if (report_.intel_gained > 0) text(goods, intel, CYAN, 17).font(UiKit::FONT_BOLD).wrap(Wrap::None).center_y();
    if (report_.blueprint.empty()) return;
    const Text source = tr("surface.blueprint." + report_.blueprint_source);
    text(in, source + " · " + OperationTexts::design(report_.blueprint), PLUM, 16).text_align(Align::Center);
    text(in, tr("surface.ui.blueprint_hint"), SOFT, 13).text_align(Align::Center);
}

void ReportPage::add_figures(Node& in) {
    const Report& r = report_;
    title(in, tr("surface.ui.report"));
    add_figure(in, "surface.ui.delivered_d2", r.delivered, GOLD);
    add_figure(in, "surface.ui.built", r.structures, CYAN);
    add_figure(in, "surface.ui.interceptions", r.interceptions, LIME);
    add_figure(in, "surface.ui.supply_losses", r.supply_losses, r.supply_losses > 0 ? RED : SOFT);
    add_figure(in, "surface.ui.relay_disruptions", r.relay_disruptions, r.relay_disruptions > 0 ? RED : SOFT);
    if (r.rival_trips > 0 || r.supply_path != SupplyPath::None)
        text(in, fmt(tr("surface.ui.rival_trips"), r.rival_trips, r.rival_delivered, r.rival_spent), PLUM, 14);
    if (r.settled) text(in, tr("surface.ui.aftermath_" + word_of(r.aftermath)), SOFT, 14);
}

void ReportPage::add_deuterium(Node& in) {
    if (report_.vessa_d2 > 0) text(in, fmt(tr("surface.ui.vessa_d2"), text::trimmed(report_.vessa_d2, 2)), GOLD, 17).font(UiKit::FONT_BOLD);
    if (report_.pending_d2 > 0) {
        text(in, fmt(tr("surface.ui.pending_d2"), text::trimmed(report_.pending_d2, 2)), GOLD);
        if (StorageLogic::room("he3") <= 0) text(in, tr("surface.ui.full_d2"), SOFT);
        else button(in, tr("surface.ui.collect_d2")).pressed.connect(this, [this] {
            const Report report = Worlds::collect_d2(dossier_.at);
            if (report.settled) report_ = report;
            refresh();
        });
    }
    if (report_.won()) return;
    if (report_.reserved_d2 > 0) text(in, fmt(tr("surface.ui.lost_d2"), text::number(report_.reserved_d2)), RED);
    if (dossier_.won) return;
    text(in, tr("surface.ui.still_open"), SOFT, 14);
    text(in, OperationTexts::reward_summary(dossier_), GOLD, 14);
}

void ReportPage::add_order(Node& in) {
    title(in, tr("surface.ui.control"));
    text(in, tr("side." + (report_.settled ? report_.controller : dossier_.controller)), LIME, 20).font(UiKit::FONT_BOLD);
    if (const Texture face = OperationArt::people(report_.partner)) {
        auto& row = in.add<Row>(12);
        portrait(row, face, 92);
        auto& words = row.add<Column>(4).expand().center_y();
        text(words, tr("surface.ui.local_support"), SOFT, 14);
        text(words, tr("people." + report_.partner), CYAN, 16).font(UiKit::FONT_BOLD);
    }
    if (report_.campaign_completed) text(in, tr("surface.ui.charter") + " · " + tr("side." + report_.charter), GOLD, 16);
    if (report_.saved) return;
    text(in, tr("surface.ui.save_failed"), RED);
    button(in, tr("surface.ui.retry_save")).pressed.connect(this, [this] {
        report_.saved = Sim::save();
        refresh();
    });
}
