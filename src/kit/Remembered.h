// What was opened or chosen on a page, by the page's name. It outlives the page: all are made anew when a tablet is turned or a phone
// unfolded, and the next one opens at the same place. Another game begins anew.
#pragma once
#include "base/catalogue.h"

#include <map>

namespace UiKit {

inline Record& remembered(const Text& page) {
    static std::map<Text, Record> all;
    static const OnReset hook([] { all.clear(); });
    return all[page];
}

}
