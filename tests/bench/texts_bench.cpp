#include "base/translate.h"
#include "tests/bench/bench.h"

namespace {

using bench::Measure;

Measure loading("texts_load_ms", "ms", [] {
    return bench::milliseconds([] {
        translations::forget();
        bench::keep(tr("hub.title").empty());
    });
});

Measure looking_up("tr_ns", "ns", [] {
    return bench::nanoseconds([] { bench::keep(tr("starfleet.ship.scout.name").empty()); });
});

}
