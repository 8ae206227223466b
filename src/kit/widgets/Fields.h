// How every line to write in looks.
#pragma once
#include "platform/widgets/TextField.h"

namespace UiKit {

TextField& add_field(Node& in, const Text& hint, float size = 15);

// While it lives, a page may be made anew: whoever writes in one of its fields then goes on in the one of the same name. A turned
// phone doesn't take the word away.
class Writing {
public:
    explicit Writing(Node& page);
    ~Writing();

private:
    Node& page_;
    Text field_;
    int caret_ = 0;
};

}
