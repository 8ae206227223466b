#include "screens/system/cards/MoonList.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/widgets/NeonButton.h"
#include "platform/layout/Scroll.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/fleet/DevourerLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/moons/MoonLogic.h"

#include <algorithm>

namespace {

constexpr float ROW = 52, MOST = 208;                  // height; more moons scroll

std::vector<int64_t> moons_of(const Bodies& bodies, int64_t host) {
    std::vector<int64_t> moons;
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i) {
        Body body = bodies.at(i);
        if (body.is_moon() && body.parent() == host && !body.devoured()) moons.push_back(i);
    }
    std::stable_sort(moons.begin(), moons.end(), [&](int64_t a, int64_t b) {
        Body one = bodies.at(a), other = bodies.at(b);
        int64_t size = SystemGen::moon_class(one), other_size = SystemGen::moon_class(other);
        return size != other_size ? size > other_size : one.moon_orbit() < other.moon_orbit();
    });
    return moons;
}

}

void MoonList::show_moons(Place host, int64_t selected) {
    host_ = host;
    selected_ = selected;
    refresh();
}

void MoonList::translated() { refresh(); }

void MoonList::refresh() {
    if (!Sim::started() || host_.body < 0) {
        hide();
        return;
    }
    const Bodies bodies = SystemGen::ensure(host_.system).bodies();
    std::vector<int64_t> moons = moons_of(bodies, host_.body);
    visible(!moons.empty());
    if (moons.empty()) return;

    // Buttons under the player's hand stay as long as they say the same.
    List state = List::of(host_.key(), selected_, DevourerLogic::tier());
    for (int64_t moon : moons) state.append(List::of(moon, bodies.at(moon).scanned(), DevourerLogic::moon_status({host_.system, moon})));
    if (!shown_.anew(state)) return;

    free_children();
    UiKit::style_label(add<Label>(fmt(tr("ui.moons.title"), moons.size())), UiKit::Role::Caption, palette::MUTED);
    auto& scroll = add<Scroll>();
    scroll.min_height(std::min(float(moons.size()) * UiKit::touchable(ROW), UiKit::touchable(MOST)));
    auto& column = scroll.add<Column>(4);
    for (int64_t moon : moons) add_moon(column, moon, bodies.at(moon));
}

void MoonList::add_moon(Node& column, int64_t moon, const Body& body) {
    const Place at = {host_.system, moon};
    const Text status = DevourerLogic::moon_status(at), rich = MoonLogic::richness_short(at);
    Text text = fmt(tr("ui.moons.cls"), SystemGen::moon_class(body));
    if (!rich.empty()) text = text + " " + rich;
    text = body.name() + "\n" + text + " · " + Data::display_name(body.id());
    if (!status.empty()) text = text + " · " + tr("ui.moons.st_" + status);

    bool edible = status == "devour";
    auto& button = column.add<NeonButton>(text, moon == selected_ ? NeonButton::Primary : NeonButton::Ghost,
                                          edible ? DevourerLogic::tier_color(DevourerLogic::tier()) : palette::CYAN);
    button.text_size(UiKit::font_size(UiKit::Role::Caption)).least_height(UiKit::touchable(ROW - 8)).text_align(Align::Begin).wrap();
    button.tooltip(rich.empty() ? text : text + "\n" + MoonLogic::richness_text(at));
    button.pressed.connect(this, [this, moon] { chosen(moon); });
}
