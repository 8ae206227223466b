// What the neighbours call the player: achievements in tiers, with points, and titles that can be worn. They belong to the
// player, not to one game: reached tiers are kept in the profile and never fall, what they measure is the game that runs.
#pragma once
#include "base/catalogue.h"

#include <array>
#include <vector>

namespace AchievementLogic {

// The number of a material is its place here, that of a shape as well: the shader of the badges knows them by it.
struct Material { const char* id; int64_t material_class; };     // its place among the rarities
inline constexpr std::array<Material, 18> MATERIALS = {{
    {"carbon", 0}, {"ceramic", 0}, {"titanium", 1}, {"gold", 1}, {"superalloy", 2}, {"black_glass", 1}, {"emerald", 2}, {"sapphire", 2},
    {"diamond", 3}, {"neon_blue", 3}, {"neon_red", 3}, {"neon_yellow", 3}, {"neon_violet", 3}, {"neon_lime", 3}, {"dark_matter", 4},
    {"planet", 4}, {"vantor", 5}, {"magnetar", 5}}};
inline constexpr std::array RARITIES = {"common", "uncommon", "rare", "epic", "legendary", "mythic"};
inline constexpr std::array SHAPES = {"hex", "shield", "orbit", "rhomb"};

// The catalogue.
struct Tier {
    double need = 0;                                   // of the figure
    int64_t points = 0;
    const Material* material = MATERIALS.data();
};
struct Achievement {
    Text id, group, metric, emblem;
    int shape = 0;
    std::vector<Tier> tiers = {};
    int64_t title_tier = 0;                            // that brings a title; 0 when none does

    bool has_title() const { return title_tier > 0; }
    int64_t tier_count() const { return int64_t(tiers.size()); }
    const Tier& tier(int64_t number) const { return tiers[size_t(std::max<int64_t>(number, 1)) - 1]; }    // a wish looks like its first
    const Material& material_of(int64_t tier) const { return *this->tier(tier).material; }
    int64_t points(int64_t up_to) const;               // of so many tiers together
};
struct Group { Text id, icon; };

Catalogue& catalogue();                                // data/achievements.json
const std::vector<Achievement>& all();
const std::vector<Group>& groups();
const Achievement& get_def(const Text& id);
List ids_of_group(const Text& group);                  // of all with ""
Text name_of(const Text& id);
Text goal_text(const Text& id, int64_t tier);
Text fmt_num(double v);                                // "9999", "10 000"
Text roman(int64_t tier);

// Metrics: AchievementMetrics.cpp. While a batch is open each is worked out once.
struct Batch { Batch(); ~Batch(); };
double metric(const Text& name);                       // 0 without a game, but for those of the player
List metric_ids();

// Tiers.
Record kept();                                         // {got, at, vis, title} of the profile, healed on every access
struct Progress {
    double value = 0, need = 1;                        // the figure now, and that of the next tier
    double frac = 0;                                   // of the way there from the tier before
    int64_t tier = 0, tiers = 0;                       // a tier counts as soon as its figure is there
    bool done = false;
};
int64_t tier_of(const Text& id);                       // as settled
Progress progress(const Text& id);
List advance();                                        // settles tiers, and counts the day; the ids that rose

struct Summary {
    int64_t done = 0, total = 0;                       // achievements with a tier, and all
    int64_t tiers_done = 0, tiers_total = 0;
    int64_t points = 0, points_max = 0;
    List best;                                         // up to three ids, the most precious first
};
Summary summary();

// Titles.
bool title_unlocked(const Text& id);
List titles_all();
Text title_id();                                       // of the worn one, "" for none
Text title();                                          // its key, as other players get it
Text title_text(const Text& id);
bool set_title(const Text& id);                        // "" takes it off

}
