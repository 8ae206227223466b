#include "screens/colony/ColonyScreen.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/text.h"
#include "kit/Visible.h"
#include "kit/widgets/DragList.h"
#include "kit/widgets/Pieces.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "screens/colony/ColonySwitches.h"
#include "screens/colony/build/BuildNext.h"
#include "screens/colony/build/BuildPanel.h"
#include "screens/colony/build/BuildRec.h"
#include "screens/colony/cards/CellCard.h"
#include "screens/colony/cards/ColonyHeader.h"
#include "screens/colony/cards/ColonyPicker.h"
#include "screens/colony/cards/ControlCard.h"
#include "screens/colony/cards/DepositCard.h"
#include "screens/colony/founding/FoundingView.h"
#include "screens/colony/founding/LandingSplash.h"
#include "screens/colony/founding/WorldPreview.h"
#include "screens/colony/plan/ColonyGrid.h"
#include "screens/colony/plan/SectorGrid.h"

namespace {

constexpr float GAP = 12;
constexpr double PERIOD = 5;

}


ColonyScreen::ColonyScreen() { name("Colony"); }

void ColonyScreen::build() {
    static const OnReset hook([] { chosen_ = {}; });
    page_ = &add<DragList>().cover();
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

// The next home may be the last world of the list.
void ColonyScreen::shown() {
    tick();
    after_frames(1, [this] {
        if (Node* home = founding_ ? founding_->next_world() : nullptr) (upright() ? page_ : middle_)->reveal(*home);
    });
}

// Whoever comes back finds what to do next, not a list from before.
void ColonyScreen::hidden() {
    if (asking_) cancel();
    for (Scroll* list : {page_.get(), middle_.get()})
        if (list) list->value({});
    if (!menu_) return;                                // nobody lives here yet

    stop_placing();
    close_menu();
}

void ColonyScreen::resized() { fit(); }

// Made anew, the page stays open where it was.
void ColonyScreen::translated() {
    if (!middle_) return;

    const Vec2 read = page_->value(), beside = middle_->value();
    const Destination open = here();
    show_bar(nullptr);
    mode_ = Mode::None;
    refresh();
    if (open.card == "menu") open_card(open.card, open.id);
    auto read_on = [this, read, beside] {
        page_->value(read);
        middle_->value(beside);
    };
    read_on();
    after_frames(2, read_on);                          // the menu has come into sight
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
    if (Sim::started()) ColonyLogic::advance_all();
    queue_refresh();
}

void ColonyScreen::select_colony(Place at) {
    if (at == at_ || (!at.empty() && ColonyLogic::get_colony(at).empty())) return;

    if (asking_) cancel();
    at_ = chosen_ = at;
    cell_ = hint_ = {};
    placing_ = {};
    turned_ = false;
    if (menu_) menu_->close();
    queue_refresh();
}

void ColonyScreen::choose_colony() {
    if (at_.empty() || ColonyLogic::get_colony(at_).empty()) select_colony(ColonyLogic::keys().at(0));
}


// The plan on one side, the cards on the other; so the land stays where it is when the first colony begins.
void ColonyScreen::build_page() {
    page_->free_children();
    page_->value({});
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
    founding_->founded.connect(this, [this](Place at) { welcome(at); });
}

void ColonyScreen::welcome(Place at) {
    select_colony(at);
    refresh();
    LandingSplash::show_on(*this, at);
}

void ColonyScreen::build_plan() {
    land_ = &frame_->add<ColonyGrid>();
    sectors_ = &frame_->add<SectorGrid>();
    for (PlanView* plan : {land_.get(), sectors_.get()}) plan->cell_tapped.connect(this, [this](Cell cell) { tap(cell); });
}

void ColonyScreen::build_cards() {
    picker_ = &column_->add<ColonyPicker>();
    picker_->chosen.connect(this, [this](int) { select_colony(Place::of(picker_->value().text())); });
    advice_ = &column_->add<BuildRec>();
    advice_->do_pressed.connect(this, [this](const Step& step) { follow_step(step); });
    advice_->info_pressed.connect(this, [this](const Step& step) { explain_step(step); });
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
    menu_->info_pressed.connect(this, [this](const Text& id) { menu_->show_info(at_, id); });
    menu_->link_pressed.connect(this, [this](const Destination& link) { follow_link(link); });
    menu_->back_pressed.connect(this, [this] { close_menu(); });
    menu_->here_pressed.connect(this, [this] { place_at(cell_); });
    menu_->turn_pressed.connect(this, [this] { turn(); });
    menu_->cancel_pressed.connect(this, [this] { back_to_list(); });
}

// Side by side on wide windows, below each other on upright ones; the page scrolls as a whole there.
void ColonyScreen::fit() {
    if (!main_) return;

    const bool tall = upright();
    main_->upright(tall);
    left_->min_width(tall ? 0 : clamp(std::min(height() * 1.25f, width() * 0.46f), 240.0f, 760.0f));
    const float share = mode_ == Mode::Founding ? 0.5f : 0.86f;           // the first world to settle must be seen below it
    frame_->min_height(tall ? std::min(width(), 620.0f) * share : 240);
    middle_->scrolling(Scrolling::Off, tall ? Scrolling::Off : Scrolling::Automatic);
    if (mode_ != Mode::Colony) return;

    menu_->upright(tall);
    if (tall) advice_->move_to(*left_, 0);
    else advice_->move_to(*column_, 1);
    if (!placing_.empty()) refresh_placing();
}


void ColonyScreen::refresh() {
    const Economy::Look look;
    if (!page_) return;

    const Mode wanted = Sim::started() && !ColonyLogic::colonies().empty() ? Mode::Colony : Mode::Founding;
    if (wanted == Mode::Colony) choose_colony();
    if (wanted != mode_) {
        if (wanted == Mode::Founding) {                // nothing is left to build on
            if (asking_) cancel();
            stop_placing();
        }
        mode_ = wanted;
        build_page();
        fit();
    }
    if (mode_ == Mode::Founding) {
        founding_->refresh();
        return;
    }
    picker_->refresh(at_);
    header_->refresh(at_);
    deposits_->refresh(at_);
    control_->refresh(at_);
    next_->refresh(at_);
    advice_->refresh(at_);
    if (placing_.empty()) menu_->refresh(at_);
    else refresh_placing();
    if (placing_.empty()) show_bar(nullptr);
    card_->show_cell(at_, cell_);
    show_menu_or_cards();
    refresh_plan();
    if (asking_) confirm_->show_request(order_.request());
}

void ColonyScreen::refresh_plan() {
    const Step step = ColonyLogic::next_step(at_);
    Cell recommended;
    if (!menu_->is_open() && !BuildRec::is_aside(at_, step)) {
        recommended = step.builds() ? ColonyLogic::auto_place(at_, step.building).at : step.at;
    }
    const bool by_sector = ColonyLogic::sector_rule(at_);
    land_->visible(!by_sector);
    sectors_->visible(by_sector);
    (by_sector ? sectors_ : land_)->view({at_, cell_, recommended, placing_, turned_});
}

void ColonyScreen::show_menu_or_cards() {
    const bool open = menu_->is_open();
    middle_->visible(!open);
    advice_->visible(!open && advice_->has_something());
}
