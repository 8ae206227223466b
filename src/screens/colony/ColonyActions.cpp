// What the player does on the colony screen: choosing cells, placing buildings, giving orders, following suggestions.
#include "screens/colony/ColonyScreen.h"

#include "base/translate.h"
#include "kit/Cascades.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/NeonToast.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/build/BuildPanel.h"
#include "screens/colony/cards/CellCard.h"
#include "screens/colony/cards/DepositCard.h"

namespace {

constexpr double BAR_FADE = 0.18;
constexpr int BAR_ORDER = 30;

bool fits(const ColonyLogic::Spot& spot) { return !ColonyLogic::is_place_code(spot.code); }

}


void ColonyScreen::tap(Cell cell) {
    if (!placing_.empty()) {
        place_at(cell);
        return;
    }
    const ColonyLogic::Standing building = ColonyLogic::building_at(at_, cell);
    if (building.empty()) {
        cell_ = cell;
        open_menu(cell);
        return;
    }
    menu_->close();
    select(building.at);
}

// Its card comes into sight.
void ColonyScreen::select(Cell cell) {
    cell_ = cell;
    refresh();
    after_frames(1, [this] { if (card_) (upright() ? page_ : middle_)->reveal(*card_); });
}

void ColonyScreen::open_menu(Cell hint) {
    hint_ = hint;
    const ColonyLogic::Step step = ColonyLogic::next_step(at_);
    const Text sub = tr("b156.list.sub");
    const Text where = ColonyLogic::in_grid(hint) ? fill(tr("build.sub.cell"), {{"cell", hint.key()}}) + " · " + sub : sub;
    menu_->open(at_, step.builds() && !menu_->is_open() ? BuildItems::category_of(step.building) : Text(), where);
    refresh();
    look_at_menu();
}

// On upright screens it begins below the plan.
void ColonyScreen::look_at_menu() {
    if (upright()) after_frames(1, [this] { if (menu_ && menu_->is_open()) page_->reveal_at_top(*menu_); });
}

void ColonyScreen::close_menu() {
    menu_->close();
    hint_ = {};
    refresh();
    page_->value({});
}


// The tapped cell if it will do, else the first that does.
void ColonyScreen::start_placing(const Text& building) {
    const Text code = ColonyLogic::building_code(at_, building);
    if (ColonyTexts::is_blocked(code)) {
        NeonToast::toast(*this, ColonyTexts::block_reason(at_, building, code).text, palette::ORANGE);
        return;
    }
    const ColonyLogic::Spot spot = ColonyLogic::auto_place(at_, building, hint_);
    placing_ = building;
    cell_ = spot.at;
    turned_ = spot.turned;
    refresh();
    page_->value({});
}

void ColonyScreen::refresh_placing() {
    int64_t places = 0;
    const ColonyLogic::Colony colony = ColonyLogic::colony(at_);
    for (Cell cell : ColonyLogic::grid())
        places += colony.is_free(cell) && fits(ColonyLogic::find_placement(at_, cell, placing_, turned_));

    const bool here = ColonyLogic::in_grid(cell_) && fits(ColonyLogic::find_placement(at_, cell_, placing_, turned_));
    const Record named = {{"cell", cell_.key()}, {"n", places}};
    const Text hint = fill(tr(here ? "b156.place.auto" : places > 0 ? "b156.place.pick" : "b156.place.none"), named);
    const BuildPlaceBar::Placing placing = {placing_, hint, here, ColonyLogic::building(placing_).size.cells() > 1};
    menu_->show_place(at_, placing);
    show_bar(upright() ? &placing : nullptr);
    if (!asking_) UiKit::set_cta(find("here"));         // also after a question that was left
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
    const ColonyLogic::Spot spot = ColonyLogic::find_placement(at_, cell, placing_, turned_);
    if (!fits(spot)) {
        NeonToast::toast(*this, fill(tr("b156.place.bad"), {{"why", ColonyTexts::refusal(spot.code)}}), palette::ORANGE);
        return;
    }
    cell_ = spot.at;
    turned_ = spot.turned;
    ask({BuildOrder::Kind::Build, at_, placing_, cell_, turned_});
}

void ColonyScreen::turn() {
    turned_ = !turned_;
    const ColonyLogic::Spot spot = ColonyLogic::find_placement(at_, cell_, placing_, turned_);
    if (fits(spot)) {
        cell_ = spot.at;
        turned_ = spot.turned;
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
    const ColonyLogic::Standing building = ColonyLogic::building_at(at_, at);
    if (building.works()) ask({kind, at_, building.module, building.at, false});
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
    middle_->value({});                                // at its top stands what to do next
}

void ColonyScreen::cancel() {
    asking_ = false;
    confirm_->close();
    if (mode_ == Mode::Colony) queue_refresh();
}

void ColonyScreen::turn_order() {
    const ColonyLogic::Spot spot = ColonyLogic::find_placement(at_, order_.at, order_.building, !order_.turned);
    if (!fits(spot) || spot.turned == order_.turned) {
        NeonToast::toast(*this, ColonyTexts::refusal("space"), palette::ORANGE);
        return;
    }
    cell_ = spot.at;
    turned_ = spot.turned;
    ask({BuildOrder::Kind::Build, at_, order_.building, cell_, turned_});
}


void ColonyScreen::follow_step(const Step& step) {
    if (step.kind == Step::Tech) {
        follow_link({"research", "tech", step.tech});
    } else if (step.kind == Step::Build) {
        if (step.building.empty()) open_menu();
        else start_placing(step.building);
    } else {
        cell_ = step.at;                               // the page stays at the advice: the next one will stand there
        refresh();
        ask(BuildOrder::Kind::Upgrade, cell_);
    }
}

void ColonyScreen::explain_step(const Step& step) {
    if (step.raises()) select(step.at);
    else explain(step.building);
}

void ColonyScreen::explain(const Text& building) {
    menu_->show_info(at_, building);
    refresh();
    look_at_menu();
}

void ColonyScreen::follow_link(const Destination& link) {
    if (link.card == "building") open_building(link.id);
    else if (!ReqLink::open_tech(link.id))
        NeonToast::toast(*this, fill(tr("col.lock.need_tech"), {{"name", ColonyTexts::tech(link.id)}}), palette::ORANGE);
}

bool ColonyScreen::open_card(const Text& kind, const Text& id) {
    if (List::of("site", "menu", "cell").has(kind)) return open_part(kind, id);
    if (kind != "colony") return kind == "building" && open_building(id);
    select_colony(Place::of(id));
    if (mode_ != Mode::Colony) return false;           // the last one is gone
    stop_placing();                                    // its own cards, from the top
    close_menu();
    middle_->value({});
    return at_.key() == id;
}

Destination ColonyScreen::here() const {
    auto part = [this](const char* kind, const Text& what) { return Destination{"colony", kind, at_.key() + "/" + what}; };
    if (!placing_.empty()) return part("site", placing_);
    if (menu_ && menu_->page() == BuildPanel::Page::Info) return part("menu", menu_->building());
    if (menu_ && menu_->is_open()) return part("menu", menu_->category() + "/" + hint_.key());
    return ColonyLogic::in_grid(cell_) ? part("cell", cell_.key()) : Destination{"colony", "colony", at_.key()};
}

// Named after its colony: a new building, which is on its place at once, or whose card says what speaks against it; the menu at a
// building or a category, and for which cell; or a cell.
bool ColonyScreen::open_part(const Text& kind, const Text& id) {
    const auto parts = text::split(id, "/");
    if (parts.size() < 2 || ColonyLogic::get_colony(Place::of(parts[0])).empty()) return false;

    select_colony(Place::of(parts[0]));
    if (kind == "cell") {
        show_building(at_, Cell::of(parts[1]));
    } else if (parts.size() > 2) {
        open_menu(Cell::of(parts[2]));
        menu_->choose(parts[1]);
    } else if (kind == "menu" || ColonyTexts::is_blocked(ColonyLogic::building_code(at_, parts[1]))) {
        explain(parts[1]);
    } else {
        start_placing(parts[1]);
    }
    return true;
}

void ColonyScreen::show_building(Place colony, Cell at) {
    select_colony(colony);
    placing_ = {};
    menu_->close();
    select(at);
}

// Where it stands, rather where it can still be raised: here, else in the oldest colony that has it; else what it would be.
bool ColonyScreen::open_building(const Text& id) {
    const Text building = ColonyLogic::current_id(id);
    if (ColonyLogic::building(building).empty() || ColonyLogic::colonies().empty()) return false;

    refresh();
    Places colonies = ColonyLogic::keys();
    colonies.insert(colonies.begin(), at_);
    const int64_t highest = ColonyLogic::building(building).max_level;
    for (const bool raised : {false, true})
        for (Place at : colonies)
            for (const ColonyLogic::Standing& standing : ColonyLogic::colony(at).buildings) {
                if (standing.module != building || (standing.level >= highest) != raised) continue;
                show_building(at, standing.at);
                return true;
            }
    explain(building);
    return true;
}
