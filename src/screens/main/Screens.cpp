#include "screens/main/Screens.h"

#include "base/translate.h"
#include "kit/Type.h"
#include "platform/layout/Containers.h"
#include "screens/body/BodyScreen.h"
#include "screens/chat/ChatScreen.h"
#include "screens/colony/ColonyScreen.h"
#include "screens/fleet/FleetScreen.h"
#include "screens/galaxy/GalaxyScreen.h"
#include "screens/hub/HubScreen.h"
#include "screens/research/ResearchScreen.h"
#include "screens/system/SystemScreen.h"
#include "screens/united/UnitedScreen.h"
#include "screens/vessa/ShipScreen.h"

#include <map>

namespace Screens {

namespace {

template <class Screen> Owned<Node> fresh() { return ::make<Screen>(); }

Owned<Node> placeholder(const Text& name) {
    auto page = ::make<Center>();
    auto& text = page->add<Label>(tr("ui.screen." + name) + "\n" + tr("ui.placeholder"));
    UiKit::style_label(text, UiKit::Role::H2, palette::MUTED).text_align(Align::Center);
    page->name(PLACEHOLDER);
    return page;
}

}

Owned<Node> make(const Text& name) {
    static const std::map<Text, Owned<Node> (*)()> makers = {
        {"body", fresh<BodyScreen>}, {"chat", fresh<ChatScreen>},     {"colony", fresh<ColonyScreen>},     {"fleet", fresh<FleetScreen>},
        {"galaxy", fresh<GalaxyScreen>}, {"hub", fresh<HubScreen>},   {"research", fresh<ResearchScreen>}, {"ship", fresh<ShipScreen>},
        {"system", fresh<SystemScreen>}, {"united", fresh<UnitedScreen>}};
    const auto known = makers.find(name);
    return known == makers.end() ? placeholder(name) : known->second();
}

const List& order() {
    static const List names = List::of("system", "colony", "ship", "fleet", "research", "hub", "galaxy", "chat");
    return names;
}

const List& stations() {
    static const List names = List::of("galaxy", "system", "colony", "ship", "fleet", "research", "hub", "chat");
    return names;
}

const Record& parents() {
    static const Record parents = {{"body", "system"}};
    return parents;
}

Text station_of(const Text& screen) { return parents().text(screen, screen); }

}
