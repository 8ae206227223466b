#include "screens/achievements/AchievementCard.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubWidgets.h"
#include "platform/tree/Stage.h"
#include "rules/achievements/AchievementLogic.h"
#include "screens/achievements/AchievementBadge.h"

using namespace palette;
using AchievementLogic::fmt_num;
using HubKit::u;

namespace {

constexpr int LAYER = 85;
constexpr float EDGE = 20, PADDING = 18, RADIUS = 16, SIDE_BY_SIDE = 900;
constexpr float CARD = 840, TITLES = 430, BADGE = 200, LEFT = 300;
constexpr Colour NIGHT = {0.012f, 0.02f, 0.045f, 0.97f};
const Colour TITLE = LILAC.lightened(0.35f);

StyleBox glass(const Colour& fill, const Colour& edge, float radius, float padding, float glow = 0) {
    StyleBox box;
    box.fill = fill;
    box.border = edge;
    box.glow = edge.faded(0.35f);
    box.glow_size = glow;
    return box.all_borders(1).all_radii(radius).all_margins(padding);
}

}


GlassSheet::GlassSheet(const Colour& edge, float widest) : edge_(edge), widest_(widest) { number(LAYER); }

Node& GlassSheet::add_panel() {
    return add<Panel>(glass(NIGHT, edge_.with_alpha(0.7f), u(RADIUS), std::round(u(PADDING)), u(14))).tight().pointer(Pointer::Stop);
}

Sheet::Room GlassSheet::room(Vec2 window) const {
    if (UiKit::is_phone()) return {window.x, {}, 0.9f, Below};
    return {u(widest_), {EDGE, 0}, 0.86f};
}

void GlassSheet::add_close() {
    HubWidgets::btn(*foot, tr("ach.ui.close")).name("Close").expand_x().pressed.connect(this, [this] { close(); });
}

void GlassSheet::wear(const Text& title) {
    if (AchievementLogic::set_title(title)) title_changed();
}


AchievementCard::AchievementCard(const Text& id)
    : Fluent(AchievementBadge::rarity_colour(id, AchievementLogic::progress(id).tier), CARD), id_(id) {
    name("AchievementCard");
}

void AchievementCard::fill() {
    const bool wide = !UiKit::is_phone() && stage().size().x >= SIDE_BY_SIDE;
    auto& halves = content->add<Box>(!wide, std::round(u(18)));
    auto& left = halves.add<Column>(std::round(u(6)));
    if (wide) left.min_width(u(LEFT));
    add_portrait(left, wide);
    if (AchievementLogic::get_def(id_).has_title()) add_title(left);
    auto& right = halves.add<Column>(std::round(u(7))).expand_x();
    add_tiers(right);
    add_close();
}

void AchievementCard::add_portrait(Node& in, bool wide) {
    const AchievementLogic::Progress now = AchievementLogic::progress(id_);
    const AchievementLogic::Achievement& one = AchievementLogic::get_def(id_);
    const AchievementLogic::Material& material = one.material_of(now.tier);
    const Colour colour = AchievementBadge::rarity_colour(id_, now.tier);
    auto line = [&](const Text& text, float size, const Colour& ink, const Font& font) {
        HubKit::label(in, text, size, ink).font(font).wrap().text_align(Align::Center);
    };
    in.add<AchievementBadge>(id_, std::min(std::round(u(wide ? BADGE : 0.85f * BADGE)), stage().size().x / 2), true);
    line(AchievementLogic::name_of(id_), 20, WHITE, UiKit::FONT_DISPLAY);
    const Text rarity = tr(Text("ach.r.") + AchievementLogic::RARITIES[size_t(material.material_class)]);
    line(rarity + "  ·  " + tr(Text("ach.mat.") + material.id), 14, colour, UiKit::FONT_REGULAR);
    line(::fill(tr("ach.ui.pts_of"), {{"a", one.points(now.tier)}, {"b", one.points(now.tiers)}}), 13, MUTED, UiKit::FONT_MONO);
    if (now.done) return;
    in.add<NeonProgress>(colour).value(std::min(now.value / std::max(now.need, 1.0), 1.0));
    line(fmt("%s / %s", fmt_num(now.value), fmt_num(now.need)), 13, WHITE, UiKit::FONT_MONO);
}

void AchievementCard::add_title(Node& in) {
    const bool unlocked = AchievementLogic::title_unlocked(id_), worn = AchievementLogic::title_id() == id_;
    auto& block = in.add<HubKit::GlassBox>(10.0f).add<Column>(std::round(u(4)));
    HubKit::label(block, tr("ach.ui.title_label"), 12, MUTED).wrap();
    HubKit::label(block, AchievementLogic::title_text(id_), 16, unlocked ? TITLE : MUTED).font(UiKit::FONT_DISPLAY).wrap();
    if (!unlocked) {
        HubKit::note(block, ::fill(tr("ach.ui.title_locked"), {{"n", AchievementLogic::get_def(id_).title_tier}}), MUTED);
        return;
    }
    auto& button = HubWidgets::btn(block, tr(worn ? "ach.ui.unwear" : "ach.ui.wear"), {}, !worn).name("Wear").expand_x();
    button.pressed.connect(this, [this, worn] {
        wear(worn ? Text() : id_);
        later_once("refill", [this] { refill(); });
    });
}

void AchievementCard::add_tiers(Node& in) {
    const AchievementLogic::Progress now = AchievementLogic::progress(id_);
    const AchievementLogic::Achievement& one = AchievementLogic::get_def(id_);
    const Colour colour = AchievementBadge::rarity_colour(id_, now.tier);
    HubKit::label(in, tr("ach.ui.tiers"), 15).font(UiKit::FONT_DISPLAY);
    for (int64_t tier = 1; tier <= now.tiers; ++tier) {
        const bool reached = tier <= now.tier, next = tier == now.tier + 1;
        const Colour ink = reached ? colour : MUTED;
        const Colour fill = colour.with_alpha(reached ? 0.1f : 0), edge = colour.with_alpha(reached ? 0.85f : next ? 0.42f : 0.18f);
        auto& plate = in.add<Panel>(glass(fill, edge, u(8), std::round(u(9))));
        auto& row = plate.tooltip(tr(Text("ach.mat.") + one.material_of(tier).id)).add<Row>(u(10));
        HubKit::label(row, AchievementLogic::roman(tier), 14, ink).font(UiKit::FONT_DISPLAY).min_width(u(24)).center_y();
        auto& goal = HubKit::label(row, AchievementLogic::goal_text(id_, tier), 13, reached ? WHITE : next ? CYAN : MUTED);
        goal.font(UiKit::FONT_REGULAR).wrap().expand_x().center_y();
        HubKit::label(row, fmt("+%d", one.tier(tier).points), 13, ink, true).center_y();
    }
}


TitlesSheet::TitlesSheet() : Fluent(LILAC, TITLES) { name("TitlesSheet"); }

void TitlesSheet::fill() {
    HubKit::label(*content, tr("ach.ui.titles"), 19).font(UiKit::FONT_DISPLAY);
    add_title(*content, {});
    List locked;
    for (Text id : AchievementLogic::titles_all()) {
        if (AchievementLogic::title_unlocked(id)) add_title(*content, id);
        else locked.append(id);
    }
    if (!locked.empty()) HubKit::label(*content, tr("ach.ui.titles_locked"), 13, MUTED).font(UiKit::FONT_DISPLAY);
    for (Text id : locked) {
        auto& row = content->add<Row>(u(10));
        HubKit::label(row, AchievementLogic::title_text(id), 14, MUTED).shorten().expand_x().center_y();
        HubKit::label(row, AchievementLogic::name_of(id), 12, MUTED.with_alpha(0.7f)).center_y();
    }
    add_close();
}

void TitlesSheet::add_title(Node& in, const Text& id) {
    const bool worn = AchievementLogic::title_id() == id;
    const Text words = id.empty() ? tr("ach.ui.title_none") : AchievementLogic::title_text(id);
    auto& row = in.add<HubKit::Pill>().lit(worn).min_height(u(44)).name("title:" + id).accessible(words);
    row.pressed.connect(this, [this, id] {
        wear(id);
        close();
    });
    auto& inner = row.add<Margin>(u(12), 0.0f).add<Row>(u(8));
    HubKit::label(inner, words, 15, id.empty() ? WHITE : TITLE).font(UiKit::FONT_DISPLAY).shorten().expand_x().center_y();
    if (worn) HubKit::label(inner, "●", 12, LILAC).center_y();
}
