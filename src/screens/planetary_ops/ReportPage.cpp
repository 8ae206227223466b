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

namespace {

constexpr Colour SOFT = Colour::hex(0xa9bccb);

// A caption and its figure on one line, dots between them.
class Figure : public Fluent<Figure> {
public:
    Figure(const Text& caption, const Text& value, const Colour& colour = {1, 1, 1, 1}) : caption_(caption), value_(value), colour_(colour) { pointer(Pointer::Ignore); }

protected:
    float content_height(float) override { return UiKit::readable(16) + 12; }
    void draw(Canvas& canvas) override {
        const float letters = UiKit::readable(16), middle = size().y / 2, right = size().x - UiKit::FONT_MONO.width(value_, letters);
        const float left = HubKit::draw_text(canvas, UiKit::FONT_REGULAR, 0, middle, caption_, letters, SOFT);
        if (right - left > 30) canvas.dashed({left + 8, middle + 5}, {right - 8, middle + 5}, 2, SOFT.with_alpha(0.3f));
        HubKit::draw_text(canvas, UiKit::FONT_MONO, right, middle, value_, letters, colour_);
    }

private:
    Text caption_, value_;
    Colour colour_;
};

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
            const Vec2 ray[] = {middle, middle + Vec2::from_angle(angle - wide, side * 0.66f), middle + Vec2::from_angle(angle + wide, side * 0.66f)};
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
    const Text outcome = result_.text("outcome"), path = result_.text("supply_path");
    const Colour colour = outcome == "victory" ? LIME : outcome == "defeat" ? palette::RED : GOLD;
    text(column, tr("surface.ui.report") + " · " + dossier_.text("name"), SOFT, 16);
    auto& headline = column.add<Label>(capitals(tr("surface.ui." + outcome))).wrap();
    headline.style({UiKit::FONT_DISPLAY, UiKit::readable(52), colour, {0, 0, 0, 0}, 0, colour.with_alpha(0.35f), 14});
    if (!path.empty()) text(column, tr("surface.won." + path), {1, 1, 1, 1}, 18);
    column.add<Node>().min_height(room_for_sky());
}

void ReportPage::fill(Node& panes) {
    const Text trophy = settled_.text("trophy");
    if (result_.flag("victory") && !trophy.empty()) {
        auto& prize = pane(panes, 1.1f);
        prize.add<Trophy>(trophy, settled_.flag("new_trophy"));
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
    if (settled_.flag("first_win")) text(in, tr("surface.ui.first_win"), LIME, 15).font(UiKit::FONT_BOLD).text_align(Align::Center);
    auto& goods = in.add<Flow>(14).justify(Align::Center);
    auto add = [&](const Text& icon, const Text& words, const Colour& colour) {
        auto& row = goods.add<Row>(6);
        row.add<TextureRect>(HubKit::tex(icon)).min_size(34, 34).center_y();
        text(row, words, colour, 17).font(UiKit::FONT_BOLD).wrap(Wrap::None).center_y();
    };
    for (auto [id, amount] : settled_.record("rewards")) add("res." + id, tr("res." + id) + "  +" + text::trimmed(amount.real(), 2), {1, 1, 1, 1});
    if (const int64_t intel = settled_.whole("intel_gained"); intel > 0)
        text(goods, tr("surface.ui.intel") + fmt("  +%d", intel), CYAN, 17).font(UiKit::FONT_BOLD).wrap(Wrap::None).center_y();
    const Text blueprint = settled_.text("blueprint_id");
    if (blueprint.empty()) return;
    text(in, tr("surface.blueprint." + settled_.text("blueprint_source", "archive")) + " · " + OperationTexts::design(blueprint), PLUM, 16).text_align(Align::Center);
    text(in, tr("surface.ui.blueprint_hint"), SOFT, 13).text_align(Align::Center);
}

void ReportPage::add_figures(Node& in) {
    title(in, tr("surface.ui.report"));
    in.add<Figure>(tr("surface.ui.delivered_d2"), text::number(result_.real("delivered")), GOLD);
    in.add<Figure>(tr("surface.ui.built"), text::number(result_.real("structures")), CYAN);
    for (const char* count : {"interceptions", "supply_losses", "relay_disruptions"})
        if (result_.has(count)) {
            const Colour colour = count == Text("interceptions") ? LIME : result_.whole(count) > 0 ? RED : SOFT;
            in.add<Figure>(tr(fmt("surface.ui.%s", count)), text::number(result_.real(count)), colour);
        }
    if (result_.whole("rival_trips") > 0 || !result_.text("supply_path").empty())
        text(in, fmt(tr("surface.ui.rival_trips"), result_.whole("rival_trips"), result_.whole("rival_delivered"), result_.whole("rival_spent")), PLUM, 14);
    if (settled_.has("aftermath")) text(in, tr("surface.ui.aftermath_" + settled_.text("aftermath")), SOFT, 14);
}

void ReportPage::add_deuterium(Node& in) {
    const double sent = settled_.real("vessa_d2"), waits = settled_.real("pending_d2");
    const int64_t lost = settled_.has("reserved_d2") ? settled_.whole("reserved_d2") : result_.whole("reserved_d2");
    if (sent > 0) text(in, fmt(tr("surface.ui.vessa_d2"), text::trimmed(sent, 2)), GOLD, 17).font(UiKit::FONT_BOLD);
    if (waits > 0) {
        text(in, fmt(tr("surface.ui.pending_d2"), text::trimmed(waits, 2)), GOLD);
        if (StorageLogic::room("he3") <= 0) text(in, tr("surface.ui.full_d2"), SOFT);
        else button(in, tr("surface.ui.collect_d2")).pressed.connect(this, [this] { collect(); });
    }
    if (result_.text("outcome") != "victory" && lost > 0) text(in, fmt(tr("surface.ui.lost_d2"), text::number(double(lost))), RED);
    if (result_.text("outcome") == "victory" || dossier_.flag("won")) return;
    text(in, tr("surface.ui.still_open"), SOFT, 14);
    text(in, OperationTexts::reward_summary(dossier_), GOLD, 14);
}

void ReportPage::add_order(Node& in) {
    const Text partner = result_.text("partner"), controller = settled_.text("controller", dossier_.text("controller"));
    title(in, tr("surface.ui.control"));
    text(in, tr("side." + controller), LIME, 20).font(UiKit::FONT_BOLD);
    if (const Texture face = OperationArt::people(partner)) {
        auto& row = in.add<Row>(12);
        portrait(row, face, 92);
        auto& words = row.add<Column>(4).expand().center_y();
        text(words, tr("surface.ui.local_support"), SOFT, 14);
        text(words, tr("people." + partner), CYAN, 16).font(UiKit::FONT_BOLD);
    }
    if (settled_.flag("campaign_completed")) text(in, tr("surface.ui.charter") + " · " + tr("side." + settled_.text("charter", "joint")), GOLD, 16);
    if (settled_.flag("saved", true)) return;
    text(in, tr("surface.ui.save_failed"), RED);
    button(in, tr("surface.ui.retry_save")).pressed.connect(this, [this] { save(); });
}

void ReportPage::collect() {
    const Record report = Worlds::collect_d2(dossier_.whole("system_index"), dossier_.whole("body_index"));
    if (!report.empty()) result_ = settled_ = report;
    refresh();
}

void ReportPage::save() {
    settled_.set("saved", Sim::save());
    refresh();
}
