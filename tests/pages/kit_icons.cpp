// Every drawn picture with its name: emoji and line icons, also at the sizes of buttons and lists.
#include "kit/Type.h"
#include "kit/pictures/UiBackground.h"
#include "kit/widgets/NeonEmoji.h"
#include "kit/widgets/NeonIcon.h"
#include "platform/layout/Containers.h"
#include "tests/pages/pages.h"

namespace {

constexpr float CELL = 74;

Node& cell(Node& grid, const Text& id) {
    auto& column = grid.add<Column>(3);
    auto& picture = column.add<Node>().min_size(48, 48).center_x();
    UiKit::style_label(column.add<Label>(id).shorten().text_align(Align::Center), UiKit::Role::Caption, palette::MUTED);
    return picture;
}

Grid& sheet(Node& root) {
    root.add<ColourRect>(palette::GRAPHITE_2).cover();
    return root.add<Margin>(16).cover().add<Grid>(1, 6.0f).cell_width(CELL);
}

void emoji(Node& root) {
    auto& grid = sheet(root);
    for (Text id : NeonEmoji::ids()) cell(grid, id).add<NeonIcon>(id, 48.0f);
}

void icons(Node& root) {
    auto& grid = sheet(root);
    for (Text id : NeonIcon::ids()) cell(grid, id).add<NeonIcon>(id, 48.0f).colour(palette::CYAN);
}

void small(Node& root) {
    root.add<ColourRect>(palette::GRAPHITE_2).cover();
    auto& column = root.add<Margin>(16).cover().add<Column>(16);
    for (float side : {16.0f, 24.0f}) {
        auto& first = column.add<Flow>(8);
        for (Text id : NeonEmoji::ids()) first.add<NeonIcon>(id, side);
        auto& second = column.add<Flow>(8);
        for (Text id : NeonIcon::ids()) second.add<NeonIcon>(id, side).colour(palette::CYAN);
    }
}

Page pages[] = {{"kit_emoji", emoji}, {"kit_icons", icons}, {"kit_small_icons", small}};

}
