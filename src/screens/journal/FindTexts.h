// The words of a journal entry, in the player's language.
#pragma once
#include "base/translate.h"
#include "rules/journal/JournalLogic.h"

namespace FindTexts {

using JournalLogic::Find;

inline Text kind(const Find& find) { return tr_or(find.kind_key, tr("jrnui.kind_fallback")); }
inline Text about(const Find& find) { return tr_or(find.desc_key, tr("jrnui.desc_fallback")); }
inline Text place(const Find& find) { return find.system_name.empty() ? Text() : fmt(tr("jrnui.system"), find.system_name); }

inline Text hint(const Find& find) {
    const Text hint = tr_or(find.hint_key);
    return hint.empty() ? tr("jrnui.hint_fallback") : fmt("%s: %s", tr("jrnui.where"), hint);
}

}
