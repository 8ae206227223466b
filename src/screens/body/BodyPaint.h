// Values of render presets as the shaders of the body screen take them.
#pragma once
#include "platform/canvas/Material.h"

namespace BodyPaint {

Colour colour(const Record& values, Key name, const Colour& otherwise = {1, 1, 1});
float number(const Record& values, Key name, float otherwise = 0);

void lay(Material& material, const Record& values);    // those of the same name win over earlier ones
std::shared_ptr<Material> material(const char* shader, const Record& values = {});

}
