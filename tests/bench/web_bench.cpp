// The browser's game as it was last packed, which `./bench` sees to.
#include "base/files.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/tutorial/TipLogic.h"
#include "tests/bench/bench.h"

#include <cmath>
#include <cstdio>
#include <filesystem>

namespace {

constexpr int64_t SEED = 20311;

double number(const std::string& said) {
    double value = 0;
    return text::read_real(said, value) ? value : NAN;
}

std::string answer_of(const std::string& command) {
    std::string said;
    FILE* program = popen(command.c_str(), "r");
    if (!program) return said;
    char part[200];
    while (std::fgets(part, sizeof part, program)) said += part;
    pclose(program);
    return said;
}

double first_mb() { return number(packaged::read("build/web/first_mb").value_or("")); }

// A picture of the system map while it is dragged, in a browser without a graphics card. All worlds are known, and no
// guide stands in the way.
double frame_ms() {
    if (!packaged::exists("build/web/site/index.html")) return NAN;
    const std::string before = user::root(), folder = std::filesystem::temp_directory_path() / "vantor-vessa-web-bench";
    user::set_root(folder);
    Sim::new_game(SEED);
    SystemLogic::debug_mark_scanned(GalaxyLogic::current_index());
    TipLogic::mark_types_seen();
    TipLogic::set_tour_done(true);
    Sim::save();
    const std::string said = answer_of("node '" + packaged::path("tests/web/frame.js") + "' '" + packaged::path("build/web/site") +
                                       "' '" + folder + "'");
    std::filesystem::remove_all(folder);
    user::set_root(before);
    return number(said);
}

const bench::Measure first("web_first_mb", "MB", first_mb);
const bench::Measure frame("web_frame_ms", "ms", frame_ms);

}
