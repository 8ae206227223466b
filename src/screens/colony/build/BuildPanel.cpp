#include "screens/colony/build/BuildPanel.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/resources/ResourceCostLedger.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/DragList.h"
#include "kit/widgets/Pieces.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/art/BuildingIcon.h"
#include "screens/colony/art/ConstructionArt.h"
#include "screens/colony/build/BuildList.h"

using namespace Pieces;
using UiKit::Role;

namespace {

std::vector<BuildCategory> categories() {
    std::vector<BuildCategory> all;
    for (const BuildItems::Category& category : BuildItems::categories())
        all.push_back(BuildCategory{category.id, category.emoji, tr("build.cat." + category.id)});
    return all;
}

}


BuildPanel::BuildPanel() : Fluent(palette::NEON_BLUE.with_alpha(0.9f)) {
    cut(14).glow(0.6f).white_tick(false).padding(20).hide();
}

void BuildPanel::build_panel() {
    auto& all = add<Column>(10);
    auto& head = all.add<Row>(10);
    auto& back = button(head, tr("b156.back"), "reply");
    back.tooltip(tr("b156.back_hint")).center_y();
    back.pressed.connect(this, [this] { go_back(); });
    auto& words = head.add<Column>(2).expand_x().center_y();
    UiKit::style_header(words.add<Label>(tr("build.title")).shorten(), Role::H2, palette::CYAN);
    hint_ = &words.add<BuildHint>();

    auto& body = all.add<Row>(10).expand();
    scroll_ = &body.add<DragList>().expand();
    auto& pages = scroll_->add<Column>(10);
    cards_ = &pages.add<BuildList>();
    cards_->build_pressed.connect(this, [this](const Text& id) { build_pressed(id); });
    cards_->info_pressed.connect(this, [this](const Text& id) { info_pressed(id); });
    cards_->link_pressed.connect(this, [this](const Destination& link) { link_pressed(link); });
    details_ = &pages.add<Column>(10);
    tabs_ = &body.add<BuildTabs>(categories()).align_y(Align::Begin);
    tabs_->chosen.connect(this, [this](const Text& category) { choose(category); });
}

void BuildPanel::upright(bool upright) {
    const bool turned = std::exchange(upright_, upright) != upright;
    scroll_->scrolling(Scrolling::Off, upright ? Scrolling::Off : Scrolling::Automatic);
    if (turned && is_open()) fill_page();
}


void BuildPanel::open(Place colony, const Text& category, const Text& hint) {
    const bool was_closed = !is_open();
    if (!category.empty()) category_ = category;
    colony_ = colony;
    place_ = hint;
    hint_->tell(hint, was_closed);
    show_list();
    if (!was_closed) return;
    if (category.empty()) choose_useful();
    UiKit::fade(*this, 0, 1);
    cards_->come_in();
}

// Where something can be built, if that is nowhere in the category of last time.
void BuildPanel::choose_useful() {
    auto can = [&](const BuildItem& item) { return item.can; };
    auto here = [&](const BuildItem& item) { return item.can && item.category == category_; };
    if (std::any_of(items_.begin(), items_.end(), here)) return;
    if (auto other = std::find_if(items_.begin(), items_.end(), can); other != items_.end()) choose(other->category);
}

void BuildPanel::close() {
    page_ = Page::Closed;
    hide();
}

void BuildPanel::go_back() {
    if (page_ == Page::Info) show_list();
    else if (page_ == Page::Place) cancel_pressed();
    else back_pressed();
}

void BuildPanel::show_list() { turn_to(Page::List); }

void BuildPanel::show_info(Place colony, const Text& building) {
    colony_ = colony;
    placing_ = {building, {}, false, false};
    turn_to(Page::Info);
}

void BuildPanel::show_place(Place colony, const Placing& placing) {
    colony_ = colony;
    placing_ = placing;
    turn_to(Page::Place);
}

void BuildPanel::turn_to(Page page) {
    const bool turned = page != page_;
    page_ = page;
    show();
    items_ = BuildItems::all(colony_);
    fill_page();
    if (turned) scroll_->value({});
}

void BuildPanel::refresh(Place colony) {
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
    cards_->come_in();
}

const BuildItem* BuildPanel::item(const Text& id) const {
    auto found = std::find_if(items_.begin(), items_.end(), [&](const BuildItem& item) { return item.id == id; });
    return found == items_.end() ? nullptr : &*found;
}

void BuildPanel::fill_page() {
    const bool listed = page_ == Page::List;
    hint_->tell(listed ? place_ : Text());
    cards_->visible(listed);
    tabs_->visible(listed);
    details_->visible(!listed);
    if (!listed) {
        fill_details();
        return;
    }
    for (const BuildCategory& category : categories())
        if (category.id == category_) cards_->show_items(items_, category);
    tabs_->mark(category_, items_);
}


// What is in store changes the prices in place.
void BuildPanel::fill_details() {
    const BuildItem* item = this->item(placing_.id);
    if (!item) return;
    if (!shown_.anew(Sim::events(), int(page_), colony_.key(), item->id, item->code, placing_.hint, placing_.fits, placing_.can_turn,
                     upright_)) {
        details_->find<ResourceCostLedger>()->show_resources(item->cost, UiKit::readable(13));
        return;
    }
    details_->free_children();
    if (page_ == Page::Info) {
        fill_head(*details_, *item);
        add_buttons(*details_, *item);                 // in sight before its numbers
    } else if (!upright_) {
        fill_place(*details_);
    }
    heading(*details_, tr("b156.info.cost"));
    details_->add<ResourceCostLedger>().show_resources(item->cost, UiKit::readable(13));
    if (item->seconds >= 0)
        line(*details_, tr("colonyui.time") + " · " + Clock::format_duration(item->seconds), Role::Body, palette::MUTED);
    add_levels(*details_);
    add_conditions(*details_, *item);
    add_section(*details_, "b156.info.adj", ColonyTexts::neighbourhood(item->id));
    add_section(*details_, "b156.info.opens", ColonyTexts::opens(colony_, item->id));
}

void BuildPanel::fill_place(Node& column) {
    auto& place = column.add<BuildPlaceBar>(placing_);
    place.here_pressed.connect(this, [this] { here_pressed(); });
    place.turn_pressed.connect(this, [this] { turn_pressed(); });
    place.cancel_pressed.connect(this, [this] { cancel_pressed(); });
}

void BuildPanel::fill_head(Node& column, const BuildItem& item) {
    auto& head = column.add<Row>(12).upright_below();
    auto& icon = head.add<BuildingIcon>(item.id, UiKit::is_handheld() ? 76.0f : 104.0f, 2).align_x(Align::Begin).align_y(Align::Begin);
    icon.before(ConstructionArt::behind(item.id, item.category));
    auto& about = head.add<Column>(6).expand_x();
    line(about, item.name, Role::H2, palette::CYAN);
    const ColonyLogic::Building& kind = ColonyLogic::building(item.id);
    const int64_t most = kind.max_level, cap = std::min(most, ColonyLogic::cc_level(colony_));
    List badges = List::of(BuildItems::step_title(kind.step), fill(tr("build.confirm.cells"), {{"n", kind.size.cells()}}));
    if (int64_t built = ColonyLogic::colony(colony_).count_built(item.id)) badges.append(fill(tr("b156.built"), {{"n", built}}));
    badges.append(fill(tr("b156.info.cap"), {{"n", cap}, {"max", most}}));
    chips(about, badges, palette::MUTED);
    if (item.blocked) condition(about, item.reason.text, false, item.reason.way, [this](const Destination& link) { link_pressed(link); });
    line(column, ColonyTexts::description(item.id), Role::Body, palette::WHITE.with_alpha(0.85f));
}

void BuildPanel::add_levels(Node& column) {
    const Text& id = placing_.id;
    const int64_t most = ColonyLogic::building(id).max_level, cap = std::min(most, ColonyLogic::cc_level(colony_));
    const ColonyTexts::Here here = colony_;
    heading(column, tr("b156.info.effects"));
    for (int64_t level = 1; level <= most; ++level) {
        const List effects = level == 1 ? ColonyTexts::effects(here, {id, {}, 1}) : ColonyTexts::changes(here, {id, {}, level - 1}, level);
        if (effects.empty()) continue;
        auto& row = column.add<Row>(8).upright_below().opacity(level > cap ? 0.55f : 1);
        line(row, fill(tr("colonyui.level"), {{"n", level}}), Role::Body, level == 1 ? palette::CYAN : palette::MUTED)
            .min_width(UiKit::touchable(84));
        auto& list = row.add<Flow>(6).expand_x();
        for (Text effect : effects) list.add<Chip>(effect, palette::CYAN.with_alpha(level == 1 ? 1 : 0.7f));
    }
}

void BuildPanel::add_conditions(Node& column, const BuildItem& item) {
    const ColonyLogic::Building& kind = ColonyLogic::building(item.id);
    auto go = [this](const Destination& link) { link_pressed(link); };
    heading(column, tr("b156.info.reqs"));
    condition(column, fill(tr("col.lock.core_level"), {{"n", kind.step}}), ColonyLogic::cc_level(colony_) >= kind.step,
              {"colony", "building", ColonyLogic::CC_ID}, go);
    if (!kind.tech.empty())
        condition(column, fill(tr("col.core.need_tech"), {{"name", ColonyTexts::tech(kind.tech)}}), ColonyLogic::building_unlocked(kind.id),
                  {"research", "tech", kind.tech}, go);
    const List unmet = ColonyLogic::unmet(colony_, kind.id);
    auto need = [&](const Text& words, const Text& code) { condition(column, words, !unmet.has(code), {}, go); };
    for (ColonyLogic::Need one : kind.needs) need(ColonyTexts::refusal(word_of(one)), word_of(one));
    if (!kind.needs_group.empty()) need(fill(tr("b156.info.req_res"), {{"name", tr("res." + kind.needs_group)}}), "need_resource");
    if (kind.unique || kind.unique_system) need(tr("b156.info.unique"), "unique");
}

void BuildPanel::add_section(Node& column, const char* title, const List& lines) {
    if (lines.empty()) return;
    heading(column, tr(title));
    for (Text words : lines) line(column, words, Role::Body, palette::WHITE.with_alpha(0.85f));
}

void BuildPanel::add_buttons(Node& column, const BuildItem& item) {
    auto& buttons = column.add<Flow>(8);
    auto& build = button(buttons, tr("build.confirm.ok_build"), "build", NeonButton::Primary, palette::NEON_BLUE);
    build.name("build " + item.id);
    build.enabled(!item.blocked).tooltip(item.reason.text);
    build.pressed.connect(this, [this, id = item.id] { build_pressed(id); });
    button(buttons, tr("b156.to_list"), "reply").pressed.connect(this, [this] { show_list(); });
}
