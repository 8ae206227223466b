#include "rules/core/healing.h"


void heal(Record section, const Record& fresh) {
    for (auto [name, right] : fresh) {
        Value found = section.get(name);
        if (found.kind() == right.kind()) continue;

        const bool wants_number = right.is_number() && found.is_number();
        if (!wants_number)
            section.set(name, right.copy());
        else if (right.kind() == Kind::Real)
            section.set(name, found.real());
        else
            section.set(name, found.whole());
    }
}


Record healed(Record owner, Key name, const Record& fresh) {
    Record section = owner.ensure_record(name);
    heal(section, fresh);
    return section;
}


Record frozen(Record record) {
    freeze(record);
    return record;
}
