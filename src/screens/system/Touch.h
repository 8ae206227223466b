// Sizes of what is pressed: on phones as many pixels as a finger needs.
#pragma once
#include "kit/Type.h"
#include "kit/widgets/NeonButton.h"
#include "rules/core/Data.h"

inline float touch(float size) { return Data::is_phone() ? float(Data::px(size)) : size; }

inline NeonButton& for_touch(NeonButton& button, float height = 44) {
    return button.text_size(UiKit::font_size(UiKit::Role::Body)).least_height(touch(height));
}
