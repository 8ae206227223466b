#include "screens/colony/build/BuildPieces.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/SysChip.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/art/BuildingArt.h"
#include "screens/colony/art/BuildingPlans.h"

namespace {

constexpr double POSE = 0.6;                           // guns, dishes and arms look well then
constexpr float BUTTON = 44;

}


BuildingIcon::BuildingIcon(const Text& id, float size, int64_t level) : id_(id), size_(build_pieces::touch_size(size)), level_(level) {
    min_size(size_, size_).pointer(Pointer::Ignore);
}

void BuildingIcon::show_building(const Text& id, int64_t level) {
    if (id == id_ && level == level_) return;

    id_ = id;
    level_ = level;
    redraw();
}

BuildingIcon& BuildingIcon::before(const Texture& scene) {
    scene_ = scene;
    min_size((scene_ ? 1.5f : 1) * size_, size_);
    redraw();
    return *this;
}

void BuildingIcon::draw(Canvas& canvas) {
    const Colour accent = BuildingPlans::accent(id_);
    StyleBox box;
    box.fill = {0.02f, 0.035f, 0.08f, 0.85f};
    box.border = accent.mix(palette::NEON_BLUE, 0.5f).with_alpha(0.4f);
    canvas.box(box.all_borders(1).all_radii(10), area());
    if (scene_) canvas.texture(scene_, area().grown(-3), {0.55f, 0.65f, 0.75f, 0.78f});
    if (id_.empty()) return;

    // As large as its height allows; the foot of the tile reaches a quarter of its width below the middle.
    const float high = BuildingArt::height(id_, level_, 100) / 100;
    const float tile = std::min(0.92f * std::min(width(), height()), 0.88f * height() / (high + 0.25f));
    const Vec2 foot = {width() / 2, height() * 0.94f - 0.25f * tile};
    canvas.disc(foot, 0.6f * height(), accent.with_alpha(0.16f), accent.with_alpha(0));
    BuildingArt::draw(canvas, foot, tile, id_, level_, POSE);
}


void CostChips::show_cost(const Record& cost, double seconds) {
    Text now = fmt("%d", int64_t(seconds));
    for (Text id : ColonyTexts::cost_ids(cost)) {
        double have = Sim::get_resource(id), need = cost.real(id);
        now = now + "|" + id + fmt_num(need) + (have < need ? "/" + fmt_num(std::floor(have)) : Text());
    }
    now = now + translations::locale();
    if (now == shown_) return;

    shown_ = now;
    free_children();
    for (Text id : ColonyTexts::cost_ids(cost)) {
        double have = Sim::get_resource(id), need = cost.real(id);
        bool enough = have >= need;
        Text amount = enough ? fmt_num(need) : fmt_num(std::floor(have)) + "/" + fmt_num(need);
        auto& chip = add<SysChip>(amount, enough ? palette::CYAN : palette::ORANGE, StorageLogic::icon(id));
        chip.tooltip(StorageLogic::name_of(id));
        ReqLink::bind_resource(chip, id, need);
    }
    if (seconds >= 0) add<SysChip>(Clock::format_duration(seconds), palette::MUTED, "clock").tooltip(tr("colonyui.time"));
}

void CostChips::show_refund(const Record& refund) {
    shown_ = {};
    free_children();
    for (Text id : ColonyTexts::cost_ids(refund))
        add<SysChip>("+" + fmt_num(refund.real(id)), palette::LIME, StorageLogic::icon(id)).tooltip(StorageLogic::name_of(id));
}


float build_pieces::text_size(double size) { return float(Data::is_phone() ? std::round(Data::px(std::max(0.82 * size, 11.0))) : size); }

float build_pieces::touch_size(double size) { return float(Data::is_phone() ? Data::px(size) : size); }

Label& build_pieces::line(Node& to, const Text& text, UiKit::Role role, const Colour& colour) {
    return UiKit::style_label(to.add<Label>(text).wrap(), role, colour);
}

Label& build_pieces::heading(Node& to, const Text& text) {
    return UiKit::style_label(to.add<Label>(capitals(text)), UiKit::Role::Caption, palette::CYAN);
}

NeonButton& build_pieces::button(Node& to, const Text& text, const Text& emoji, NeonButton::Variant variant, const Colour& accent) {
    return to.add<NeonButton>(text, variant, accent).cut(8).emoji(emoji, touch_size(18)).text_size(text_size(14)).least_height(touch_size(BUTTON));
}

void build_pieces::chips(Node& to, const List& texts, const Colour& accent) {
    if (texts.empty()) return;
    auto& row = to.add<Flow>(6);
    for (Text text : texts) row.add<SysChip>(text, accent);
}

void build_pieces::condition(Node& to, const Text& text, bool met, const Record& link, std::function<void(const Record&)> go) {
    if (!met && !link.empty()) {
        auto& missing = button(to, text, "lock", NeonButton::Ghost, palette::ORANGE);
        missing.text_size(text_size(12)).shorten().tooltip(text);
        missing.pressed.connect(&missing, [link, go = std::move(go)] { go(link); });
        return;
    }
    auto& row = to.add<Row>(8);
    row.add<NeonEmojiIcon>(met ? "check" : "lock", 18.0f, false).center_y();
    build_pieces::line(row, text, UiKit::Role::Body, met ? palette::CYAN : palette::ORANGE).expand_x();
}
