#include "screens/vessa/SkinInfo.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Cascades.h"
#include "kit/PhoneSizes.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/HoldButton.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"
#include "rules/core/Sim.h"
#include "rules/shop/ShopLogic.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

constexpr double HOLD_SECONDS = 0.8;

Text name_of(const SkinLogic::Skin& skin) { return tr((skin.coat() ? "skin." : "fleet.line.") + skin.id); }

Text origin_of(const SkinLogic::Skin& skin) {
    if (skin.coat()) return tr("race." + skin.race) + " · " + tr("skins.tab.vessa");
    return tr("skins.class." + skin.cls) + " · " + tr("skins.owner." + skin.owner);
}

}


void SkinInfo::show_skin(const Text& kind, const Text& id) {
    kind_ = kind;
    id_ = id;
    told_ = {};
    refresh();
}

void SkinInfo::translated() {
    told_ = {};
    refresh();
}

// Made anew only for what changes the words or the button: a button that is held stays.
void SkinInfo::refresh() {
    if (id_.empty() || !Sim::started()) return;

    const Text code = SkinLogic::check_buy(kind_, id_);
    if (shown_.anew(kind_, id_, code, SkinLogic::is_applied(kind_, id_), SkinLogic::trophy_value(id_), told_)) fill();
    if (balance_) balance_->text(labelled(tr("skins.balance"), fmt_num(ShopLogic::dark_matter())));
}

void SkinInfo::fill() {
    free_children();
    const SkinLogic::Skin& skin = SkinLogic::item(kind_, id_);
    const Text code = SkinLogic::check_buy(kind_, id_);
    add_words(skin);
    add_price(skin, code);
    add_action(skin, code);
    if (!told_.empty()) line(*this, told_, Role::Body, CYAN).name("Told");
}

void SkinInfo::add_words(const SkinLogic::Skin& skin) {
    UiKit::glow_text(UiKit::style_label(add<Label>(name_of(skin)).wrap(), Role::H1), skin.accent(), 0.7f);
    auto& chips = add<Flow>(8);
    chips.add<Chip>(capitals(tr("skins.rarity." + word_of(skin.rarity))), SkinLogic::rarity_color(skin.rarity));
    UiKit::style_label(chips.add<Label>(origin_of(skin)), Role::Caption, MUTED.lightened(0.2f)).center_y();
    line(*this, skin.coat() ? tr("skin." + id_ + ".short") : tr("fleet.line." + id_ + ".desc"));
    if (skin.coat() && !UiKit::is_low_phone()) line(*this, tr("skin." + id_ + ".desc"), Role::Body, MUTED);
}

void SkinInfo::add_price(const SkinLogic::Skin& skin, const Text& code) {
    if (code == "trophy") {
        add<NeonProgress>(CYAN).range(0, double(std::max<int64_t>(SkinLogic::trophy_need(id_), 1))).value(SkinLogic::trophy_value(id_));
        return;
    }
    if (!code.empty() && code != "funds") return;

    auto& row = add<Row>(10);
    row.add<Chip>(fmt_num(double(skin.price)), code.empty() ? LILAC : MUTED, "blackhole").center_y()
        .tooltip(tr("mat.dark_matter"));
    balance_ = &UiKit::style_label(row.add<Label>().expand_x().center_y(), Role::Caption, MUTED);
    balance_->align(Align::End, Align::Center);
}

void SkinInfo::add_action(const SkinLogic::Skin& skin, const Text& code) {
    if (code.empty()) {
        auto& hold = add<HoldButton>(fmt(tr("skins.buy"), skin.price), skin.accent(), HOLD_SECONDS)
            .min_height(UiKit::touchable(52)).expand_x();
        hold.name("Buy").held.connect(this, [this] { later([this] { buy(); }); });
        UiKit::set_cta(&hold);
        line(*this, tr("ui.hold_to_confirm"), Role::Caption, MUTED);
        return;
    }
    if (SkinLogic::check_apply(kind_, id_).empty()) {
        auto& wear = button(*this, tr("skins.apply"), "crown", NeonButton::Primary, skin.accent());
        wear.name("PutOn").pressed.connect(this, [this] { later([this] { put_on(); }); });
        return;
    }
    if (code == "owned") return;                       // her card says that she wears it

    struct Refusal { const char *code, *text, *icon; };
    constexpr Refusal REFUSALS[] = {{"coming", "skins.coming", "lock"}, {"trophy", "skins.trophy_label", "trophy"},
                                    {"funds", "skins.funds", "blackhole"}};
    Refusal why = {"", "skins.locked", "lock"};
    for (const Refusal& known : REFUSALS)
        if (code == known.code) why = known;
    button(*this, tr(why.text), why.icon).enabled(false);
    if (code == "coming") line(*this, tr("skins.coming_hint"), Role::Caption, MUTED);
    if (code == "trophy") line(*this, SkinLogic::trophy_text(id_), Role::Caption, MUTED.lightened(0.2f));
}

// Buying does not put it on.
void SkinInfo::buy() {
    told_ = SkinLogic::buy(kind_, id_) ? fmt(tr("skins.bought"), name_of(SkinLogic::item(kind_, id_))) : tr("skins.funds");
    refresh();
    changed();
}

void SkinInfo::put_on() {
    if (!SkinLogic::apply(kind_, id_)) return;
    told_ = fmt(tr("skins.applied_msg"), name_of(SkinLogic::item(kind_, id_)));
    refresh();
    changed();
}
