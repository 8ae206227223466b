#include "screens/main/Screens.h"

#include "base/translate.h"
#include "kit/Type.h"
#include "platform/layout/Containers.h"

#include <map>

namespace Screens {

namespace {

std::map<std::string_view, Maker>& makers() {
    static std::map<std::string_view, Maker> all;
    return all;
}

}

Offer::Offer(const char* name, Maker maker) { makers()[name] = maker; }

bool exists(const Text& name) { return makers().count(name.view()) > 0; }

Owned<Node> make(const Text& name) {
    if (auto known = makers().find(name.view()); known != makers().end()) return known->second();

    auto page = ::make<Center>();
    auto& text = page->add<Label>(tr("ui.screen." + name) + "\n" + tr("ui.placeholder"));
    UiKit::style_label(text, UiKit::Role::H2, palette::MUTED).text_align(Align::Center);
    page->name("Placeholder");
    return page;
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
