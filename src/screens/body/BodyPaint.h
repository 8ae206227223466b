// Settings of render presets as shaders take them, by the shaders' own names.
#pragma once
#include "platform/canvas/Material.h"

namespace BodyPaint {

Colour colour(const Record& values, Key name);
float number(const Record& values, Key name);

void lay(Material& material, const Record& values);    // those of the same name win over earlier ones
std::shared_ptr<Material> material(const char* shader, const Record& values = {});

}
