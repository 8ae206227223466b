#include "rules/core/settlement.h"

#include "rules/core/Clock.h"

#include "base/numbers.h"

#include <algorithm>


// A time away is settled in stretches, and the most holds for all of it.
int64_t settle(Record owner, Key mark, double now, double period, int64_t most) {
    const double counted_from = Clock::back_at() - double(most) * period;
    const double last = std::max(owner.real(mark, now), counted_from);
    const int64_t due = to_whole(std::floor((now - last) / period));
    if (due > 0 && due < most)
        owner.set(mark, last + double(due) * period);
    else if (due >= most || last > now || !owner.get(mark).is_number())
        owner.set(mark, now);
    return clamp<int64_t>(due, 0, most);
}

double positive(const Record& amounts, Key except) {
    double sum = 0;
    for (auto [id, amount] : amounts)
        if (id != except.view()) sum += std::max(amount.real(), 0.0);
    return sum;
}
