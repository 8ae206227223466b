#include "kit/widgets/Menus.h"

#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Type.h"

MenuStyle UiKit::menu_style() {
    MenuStyle style;
    style.box = bevel_style(palette::GRAPHITE_2.with_alpha(0.97f), palette::NEON_BLUE.with_alpha(0.6f)).all_margins(4);
    style.hovered = bevel_style(palette::NEON_BLUE.with_alpha(0.2f), palette::NEON_BLUE.with_alpha(0.5f));
    style.text = text_style(Role::Body);
    style.row_height = on_phone(44, style.row_height);
    return style;
}
