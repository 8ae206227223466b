// Every kind of world and star from close by, as the body screen shows it.
#include "platform/layout/Containers.h"
#include "platform/widgets/Label.h"
#include "rules/body/BodyPresets.h"
#include "rules/body/PlanetTextures.h"
#include "rules/core/Data.h"
#include "screens/body/BodyView.h"
#include "tests/pages/pages.h"

namespace {

class Portrait : public BodyView {
public:
    explicit Portrait(const char* id, int fineness = 2, bool painted = false) : id_(id), painted_(painted) { quality(fineness); }

protected:
    void build() override {
        BodyView::build();
        const BodyPreset preset = BodyPresets::preset_for(Data::get_entry(id_));
        show_body(preset, painted_ ? PlanetTextures::render_pick(preset.name, SEED) : PlanetTextures::Maps());
        add<Label>(id_).position({8, 8});
    }
    void resized() override {
        BodyView::resized();
        free_room(area());
    }

private:
    static constexpr int64_t SEED = 3;

    Text id_;
    bool painted_;
};

void fill(Node& root, int columns, std::initializer_list<const char*> ids) {
    auto& grid = root.add<Grid>(columns, 4).cover();
    for (const char* id : ids) grid.add<Portrait>(id).expand();
}

constexpr double AT_ONCE = 0.02;

// The same worlds as phones see them, from their maps, and worked out anew.
Page maps(
    "view3d_maps",
    [](Node& root) {
        auto& grid = root.add<Grid>(8, 4).cover();
        for (const std::initializer_list<const char*> ids : {
                 std::initializer_list<const char*>{"b_earthlike", "b_ocean", "b_desert", "b_mars", "b_ice", "b_lava", "b_iron",
                                                    "b_eyeball"},
                 {"b_carbon", "b_diamond", "b_machine", "b_silicate", "m_icy_ocean", "m_volcanic", "b_rogue", "d_dwarf_planet"},
                 {"b_cold_jovian", "b_hot_jupiter", "b_ice_giant", "b_mini_neptune", "b_venus", "m_titan_like", "s_asteroid_s",
                  "b_chthonian"}})
            for (int fineness : {0, 2})
                for (const char* id : ids) grid.add<Portrait>(id, fineness, true).expand();
    },
    AT_ONCE);

Page worlds(
    "view3d_worlds",
    [](Node& root) {
        fill(root, 6, {"b_earthlike",   "b_ocean",       "b_desert",    "b_mars",         "b_ice",         "b_lava",
                       "b_iron",        "b_eyeball",     "b_carbon",    "b_diamond",      "m_titan_like",  "b_machine",
                       "b_cold_jovian", "b_hot_jupiter", "b_ice_giant", "b_mini_neptune", "s_ring_system", "b_venus",
                       "s_asteroid_s",  "s_comet",       "b_silicate",  "m_icy_ocean",    "m_volcanic",    "b_rogue"});
    },
    AT_ONCE);

Page stars(
    "view3d_stars",
    [](Node& root) {
        fill(root, 6, {"star_o",        "star_a",          "star_g",
                       "star_k",        "star_m",          "bd_l",
                       "giant_red",     "supergiant_red",  "hypergiant",
                       "wolf_rayet",    "white_dwarf",     "neutron_star",
                       "vantor",        "magnetar",        "protostar",
                       "bh_stellar",    "bh_supermassive", "quasar_agn",
                       "binary_system", "triple_system",   "cataclysmic_variable",
                       "black_dwarf",   "artificial_sun",  "bh_primordial"});
    },
    AT_ONCE);

Page skies(
    "view3d_skies",
    [](Node& root) {
        auto& grid = root.add<Grid>(3, 4).cover();
        for (int64_t system = 0; system < 9; ++system) grid.add<Portrait>("b_mars").expand().stand_in(system);
    },
    AT_ONCE);

Page qualities(
    "view3d_qualities",
    [](Node& root) {
        auto& row = root.add<Row>(4).cover();
        for (int fineness : {0, 1, 2}) row.add<Portrait>("b_earthlike", fineness).expand();
    },
    AT_ONCE);

Page giant(
    "view3d_hole", [](Node& root) { root.add<Portrait>("bh_stellar").cover(); }, AT_ONCE);

}
