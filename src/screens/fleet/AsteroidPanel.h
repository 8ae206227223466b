// What can be gathered in one system: rocks that the long glass has found, wreckage, a comet; and the ships that do it.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "platform/widgets/Picture.h"
#include "rules/asteroids/AsteroidLogic.h"

class ShipOrders;

class AsteroidPanel : public Fluent<AsteroidPanel, Column> {
public:
    AsteroidPanel() : Fluent(12) {}
    void set_system(int64_t system);

protected:
    void build() override;
    void translated() override;

private:
    void refresh();
    Text signature() const;
    void fill();
    void add_harvesters();
    void add_wreckage(Node& cards);
    void add_comet(Node& cards);
    void add_rock(Node& cards, const AsteroidLogic::Rock& rock);
    void add_yard();

    Column& add_card(Node& cards, const Text& name, Drawing::Paint picture);
    void add_order(Column& card, const AsteroidLogic::Goal& goal);
    void add_live(Node& tags, const Text& icon, const Text& caption, std::function<double()> seconds);
    void follow_work();

    int64_t system_ = -1;
    Shown shown_;
    bool one_shines_ = false;
    struct Work { AsteroidLogic::Goal goal; Handle<Node> row; };
    std::vector<Work> work_;
    std::vector<std::function<void()>> countdowns_;
    std::vector<Handle<ShipOrders>> orders_;
};
