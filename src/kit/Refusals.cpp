#include "kit/Refusals.h"

#include "base/translate.h"

Text refusal_text(const Text& code, std::initializer_list<const char*> families) {
    for (const char* family : families) {
        Text key = fmt("%s.%s", family, code);
        if (has_tr(key)) return tr(key);
    }
    return fmt(tr("ui.pmenu.err.generic"), code);
}
