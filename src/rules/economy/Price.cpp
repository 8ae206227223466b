#include "rules/economy/Price.h"

#include "base/short_texts.h"
#include "rules/economy/StorageLogic.h"

namespace Price {

namespace {

const List ORDER = List::of("metal", "water", "energy", "volatiles", "he3", "exotic", "plasma", "carbon", "titanium", "tungsten",
                            "neodymium", "iridium", "composite", "magnetic_alloy", "diamond", "xenon", "tritium", "graphene", "superalloy");

}

List ids(const Record& price) {
    List found;
    for (Text id : ORDER)
        if (price.real(id) > 0) found.append(id);
    for (auto [id, amount] : price)
        if (amount.real() > 0 && !ORDER.has(id)) found.append(id);
    return found;
}

Text text(const Record& price) {
    List parts;
    for (Text id : ids(price)) parts.append(StorageLogic::name_of(id) + " " + fmt_amount(price.real(id)));
    return text::join(parts, " · ");
}

}
