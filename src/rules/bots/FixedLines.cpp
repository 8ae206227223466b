#include "rules/bots/FixedLines.h"

#include "base/catalogue.h"
#include "rules/bots/BotVoice.h"

namespace {

Catalogue file("data/bots/fixed.json");

}


Text fixed_line(const char* name, Language language) { return file().record(code(language)).list(name).at(0).text(); }

Text fixed_line(const char* name, Language language, int64_t seed) {
    const List lines = file().record(code(language)).list(name);
    return lines.empty() ? Text() : lines.at(BotVoice::roll(seed, name) % int64_t(lines.size())).text();
}
