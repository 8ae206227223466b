#include "screens/profile/LobbyDoors.h"

#include <map>

namespace LobbyDoors {

namespace {

constexpr const char* ORDER[] = {"stats", "rating", "achievements", "settings"};

std::map<std::string_view, Door>& doors() {
    static std::map<std::string_view, Door> all;
    return all;
}

}

Offer::Offer(const char* id, const char* icon, Maker maker, Teller teller) { doors()[id] = {id, icon, maker, teller}; }

std::vector<Door> all() {
    std::vector<Door> row;
    for (const char* id : ORDER)
        if (auto door = doors().find(id); door != doors().end()) row.push_back(door->second);
    return row;
}

}
