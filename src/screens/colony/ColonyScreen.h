// The colonies of the player, one at a time: the plan with all that stands on it, the menu of what can be built, and what
// to do next. While there is none, the worlds where the first one could be.
#pragma once
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "platform/layout/Containers.h"
#include "rules/core/places.h"
#include "screens/colony/build/BuildOrder.h"
#include "screens/colony/build/BuildPlaceBar.h"
#include "screens/colony/plan/PlanView.h"

class BuildNext;
class BuildPanel;
class BuildRec;
class CellCard;
class ColonyHeader;
class ColonyPicker;
class ControlCard;
class DepositCard;
class FoundingView;
class Scroll;

class ColonyScreen : public Fluent<ColonyScreen>, public LinkTarget {
public:
    using Step = ColonyLogic::Step;

    ColonyScreen();
    void select_colony(Place at);
    bool open_card(const Text& kind, const Text& id) override;
    Destination here() const override;

protected:
    void build() override;
    void shown() override;
    void hidden() override;
    void resized() override;
    void translated() override;
    bool input_last(const Event& event) override;

private:
    friend struct ColonySwitches;
    enum class Mode : unsigned char { None, Founding, Colony };


    // The page.
    void choose_colony();
    void build_page();
    void build_founding();
    void build_plan();
    void build_cards();
    void build_menu();
    void welcome(Place at);
    void fit();
    bool upright() const { return width() < height() || UiKit::is_phone(); }

    // What it shows.
    void queue_refresh();
    void tick();
    void refresh();
    void refresh_plan();
    void refresh_placing();
    void show_bar(const BuildPlaceBar::Placing* placing);
    void show_menu_or_cards();

    // What the player does.
    void tap(Cell cell);
    void select(Cell cell);
    void open_menu(Cell hint = {});
    void look_at_menu();
    void close_menu();
    void start_placing(const Text& building);
    void place_at(Cell cell);
    void turn();
    void stop_placing();
    void back_to_list();
    void ask(BuildOrder::Kind kind, Cell at);
    void ask(const BuildOrder& order);
    void confirm();
    void cancel();
    void turn_order();
    void follow_step(const Step& step);
    void explain_step(const Step& step);
    void explain(const Text& building);
    void follow_link(const Destination& link);
    bool open_building(const Text& id);
    bool open_part(const Text& kind, const Text& id);
    void show_building(Place colony, Cell at);

    Mode mode_ = Mode::None;
    static inline Place chosen_;                       // also for the screen that is made anew when a tablet is turned
    Place at_ = chosen_;
    Text placing_;
    Cell cell_, hint_;
    bool turned_ = false, asking_ = false;
    BuildOrder order_;
    Handle<Scroll> page_, middle_;
    Handle<Box> main_;
    Handle<Column> left_, column_;
    Handle<Node> frame_;                               // round the plan
    Handle<ColonyPicker> picker_;
    Handle<PlanView> land_, sectors_;                  // one of them shows the colony
    Handle<BuildRec> advice_;
    Handle<BuildNext> next_;
    Handle<CellCard> card_;
    Handle<ColonyHeader> header_;
    Handle<DepositCard> deposits_;
    Handle<ControlCard> control_;
    Handle<BuildPanel> menu_;
    Handle<BuildPlaceBar> bar_;                        // only on upright screens, while something is being placed
    Handle<FoundingView> founding_;
    Handle<BuildConfirm> confirm_;
};
