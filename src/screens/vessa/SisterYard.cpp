#include "screens/vessa/SisterYard.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Refusals.h"
#include "kit/hub/HubParts.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/Pieces.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/vessa/SisterTexts.h"
#include "screens/vessa/VessaHullArt.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

constexpr float WIDEST = 760, HULL = 96, HULL_CLOSED = 64;

// What can be begun, else what is at least known.
Text best_type() {
    const std::vector<VessaFleetLogic::Type>& types = VessaFleetLogic::types();
    for (const VessaFleetLogic::Type& type : types)
        if (VessaFleetLogic::check_construct(type.id).empty()) return type.id;
    for (const VessaFleetLogic::Type& type : types)
        if (VessaFleetLogic::check_construct(type.id) != "locked") return type.id;
    return types.front().id;
}

Text missing_techs(const Text& type) {
    List names;
    for (Text node : VessaFleetLogic::needs(type)) names.append(ColonyTexts::tech(node));
    return listed(names);
}

}


SisterYard::SisterYard() : Fluent(tr("vessa.ui.build_title"), WIDEST), selected_(best_type()) {}

void SisterYard::furnish() {
    line(*content, tr("vessa.ui.build_hint"), Role::Caption, MUTED);
    types_ = &content->add<Column>(8);
    shown_ = {};
}

void SisterYard::refresh() {
    List parts = List::of(selected_);
    for (const VessaFleetLogic::Type& type : VessaFleetLogic::types())
        parts.append(List::of(VessaFleetLogic::check_construct(type.id), VessaFleetLogic::count_type_all(type.id)));
    if (shown_.anew(parts)) list_types();
    if (auto* price = types_->find<CostChips>())
        price->show_cost(VessaFleetLogic::build_cost(selected_), VessaFleetLogic::build_seconds(selected_));
}

void SisterYard::list_types() {
    types_->free_children();
    for (const VessaFleetLogic::Type& type : VessaFleetLogic::types()) add_type(type.id);
}

void SisterYard::add_type(const Text& type) {
    const VessaFleetLogic::Type& def = VessaFleetLogic::type_def(type);
    const bool open = type == selected_, locked = VessaFleetLogic::check_construct(type) == "locked";
    auto& column = types_->add<HubKit::GlassBox>(10.0f, open ? 0.6f : 0.0f).expand_x().add<Column>(8);
    auto& head = column.add<HubKit::Pressable>().name(type).accessible(tr("vessa.type." + type));
    head.pressed.connect(this, [this, type] {
        selected_ = type;
        later_once("refresh", [this] { refresh(); });
    });

    auto& row = head.add<Row>(12);
    const float side = open ? HULL : HULL_CLOSED;
    row.add<TextureRect>(VessaHullArt::for_type(type)).min_size(side, side).center_y().opacity(locked ? 0.45f : 1);
    auto& words = row.add<Column>(6).expand_x().center_y();
    UiKit::style_label(words.add<Label>(tr("vessa.type." + type)).shorten(), open ? Role::H2 : Role::Title,
                       locked ? MUTED : open ? CYAN : WHITE);
    auto& chips = words.add<Flow>(6).pointer(Pointer::Ignore);
    chips.add<Chip>(tr("vessa.class." + def.rank), MUTED);
    if (def.max > 0) chips.add<Chip>(tr("vessa.ui.max_one"), MUTED);
    if (const int64_t count = VessaFleetLogic::count_type_all(type); count > 0)
        chips.add<Chip>(fmt(tr("vessa.ui.owned"), count), CYAN, "check");
    if (locked && !open) chips.add<Chip>(missing_techs(type), MUTED, "lock");
    if (!open) return;

    SisterTexts::add_bonuses(column, type, {true, {}, {}});
    add_price(column, type);
}

void SisterYard::add_price(Node& column, const Text& type) {
    const Text code = VessaFleetLogic::check_construct(type);
    heading(column, tr("vessa.ui.cost"));
    column.add<CostChips>();
    if (code == "locked") {
        auto& chip = column.add<Flow>().add<Chip>(fmt(tr("vessa.ui.need_node"), missing_techs(type)), CYAN, "lock");
        return ReqLink::bind_link(chip, "tech", VessaFleetLogic::needs(type).at(0));
    }
    auto& order = button(column, tr("vessa.ui.build_btn"), "build", NeonButton::Primary, NEON_BLUE);
    order.name("LayDown").enabled(code.empty());
    order.pressed.connect(this, [this, type] {
        if (!VessaFleetLogic::construct(type).empty()) close();
    });
    if (code.empty()) UiKit::set_cta(&order);
    else if (code != "resources")
        ReqLink::lead(line(column, {}, Role::Caption, ORANGE), refusal_text(code, {"vessa.construct.err"}),
                      code == "shipyard" ? Destination{"system", "works"} : Destination());
}
