#include "screens/colony/BuildPanel.h"

#include "base/translate.h"
#include "kit/ResourceCostLedger.h"
#include "kit/SysChip.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "screens/colony/BuildPieces.h"
#include "screens/colony/ColonyTexts.h"

using namespace build_pieces;
using UiKit::Role;

namespace {

constexpr float CARD_WIDTH = 236;

StyleBox card_box(bool recommended) {
    StyleBox box;
    box.fill = recommended ? Colour{0.045f, 0.082f, 0.15f, 0.55f} : Colour{0.025f, 0.044f, 0.082f, 0.42f};
    box.border = recommended ? palette::LILAC.with_alpha(0.8f) : palette::LINE.mix(palette::NEON_BLUE, 0.25f).with_alpha(0.9f);
    return box.all_borders(recommended ? 2 : 1).all_radii(12).all_margins(10);
}

}


BuildCard::BuildCard(const BuildItem& item) : Fluent(card_box(item.recommended)), item_(item) {}

void BuildCard::build() {
    auto& card = add<Column>(8);
    auto& body = card.add<Column>(8).opacity(item_.blocked ? 0.78f : 1);
    auto& head = body.add<Row>(10);
    head.add<BuildingIcon>(item_.id, 64.0f).align_y(Align::Begin);
    auto& about = head.add<Column>(2).expand_x();
    UiKit::style_label(about.add<Label>(item_.name).wrap().lines_at_most(2), Role::Title);
    const Text step = item_.recommended ? "★ " + tr("build.recommended") + " · " + item_.step_line : item_.step_line;
    UiKit::style_label(about.add<Label>(step).shorten().tooltip(step), Role::Caption, item_.recommended ? palette::LILAC_SMALL : palette::MUTED);
    UiKit::style_label(about.add<Label>(item_.line).wrap().lines_at_most(2), Role::Body, item_.blocked ? palette::MUTED : palette::LIME);
    auto& cost = body.add<CostChips>();
    cost.name("cost " + item_.id);
    cost.show_cost(item_.cost, item_.seconds);
    if (item_.blocked) condition(card, item_.reason, false, item_.link, [this](const Record& link) { link_pressed(link); });

    auto& buttons = card.add<Row>(8);
    auto& build = button(buttons, tr("build.confirm.ok_build"), "build", item_.blocked ? NeonButton::Ghost : NeonButton::Primary, palette::NEON_BLUE);
    build.name("build " + item_.id);
    build.enabled(!item_.blocked).tooltip(item_.reason).expand_x();
    build.pressed.connect(this, [this] { build_pressed(); });
    button(buttons, tr("b156.info"), "info").pressed.connect(this, [this] { info_pressed(); });
}


BuildPanel::BuildPanel() : Fluent(palette::NEON_BLUE.with_alpha(0.9f)) {
    cut(14).glow(0.6f).white_tick(false).padding(20).hide();
}

void BuildPanel::build_panel() {
    auto& all = add<Column>(10);
    auto& head = all.add<Row>(10);
    auto& back = button(head, tr("b156.back"), "reply");
    back.tooltip(tr("b156.back_hint"));
    back.pressed.connect(this, [this] {
        if (page_ == Page::Info) show_list();
        else if (page_ == Page::Place) cancel_pressed();
        else back_pressed();
    });
    title_ = &UiKit::style_header(head.add<Label>(tr("build.title")).shorten().expand_x(), Role::H2, palette::CYAN);

    auto& body = all.add<Row>(10).expand();
    scroll_ = &body.add<Scroll>().expand();
    list_ = &scroll_->add<Column>(10);
    tabs_ = &body.add<Column>(6).align_y(Align::Begin);
    for (const BuildItems::Category& category : BuildItems::categories()) {
        auto& tab = button(*tabs_, {}, category.emoji, NeonButton::Tab, palette::NEON_BLUE);
        Text label = tr("build.cat." + category.id);
        tab.name(category.id).min_size(touch_size(44), touch_size(44)).tooltip(label).accessible(label);
        tab.pressed.connect(this, [this, id = category.id] { choose(id); });
    }
}

void BuildPanel::upright(bool upright) {
    if (scroll_) scroll_->scrolling(Scrolling::Off, upright ? Scrolling::Off : Scrolling::Automatic);
}


void BuildPanel::open(const Text& colony, const Text& category) {
    const bool was_closed = !is_open();
    if (!category.empty()) category_ = category;
    colony_ = colony;
    show_list();
    if (was_closed) UiKit::fade(*this, 0, 1);
}

void BuildPanel::close() {
    page_ = Page::Closed;
    hide();
}

void BuildPanel::show_list() { turn_to(Page::List); }

void BuildPanel::show_info(const Text& colony, const Text& building) {
    colony_ = colony;
    placing_ = {building, {}, false, false};
    turn_to(Page::Info);
}

void BuildPanel::show_place(const Text& colony, const Placing& placing) {
    colony_ = colony;
    placing_ = placing;
    turn_to(Page::Place);
}

void BuildPanel::turn_to(Page page) {
    const bool turned = page != page_;
    page_ = page;
    show();
    items_ = BuildItems::all(colony_);
    tabs_->visible(page == Page::List);
    fill_page();
    if (turned) scroll_->value({});
}

void BuildPanel::refresh(const Text& colony) {
    if (!is_open()) return;
    colony_ = colony;
    items_ = BuildItems::all(colony);
    fill_page();
}

void BuildPanel::choose(const Text& category) {
    if (category == category_) return;
    category_ = category;
    fill_page();
    scroll_->value({});
}

// Only a change of what can be pressed makes the page anew: it keeps its place while stocks go up and down.
Text BuildPanel::signature() const {
    Text all = fmt("%d|%s|%s|%s|%d|%s|%s|%d|%d", int(page_), colony_, category_, translations::locale(), only_now_, placing_.id, placing_.hint, placing_.fits, placing_.can_turn);
    for (const BuildItem& item : items_)
        if (page_ != Page::List || item.category == category_)
            all = all + fmt("|%s%d%d%d%s", item.id, item.blocked, item.can, item.recommended, item.reason);
    return all;
}

const BuildItem* BuildPanel::item(const Text& id) const {
    auto found = std::find_if(items_.begin(), items_.end(), [&](const BuildItem& item) { return item.id == id; });
    return found == items_.end() ? nullptr : &*found;
}

void BuildPanel::fill_page() {
    if (const Text now = signature(); now != std::exchange(shown_, now)) {
        list_->free_children();
        if (page_ == Page::Place) fill_place(*list_);
        if (page_ == Page::List) fill_list();
        else fill_info(*list_);
        mark_tabs();
        return;
    }
    if (const BuildItem* shown = item(placing_.id); shown && page_ != Page::List)
        if (auto* cost = list_->find<ResourceCostLedger>("cost")) cost->show_resources(shown->cost, text_size(13));
    for (const BuildItem& item : items_)
        if (auto* cost = list_->find<CostChips>("cost " + item.id)) cost->show_cost(item.cost, item.seconds);
}

void BuildPanel::mark_tabs() {
    for (NeonButton* tab : tabs_->children<NeonButton>()) {
        const bool current = tab->name() == category_;
        const bool any = std::any_of(items_.begin(), items_.end(), [&](const BuildItem& item) { return item.can && item.category == tab->name(); });
        tab->active(current).opacity(any || current ? 1 : 0.62f);
    }
}


void BuildPanel::fill_list() {
    std::vector<const BuildItem*> shown;
    int64_t total = 0, ready = 0;
    for (const BuildItem& item : items_) {
        if (item.category != category_) continue;
        ++total;
        ready += item.can;
        if (item.can || !only_now_) shown.push_back(&item);
    }
    std::stable_sort(shown.begin(), shown.end(), [](const BuildItem* a, const BuildItem* b) {
        return a->recommended != b->recommended ? a->recommended : a->blocked < b->blocked;
    });

    auto& head = list_->add<Row>(8);
    const Text caption = tr("build.cat." + category_) + " · " + fill(tr("build.count"), {{"n", ready}, {"total", total}});
    UiKit::style_label(head.add<Label>(caption).wrap().expand_x(), Role::Body, palette::MUTED);
    auto& filter = button(head, tr("build.filter.now"), "bolt", NeonButton::Tab);
    filter.active(only_now_);
    filter.pressed.connect(this, [this] {
        only_now_ = !only_now_;
        fill_page();
    });

    if (shown.empty()) line(*list_, tr(only_now_ ? "build.empty_now" : "build.empty"), Role::Body, palette::MUTED);
    auto& cards = list_->add<Grid>(1, 10.0f).cell_width(touch_size(CARD_WIDTH));
    for (const BuildItem* item : shown) {
        auto& card = cards.add<BuildCard>(*item);
        card.build_pressed.connect(this, [this, id = item->id] { build_pressed(id); });
        card.info_pressed.connect(this, [this, id = item->id] { info_pressed(id); });
        card.link_pressed.connect(this, [this](const Record& link) { link_pressed(link); });
    }
}

void BuildPanel::fill_place(Node& column) {
    auto& head = column.add<Row>(10);
    head.add<BuildingIcon>(placing_.id, 64.0f).align_y(Align::Begin);
    auto& about = head.add<Column>(4).expand_x();
    line(about, fill(tr("b156.place.title"), {{"name", ColonyTexts::building(placing_.id)}}), Role::Title);
    line(about, placing_.hint, Role::Body, palette::MUTED);

    auto& buttons = column.add<Flow>(8);
    auto& here = button(buttons, tr("b156.place.here"), "pin", NeonButton::Primary, palette::NEON_BLUE);
    here.name("here");
    here.enabled(placing_.fits);
    here.pressed.connect(this, [this] { here_pressed(); });
    UiKit::set_cta(&here);
    if (placing_.can_turn) button(buttons, tr("build.rotate"), "orbit").name("turn").pressed.connect(this, [this] { turn_pressed(); });
    auto& cancel = button(buttons, tr("build.cancel"), "cross", NeonButton::Ghost, palette::MUTED);
    cancel.name("cancel placing");
    cancel.pressed.connect(this, [this] { cancel_pressed(); });
}

void BuildPanel::fill_info(Node& column) {
    const Text& id = placing_.id;
    const BuildItem* item = this->item(id);
    if (!item) return;

    if (page_ == Page::Info) {
        auto& head = column.add<Row>(12);
        head.add<BuildingIcon>(id, 104.0f, 2).align_y(Align::Begin);
        auto& about = head.add<Column>(6).expand_x();
        line(about, item->name, Role::H2, palette::CYAN);
        const int64_t cap = std::min(ColonyLogic::max_level(id), ColonyLogic::cc_level(colony_));
        chips(about, List::of(item->step_line, fill(tr("b156.info.cap"), {{"n", cap}, {"max", ColonyLogic::max_level(id)}})), palette::MUTED);
        if (item->blocked) condition(about, item->reason, false, item->link, [this](const Record& link) { link_pressed(link); });
        line(column, ColonyTexts::description(id), Role::Body, palette::WHITE.with_alpha(0.85f));
    }
    heading(column, tr("b156.info.cost"));
    column.add<ResourceCostLedger>().name("cost").show_resources(item->cost, text_size(13));
    if (item->seconds >= 0) line(column, tr("colonyui.time") + " · " + Clock::format_duration(item->seconds), Role::Body, palette::MUTED);
    add_levels(column);
    add_conditions(column, *item);
    if (Text near = ColonyTexts::neighbours(id); !near.empty()) {
        heading(column, tr("b156.info.adj"));
        line(column, near, Role::Body, palette::MUTED);
    }
    if (page_ != Page::Info) return;

    auto& buttons = column.add<Flow>(8);
    auto& build = button(buttons, tr("build.confirm.ok_build"), "build", NeonButton::Primary, palette::NEON_BLUE);
    build.enabled(!item->blocked).tooltip(item->reason);
    build.pressed.connect(this, [this, id] { build_pressed(id); });
    button(buttons, tr("b156.to_list"), "reply").pressed.connect(this, [this] { show_list(); });
}

void BuildPanel::add_levels(Node& column) {
    const Text& id = placing_.id;
    const int64_t most = ColonyLogic::max_level(id), cap = std::min(most, ColonyLogic::cc_level(colony_));
    heading(column, tr("b156.info.effects"));
    for (int64_t level = 1; level <= most; ++level) {
        const List effects = level == 1 ? ColonyTexts::effects(id) : ColonyTexts::changes(id, level - 1, level);
        if (effects.empty()) continue;
        auto& row = column.add<Row>(8).opacity(level > cap ? 0.55f : 1);
        line(row, fill(tr("colonyui.level"), {{"n", level}}), Role::Body, level == 1 ? palette::CYAN : palette::MUTED).min_width(touch_size(84));
        auto& list = row.add<Flow>(6).expand_x();
        for (Text effect : effects) list.add<SysChip>(effect, palette::CYAN.with_alpha(level == 1 ? 1 : 0.7f));
    }
}

void BuildPanel::add_conditions(Node& column, const BuildItem& item) {
    const Text& id = item.id;
    const Record entry = ColonyLogic::building(id);
    auto go = [this](const Record& link) { link_pressed(link); };
    heading(column, tr("b156.info.reqs"));
    const int64_t step = ColonyLogic::building_step(id);
    condition(column, fill(tr("col.lock.core_level"), {{"n", step}}), ColonyLogic::cc_level(colony_) >= step, {{"kind", "building"}, {"id", ColonyLogic::CC_ID}}, go);
    if (Text tech = ColonyLogic::tech_of(id); !tech.empty())
        condition(column, fill(tr("col.core.need_tech"), {{"name", ColonyTexts::tech(tech)}}), ColonyLogic::building_unlocked(id), {{"kind", "tech"}, {"id", tech}}, go);
    for (const char* need : {"needs_habitable", "needs_settlement", "needs_lifeless", "needs_life"}) {
        const Text code = text::replace(need, "needs", "need");
        if (entry.flag(need)) condition(column, ColonyTexts::refusal(code), item.code != code, {}, go);
    }
    if (Text group = entry.text("needs_group"); !group.empty())
        condition(column, fill(tr("b156.info.req_res"), {{"name", tr("res." + group)}}), item.code != "need_resource", {}, go);
    if (entry.flag("unique") || entry.flag("unique_system")) condition(column, tr("b156.info.unique"), item.code != "unique", {}, go);
}
