#include "screens/colony/ColonyScreen.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/NeonToast.h"
#include "kit/ReqLink.h"
#include "kit/TabSlider.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "screens/colony/BuildNext.h"
#include "screens/colony/BuildPanel.h"
#include "screens/colony/BuildPieces.h"
#include "screens/colony/BuildRec.h"
#include "screens/colony/CellCard.h"
#include "screens/colony/ColonyGrid.h"
#include "screens/colony/ColonyHeader.h"
#include "screens/colony/ColonySwitches.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/ControlCard.h"
#include "screens/colony/DepositCard.h"
#include "screens/colony/DragList.h"
#include "screens/colony/FoundingView.h"
#include "screens/colony/LandingSplash.h"
#include "screens/colony/SectorGrid.h"
#include "screens/colony/WorldPreview.h"
#include "screens/main/Screens.h"

namespace {

constexpr float GAP = 12;
constexpr double PERIOD = 5, BAR_FADE = 0.18;
constexpr int BAR_ORDER = 30;

Screens::Offer offer("colony", [] { return Owned<Node>(new ColonyScreen); });

bool fits(const Record& place) { return !ColonyLogic::is_place_code(place.text("code")); }

ColonyLogic::Cell cell_of(const Record& place) { return {place.whole("x", -1), place.whole("y", -1)}; }

}


ColonyScreen::ColonyScreen() { name("Colony"); }

void ColonyScreen::build() {
    page_ = &add<DragList>().cover(GAP);
    confirm_ = &add<BuildConfirm>();
    confirm_->confirmed.connect(this, [this] { confirm(); });
    confirm_->cancelled.connect(this, [this] { cancel(); });
    confirm_->turn_pressed.connect(this, [this] { turn_order(); });

    UiKit::on_visible(*this, Sim::state_changed, [this](const Text& section) {
        if (section == "all") select_colony({});
        if (section == "ui") redraw_all();             // the look of buildings may be another
        if (section == "all" || section == "colonies" || section == "systems" || section == "galaxy") queue_refresh();
    });
    UiKit::on_visible(*this, Sim::resources_changed, [this] { queue_refresh(); });
    every(PERIOD, [this] { tick(); });
    tick();
    if (DebugArgs::enabled()) after_frames(2, [this] { ColonySwitches::apply(*this); });
}

void ColonyScreen::shown() {
    const Text wanted = Sim::state().record("ui").text("colony");
    if (!wanted.empty()) select_colony(wanted);
    tick();
}

void ColonyScreen::hidden() {
    if (asking_) cancel();
    if (!placing_.empty()) back_to_list();
}

void ColonyScreen::resized() { fit(); }

void ColonyScreen::translated() {
    mode_ = Mode::None;
    queue_refresh();
}

// Escape goes one step back: out of placing, then out of the menu.
bool ColonyScreen::input_last(const Event& event) {
    if (!event.cancel() || asking_ || mode_ != Mode::Colony || !menu_->is_open()) return false;

    if (placing_.empty()) close_menu();
    else back_to_list();
    return true;
}

void ColonyScreen::queue_refresh() { later_once("refresh", [this] { refresh(); }); }

void ColonyScreen::tick() {
    if (Sim::started()) {
        ColonyLogic::reconcile();
        ColonyLogic::advance_all();
    }
    queue_refresh();
}

void ColonyScreen::select_colony(const Text& key) {
    if (key == key_ || (!key.empty() && ColonyLogic::get_colony(key).empty())) return;

    if (asking_) cancel();
    key_ = key;
    cell_ = hint_ = {};
    placing_ = {};
    turned_ = false;
    if (menu_) menu_->close();
    if (!key.empty()) Sim::state().ensure_record("ui").set("colony", key);
    queue_refresh();
}

void ColonyScreen::choose_colony() {
    if (!key_.empty() && !ColonyLogic::get_colony(key_).empty()) return;

    const Text wanted = Sim::state().record("ui").text("colony");
    select_colony(ColonyLogic::get_colony(wanted).empty() ? ColonyLogic::keys().at(0).text() : wanted);
}


// The plan on one side, the cards on the other; so the land stays where it is when the first colony begins.
void ColonyScreen::build_page() {
    page_->free_children();
    main_ = &page_->add<Box>(false, GAP);
    left_ = &main_->add<Column>(GAP);
    frame_ = &left_->add<NeonPanel>(palette::NEON_BLUE).glow(0.6f).white_tick(false).padding(6).expand_y();
    middle_ = &main_->add<DragList>().expand_x();
    if (mode_ == Mode::Founding) {
        build_founding();
        return;
    }
    column_ = &middle_->add<Column>(GAP);
    build_plan();
    build_cards();
    build_menu();
}

void ColonyScreen::build_founding() {
    auto& preview = frame_->add<WorldPreview>();
    founding_ = &middle_->add<FoundingView>(preview);
    founding_->founded.connect(this, [this](const Text& key) { welcome(key); });
}

void ColonyScreen::welcome(const Text& key) {
    select_colony(key);
    refresh();
    LandingSplash::show_on(*this, key);
}

void ColonyScreen::build_plan() {
    land_ = &frame_->add<ColonyGrid>();
    sectors_ = &frame_->add<SectorGrid>();
    for (PlanView* plan : {land_.get(), sectors_.get()}) plan->cell_tapped.connect(this, [this](Cell cell) { tap(cell); });
}

void ColonyScreen::build_cards() {
    selector_ = &column_->add<Scroll>(Scrolling::WithoutBar, Scrolling::Off).add<Row>(8);
    advice_ = &column_->add<BuildRec>();
    advice_->do_pressed.connect(this, [this](const Record& step) { follow_step(step); });
    advice_->info_pressed.connect(this, [this](const Record& step) { explain_step(step); });
    advice_->put_aside_changed.connect(this, [this] { queue_refresh(); });
    card_ = &column_->add<CellCard>();
    card_->upgrade_pressed.connect(this, [this] { ask(BuildOrder::Kind::Upgrade, cell_); });
    card_->demolish_pressed.connect(this, [this] { ask(BuildOrder::Kind::Demolish, cell_); });
    card_->build_pressed.connect(this, [this] { open_menu(cell_); });
    next_ = &column_->add<BuildNext>();
    next_->menu_pressed.connect(this, [this] { open_menu(); });
    header_ = &column_->add<ColonyHeader>();
    deposits_ = &column_->add<DepositCard>();
    control_ = &column_->add<ControlCard>();
}

void ColonyScreen::build_menu() {
    menu_ = &main_->add<BuildPanel>();
    menu_->expand();
    menu_->build_pressed.connect(this, [this](const Text& id) { start_placing(id); });
    menu_->info_pressed.connect(this, [this](const Text& id) { menu_->show_info(key_, id); });
    menu_->link_pressed.connect(this, [this](const Record& link) { follow_link(link); });
    menu_->back_pressed.connect(this, [this] { close_menu(); });
    menu_->here_pressed.connect(this, [this] { place_at(cell_); });
    menu_->turn_pressed.connect(this, [this] { turn(); });
    menu_->cancel_pressed.connect(this, [this] { back_to_list(); });
}

// Side by side on wide windows, below each other on upright ones; the page scrolls as a whole there.
void ColonyScreen::fit() {
    if (!main_) return;

    const bool tall = upright();
    const float wide = width() - 2 * GAP, high = height() - 2 * GAP;
    main_->upright(tall);
    left_->min_width(tall ? 0 : clamp(std::min(high * 1.25f, wide * 0.56f), 240.0f, 1100.0f));
    frame_->min_height(tall ? std::min(wide, 620.0f) * 0.86f : 240);
    middle_->scrolling(Scrolling::Off, tall ? Scrolling::Off : Scrolling::Automatic);
    if (mode_ != Mode::Colony) return;

    menu_->upright(tall);
    if (tall) advice_->move_to(*left_, 0);
    else advice_->move_to(*column_, 1);
    if (!placing_.empty()) refresh_placing();
}


void ColonyScreen::refresh() {
    if (!page_) return;

    const Mode wanted = Sim::started() && !ColonyLogic::colonies().empty() ? Mode::Colony : Mode::Founding;
    if (wanted == Mode::Colony) choose_colony();
    if (wanted != mode_) {
        mode_ = wanted;
        build_page();
        fit();
    }
    if (mode_ == Mode::Founding) {
        founding_->refresh();
        return;
    }
    refresh_selector();
    header_->refresh(key_);
    deposits_->refresh(key_);
    control_->refresh(key_);
    next_->refresh(key_);
    advice_->refresh(key_);
    if (placing_.empty()) menu_->refresh(key_);
    else refresh_placing();
    if (placing_.empty()) show_bar(nullptr);
    card_->show_cell(key_, cell_);
    show_menu_or_cards();
    refresh_plan();
    if (asking_) confirm_->show_request(order_.request());
}

void ColonyScreen::refresh_selector() {
    const List keys = ColonyLogic::keys();
    auto& strip = *selector_->above<Scroll>();
    strip.visible(keys.size() > 1);
    if (selector_->child_count() != int(keys.size())) {
        selector_->free_children();
        for (Text key : keys) {
            auto& tab = build_pieces::button(*selector_, ColonyLogic::get_colony(key).text("name", key), "base", NeonButton::Tab);
            tab.name(key);
            tab.pressed.connect(this, [this, key] { select_colony(key); });
        }
    }
    for (NeonButton* tab : selector_->children<NeonButton>()) {
        const bool shown = tab->name() == key_;
        if (shown && !tab->active()) strip.reveal(*tab);
        tab->active(shown);
    }
}

void ColonyScreen::refresh_plan() {
    const Record step = ColonyLogic::advised_step(key_);
    Cell recommended;
    if (!menu_->is_open() && !BuildRec::is_aside(key_, step)) {
        if (step.has("x")) recommended = cell_of(step);
        else if (step.text("kind") == "build" && !step.text("id").empty()) recommended = cell_of(ColonyLogic::auto_place(key_, step.text("id")));
    }
    const bool by_sector = ColonyLogic::sector_rule(key_);
    land_->visible(!by_sector);
    sectors_->visible(by_sector);
    (by_sector ? sectors_ : land_)->view({key_, cell_, recommended, placing_, turned_});
}

void ColonyScreen::show_menu_or_cards() {
    const bool open = menu_->is_open();
    middle_->visible(!open);
    advice_->visible(!open && advice_->has_something());
}


void ColonyScreen::tap(Cell cell) {
    if (!placing_.empty()) {
        place_at(cell);
        return;
    }
    const Record entry = ColonyLogic::occupancy(key_).record(ColonyLogic::cell_key(cell.x, cell.y));
    if (entry.empty()) {
        cell_ = cell;
        open_menu(cell);
        return;
    }
    menu_->close();
    select(entry.has("part_of") ? ColonyLogic::parse_cell(entry.text("part_of")) : cell);
}

void ColonyScreen::select(Cell cell) {
    cell_ = cell;
    refresh();
    middle_->value({});
}

void ColonyScreen::open_menu(Cell hint) {
    hint_ = hint;
    const Record step = ColonyLogic::advised_step(key_);
    const bool advised = step.text("kind") == "build" && !step.text("id").empty();
    const Text sub = tr("b156.list.sub");
    const Text where = ColonyLogic::in_grid(hint) ? fill(tr("build.sub.cell"), {{"cell", ColonyLogic::cell_key(hint.x, hint.y)}}) + " · " + sub : sub;
    menu_->open(key_, advised && !menu_->is_open() ? BuildItems::category_of(step.text("id")) : Text(), where);
    refresh();
}

void ColonyScreen::close_menu() {
    menu_->close();
    hint_ = {};
    refresh();
}


// The tapped cell if it will do, else the first that does.
void ColonyScreen::start_placing(const Text& building) {
    const Text code = ColonyLogic::building_code(key_, building);
    if (ColonyTexts::is_blocked(code)) {
        NeonToast::toast(*this, ColonyTexts::block_reason(building, code), palette::ORANGE);
        return;
    }
    const Record place = ColonyLogic::auto_place(key_, building, hint_);
    placing_ = building;
    cell_ = cell_of(place);
    turned_ = place.flag("rot");
    refresh();
    page_->value({});
}

void ColonyScreen::refresh_placing() {
    int64_t places = 0;
    const Record taken = ColonyLogic::occupancy(key_);
    for (int64_t y = 0; y < ColonyLogic::GRID; ++y)
        for (int64_t x = 0; x < ColonyLogic::GRID; ++x)
            places += !taken.has(ColonyLogic::cell_key(x, y)) && fits(ColonyLogic::find_placement(key_, x, y, placing_, turned_));

    const bool here = ColonyLogic::in_grid(cell_) && fits(ColonyLogic::find_placement(key_, cell_.x, cell_.y, placing_, turned_));
    const Record named = {{"cell", ColonyLogic::cell_key(cell_.x, cell_.y)}, {"n", places}};
    const Text hint = fill(tr(here ? "b156.place.auto" : places > 0 ? "b156.place.pick" : "b156.place.none"), named);
    const BuildPlaceBar::Placing placing = {placing_, hint, here, ColonyLogic::cells_of(placing_) > 1};
    menu_->show_place(key_, placing);
    show_bar(upright() ? &placing : nullptr);
}

// At the foot of the screen, where a thumb reaches it.
void ColonyScreen::show_bar(const BuildPlaceBar::Placing* placing) {
    if (!placing) {
        if (bar_) bar_->free();
        return;
    }
    if (bar_) {
        bar_->show_place(*placing);
        return;
    }
    bar_ = &add<BuildPlaceBar>(*placing);
    bar_->order(BAR_ORDER).anchors({0, 1, 1, 0}, 8, 0, -8, -8).grow(Align::Begin, Align::End);
    bar_->here_pressed.connect(this, [this] { place_at(cell_); });
    bar_->turn_pressed.connect(this, [this] { turn(); });
    bar_->cancel_pressed.connect(this, [this] { back_to_list(); });
    UiKit::fade(*bar_, 0, 1, BAR_FADE);
}

void ColonyScreen::place_at(Cell cell) {
    const Record place = ColonyLogic::find_placement(key_, cell.x, cell.y, placing_, turned_);
    if (!fits(place)) {
        NeonToast::toast(*this, fill(tr("b156.place.bad"), {{"why", ColonyTexts::refusal(place.text("code"))}}), palette::ORANGE);
        return;
    }
    cell_ = cell_of(place);
    turned_ = place.flag("rot");
    ask({BuildOrder::Kind::Build, key_, placing_, cell_, turned_});
}

void ColonyScreen::turn() {
    turned_ = !turned_;
    const Record place = ColonyLogic::find_placement(key_, cell_.x, cell_.y, placing_, turned_);
    if (fits(place)) {
        cell_ = cell_of(place);
        turned_ = place.flag("rot");
    }
    refresh();
}

void ColonyScreen::stop_placing() {
    placing_ = {};
    turned_ = false;
    cell_ = {};
    show_bar(nullptr);
}

void ColonyScreen::back_to_list() {
    stop_placing();
    menu_->show_list();
    queue_refresh();
}


void ColonyScreen::ask(BuildOrder::Kind kind, Cell at) {
    const Cell anchor = ColonyLogic::parse_cell(ColonyLogic::anchor_of(key_, at.x, at.y));
    const Text building = ColonyLogic::get_colony(key_).record("cells").record(ColonyLogic::cell_key(anchor.x, anchor.y)).text("module");
    if (!building.empty()) ask({kind, key_, building, anchor, false});
}

void ColonyScreen::ask(const BuildOrder& order) {
    order_ = order;
    asking_ = true;
    confirm_->show_request(order.request());
    refresh_plan();
}

void ColonyScreen::confirm() {
    const Text notice = order_.carry_out();
    if (notice.empty()) {
        const Text code = order_.check();
        NeonToast::toast(*this, order_.refusal(code.empty() ? Text("resources") : code), palette::RED);
        confirm_->show_request(order_.request());
        return;
    }
    asking_ = false;
    confirm_->close();
    NeonToast::toast(*this, notice, order_.kind == BuildOrder::Kind::Demolish ? palette::CYAN : palette::LIME);
    placing_ = {};
    turned_ = false;
    hint_ = {};
    cell_ = order_.kind == BuildOrder::Kind::Demolish ? Cell{} : order_.at;
    menu_->close();
    refresh();
}

void ColonyScreen::cancel() {
    asking_ = false;
    confirm_->close();
    if (mode_ == Mode::Colony) queue_refresh();
}

void ColonyScreen::turn_order() {
    const Record place = ColonyLogic::find_placement(key_, order_.at.x, order_.at.y, order_.building, !order_.turned);
    if (!fits(place) || place.flag("rot") == order_.turned) {
        NeonToast::toast(*this, ColonyTexts::refusal("space"), palette::ORANGE);
        return;
    }
    cell_ = cell_of(place);
    turned_ = place.flag("rot");
    ask({BuildOrder::Kind::Build, key_, order_.building, cell_, turned_});
}


void ColonyScreen::follow_step(const Record& step) {
    const Text kind = step.text("kind");
    if (kind == "tech") {
        follow_link({{"kind", "tech"}, {"id", step.text("tech")}});
    } else if (kind == "build") {
        if (step.text("id").empty()) open_menu();
        else start_placing(step.text("id"));
    } else {
        select(cell_of(step));
        ask(BuildOrder::Kind::Upgrade, cell_);
    }
}

void ColonyScreen::explain_step(const Record& step) {
    if (step.has("x")) {
        select(cell_of(step));
        return;
    }
    menu_->show_info(key_, step.text("id"));
    refresh();
}

void ColonyScreen::follow_link(const Record& link) {
    const Text id = link.text("id");
    if (link.text("kind") == "building") open_building(id);
    else if (!ReqLink::open_tech(id)) NeonToast::toast(*this, fill(tr("col.lock.need_tech"), {{"name", ColonyTexts::tech(id)}}), palette::ORANGE);
}

bool ColonyScreen::open_card(const Text& kind, const Text& id) { return kind == "building" && open_building(id); }

// Where it stands: here, else in the oldest colony that has it; else what it would be.
bool ColonyScreen::open_building(const Text& building) {
    if (ColonyLogic::building(building).empty() || ColonyLogic::colonies().empty()) return false;

    refresh();
    List keys = List::of(key_);
    for (Text key : ColonyLogic::keys()) keys.append(key);
    for (Text key : keys)
        for (auto [at, entry] : ColonyLogic::occupancy(key)) {
            if (entry.record().has("part_of") || entry.record().text("module") != building) continue;
            select_colony(key);
            placing_ = {};
            menu_->close();
            select(ColonyLogic::parse_cell(at));
            return true;
        }
    menu_->show_info(key_, building);
    refresh();
    return true;
}
