#include "screens/stats/StatsPanel.h"

#include "base/translate.h"
#include "kit/widgets/Sheet.h"
#include "rules/core/Economy.h"
#include "rules/social/SocialLogic.h"
#include "screens/profile/LobbyDoors.h"
#include "screens/stats/StatRow.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float SHEET = 668;                           // as wide as what is in it

LobbyDoors::Offer door("stats", "journal", [] {
    return Owned<Node>(new PanelSheet("profile.stats_more", "journal", [] { return make<StatsPanel>(); }, SHEET));
});

constexpr float WIDE = 900, MOST_WIDE = 1040, MOST_NARROW = 640, LEAST_CARD = 400, GAP = 10;
constexpr float RING = 58, ICON = 22, RULE = 8;
constexpr double REFRESH_SECONDS = 5, FADE_SECONDS = 0.28, CARD_DELAY = 0.045, BARS_DELAY = 0.25, GROUP_DELAY = 0.05, ROW_DELAY = 0.02;

struct Accent { const char* key; Colour colour; };

constexpr Accent ACCENTS[] = {{"general", CYAN}, {"economy", ORANGE}, {"colonies", LIME}, {"fleet", Colour::hex(0xff7a96)},
                              {"expeditions", LILAC}, {"science", COSMIC_SMALL}, {"galaxy", CYAN}, {"time", Colour::hex(0xc8d2e8)},
                              {"journal", CYAN}, {"mega", LILAC}};      // the last two are rings only

Colour accent_of(const Text& key) {
    for (const Accent& accent : ACCENTS)
        if (key == accent.key) return accent.colour;
    return CYAN;
}

void add_rule(Node& in, const Colour& accent) {
    in.add<Drawing>([accent](Canvas& canvas, Vec2 size) {
        Vec2 ends[] = {{0, size.y / 2}, {size.x, size.y / 2}};
        canvas.glow_line(ends, accent.with_alpha(0.35f), {{1, 4}, {1, 0.3f}});
    }).min_height(u(RULE)).expand_x();
}

}


void StatsPanel::build() {
    every(REFRESH_SECONDS, [this] {
        if (visible_in_tree()) refresh();
    });
}

void StatsPanel::resized() {
    if (middle_) middle_->limit({width() >= WIDE ? MOST_WIDE : MOST_NARROW, 0});
}

void StatsPanel::fill() {
    const Economy::Look look;
    free_children();
    middle_ = &add<Center>().expand_x();
    resized();
    auto& column = middle_->add<Column>(u(GAP));
    if (!meta().flag("hub_embedded")) column.add<HubKit::SectionHeader>(tr("stats.title"));
    add_head(column);
    if (!StatsLogic::active()) HubKit::label(column, tr("stats.empty"), 12, ORANGE).wrap();
    grid_ = &column.add<HubWidgets::AutoGrid>(LEAST_CARD, 2, GAP);
    for (const StatsLogic::FigureGroup& group : StatsLogic::detailed()) add_group(group);
    later_once("appear", [this] { appear(); });
}

// --- who it is about

void StatsPanel::add_head(Node& in) {
    auto& card = in.add<HubKit::GlassBox>(12.0f, 0.35f).expand_x().add<Column>(u(4));
    name_ = &HubKit::label(card, "", 17).shorten();
    UiKit::glow_text(*name_, HubKit::rovideze(2), 0.6f);
    about_ = &HubKit::label(card, "", 12, MUTED).wrap();
    rings_ = &card.add<Row>(u(4));
    for (const auto& [key, value, ratio] : StatsLogic::rings())
        rings_->add<HubKit::Ring>(RING, accent_of(key)).caption(tr("stats.ring." + key)).value(value).ratio(ratio);
    show_player();
}

void StatsPanel::show_player() {
    name_->text(SocialLogic::my_nick());
    about_->text(StatsLogic::active() ? tr(StatsLogic::rank_name_key()) + " · " + fmt(tr("stats.day_n"), StatsLogic::days_played())
                                      : tr("stats.empty"));
}

// --- the figures

void StatsPanel::add_group(const StatsLogic::FigureGroup& group) {
    const Text& key = group.key;
    Colour accent = accent_of(key);
    auto& card = grid_->add<HubKit::GlassBox>(12.0f).expand_x().add<Column>(u(2));
    auto& head = card.add<Row>(u(8));
    head.add<NeonIcon>(group.icon, u(ICON)).colour(accent).center_y();
    auto& title = HubKit::label(head, capitals(tr("stats.group." + key)), 13, accent);
    title.font(UiKit::font_tracked(UiKit::FONT_DISPLAY, 1)).shorten().expand_x().center_y();
    add_rule(card, accent);
    for (const auto& [id, value, ratio] : group.rows)
        card.add<StatRow>(tr("stats.row." + id), accent).value(value).ratio(ratio).name(key + "." + id);
}

void StatsPanel::refresh() {
    const Economy::Look look;
    show_player();
    const std::vector<StatsLogic::Figure> rings = StatsLogic::rings();
    size_t place = 0;
    for (auto* ring : rings_->children<HubKit::Ring>()) {
        const StatsLogic::Figure& now = rings.at(place++);
        ring->value(now.value).ratio(now.ratio);
    }
    for (const StatsLogic::FigureGroup& group : StatsLogic::detailed())
        for (const StatsLogic::Figure& row : group.rows) {
            auto* shown = grid_->find<StatRow>(group.key + "." + row.key);
            if (!shown) return fill();                 // it has just come
            shown->value(row.value).ratio(row.ratio);
        }
}

// --- how they come in

void StatsPanel::appear() {
    if (!visible_in_tree() || UiKit::reduce_motion()) return;

    int group = 0;
    for (auto* card : grid_->children<HubKit::GlassBox>()) {
        card->animate().opacity(0, 1, FADE_SECONDS).delay(group * CARD_DELAY).ease(Ease::CubicOut);
        int row = 0;
        for (auto* figure : card->find<Column>()->children<StatRow>())
            figure->grow_in(BARS_DELAY + group * GROUP_DELAY + row++ * ROW_DELAY);
        ++group;
    }
}
