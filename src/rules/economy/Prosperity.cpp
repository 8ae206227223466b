#include "rules/economy/Prosperity.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "rules/core/Clock.h"
#include "rules/economy/StorageLogic.h"

#include <cmath>

namespace Prosperity {

namespace {

constexpr double FIRST_DAYS = 15 * 60;                 // metal by the hour
constexpr double KEPT = 600;                           // seconds
constexpr int64_t MOST = 20;
constexpr int64_t LAST_COMMON_TIER = 3;                // rarer things count one by one, and their number tells

struct Known {
    int64_t span = -1, scale = 1;
};
Known known;
const OnReset hook([] { known = {}; });

bool is_common(const Text& resource) {
    const int64_t tier = StorageLogic::tier(resource);
    return tier >= 0 && tier <= LAST_COMMON_TIER;
}

Value times(const Value& amount, int64_t scale) {
    return amount.kind() == Kind::Whole ? Value(amount.whole() * scale) : Value(amount.real() * double(scale));
}

void grow(Record terms, int64_t scale) {
    if (is_common(terms.text("resource"))) terms.set("amount", times(terms.has("amount") ? terms.get("amount") : Value(1), scale));
    for (auto [name, value] : terms) {
        if (value.is_number() && is_common(name)) terms.set(name, times(value, scale));
        if (value.kind() == Kind::Record) grow(value, scale);
        for (const Value& item : value.list())
            if (item.kind() == Kind::Record) grow(item, scale);
    }
}

Record grown_by(const Record& terms, int64_t scale) {
    if (scale == 1 || terms.empty()) return terms;

    Record copy = terms.copy();
    grow(copy, scale);
    return copy;
}

}


// Kept for a while: the whole income has to be looked over, each tick asks for it, and what a choice has shown should
// still hold when it is made.
int64_t scale() {
    const int64_t now = to_whole(Clock::base_seconds() / KEPT);
    if (now != known.span) known = {now, clamp<int64_t>(to_whole(StorageLogic::own_income().real("metal") / FIRST_DAYS), 1, MOST)};
    return known.scale;
}

Record grown(const Record& terms) { return grown_by(terms, scale()); }

Record grown_income(const Record& income) { return grown_by(income, to_whole(std::sqrt(double(scale())))); }

}
