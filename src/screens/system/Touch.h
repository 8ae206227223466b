// Sizes of what is pressed: on phones as many pixels as a finger needs.
#pragma once
#include "rules/core/Data.h"

inline float touch(float size) { return Data::is_phone() ? float(Data::px(size)) : size; }
