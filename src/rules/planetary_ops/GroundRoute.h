// The way of a vehicle around the buildings of a field, instead of through them.
#pragma once
#include "rules/planetary_ops/Field.h"

namespace GroundRoute {

std::vector<Rect> footprints(const Field& field);      // of what stands or is being built
std::vector<Vec2> plan(Vec2 from, Vec2 to, const std::vector<Rect>& blocks);   // without its start; empty where no way leads

}
