#include "forge/Worlds.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "forge/Files.h"
#include "forge/WorldMap.h"
#include "rules/body/looks.h"

#include <cmath>

namespace {

using world_map::Kind;

constexpr int COLUMNS = 5, ROWS = 4, SMALL = 512, LARGE = 1024;   // pixels round the globe
constexpr float COLOUR_QUALITY = 77, HEIGHT_QUALITY = 72;

Record presets() {
    static const Record book = read_json(project_file("data/body_presets.json")).record().record("presets");
    return book;
}

Record preset(const Text& name) {
    const Record own = presets().record(name);
    Record all = own.has("like") ? preset(own.text("like")) : Record();
    lay_over(all, own);
    return all;
}


// All worlds of a family, told apart by numbers that never fall into step.
class Family {
public:
    Family(const Text& name, const Record& recipe) : name(name), recipe_(recipe), preset_(preset(recipe.text("preset"))) {}

    const Text name;
    int64_t small() const { return recipe_.whole("tiles"); }
    int64_t large() const { return recipe_.whole("large"); }
    bool gas() const { return preset_.text("kind") == "gas"; }
    bool glows() const { return recipe_.flag("glows"); }
    bool dedicated() const { return recipe_.flag("dedicated"); }

    // What they have in common.
    Record surface() const {
        Record all = preset_.record("surface").copy();
        if (preset_.has("tex_emit")) all.set("tex_emit", preset_.get("tex_emit"));
        lay_over(all, recipe_.record("surface"));
        return all;
    }

    // What sets one apart. The large ones count on behind the last place of a page.
    Record world(int64_t number) const {
        Record own = {{"seed", double(hash_text(id(number)) % 9700) / 100}};
        int64_t key = 0;
        for (auto [value, limits] : recipe_.record("between"))
            own.set(value, snapped(lerp(limits.list().at(0).real(), limits.list().at(1).real(), share(number, key++)), 0.001));
        for (auto [value, choices] : recipe_.record("in_turn")) own.set(value, choices.list().at(posmod(number, int64_t(choices.list().size()))));
        lay_over(own, palette(number));
        return own;
    }

    Record whole(int64_t number) const {
        Record all = surface();
        lay_over(all, world(number));
        return all;
    }

    Text id(int64_t number) const { return fmt(number < 9 ? "%s_0%d" : "%s_%d", name, number + 1); }

private:
    static double share(int64_t number, int64_t key) {
        static constexpr double STEPS[] = {0.414214, 0.732051, 0.236068, 0.645751, 0.316625, 0.605551, 0.123106, 0.358899};
        return std::fmod(0.37 + double(number) * STEPS[key % 8], 1.0);
    }

    // Most stand close to one of the palettes, some between two.
    Record palette(int64_t number) const {
        const List all = recipe_.list("palettes");
        const int64_t first = posmod(number, int64_t(all.size()));
        const Record a = all.at(first), b = all.at(posmod(first + 1, int64_t(all.size())));
        const double t = 0.6 * std::pow(std::fmod(double(number) * 0.618034, 1.0), 2);
        Record mixed;
        for (auto [name, colour] : a) {
            const List from = colour.list(), to = b.list(name);
            List between;
            for (int64_t i = 0; i < 3; ++i) between.append(snapped(lerp(from.at(i).real(), to.at(i).real(), t), 0.001));
            mixed.set(name, between);
        }
        return mixed;
    }

    const Record recipe_, preset_;
};

Image page(const Family& family, Kind kind) {
    return sheet_of(COLUMNS * ROWS, COLUMNS, SMALL, SMALL / 2, [&](int tile) {
        return tile < family.small() ? world_map::paint(family.whole(tile), family.gas(), kind, SMALL) : Image(SMALL, SMALL / 2, {0, 0, 0, 1});
    });
}

float quality(Kind kind) { return kind == Kind::Height ? HEIGHT_QUALITY : COLOUR_QUALITY; }

void add_page(Jobs& jobs, const Family& family, Record index) {
    List ids, own;
    for (int64_t tile = 0; tile < family.small(); ++tile) {
        ids.append(family.id(tile));
        own.append(family.world(tile));
    }
    index.set(family.name, Record{{"ids", ids}, {"has_height", !family.gas()}, {"dedicated", family.dedicated()}, {"surface", family.surface()}, {"worlds", own}});

    const Text stamp = fmt("%d %d", hash_value(index.get(family.name)), hash_text(world_map::shaders(family.gas())));
    const auto add = [&](const char* ending, Kind kind) {
        jobs.push_back({fmt("assets/planet_variants/%s%s.webp", family.name, ending), stamp, [=] { return webp(page(family, kind), quality(kind), true); }});
    };
    add("", Kind::Colour);
    if (!family.gas()) add("_height", Kind::Height);
}

void add_sets(Jobs& jobs, const Family& family, Record index) {
    for (int64_t number = COLUMNS * ROWS; number < COLUMNS * ROWS + family.large(); ++number) {
        const Text id = family.id(number);
        Record set = {{"id", id}, {"packed", true}, {"surface", family.whole(number)}};
        const Text stamp = fmt("%d %d", hash_value(set), hash_text(world_map::shaders(family.gas())));
        const auto add = [&](const char* map, Kind kind) {
            const Text file = fmt("assets/planets/%s/%s.webp", id, map);
            set.set(map, file);
            jobs.push_back({file, stamp, [=] { return webp(world_map::paint(family.whole(number), family.gas(), kind, LARGE), quality(kind)); }});
        };
        add("albedo", Kind::Colour);
        if (!family.gas()) add("height", Kind::Height);
        if (family.glows()) add("emissive", Kind::Glow);
        index.ensure_list(family.name).append(set);
    }
}

}


Jobs worlds() {
    Jobs jobs;
    Record pages, sets;
    for (auto [name, recipe] : read_json(project_file("forge/worlds/worlds.json")).record()) {
        const Family family(name, recipe);
        add_page(jobs, family, pages);
        add_sets(jobs, family, sets);
    }
    jobs.push_back({"assets/planet_variants/index.json", {}, [pages] { return write_json(pages); }});
    jobs.push_back({"assets/planets/index.json", {}, [sets] { return write_json(sets); }});
    return jobs;
}
