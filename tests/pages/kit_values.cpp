#include "kit/pictures/UiBackground.h"
#include "kit/resources/ResourceChip.h"
#include "kit/resources/ResourceCostLedger.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonPanel.h"
#include "rules/core/Sim.h"
#include "tests/pages/pages.h"

namespace {

Column& panel(Node& page, const char* title, const char* icon) {
    return page.add<NeonPanel>(palette::CYAN).set_title(title, icon).expand_x().add<Column>(12);
}

void chips(Column& list) {
    auto& top = list.add<Flow>(6);
    struct Shown { const char* id; double amount, rate; };
    const Shown shown[] = {{"metal", 48200, 12.4}, {"water", 9310, 3.1},   {"energy", 0, -2.6},
                           {"plasma", 318, 0},     {"science", 2077, 120}, {"dark_matter", 41, 0}};
    for (const Shown& one : shown) {
        auto& chip = top.add<ResourceChip>(one.id);
        chip.set_value(one.amount);
        chip.set_rate(one.rate);
    }
    auto& small = list.add<Flow>(6);
    small.add<Chip>("12:40", palette::MUTED, "clock");
    small.add<Chip>("+320 / h", palette::LIME, "metal");
    small.add<Chip>("Raid", palette::RED, "warning");
    small.add<Chip>("300/900", palette::ORANGE, "energy");
}

void values(Node& root) {
    Sim::new_game(214);
    root.add<UiBackground>().set_screen("hub");
    root.add<Node>().cover().backdrop(true);
    auto& page = root.add<Margin>(20).cover().add<Row>(20);
    page.upright_below(700);
    auto& left = page.add<Column>(20).expand_x();
    chips(panel(left, "Chips", "chip"));
    auto& right = page.add<Column>(20).expand_x();
    auto& ledger = panel(right, "Cost", "coins").add<ResourceCostLedger>();
    ledger.show_resources({{"metal", 120}, {"energy", 900}, {"titanium", 40}, {"science", 0.005}, {"dark_matter", 2.5}, {"volatiles", 12}});
}

Page pages[] = {{"kit_values", values}};

}
