#include "screens/chat/Wheel.h"

#include "base/text.h"
#include "base/translate.h"
#include "rules/chat/ChatLogic.h"

using namespace palette;

void Wheel::open(Node& host, const Rect& beside, std::vector<Choice> choices) {
    constexpr float FEW = 110, MANY = 150, LABELS = 155, HEIGHT = 60;              // these two beyond the ring
    const float radius = choices.size() > 5 ? MANY : FEW;
    const Vec2 at = RadialMenu::inside(host, beside.center() - host.window_rect().position(), {radius + LABELS, radius + HEIGHT});
    std::vector<RadialMenu::Item> items;
    for (const Choice& one : choices) items.push_back({fmt("%d", int(items.size())), one.icon, one.label, one.colour});
    auto pick = [choices = std::move(choices)](const Text& picked) {
        int64_t index = 0;
        if (text::read_whole(picked, index)) choices[size_t(index)].act();
    };
    RadialMenu::open(host, std::move(items), at, pick, radius);
}

void Wheel::open_silence(Node& host, const Rect& beside, bool silent, std::function<void(int64_t)> pick) {
    std::vector<Choice> choices;
    for (int64_t minutes : ChatLogic::MUTE_MINUTES)
        choices.push_back({"mute", tr(fmt("ui.mod.mute_%d", minutes)), RED, [pick, minutes] { pick(minutes); }});
    if (silent) choices.push_back({"speaker", tr("ui.mod.unmute"), CYAN, [pick] { pick(0); }});
    open(host, beside, std::move(choices));
}
