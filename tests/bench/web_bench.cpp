#include "base/files.h"
#include "base/text.h"
#include "tests/bench/bench.h"

namespace {

// Of the browser's game as it was last packed, which `./bench` sees to.
double first_mb() {
    double sent = 0;
    text::read_real(packaged::read("build/web/first_mb").value_or(""), sent);
    return sent;
}

const bench::Measure first("web_first_mb", "MB", first_mb);

}
