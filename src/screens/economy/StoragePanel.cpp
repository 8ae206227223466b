#include "screens/economy/StoragePanel.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubWidgets.h"
#include "kit/resources/ResourceCard.h"
#include "kit/widgets/Pieces.h"
#include "platform/tree/Stage.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"

using namespace palette;
using HubKit::fs;

namespace {

constexpr double REFRESH_SECONDS = 1.5;
constexpr int64_t SECTION_ORDER[] = {1, 2, 3, 4, 5, 0};
constexpr int LAYER = 95;                              // also above the question whose price led here
constexpr float WIDEST = 640, ABOVE_ROW = 60, TEXT = 13, SMALL = 12;
constexpr double LEAST_INCOME = 0.05;                  // by the hour, worth a word


Text tier_title(int64_t tier) { return (tier > 0 ? fmt("T%d · ", tier) : Text()) + tr(fmt("res.tier.%d", tier)); }

Text kinds_text(const char* head, const char* prefix, const List& kinds) {
    List names;
    for (Text kind : kinds) names.append(tr(prefix + kind));
    return labelled(tr(head), text::join(names, " · "));
}

Text limit_text(int64_t tier) {
    List ids = StorageLogic::ids(tier);
    double cap = tier == 0 || ids.empty() ? -1 : StorageLogic::cap(ids.at(0));
    return cap >= 0 ? fmt(tr("ui.stor.limit"), fmt_num(cap)) : tr("ui.stor.nolimit");
}

}

// --- the window

StoragePanel& StoragePanel::open(Node& host) {
    for (StoragePanel* known : host.children<StoragePanel>())
        if (known->is_open()) return *known;
    return host.add<StoragePanel>();
}

StoragePanel::StoragePanel() : Fluent("ui.stor.title") {
    number(LAYER);
    veil = {0, 0, 0, 0.74f};
    every(REFRESH_SECONDS, [this] { refresh(); });
}

Sheet::Room StoragePanel::room(Vec2 window) const {
    const float edge = UiKit::on_phone(8, 24);
    return {UiKit::is_phone() ? window.x : HubKit::u(WIDEST), {edge, edge}, 1, Tall};
}

void StoragePanel::fill_head() {
    Sheet::fill_head();
    head->find("Close")->tooltip(tr("ui.stor.close"));
}

void StoragePanel::add_tags(Node& head) {
    auto& how = HubWidgets::btn(head, "", "info");
    how.tooltip(tr("ui.stor.how")).accessible(tr("ui.stor.how"));
    how.pressed.connect(this, [this] { how_->visible(!how_->visible()); });
}

void StoragePanel::fill() {
    limits_.clear();
    rows_.clear();
    auto& facts = content->add<Flow>(UiKit::touchable(16), 0);
    capacity_ = &HubKit::label(facts, "", TEXT);
    protected_ = &HubKit::label(facts, "", TEXT, MUTED);
    HubKit::label(*content, tr("ui.stor.rule"), SMALL, HubKit::TEXT_SOFT).wrap();
    how_ = &HubKit::label(*content, tr("ui.stor.how_text"), SMALL, HubKit::TEXT_SOFT).wrap().hide();
    HubKit::label(*content, tr("ui.stor.hint"), SMALL, MUTED).wrap();
    for (int64_t tier : SECTION_ORDER) add_section(tier);
    refresh();
}

void StoragePanel::add_section(int64_t tier) {
    std::vector<StorageLogic::Resource> defs = StorageLogic::all_defs();
    std::erase_if(defs, [&](const StorageLogic::Resource& def) { return def.tier != tier; });
    if (defs.empty()) return;

    auto& head = content->add<Margin>(0, UiKit::touchable(6), 0, 0).add<Row>(UiKit::touchable(8));
    Colour colour = tier > 0 ? StorageLogic::tier_color(tier) : MUTED;
    HubKit::label(head, tier_title(tier), TEXT, colour).font(UiKit::FONT_DISPLAY).shorten().expand_x();
    limits_.push_back({tier, &HubKit::label(head, "", SMALL, MUTED)});
    for (const StorageLogic::Resource& def : defs) {
        const Text id = def.id;
        auto& row = content->add<StorageRow>(id);
        row.open(expanded_.count(id) > 0);
        row.toggled.connect(this, [this, id](bool open) {
            if (open) expanded_.insert(id);
            else expanded_.erase(id);
        });
        rows_.push_back(&row);
    }
}

void StoragePanel::refresh() {
    if (!Sim::started() || !capacity_) return;

    capacity_->text(fmt(tr("ui.stor.capacity"), fmt_num(StorageLogic::capacity())));
    protected_->text(fmt(tr("ui.stor.protected"), nearest_whole(100 * StorageLogic::protected_share())));
    for (auto& [tier, label] : limits_) label->text(limit_text(tier));
    const Economy::Look look;
    for (auto& row : rows_) row->refresh(60 * ResourceCard::rate_per_min(row->resource()));
}

void StoragePanel::expand(const Text& resource) {
    expanded_.insert(resource);
    for (auto& row : rows_) {
        if (row->resource() != resource) continue;
        row->open(true);
        later([this, row = row] {
            if (row) scroll().reveal_at_top(*row, ABOVE_ROW);
        });
    }
}

// --- a row

StorageRow::StorageRow(const Text& resource) : resource_(resource) {
    StyleBox look;
    look.fill = {1, 1, 1, 0.035f};
    look.border = LINE;
    style(look.all_borders(1).all_radii(UiKit::touchable(9)).all_margins(UiKit::touchable(8)));
    pointer(Pointer::Stop).cursor(Cursor::Hand);
}

void StorageRow::build() {
    auto& column = add<Column>(UiKit::touchable(5));
    auto& head = column.add<Row>(UiKit::touchable(8));
    head.add<NeonIcon>(StorageLogic::icon(resource_), HubKit::u(22));
    HubKit::label(head, StorageLogic::name_of(resource_), 14).shorten().expand_x();
    amount_ = &HubKit::label(head, "", TEXT, WHITE, true);

    auto& below = column.add<Row>(UiKit::touchable(8));
    bar_ = &below.add<FillBar>().expand_x().center_y();
    income_ = &HubKit::label(below, "", SMALL, MUTED, true).text_align(Align::End).min_width(UiKit::touchable(64));
    warning_ = &HubKit::label(column, "", SMALL, ORANGE).wrap().hide();
    add_details(column);
    open(open_);
}

void StorageRow::add_details(Node& column) {
    auto& details = column.add<Column>(UiKit::touchable(4));
    details_ = &details;
    const StorageLogic::Resource& def = StorageLogic::def(resource_);
    if (Text about = StorageLogic::desc_of(resource_); !about.empty()) HubKit::label(details, about, SMALL, HubKit::TEXT_SOFT).wrap();
    HubKit::label(details, kinds_text("ui.stor.where", "res.src.", def.sources), SMALL, MUTED).wrap();
    HubKit::label(details, kinds_text("ui.stor.spend", "res.use.", def.uses), SMALL, MUTED).wrap();
}

void StorageRow::open(bool open) {
    open_ = open;
    if (details_) details_->visible(open);
}

void StorageRow::refresh(double income) {
    if (!amount_) return;
    double stock = Sim::get_resource(resource_), cap = StorageLogic::cap(resource_), fill = StorageLogic::fill(resource_);
    bool capped = cap >= 0, warns = capped && fill >= StorageLogic::WARN_FILL;
    amount_->text(capped ? fmt_num(stock) + " / " + fmt_num(cap) : fmt_num(stock)).colour(warns ? ORANGE : WHITE);
    bar_->show(capped ? fill : 0, !capped ? FillBar::Endless : fill >= 1 ? FillBar::Full : warns ? FillBar::Warning : FillBar::Calm);

    bool flows = std::fabs(income) >= LEAST_INCOME;
    income_->text(flows ? (income > 0 ? "+" : "−") + fmt_num(std::fabs(income)) + "/" + tr("ui.stor.h") : Text());
    income_->colour(!flows ? MUTED : income > 0 ? CYAN : ORANGE);
    Text warning = this->warning(stock, cap, income);
    warning_->text(warning).visible(!warning.empty());
}

Text StorageRow::warning(double stock, double cap, double income) const {
    double fill = StorageLogic::fill(resource_);
    if (cap < 0 || fill < StorageLogic::WARN_FILL) return {};
    if (stock > cap) return tr("ui.stor.over");
    if (fill >= 1) return tr("ui.stor.full");
    double minutes = StorageLogic::minutes_to_full(resource_, income);
    return minutes < 0 ? Text() : fmt(tr("ui.stor.full_in"), Clock::format_duration(60 * minutes));
}

// A drag that scrolls the list opens nothing.
bool StorageRow::input(const Event& event) {
    if (tap_.tapped(event, area().has(event.at))) {
        open(!open_);
        toggled(open_);
    }
    return TapWatch::hears(event);
}

void FillBar::show(double share, State state) {
    if (share == share_ && state == state_) return;
    share_ = share;
    state_ = state;
    redraw();
}

float FillBar::content_height(float) { return UiKit::touchable(6); }

void FillBar::draw(Canvas& canvas) {
    canvas.rect(area(), {1, 1, 1, 0.08f});
    if (state_ == Endless) {
        for (float x = 0; x < width(); x += 10) canvas.rect({x, 0, std::min(6.0f, width() - x), height()}, accent_.with_alpha(0.35f));
        return;
    }
    canvas.rect({0, 0, width() * float(clamp(share_, 0.0, 1.0)), height()}, state_ == Calm ? accent_ : ORANGE);
}
