#include "kit/widgets/Pieces.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubKit.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonIcon.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/Price.h"
#include "rules/economy/StorageLogic.h"

namespace {

constexpr float BUTTON = 44;

}


void CostChips::show_cost(const Record& cost, double seconds) {
    auto amount_of = [&](const Text& id) {
        const double have = Sim::get_resource(id), need = cost.real(id);
        return with_stock_ || have < need ? fmt_num(std::floor(have)) + "/" + fmt_num(need) : fmt_num(need);
    };
    Text now = fmt("%d", int64_t(seconds));
    for (Text id : Price::ids(cost)) now = now + "|" + id + amount_of(id);
    if (!shown_.anew(now)) return;

    free_children();
    for (Text id : Price::ids(cost)) {
        const double need = cost.real(id);
        auto& chip = add<Chip>(amount_of(id), Sim::get_resource(id) >= need ? palette::CYAN : palette::ORANGE, StorageLogic::icon(id));
        chip.tooltip(StorageLogic::name_of(id));
        ReqLink::bind_resource(chip, id, need);
    }
    if (seconds >= 0) add<Chip>(Clock::format_duration(seconds), palette::MUTED, "clock").tooltip(tr("colonyui.time"));
}

void CostChips::show_refund(const Record& refund) {
    shown_ = {};
    free_children();
    for (Text id : Price::ids(refund))
        add<Chip>("+" + fmt_num(refund.real(id)), palette::LIME, StorageLogic::icon(id)).tooltip(StorageLogic::name_of(id));
}


Label& Pieces::line(Node& to, const Text& text, UiKit::Role role, const Colour& colour) {
    return UiKit::style_label(to.add<Label>(text).wrap(), role, colour);
}

Label& Pieces::heading(Node& to, const Text& text) {
    return UiKit::style_label(to.add<Label>(capitals(text)), UiKit::Role::Caption, palette::CYAN);
}

NeonButton& Pieces::button(Node& to, const Text& text, const Text& emoji, NeonButton::Variant variant, const Colour& accent) {
    auto& button = to.add<NeonButton>(text, variant, accent);
    return button.cut(8).emoji(emoji, UiKit::touchable(18)).text_size(UiKit::readable(14)).least_height(UiKit::touchable(BUTTON));
}

Label& Pieces::window_title(Node& head, const Text& title) {
    auto& label = HubKit::label(head, title, 21).font(UiKit::FONT_DISPLAY).wrap().expand_x().center_y();
    UiKit::glow_text(label, palette::NEON_BLUE, 0.5f);
    return label.colour(palette::WHITE);
}

NeonButton& Pieces::cross(Node& head) {
    auto& cross = HubKit::btn(head, {}, "close").name("Close").center_y();
    auto name = [&cross] { cross.tooltip(tr("tips.ui.close")).accessible(tr("tips.ui.close")); };
    name();
    cross.when(Notice::Translated).connect(&cross, name);
    return cross;
}

void Pieces::chips(Node& to, const List& texts, const Colour& accent) {
    if (texts.empty()) return;
    auto& row = to.add<Flow>(6);
    for (Text text : texts) row.add<Chip>(text, accent);
}

void Pieces::condition(Node& to, const Text& text, bool met, const Destination& link, std::function<void(const Destination&)> go) {
    if (!met && !link.empty()) {
        auto& missing = button(to, text, "lock", NeonButton::Ghost, palette::ORANGE);
        missing.text_size(UiKit::readable(11)).emoji("lock", UiKit::touchable(14)).wrap().tooltip(text);
        missing.pressed.connect(&missing, [link, go = std::move(go)] { go(link); });
        return;
    }
    auto& row = to.add<Row>(8);
    row.add<NeonIcon>(met ? "check" : "lock", 18.0f).center_y();
    Pieces::line(row, text, UiKit::Role::Body, met ? palette::CYAN : palette::ORANGE).expand_x();
}

NeonButton& Pieces::for_touch(NeonButton& button, float height) {
    return button.text_size(UiKit::font_size(UiKit::Role::Body)).least_height(UiKit::touchable(height));
}
