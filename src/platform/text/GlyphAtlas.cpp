#include "platform/text/GlyphAtlas.h"

#include "platform/graphics/Graphics.h"
#include "platform/text/GlyphRaster.h"

#include <cstring>
#include <unordered_map>

namespace {

constexpr int PAGE = glyphs::PAGE, MOST_PAGES = 16, SHELF_STEP = 4;

struct KeyHash {
    size_t operator()(const GlyphKey& key) const {
        static_assert(sizeof key == 12);
        uint64_t low;
        uint32_t high;
        std::memcpy(&low, &key, 8);
        std::memcpy(&high, reinterpret_cast<const char*>(&key) + 8, 4);
        return size_t((low ^ uint64_t(high) << 29) * 0x9E3779B97F4A7C15 >> 20);
    }
};

// Cells of like height stand beside each other on shelves.
struct Shelf { int page, y, height, used; };

struct Atlas {
    std::unordered_map<GlyphKey, GlyphCell, KeyHash> cells;
    std::vector<Shelf> shelves;
    std::vector<std::vector<uint8_t>> pages;
    std::vector<Rect> changed;                         // of each page
    int version = 1, filled = 0;                       // height in use on the last page
    graphics::Id texture = 0;
    graphics::Shape shape{graphics::Format::Coverage, PAGE, PAGE, 0};
    int context = 0;

    void clear() {
        cells.clear();
        shelves.clear();
        pages.clear();
        changed.clear();
        ++version;
    }

    Shelf& shelf_for(int width, int height) {
        const int step = (height + SHELF_STEP - 1) / SHELF_STEP * SHELF_STEP;
        for (Shelf& shelf : shelves)
            if (shelf.height == step && shelf.used + width <= PAGE) return shelf;
        if (pages.empty() || filled + step > PAGE) {
            if (int(pages.size()) == MOST_PAGES) clear();
            add_page();
        }
        shelves.push_back({int(pages.size()) - 1, filled, step, 0});
        filled += step;
        return shelves.back();
    }

    void add_page() {
        pages.emplace_back(size_t(PAGE) * PAGE);
        changed.emplace_back(0, 0, PAGE, PAGE);        // what an earlier page left on the card goes, too
        filled = 0;
    }

    GlyphCell place(const GlyphPixels& drawn) {
        GlyphCell cell;
        if (drawn.width == 0 || drawn.width + 2 > PAGE || drawn.height + 2 > PAGE) return cell;
        cell.width = int16_t(drawn.width + 2);
        cell.height = int16_t(drawn.height + 2);
        cell.left = int16_t(drawn.left - 1);
        cell.top = int16_t(drawn.top - 1);
        Shelf& shelf = shelf_for(cell.width, cell.height);
        cell.page = uint16_t(shelf.page);
        cell.x = int16_t(shelf.used);
        cell.y = int16_t(shelf.y);
        shelf.used += cell.width;

        uint8_t* page = pages[cell.page].data();
        for (int row = 0; row < drawn.height; ++row)
            std::copy_n(&drawn.coverage[size_t(row * drawn.width)], drawn.width, page + (cell.y + 1 + row) * PAGE + cell.x + 1);
        Rect& area = changed[cell.page];
        const Rect touched(cell.x, cell.y, cell.width, cell.height);
        area = area.empty() ? touched : area.merged(touched);
        return cell;
    }

    // A longer array is a new texture; the pages in memory fill it again.
    void renew_texture() {
        const int wanted = int(pages.size());
        if (context == graphics::context() && wanted <= shape.layers) return;
        if (context == graphics::context()) graphics::drop_texture(texture);
        context = graphics::context();
        shape.layers = std::max(1, 1 << int(std::ceil(std::log2(std::max(1, wanted)))));
        texture = graphics::make_texture(shape);
        for (Rect& area : changed) area = Rect(0, 0, PAGE, PAGE);
    }

    void send() {
        renew_texture();
        for (size_t page = 0; page < pages.size(); ++page) {
            if (changed[page].empty()) continue;
            const int top = int(changed[page].y), height = int(changed[page].h);
            graphics::write_texture(texture, shape, 0, top, PAGE, height, &pages[page][size_t(top) * PAGE], int(page));
            changed[page] = {};
        }
    }
};

Atlas& atlas() {
    static Atlas only;
    return only;
}

}


const GlyphCell& glyphs::cell(const GlyphKey& key) {
    Atlas& all = atlas();
    if (auto found = all.cells.find(key); found != all.cells.end()) return found->second;
    const GlyphCell cell = all.place(rasterise(key));
    return all.cells[key] = cell;
}

int glyphs::version() { return atlas().version; }

void glyphs::bind(int slot) {
    atlas().send();
    graphics::bind_texture(slot, atlas().texture, atlas().shape);
}
