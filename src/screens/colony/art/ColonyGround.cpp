/*
 * Paints the ground a colony stands on, from the landscape behind it to the conduits on top, and
 * picks terrain and picture files by parts of the body's id. show_colony copies the colony and the
 * plan, derives terrain, seed and ground texture from them and asks for a redraw. draw and its
 * private helpers only read that state, so a new colony has to come in through show_colony. The
 * static methods work from their arguments alone. Stones, cracks and broken edges come from hashes
 * of the place, so a redraw gives the same picture.
 */
#include "screens/colony/art/ColonyGround.h"

#include "base/palette.h"
#include "base/random.h"
#include "base/text.h"
#include "kit/pictures/SpaceBuilderArt.h"
#include "platform/textures/Texture.h"
#include "rules/core/Data.h"
#include "rules/galaxy/SystemGen.h"
#include "screens/colony/art/GroundMaterials.h"

#include <span>

namespace {

using Terrain = ColonyGround::Terrain;

// Two tones between which the tiles vary, the two faces of the slab, and what glows in the cracks.
struct Soil {
    // Without a ground texture a tile is mixed from a and b by its chance value. A glow with alpha
    // 0 means that this soil has no cracks.
    Colour a, b, left, right, glow;
};

const Soil& soil_of(Terrain terrain) {
    // Indexed by the value of Terrain, so the rows must keep the order of the enum: green, desert,
    // ice, lava, ore, deck.
    static const Soil soils[] = {
        {Colour::hex(0x2c3a30), Colour::hex(0x243028), Colour::hex(0x3b3128), Colour::hex(0x2a231d), {0, 0, 0, 0}},
        {Colour::hex(0x4a3b2b), Colour::hex(0x3f3225), Colour::hex(0x4a3524), Colour::hex(0x33261b), {0, 0, 0, 0}},
        {Colour::hex(0x46586a), Colour::hex(0x3b4b5c), Colour::hex(0x5a7186), Colour::hex(0x3c4f61), {0.5f, 0.85f, 1, 0.25f}},
        {Colour::hex(0x2b1e1c), Colour::hex(0x231816), Colour::hex(0x2e1a15), Colour::hex(0x1e120f), {1, 0.42f, 0.1f, 0.9f}},
        {Colour::hex(0x30343c), Colour::hex(0x282c33), Colour::hex(0x35383f), Colour::hex(0x24272d), {0, 0, 0, 0}},
        {Colour::hex(0x222b3a), Colour::hex(0x1c2431), Colour::hex(0x1a2230), Colour::hex(0x121924), {0, 0, 0, 0}},
    };
    return soils[size_t(terrain)];
}

struct NamedTerrain {
    const char* part;                                  // of the body's id
    Terrain terrain;
};
// Searched from the start, and the first part found in the id decides. A new row whose part also
// occurs in other ids must stand behind the more specific ones.
constexpr NamedTerrain TERRAINS[] = {
    {"lava", Terrain::Lava},     {"chthonian", Terrain::Lava}, {"volcanic", Terrain::Lava}, {"ice", Terrain::Ice},
    {"snowball", Terrain::Ice},  {"icy", Terrain::Ice},        {"titan", Terrain::Ice},     {"dwarf", Terrain::Ice},
    {"desert", Terrain::Desert}, {"mars", Terrain::Desert},    {"venus", Terrain::Desert},  {"iron", Terrain::Ore},
    {"carbon", Terrain::Ore},    {"diamond", Terrain::Ore},    {"captured", Terrain::Ore},  {"sub_earth", Terrain::Ore},
};

struct NamedLandscape {
    const char* part;
    const char* file;
};
// "delta" has to stay before "ocean": the id "b_delta_ocean" holds both, and the other way round
// it would get the picture of the open sea.
constexpr NamedLandscape LANDSCAPES[] = {
    {"delta", "marsh"},    {"eyeball", "marsh"},  {"ocean", "ocean"},     {"venus", "sulfur"},   {"iron", "iron"},
    {"carbon", "carbon"},  {"diamond", "crystal"}, {"silicate", "crystal"}, {"snowball", "snow"}, {"volcanic", "sulfur"},
};
constexpr NamedLandscape LIVING_LANDS[] = {{"ocean", "sea"}, {"eyeball", "ice"}, {"circumbinary", "desert"}, {"", "green"}};
constexpr NamedLandscape CLOUDS[] = {
    {"hot", "hot"}, {"puffy", "puffy"}, {"ice", "ice"}, {"neptune", "neptune"}, {"helium", "helium"}, {"", "jovian"},
};

// In the order of Terrain. These words name files in colony_land and are also the kinds that
// GroundMaterials looks up, so a changed word must change there too.
constexpr const char* TERRAIN_NAMES[] = {"green", "desert", "ice", "lava", "ore", "deck"};
// Also in the order of Terrain; used where no row of LANDSCAPES fits the body.
constexpr const char* TERRAIN_LANDSCAPES[] = {"green", "desert", "ice", "lava", "regolith", "ocean"};

// The alpha just below 1 lets a little of the soil's own gradient through the texture laid over
// it.
constexpr Colour SOIL = {0.75f, 0.75f, 0.76f, 0.96f}, SOIL_AT_NIGHT = {0.36f, 0.46f, 0.7f, 0.96f};
constexpr Colour LANDSCAPE_TINT = {0.66f, 0.71f, 0.8f, 0.92f};
const List TECHNICAL = List::of("energy", "infrastructure", "extraction");

Text picture_of(std::span<const NamedLandscape> pictures, const Text& body_id) {
    // The order of the table is the priority. Without a match the result is empty, which
    // landscape_of takes as a sign to go by terrain.
    for (const NamedLandscape& named : pictures)
        if (text::has(body_id, named.part)) return named.file;
    return {};
}

// Made for the view from above; over a gas giant there are only clouds.
Text wide_land(const Text& body_id, Terrain terrain) {
    // Deck and Green have several pictures and choose by the body's id; the other terrains have
    // one each, named after the terrain.
    if (terrain == Terrain::Deck) return fmt("assets/art/gas_clouds/%s.webp", picture_of(CLOUDS, body_id));
    if (terrain == Terrain::Green) return fmt("assets/art/colony_land/%s.webp", picture_of(LIVING_LANDS, body_id));
    return fmt("assets/art/colony_land/%s.webp", TERRAIN_NAMES[size_t(terrain)]);
}

// Its first corner lies at the top of the diamond, its rows run down to the right.
void draw_texture(Canvas& canvas, const Texture& texture, const ColonyPlan::Diamond& at, const Colour& tint) {
    // In the order of a Diamond: left, top, right, bottom. Changing the order there would turn or
    // mirror the textures here.
    const Vec2 corners[] = {{0, 1}, {0, 0}, {1, 0}, {1, 1}};
    const Colour tints[] = {tint, tint, tint, tint};
    canvas.polygon(at, tints, corners, texture);
}

}


ColonyGround::Terrain ColonyGround::terrain_of(const Text& body, bool habitable) {
    // The family comes before the name, so a gas giant gets a deck even if its id contains a word
    // such as "ice".
    if (Data::get_entry(body).family() == Family::GasGiant) return Terrain::Deck;

    for (const NamedTerrain& named : TERRAINS)
        if (text::has(body, named.part)) return named.terrain;
    // Being habitable counts only when no name has matched: a habitable "b_mars" stays Desert.
    return habitable ? Terrain::Green : Terrain::Ore;
}

Text ColonyGround::landscape_of(const Text& body_id, Terrain terrain) {
    const Text special = picture_of(LANDSCAPES, body_id);
    // A special picture wins over the terrain. "b_venus" gives sulfur.webp whatever terrain is
    // passed in; "c_wd_planet" with Ore matches no row and gives regolith.webp.
    return fmt("assets/art/colony_landscape/%s.webp", special.empty() ? Text(TERRAIN_LANDSCAPES[size_t(terrain)]) : special);
}

Texture ColonyGround::land_of(const ColonyLogic::Colony& colony) {
    const Terrain terrain = terrain_of(colony.body_id, colony.habitable);
    const Texture land = Texture::load(wide_land(colony.body_id, terrain));
    // If the wide picture can't be loaded, the landscape from colony_landscape takes its place;
    // the result may still be empty, so callers have to test it.
    return land ? land : Texture::load(landscape_of(colony.body_id, terrain));
}

Texture ColonyGround::view_of(const ColonyLogic::Colony& colony) {
    const Text star = SystemGen::ensure(colony.place.system).star_id();
    // A picture with the suns of this system's star is preferred; without one the view is the same
    // land that lies behind the plot.
    const Texture with_suns = SpaceBuilderArt::suns_landscape(colony.body_id, star);
    return with_suns ? with_suns : land_of(colony);
}

void ColonyGround::show_colony(const ColonyLogic::Colony& colony, const ColonyPlan& plan) {
    // The signature holds what the drawing depends on: place, body and each finished building with
    // its cell. Rising buildings are left out because neither deposits nor conduits are drawn for
    // them, so starting work causes no redraw. Whatever else draw should react to must be added
    // here, since on an early return colony_ keeps its older copy.
    Text signature = colony.place.key() + colony.body_id;
    for (const ColonyLogic::Standing& building : colony.buildings)
        if (!building.rising) signature = signature + "|" + building.at.key() + building.module;
    if (signature == signature_ && plan == plan_) return;

    signature_ = signature;
    colony_ = colony;
    plan_ = plan;
    // The terrain must be set before the ground texture, which is looked up by the terrain's name.
    terrain_ = terrain_of(colony.body_id, colony.habitable);
    seed_ = hash_text(colony.place.key());
    ground_ = GroundMaterials::body_texture(colony.body_id, colony.place, TERRAIN_NAMES[size_t(terrain_)]);
    redraw();
}

std::array<Vec2, 3> ColonyGround::conduit(const ColonyPlan& plan, Cell from) {
    // The middle point is the corner where the row meets the central column. For a building in
    // that column it falls on the first point, for one in the central row on the last, and the way
    // becomes a straight line.
    return {plan.centre(from), plan.centre(Cell{ColonyLogic::CENTER.x, from.y}), plan.centre(ColonyLogic::CENTER)};
}

Colour ColonyGround::conduit_colour(const Text& building) {
    return TECHNICAL.has(ColonyLogic::building(building).category) ? palette::COSMIC : Colour::hex(0xb46bff);
}


void ColonyGround::draw(Canvas& canvas) {
    // From back to front: each step paints over the one before, so conduits run across deposits
    // and deposits lie on the tiles.
    if (colony_.empty()) return;

    draw_landscape(canvas, colony_, size());
    draw_slab(canvas);
    for (Cell cell : ColonyLogic::grid()) draw_tile(canvas, cell);
    draw_deposits(canvas);
    draw_conduits(canvas);
}

// What a building digs up shows round its foot.
void ColonyGround::draw_deposits(Canvas& canvas) {
    for (const ColonyLogic::Standing& building : colony_.buildings) {
        // A rising building has dug up nothing yet and asks with an empty resource; a tile is
        // painted only if a texture comes back.
        const Text ore_id = building.rising ? Text() : GroundMaterials::module_deposit(building.module);
        const Texture ore = GroundMaterials::overlay_texture(ore_id);
        if (ore) draw_texture(canvas, ore, plan_.diamond(building.at), {1, 1, 1, 0.9f});
    }
}

void ColonyGround::draw_landscape(Canvas& canvas, const ColonyLogic::Colony& colony, Vec2 size) {
    if (const Texture land = land_of(colony)) SpaceBuilderArt::cover(canvas, land, {Vec2(), size}, LANDSCAPE_TINT);
}

void ColonyGround::draw_slab(Canvas& canvas) {
    const Soil& soil = soil_of(terrain_);
    const ColonyPlan::Diamond top = plan_.slab();
    const bool deck = terrain_ == Terrain::Deck;
    // With tiles 60 wide a deck is 37.2 thick and natural ground 7.2. Below a tile width of 25
    // natural ground would get thinner than 3, so it stops there. The deck's 0.62 equals the
    // SLAB_ROOM that ColonyPlan::fit keeps free below the plan.
    const float thick = std::max(3.0f, plan_.tile * (deck ? 0.62f : 0.12f));

    draw_face(canvas, top[0], top[3], thick, 0);
    draw_face(canvas, top[2], top[3], thick, 1);
    const Colour shades[] = {soil.a.darkened(0.1f), soil.a, soil.b, soil.b.darkened(0.15f)};
    canvas.polygon(top, shades);
    // Asks for the file, not the terrain: a habitable "eyeball" world counts as Green but shows
    // the ice land too, and its soil needs the same cold tint.
    const bool night = text::has(wide_land(colony_.body_id, terrain_), "colony_land/ice.");
    if (ground_) draw_texture(canvas, ground_, top, night ? SOIL_AT_NIGHT : SOIL);
    if (!deck) return;

    // Left, bottom and right corner: only the front edge glows, a wide faint line under a thin
    // bright one.
    const Vec2 rim[] = {top[0], top[3], top[2]};
    canvas.polyline(rim, palette::CYAN.with_alpha(0.18f), 6);
    canvas.polyline(rim, palette::CYAN.with_alpha(0.6f), 1.6f);
}

// One side of the slab: broken off below, with the layers of the ground in it.
void ColonyGround::draw_face(Canvas& canvas, Vec2 a, Vec2 b, float thick, int side) {
    const Soil& soil = soil_of(terrain_);
    const Colour face = side == 0 ? soil.left : soil.right;
    const bool deck = terrain_ == Terrain::Deck;

    // The outline runs along the top from a to b, then back along the broken edge from b to a.
    // Walking the lower points the other way would make the polygon cross itself.
    std::vector<Vec2> edge = {a, b};
    for (int i = 14; i >= 0; --i) {
        const float u = float(i) / 14;
        // The noise moves the edge by up to 0.17 of the thickness either way, and the sine lifts
        // the middle by 0.08 more. The shallowest point is thus 0.86 - 0.17 - 0.08 = 0.61. A deck
        // is built, so its edge is straight.
        const float jag = deck ? 0 : (chance(i, side, 7) - 0.5f) * thick * 0.34f - thick * 0.08f * std::sin(u * 3.1416f);
        edge.push_back(a.lerp(b, u) + Vec2{0, thick * (deck ? 0.7f : 0.86f) + jag});
    }
    canvas.polygon(edge, face);

    const Colour strata[] = {face.lightened(0.07f), face.darkened(0.25f), face.lightened(0.13f)};
    for (int i = 0; i < 3; ++i) {
        // The layers lie at 0.2, 0.4 and 0.6 of the thickness. The deepest must stay above 0.61,
        // the highest the broken edge can reach, or it would hang in the air.
        const Vec2 down = {0, thick * 0.2f * float(i + 1)};
        canvas.line(a + down, b + down, strata[i], 1);
    }
    // Nine lamps along a deck's side, each in the middle of its ninth, so none sits on a corner.
    // On other terrains the loop ends at once.
    for (int i = 0; deck && i < 9; ++i)
        canvas.disc(a.lerp(b, (float(i) + 0.5f) / 9) + Vec2{0, thick * 0.34f}, 1.6f, {0.55f, 0.85f, 1, 0.8f});
}

void ColonyGround::draw_tile(Canvas& canvas, Cell cell) {
    const Soil& soil = soil_of(terrain_);
    const ColonyPlan::Diamond tile = plan_.diamond(cell);
    // One value decides both the shade and what lies on the tile, so the two belong together.
    const float r = chance(cell.x, cell.y, 1);
    // The texture already covers the whole slab and brings its own detail; only a faint chequer
    // and the grid line are added.
    if (ground_) {
        if ((cell.x + cell.y) % 2 == 0) canvas.polygon(tile, Colour{1, 1, 1, 0.035f});
        canvas.polyline(tile, palette::CYAN.with_alpha(0.24f), 1, true);
        return;
    }
    canvas.polygon(tile, soil.a.mix(soil.b, r).lightened((cell.x + cell.y) % 2 == 0 ? 0.035f : 0));
    if (terrain_ == Terrain::Deck) {
        canvas.line(tile[0].lerp(tile[1], 0.5f), tile[2].lerp(tile[3], 0.5f), {1, 1, 1, 0.04f});
    } else if (r < 0.34f) {
        draw_stone(canvas, cell);
    } else if (r > 0.82f) {
        // Half the height turns the circle into an ellipse that lies flat on the 2:1 diamond. The
        // pop below must match this push.
        canvas.push(plan_.centre(cell), 0, {1, 0.5f});
        canvas.circle({}, 0.13f * plan_.tile, soil.b.darkened(0.35f), 2);
        canvas.pop();
    } else if (soil.glow.a > 0 && r > 0.45f && r < 0.7f) {
        const Vec2 c = plan_.centre(cell);
        const float jitter = 0.06f * plan_.tile;
        // The ends move up or down by at most 0.03 of a tile, the middle by 0.06. Each point has
        // its own key, or they would all shift alike.
        const Vec2 crack[] = {c + Vec2{-0.2f * plan_.tile, (chance(cell.x, cell.y, 21) - 0.5f) * jitter},
                              c + Vec2{0, (chance(cell.x, cell.y, 22) - 0.5f) * 2 * jitter},
                              c + Vec2{0.22f * plan_.tile, (chance(cell.x, cell.y, 23) - 0.5f) * jitter}};
        canvas.polyline(crack, soil.glow.faded(0.25f), 5);
        canvas.polyline(crack, soil.glow.faded(0.8f), 1.5f);
    }
    canvas.polyline(tile, palette::CYAN.with_alpha(0.22f), 1, true);
}

void ColonyGround::draw_stone(Canvas& canvas, Cell cell) {
    // At a tile width of 60 the stone's size lies between 2.4 and 5.4.
    const float tile = plan_.tile, size = tile * (0.04f + 0.05f * chance(cell.x, cell.y, 13));
    // At most 0.2 of a tile sideways and 0.09 up or down, which keeps the stone's middle inside
    // its cell.
    const Vec2 at = plan_.centre(cell) + Vec2{(chance(cell.x, cell.y, 11) - 0.5f) * 0.4f * tile,
                                              (chance(cell.x, cell.y, 12) - 0.5f) * 0.18f * tile};
    const Vec2 stone[] = {at + Vec2{-size, 0}, at + Vec2{-0.5f * size, -0.7f * size}, at + Vec2{0.4f * size, -0.8f * size},
                          at + Vec2{size, -0.1f * size}, at + Vec2{0.3f * size, 0.35f * size}};
    // The shadow comes first, so that the stone covers its near part.
    canvas.line(at + Vec2{-size, 0.2f * size}, at + Vec2{1.2f * size, 0.3f * size}, {0, 0, 0, 0.3f}, 0.5f * size);
    canvas.polygon(stone, soil_of(terrain_).left.lightened(0.12f));
}

void ColonyGround::draw_conduits(Canvas& canvas) {
    const float width = std::max(2.0f, 0.06f * plan_.tile);
    for (const ColonyLogic::Standing& building : colony_.buildings) {
        // The command centre is where the conduits end, so it has none of its own.
        if (building.rising || building.at == ColonyLogic::CENTER) continue;

        const auto route = conduit(plan_, building.at);
        const Colour colour = conduit_colour(building.module);
        // A dark bed, a glow and a bright core, each narrower than the last: 6.84, 5.4 and 1.62
        // for tiles 60 wide. In another order the wider lines would hide the core.
        canvas.polyline(route, {0.03f, 0.04f, 0.07f, 0.85f}, 1.9f * width);
        canvas.polyline(route, colour.with_alpha(0.28f), 1.5f * width);
        canvas.polyline(route, colour.lightened(0.25f).with_alpha(0.9f), 0.45f * width);
    }
}

// The same for a place for ever, other in each colony.
float ColonyGround::chance(int64_t a, int64_t b, int64_t c) const {
    // Gives 0 to 0.999: a remainder of -342 becomes 0.342. Taking the remainder before abs keeps
    // the smallest int64 from overflowing. The third number separates the uses, so a new detail
    // needs a key of its own if it shouldn't move together with another.
    return float(std::abs(hash_numbers({a, b, c, seed_}) % 1000)) / 1000;
}
