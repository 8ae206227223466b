#include "kit/Refusals.h"

#include "base/translate.h"

Text refusal_text(const Text& code, std::initializer_list<const char*> families, const Record& values) {
    if (code.empty()) return {};

    for (const char* family : families)
        if (Text key = fmt("%s.%s", family, code); has_tr(key)) return fill(tr(key), values);
    return tr_or("refused." + code, tr("refused.other"));
}
