// Sizes for desktop and phone: there a unit is less than a pixel, so that texts and buttons must grow in units.
#pragma once
#include "rules/core/Data.h"

#include <algorithm>
#include <cmath>

namespace UiKit {

// Of a text: a little smaller in pixels than on a desktop, never below eleven.
inline float readable(float size) { return Data::is_phone() ? std::ceil(float(Data::px(std::max(0.85 * double(size), 11.0)))) : size; }

// Of something to press: as many pixels as there.
inline float touchable(float height) { return Data::is_phone() ? std::max(height, float(Data::px(height))) : height; }

}
