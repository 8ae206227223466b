#include "minds/CogData.h"

#include "base/files.h"
#include "base/text.h"

namespace CogData {

namespace {

struct Store {
    Record documents;
    int64_t rev = 0;
};

Store& store() {
    static Store store;
    return store;
}

}


Record fetch(const Text& name) {
    Record documents = store().documents;
    if (!documents.has(name)) {
        const auto content = packaged::read(fmt("data/cognition/%s.json", name));
        const Value document = content ? read_json(*content) : Value();
        documents.set(name, document.kind() == Kind::Record ? document.record() : Record());
    }
    return documents.record(name);
}

void override(const Text& name, const Record& document) {
    store().documents.set(name, document);
    ++store().rev;
}

void clear() {
    store().documents.clear();
    ++store().rev;
}

int64_t rev() { return store().rev; }

}
