/*
 * Each document is kept once read or set, and a missing or unusable file counts as empty until
 * clear(), which drops overridden documents too. override() and clear() raise the counter, fetch()
 * does not.
 */
#include "minds/CogData.h"

#include "base/files.h"
#include "base/text.h"

namespace CogData {

namespace {

Record documents;
int64_t changes = 0;

}


Record fetch(const Text& name) {
    if (!documents.has(name)) {
        const auto content = packaged::read(fmt("data/cognition/%s.json", name));
        const Value document = content ? read_json(*content) : Value();
        documents.set(name, document.kind() == Kind::Record ? document.record() : Record());
    }
    return documents.record(name);
}

void override(const Text& name, const Record& document) {
    documents.set(name, document);
    ++changes;
}

void clear() {
    documents.clear();
    ++changes;
}

int64_t rev() { return changes; }

}
