// The words of a journal entry, in the player's language.
#pragma once
#include "base/translate.h"

namespace FindTexts {

inline Text kind(const Record& entry) { return tr_or(entry.text("kind_key"), tr("jrnui.kind_fallback")); }
inline Text about(const Record& entry) { return tr_or(entry.text("desc_key"), tr("jrnui.desc_fallback")); }

inline Text place(const Record& entry) {
    Text system = entry.text("system_name");
    return system.empty() ? Text() : fmt(tr("jrnui.system"), system);
}

inline Text hint(const Record& entry) {
    Text hint = tr_or(entry.text("hint_key"));
    return hint.empty() ? tr("jrnui.hint_fallback") : fmt("%s: %s", tr("jrnui.where"), hint);
}

}
