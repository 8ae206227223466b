#include "platform/text/Symbols.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr char32_t DRAWN[] = U"◈⬡⬢⟁✖🔒◉◎◐◑◒◓▸▾";

}


uint32_t symbol_of(char32_t character) {
    if (character < 0x2000) return 0;
    const char32_t* found = std::find(DRAWN, std::end(DRAWN) - 1, character);
    return found == std::end(DRAWN) - 1 ? 0 : uint32_t(found - DRAWN) + MISSING_SYMBOL + 1;
}
