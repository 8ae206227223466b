#include "screens/galaxy/SpaceActions.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Refusals.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonToast.h"
#include "rules/core/Clock.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/research/CosmologyLogic.h"
#include "rules/research/WormholeLogic.h"
#include "screens/space/SpaceTexts.h"

namespace {

constexpr Colour WORMHOLE = Colour::hex(0xffb86b);

Text jump_text(const Text& refusal, int64_t price) {
    if (refusal.empty()) return fmt(tr("ui.cos.wh_go"), price);
    if (refusal == "cooldown") return fmt(tr("ui.cos.wh_cooldown"), Clock::format_duration(WormholeLogic::ready_in()));
    Text text = refusal_text(refusal, {"ui.cos.wh_err"});
    return text::has(text, "%d") ? fmt(text, price) : text;
}

SpaceAction jump(int64_t hole, int64_t system, Node& host) {
    Text refusal = WormholeLogic::can_jump(system), text = jump_text(refusal, int64_t(WormholeLogic::jump_cost(hole)));
    return {"wormhole", "wormhole", text, WORMHOLE, refusal.empty(), [text, system, &host] {
                auto go = [system] { WormholeLogic::jump(system); };
                const Text lost = SpaceTexts::lost_by_leaving();
                if (lost.empty()) return go();
                NeonDialog::confirm(host.top(), {.title = GalaxyGen::ensure().at(system).name(), .text = text + lost, .icon = "wormhole",
                                                 .danger = true, .ok = tr("ui.travel")}).confirmed.connect(&host, go);
            }};
}

SpaceAction lens(int64_t system, const Text& refusal) {
    Text text = refusal.empty() ? tr("ui.cos.lens_go")
                                : fmt(tr("ui.cos.lens_cooldown"), Clock::format_duration(CosmologyLogic::lens_ready_in()));
    return {"lens", "eye", text, palette::COSMIC, refusal.empty(), [system] {
                if (CosmologyLogic::lens_scan(system) && ToastHub::shared) {
                    ToastHub::shared->submit({.icon = "eye", .title = tr("ui.cos.lens_done"), .accent = palette::COSMIC});
                }
            }};
}

SpaceAction stabilize(int64_t hole, const Text& refusal) {
    Text text = fmt(tr("ui.cos.wh_stab"), WormholeLogic::STABILIZE_EXOTIC, WormholeLogic::STABILIZE_SUPERALLOY);
    return {"stabilize", "shield", text, WORMHOLE, refusal.empty(), [hole] { WormholeLogic::stabilize(hole); }};
}

}

std::vector<SpaceAction> space_actions(int64_t system, Node& host) {
    std::vector<SpaceAction> actions;
    int64_t current = GalaxyLogic::current_index();
    if (system < 0 || system == current || GalaxyLogic::is_traveling()) return actions;

    int64_t hole = WormholeLogic::hole_between(current, system);
    if (hole >= 0) actions.push_back(jump(hole, system, host));
    Text blind = CosmologyLogic::can_lens(system);
    if (blind.empty() || blind == "cooldown") actions.push_back(lens(system, blind));
    if (hole < 0) return actions;

    Text shaky = WormholeLogic::check_stabilize(hole);
    if (shaky.empty() || shaky == "cost") actions.push_back(stabilize(hole, shaky));
    return actions;
}

void SpaceActions::show_system(int64_t system) {
    std::vector<SpaceAction> actions = space_actions(system, *this);
    auto buttons = children<NeonButton>();
    while (buttons.size() > actions.size()) {
        buttons.back()->free();
        buttons.pop_back();
    }
    visible(!actions.empty());
    for (size_t i = 0; i < actions.size(); ++i) {
        const SpaceAction& action = actions[i];
        NeonButton& button = i < buttons.size() ? *buttons[i] : add<NeonButton>().least_height(UiKit::touchable(40)).expand_x();
        button.accent(action.accent).emoji(action.icon, 18).text_size(UiKit::readable(14)).text(action.text);
        button.enabled(action.enabled).tooltip(action.text);
        button.pressed.disconnect(this);
        button.pressed.connect(this, action.run);
    }
}
