#include "screens/achievements/AchievementPanel.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Visible.h"
#include "kit/widgets/NeonTab.h"
#include "kit/widgets/Sheet.h"
#include "platform/layout/Scroll.h"
#include "rules/achievements/AchievementLogic.h"
#include "rules/core/Perf.h"
#include "rules/core/Sim.h"
#include "screens/achievements/AchievementBadge.h"
#include "screens/achievements/AchievementCard.h"
#include "screens/profile/LobbyDoors.h"

using namespace palette;
using AchievementLogic::fmt_num;
using AchievementLogic::roman;
using HubKit::u;

namespace {

LobbyDoors::Offer door("achievements", "medal", [] {
    return Owned<Node>(new PanelSheet("lobby.w.achievements", "medal", [] { return make<AchievementPanel>(); }));
}, [] {
    const AchievementLogic::Summary sum = AchievementLogic::summary();
    return fmt("%d/%d", sum.done, sum.total);
});

constexpr float BEST = 80;
constexpr size_t FEW = 14;                             // badges move where there are no more

float badge_side() { return std::round(UiKit::on_phone(96, 106)); }

struct Begun { int64_t begun = 0, all = 0; };

Begun begun_in(const Text& group) {
    Begun count;
    for (Text id : AchievementLogic::ids_of_group(group)) {
        ++count.all;
        count.begun += AchievementLogic::tier_of(id) > 0;
    }
    return count;
}

Text group_name(const Text& group) { return tr(group.empty() ? Text("ach.ui.all") : "ach.g." + group); }

struct Status { Text text; Colour colour; };

Status status_of(const AchievementLogic::Progress& now) {
    if (now.done) return {tr("ach.ui.done"), LIME};
    if (now.tier > 0) return {fmt("%s / %s", roman(now.tier), roman(now.tiers)), CYAN};
    return {fmt("%s / %s", fmt_num(std::min(now.value, now.need)), fmt_num(now.need)), MUTED};
}

}


AchievementPanel::AchievementPanel() : Fluent(u(10)) { name("AchievementPanel").expand_x(); }

void AchievementPanel::build() {
    fill();
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text& section) {
        if (section == "all") later_once("fill", [this] { fill(); });
    });
}

void AchievementPanel::fill() {
    const AchievementLogic::Batch batch;
    AchievementLogic::advance();
    free_children();
    summary_ = &add<Column>();
    tabs_ = &add<Scroll>(Scrolling::WithoutBar, Scrolling::Off).add<Row>(u(6));
    heading_ = &HubKit::label(*this, "", 14, HubKit::TEXT_SOFT).font(UiKit::FONT_DISPLAY);
    grid_ = &add<Grid>(1, u(6)).cell_width(UiKit::on_phone(104, 118));
    fill_summary();
    fill_tabs();
    fill_grid();
}

void AchievementPanel::fill_summary() {
    const AchievementLogic::Summary sum = AchievementLogic::summary();
    const Text worn = AchievementLogic::title_id();
    summary_->free_children();
    auto& halves = summary_->add<HubKit::GlassBox>(12.0f, 0.2f).add<Row>(u(14));
    halves.upright_below(u(520));
    auto& words = halves.add<Column>(u(4)).expand_x();
    auto& points = words.add<Row>(u(10));
    HubKit::label(points, fmt_num(double(sum.points)), 28).font(UiKit::FONT_DISPLAY);
    HubKit::label(points, ::fill(tr("ach.ui.points"), {{"max", fmt_num(double(sum.points_max))}}), 14, MUTED).align_y(Align::End);
    HubKit::label(words, ::fill(tr("ach.ui.got_n"), {{"a", sum.done}, {"b", sum.total}}), 13, HubKit::TEXT_SOFT);
    HubKit::label(words, ::fill(tr("ach.ui.tiers_n"), {{"a", sum.tiers_done}, {"b", sum.tiers_total}}), 13, HubKit::TEXT_SOFT);
    words.add<NeonProgress>(CYAN).value(double(sum.tiers_done) / double(std::max<int64_t>(sum.tiers_total, 1)));
    auto& title = words.add<Row>(u(10));
    const Text shown = worn.empty() ? tr("ach.ui.title_none") : AchievementLogic::title_text(worn);
    auto& name = HubKit::label(title, shown, 15, worn.empty() ? MUTED : LILAC.lightened(0.35f));
    name.font(UiKit::FONT_DISPLAY).shorten().expand_x().center_y();
    HubWidgets::btn(title, tr("ach.ui.titles")).name("Titles").pressed.connect(this, [this] { open_titles(); });

    if (sum.best.empty()) return;
    auto& best = halves.add<Row>(u(8)).center();
    for (Text id : sum.best) best.add<AchievementBadge>(id, std::round(u(BEST)), true);
}

void AchievementPanel::fill_tabs() {
    std::vector<AchievementLogic::Group> groups = AchievementLogic::groups();
    groups.insert(groups.begin(), {"", "all"});
    tabs_->free_children();
    for (const auto& [id, icon] : groups) {
        const Begun count = begun_in(id);
        auto& tab = tabs_->add<NeonTab>(icon, group_name(id), fmt("%d/%d", count.begun, count.all));
        tab.active(id == group_).dim(count.begun == 0 && !id.empty()).name("group:" + id);
        tab.look(UiKit::readable(14), 6, UiKit::touchable(38));
        tab.pressed.connect(this, [this, id = id] {
            group_ = id;
            for (NeonTab* other : tabs_->children<NeonTab>()) other->active(other->name() == "group:" + id);
            later_once("grid", [this] { fill_grid(); });
        });
    }
}

void AchievementPanel::fill_grid() {
    const AchievementLogic::Batch batch;
    const Begun count = begun_in(group_);
    heading_->text(fmt("%s  ·  %d / %d", group_name(group_), count.begun, count.all));
    grid_->free_children();
    const List ids = AchievementLogic::ids_of_group(group_);
    const bool move = ids.size() <= FEW && !Perf::is_lite();
    for (Text id : ids) {
        const AchievementLogic::Progress now = AchievementLogic::progress(id);
        const Status status = status_of(now);
        auto& cell = grid_->add<HubKit::Pressable>().name(id).accessible(AchievementLogic::name_of(id), status.text).expand_x();
        cell.pressed.connect(this, [this, id] { open_card(id); });
        auto& column = cell.add<Column>(u(2));
        column.add<AchievementBadge>(id, badge_side(), move);
        HubKit::label(column, AchievementLogic::name_of(id), 13, now.tier > 0 ? WHITE : MUTED)
            .font(UiKit::FONT_DISPLAY).wrap().lines_at_most(3).text_align(Align::Center);
        HubKit::label(column, status.text, 12, status.colour, true).text_align(Align::Center);
    }
}

void AchievementPanel::open_card(const Text& id) {
    add<AchievementCard>(id).title_changed.connect(this, [this] { fill_summary(); });
}

void AchievementPanel::open_titles() {
    add<TitlesSheet>().title_changed.connect(this, [this] { fill_summary(); });
}
