#include "screens/hub/HubPanel.h"

#include <map>

namespace HubSections {

namespace {

std::map<std::string_view, Maker>& makers() {
    static std::map<std::string_view, Maker> all;
    return all;
}

}

Offer::Offer(const char* section, Maker maker) { makers()[section] = maker; }

bool exists(const Text& section) { return makers().count(section.view()) > 0; }

Owned<Node> make(const Text& section) { return makers().at(section.view())(); }

}
