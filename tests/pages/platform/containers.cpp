// Each container with boxes that say what they wished for, and what can be done with a whole part of the tree.
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Layer.h"
#include "platform/tree/Snapshot.h"
#include "platform/widgets/Label.h"
#include "tests/pages/pages.h"
#include "tests/pages/platform/samples.h"

namespace {

using namespace look;

constexpr Vec2 ROOM = {270, 110};

Panel& item(const char* text, const Colour& colour = CYAN) {
    StyleBox box = panel(colour).all_margins(4).all_radii(3);
    box.fill = colour.darkened(0.6f);
    auto made = make<Panel>(box);
    made->add<Label>(text).font_size(11).text_align(Align::Center);
    return *made.release();
}

Panel& put(Node& into, const char* text, const Colour& colour = CYAN) { return into.adopt(Owned<Panel>(&item(text, colour))); }

// A frame of a fixed size with the container in it and its name below.
template <class Container> Container& sample(Node& page, const char* name, Owned<Container> container) {
    auto& cell = page.add<Column>(2);
    auto& frame = cell.add<Panel>(panel(MUTED.darkened(0.5f)).all_margins(0).all_radii(0)).min_size(ROOM).center_x();
    cell.add<Label>(name).font_size(11).colour(MUTED).text_align(Align::Center);
    return frame.adopt(std::move(container));
}

void add_boxes(Node& page) {
    auto& row = sample(page, "row: 1 to 2, and one as small as it can", make<Row>(6));
    put(row, "1").expand(1);
    put(row, "2", PINK).expand(2);
    put(row, "own", GOLD).center_y().name("centred");

    auto& column = sample(page, "column, justified to its end", make<Column>(6));
    column.justify(Align::End);
    put(column, "fills");
    put(column, "begin", PINK).align_x(Align::Begin);
    put(column, "end", GOLD).align_x(Align::End);

    auto& flow = sample(page, "flow, the last one keeps to the end", make<Flow>(6));
    flow.last_to_end();
    for (const char* text : {"ice", "iron ore", "helium", "silicates", "water", "methane", "dust"}) put(flow, text);

    auto& grid = sample(page, "grid of three columns", make<Grid>(3, 6));
    for (const char* text : {"a", "a wide one", "c", "d", "e", "f"}) put(grid, text).expand();
}

void add_frames(Node& page) {
    auto& margin = sample(page, "margin, centre with a limit", make<Margin>(12));
    put(margin.add<Center>(Vec2{120, 40}), "at most 120");

    auto& scroll = sample(page, "scrolled to its end", make<Scroll>());
    scroll.name("scroll");
    auto& rows = scroll.add<Column>(4);
    for (const char* text : {"1", "2", "3", "4", "5", "6", "7", "8"}) put(rows, text);
    scroll.value_y(1000);

    auto& plain = sample(page, "pinned to corners and middle", make<Node>());
    for (float x : {0.0f, 0.5f, 1.0f}) put(plain, "pinned", x == 0.5f ? GOLD : CYAN).pin({x, x});
}

void add_effects(Node& page) {
    auto& zoomed = sample(page, "zoomed by 0.7, turned, scaled, faded", make<Row>(20));
    put(zoomed, "zoom").zoom(0.7f).expand();
    put(zoomed, "turn", PINK).center_y().turn(0.4f);
    put(zoomed, "scale", GOLD).center_y().scale(1.4f);
    put(zoomed, "fade").center_y().opacity(0.4f);

    auto& clipped = sample(page, "clipped to a round outline, order, behind", make<Node>());
    auto& round = clipped.add<Node>().rect({10, 10, 120, 90}).clip(true, 40).name("round");
    round.add<ColourRect>(PINK).cover();
    put(clipped, "above", GOLD).rect({150, 20, 60, 30}).order(1);
    put(clipped, "below").rect({180, 35, 60, 30});
    put(clipped, "behind", PINK).rect({140, 60, 60, 30}).behind();

    auto& snapshot = sample(page, "a picture of its own, taken once", make<Snapshot>(Vec2{135, 55}));
    put(snapshot, "drawn at half its size", GOLD).cover();
    snapshot.later([&snapshot] { snapshot.render(); });
    snapshot.name("snapshot");
}

void containers(Node& root) {
    root.add<ColourRect>(GROUND).cover();
    auto& page = root.add<Scroll>().cover(8).add<Grid>(1, 10).cell_width(ROOM.x);
    add_boxes(page);
    add_frames(page);
    add_effects(page);
    root.add<Layer>(90).add<Label>("a layer above all").colour(GOLD).pin({1, 1}, {-8, -8});
}

Page containers_page("platform_containers", containers, 0.1);

}
