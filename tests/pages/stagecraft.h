// Plays a few seconds of a sortie, so that its pictures show tracks, shots and fog as they come about in play.
#pragma once
#include "rules/planetary_ops/Field.h"
#include "screens/planetary_ops/FieldMap.h"

// Plays so many seconds of the field and stands still then; if there is shooting, while a shot is in the air.
void play_on(Node& host, std::shared_ptr<Field> field, FieldMap& map, float seconds);
