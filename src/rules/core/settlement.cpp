#include "rules/core/settlement.h"

#include "base/numbers.h"


int64_t settle(Record owner, Key mark, double now, double period, int64_t most) {
    const double last = owner.real(mark, now);
    const int64_t due = to_whole(std::floor((now - last) / period));
    if (due > 0 && due < most)
        owner.set(mark, last + double(due) * period);
    else if (due >= most || last > now || !owner.get(mark).is_number())
        owner.set(mark, now);
    return clamp<int64_t>(due, 0, most);
}
