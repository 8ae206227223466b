#include "platform/canvas/Material.h"
#include "platform/widgets/Picture.h"
#include "tests/pages/pages.h"

// The texture of all plates, "scenes/ui/bridge_glass": 512 x 512, painted by its shader.
static Page hardware("bridge_glass", [](Node& root) { root.add<ColourRect>().material(Material::of("bridge_glass")).cover(); }, 0.1);
