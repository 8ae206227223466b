#include "kit/widgets/Fields.h"

#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/hub/HubKit.h"
#include "kit/widgets/Menus.h"
#include "platform/tree/Stage.h"

using namespace palette;

TextField& UiKit::add_field(Node& in, const Text& hint, float size) {
    StyleBox box = bevel_style(GRAPHITE_2.with_alpha(0.8f), NEON_BLUE.with_alpha(0.4f), 10);
    box.margin[0] = box.margin[2] = HubKit::u(14);
    StyleBox focused = box;
    focused.border = HubKit::rovideze(2);
    auto& field = in.add<TextField>().hint(hint).boxes(box, focused).edit_menu(menu_style()).min_height(touchable(48));
    return field.text_style({FONT_REGULAR, readable(size)}, MUTED.lightened(0.25f));
}

UiKit::Writing::Writing(Node& page) : page_(page) {
    const auto* field = dynamic_cast<TextField*>(stage().focused());
    if (!field || !page.contains(*field)) return;
    field_ = field->name();
    caret_ = field->caret();
}

UiKit::Writing::~Writing() {
    auto* field = field_.empty() ? nullptr : page_.find<TextField>(field_);
    if (!field) return;
    field->grab_focus();
    field->caret(caret_);
}
