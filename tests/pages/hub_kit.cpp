#include "kit/hub/HubWidgets.h"
#include "kit/pictures/UiBackground.h"
#include "tests/pages/pages.h"

namespace {

using namespace HubWidgets;

Column& block(Node& page, const char* title) {
    auto& column = vbox(page.add<HubKit::GlassBox>().expand_x(), 8);
    sec(column, title, "12");
    return column;
}

void values(Node& page) {
    auto& column = block(page, "Values");
    auto& chips = flow(column);
    chip(chips, "bolt", "2888", "Power", true);
    chip(chips, "shield", "12", "Calm");
    chip(chips, "crate", "0", "Empty", false, true);
    for (const char* tone : {"", "lit", "gold", "rose", "dim"}) tag(chips, "energy", "320", "stock", tone);
    HubKit::reward_chips(chips, {{{"metal", 1500}, {"science", 40}}, {{"box", 2}}}, true);
    cost_tags(chips, {{"metal", 1500}, {"water", 12345}}, "-");
    chips.add<Pips>(7, 3);
    auto& cards = hbox(column);
    stat(cards, "energy", "48.2k", "Energy", 0.6, true).trend(1, "12");
    stat(cards, "water", "310", "Water").trend(-1, "4");
    stat(cards, "metal", "9310", "Metal", 0.2).dim(true);
    auto& rings = hbox(column);
    rings.add<HubKit::Ring>().value("72").caption("Calm").ratio(0.72);
    rings.add<HubKit::Ring>(74.0f, palette::ORANGE).value("9310").caption("Long caption").ratio(0.35);
    rings.add<HubKit::Ring>().value("0").caption("Nothing").dim(true);
    column.add<NeonProgress>(palette::NEON_BLUE, 8.0f).value(0.55).marks({0.2f, 0.5f, 1}, {true, true});
    column.add<NeonProgress>(palette::NEON_BLUE, 8.0f).value(1);
    bar(column, "Shields", "320 / 500", 0.64).line(0.8f);
    bar(column, "Hull", "12 %", 0.12, "rose");
}

void buttons(Node& page) {
    auto& column = block(page, "Buttons");
    auto& row = flow(column);
    btn(row, "Resting", "gear");
    btn(row, "Primary", "rocket", true);
    btn(row, "Chosen").active(true);
    btn(row, "Disabled", "lock").enabled(false);
    btn(row, "", "gear");
    cta(btn(row, "Next", "flag"));
    HubKit::claim_button(row, "Claim", {}, "gift");
    column.add<HubKit::Seg>().items({{"a", "All", "all", "", false}, {"b", "Boosters", "", "", false},
                                           {"c", "Later", "", "", true}}).current("a");
    auto& tiles = hbox(column);
    tiles.add<HubKit::Tile>("star", "Overview").active(true).badge(3);
    tiles.add<HubKit::Tile>("shop", "Shop");
    tiles.add<HubKit::Tile>("journal", "Journal").badge(120);
}

void cards(Node& page) {
    auto& column = block(page, "Cards");
    column.add<HubKit::ActionCard>("shield", "Shield the colony").subtitle("For eight hours").tag({"300", "gold", "res.energy"});
    auto& strike = column.add<HubKit::ActionCard>("sword", "Strike back").arrow(true).selected(true, true);
    strike.tags({{"attack ×1.25", "lit", {}}, {"yield ×0.85", "gold", {}}});
    auto& goal = column.add<HubKit::ProgressRow>("Scan three systems", 0.66, "2/3").lit(true);
    HubKit::reward_chips(goal.rewards(), {{{"metal", 500}}, {}});
    goal.action("Claim", {});
    column.add<HubKit::ProgressRow>("Smelt 500 alloy", 0.4, "200/500").action("Go", {}, false);
    lbl(card(column, "warn"), "A card that warns, with a text that is long enough to break into a second line in narrow columns.");
    lbl(card(column, "danger", 0.4f), "A card that is lit and in danger.");
    empty(column, "state.scanned", "Nothing here", "Nobody is near.");
}

void kit(Node& root) {
    auto& sky = root.add<UiBackground>();
    sky.set_screen("hub");
    auto& page = root.add<Margin>(20).cover().add<Row>(16);
    page.upright_below(700);
    values(vbox(page));
    buttons(vbox(page));
    cards(vbox(page));
}

Page pages[] = {{"hub_kit", kit}};

}
