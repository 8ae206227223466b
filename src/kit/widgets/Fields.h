// How every line to write in looks.
#pragma once
#include "platform/widgets/TextField.h"

namespace UiKit {

TextField& add_field(Node& in, const Text& hint, float size = 15);

}
