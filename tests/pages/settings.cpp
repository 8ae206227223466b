// What the player can set and look up.
#include "base/text.h"
#include "kit/pictures/UiBackground.h"
#include "platform/widgets/Button.h"
#include "rules/core/Sim.h"
#include "rules/tutorial/TipLogic.h"
#include "screens/tutorial/CodexSheet.h"
#include "screens/tutorial/PlanetGuide.h"
#include "screens/tutorial/SettingsPanel.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

template <class Window> Window& over_sky(Node& root) {
    Sim::new_game(late_game::SEED);
    for (const TipLogic::Tip& tip : TipLogic::all_tips()) TipLogic::mark_seen(tip.id);
    root.add<UiBackground>();
    return root.add<Window>();
}

// With the article of this entry.
void codex(Node& root, const Text& entry, const Text& category = {}) {
    auto& sheet = over_sky<CodexSheet>(root);
    sheet.after_frames(3, [&sheet, entry, category] {
        if (!category.empty()) sheet.find<Button>(category)->press();
        sheet.find<Button>(entry)->press();
    });
}

Page pages[] = {{"settings", [](Node& root) { over_sky<SettingsPanel>(root); }},
                {"codex", [](Node& root) { codex(root, "tips:" + TipLogic::all_tips()[1].id); }},
                {"codex_star", [](Node& root) { codex(root, "stars:star_g", "stars"); }},
                {"codex_world", [](Node& root) { codex(root, "bodies:b_lava", "bodies"); }},
                {"planet_guide", [](Node& root) { over_sky<PlanetGuide>(root).turn(3); }}};

}
