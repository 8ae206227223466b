#include "forge/Things.h"

#include "base/colour.h"
#include "base/text.h"
#include "forge/Files.h"
#include "platform/textures/PictureFile.h"

#include <cstdio>
#include <map>

namespace {

constexpr int FINE = 512, CELL = 256, ICON = 128;
constexpr float QUALITY = 88;

class Workshop {
public:
    explicit Workshop(Painter& painter) : painter_(painter) {
        std::string folder = std::string(SOURCE_FOLDER) + "/forge/things/";
        book_ = read_json(content(folder + "things.json"));
        shapes_ = content(folder + "things.glsl") + content(folder + "thing.frag");
    }

    const Record& book() const { return book_; }

    const Image& paint(const Text& name) {
        Image& known = made_[name];
        if (!known) known = painter_.fill(shader(name), values(name), FINE, FINE).resized(CELL, CELL);
        return known;
    }

private:
    std::string shader(const Text& name) const {
        Text shape = book_.record("things").record(name).text("paint", name);
        return std::string(fmt("#version 300 es\nprecision highp float;\nprecision highp int;\n#define THING %s\n", shape).view()) + shapes_;
    }

    // The usual values, then those of the recipe; colours as three shares.
    Record values(const Text& name) const {
        Record all = book_.record("defaults").copy();
        for (auto [key, value] : book_.record("things").record(name))
            if (key != "paint") all.set(key, value);
        for (auto [key, value] : all.copy()) {
            if (!value.is_text()) continue;
            Colour colour = Colour::from(value.text());
            all.set(key, List::of(colour.r, colour.g, colour.b));
        }
        all.set("zero", 0);
        return all;
    }

    Painter& painter_;
    Record book_;
    std::string shapes_;
    std::map<Text, Image> made_;
};

std::string asset(const Text& name) { return std::string(SOURCE_FOLDER) + "/" + picture_file(name); }

void copy_into(Image& sheet, const Image& cell, int left, int top) {
    for (int y = 0; y < cell.height(); ++y) std::copy_n(cell.at(0, y), size_t(cell.width()) * 4, sheet.at(left, top + y));
}

void paint_sheets(Workshop& workshop) {
    for (auto [path, sheet] : workshop.book().record("sheets")) {
        int columns = int(sheet.record().list("grid").at(0).whole()), rows = int(sheet.record().list("grid").at(1).whole());
        Image whole(columns * CELL, rows * CELL);
        int place = 0;
        for (Text name : sheet.record().list("cells")) {
            copy_into(whole, workshop.paint(name), place % columns * CELL, place / columns * CELL);
            ++place;
        }
        write(asset(path), whole.to_webp(QUALITY));
    }
}

// Each icon once, and the table that leads to it.
void paint_icons(Workshop& workshop) {
    Record table, files;
    for (auto [id, name] : workshop.book().record("icons")) {
        files.set(id, name);
        if (text::starts(id, "res.")) files.set("res_big." + text::cut(id, 4), name);
        write(asset("assets/icons/" + name.text()), workshop.paint(name).resized(ICON, ICON).to_webp(QUALITY));
    }
    table.set("dir", "assets/icons/");
    table.set("icons", files);
    table.set("emoji", Record());
    write(std::string(SOURCE_FOLDER) + "/data/icons.json", write_json(table));
}

}

void paint_things(Painter& painter) {
    Workshop workshop(painter);
    paint_sheets(workshop);
    paint_icons(workshop);
    for (auto [path, name] : workshop.book().record("files")) write(asset(path), workshop.paint(name).to_webp(QUALITY));
    std::puts("things painted");
}
