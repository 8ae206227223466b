#include "tests/pages/platform/samples.h"

#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Label.h"

Node& show_samples(Node& root, std::vector<Sample> samples) {
    root.add<ColourRect>(look::GROUND).cover();
    auto& grid = root.add<Scroll>().cover(8).add<Grid>(1, 8).cell_width(SAMPLE.x);
    for (Sample& sample : samples) {
        auto& cell = grid.add<Column>(2);
        cell.add<Drawing>([draw = std::move(sample.draw)](Canvas& canvas, Vec2) { draw(canvas); }).min_size(SAMPLE).center_x()
            .name(sample.name);
        cell.add<Label>(sample.name).font_size(11).colour(look::MUTED).text_align(Align::Center).shorten();
    }
    return grid;
}

StyleBox look::panel(const Colour& border) {
    StyleBox box;
    box.fill = PANEL;
    box.border = border;
    return box.all_borders(1).all_radii(8).all_margins(10);
}

Texture look::checkers() {
    Image image(16, 16, GOLD);
    for (int y = 0; y < 16; ++y)
        for (int x = 0; x < 16; ++x)
            if ((x / 8 + y / 8) % 2) image.set(x, y, Colour::hsv(float(x) / 16, 0.7f, 0.6f));
    return Texture::from(image);
}
