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

static List named(const Record& goods) {
    List parts;
    for (Text id : ids(goods)) parts.append(paired(StorageLogic::name_of(id), fmt_amount(goods.real(id))));
    return parts;
}

Text text(const Record& price) { return text::join(named(price), " · "); }

Text listed(const Record& goods) { return ::listed(named(goods)); }

Text counted(const Record& goods) {
    List parts;
    for (Text id : ids(goods)) parts.append(paired(fmt_amount(goods.real(id)), StorageLogic::name_of(id)));
    return ::listed(parts);
}

}
