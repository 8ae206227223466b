// The screen of a running sortie: state and objective above, the field, a line of news, and the units with their orders.
#pragma once
#include "platform/layout/Containers.h"
#include "platform/widgets/Button.h"
#include "screens/planetary_ops/FieldMap.h"

#include <map>

class FieldScreen : public Fluent<FieldScreen> {
public:
    explicit FieldScreen(const Field& field) : field_(field) {}

    FieldMap& map() const { return *map_; }
    void refresh();                                    // after every order, and every 0.18 s while the sortie runs

    void focus_order(const Text& id);                  // when what it opened has closed

    Signal<FieldMap::Command> commanded;               // on the map
    Signal<Landing::Unit> unit_chosen;
    Signal<Text> ordered;                              // an order of FieldOrders, or "build", "train", "camera", "pause", "leave"

protected:
    void build() override;
    void notified(Notice notice) override;
    bool input_last(const Event& event) override;      // 1 to 5 choose a unit, P pauses

private:
    class Status;
    class UnitButton;

    void arrange_anew();
    void add_header(Node& column);
    void add_commands(Node& column);
    void add_unit(Node& row, Landing::Unit unit, int key);
    void add_order(Node& orders, const Text& id);
    void refresh_orders();
    void show_special();
    void show_order(const Text& id, bool shown, bool enabled = true, const Text& text = {});

    const Field& field_;
    std::pair<int, float> arrangement_;                // of its parts, and their letters
    Handle<FieldMap> map_;
    Handle<Status> status_;
    Handle<Node> goal_, news_;
    Handle<Button> pause_, leave_;
    bool paused_ = false, leaving_ = false;            // as the two buttons show it
    std::vector<UnitButton*> units_;
    std::map<Text, Button*> orders_;
};
