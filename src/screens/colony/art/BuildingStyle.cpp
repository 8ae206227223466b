#include "screens/colony/art/BuildingStyle.h"

#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"

#include <cmath>

namespace {

constexpr float GREY = 0.48f, ENAMEL_TONE = 0.62f;     // of saturation; how much brighter than plates
constexpr Colour ENAMEL = {1, 0.93f, 0.79f};

// Before there is a game, and for whoever works on it: "--building-style=industrial".
Text& without_game() {
    static Text style = DebugArgs::value("--building-style=");
    return style;
}

}


const List BuildingStyle::ALL = List::of("carbon", "industrial");

Text BuildingStyle::current() {
    for (Text style : {Sim::state().record("ui").text("building_style"), without_game()})
        if (ALL.has(style)) return style;
    return ALL.at(0);
}

void BuildingStyle::choose(const Text& style) {
    if (!ALL.has(style)) return;
    if (!Sim::started()) {
        without_game() = style;
        return;
    }
    Record ui = Sim::state().ensure_record("ui");
    if (ui.text("building_style") == style) return;
    ui.set("building_style", style);
    Sim::state_changed("ui");
}

bool BuildingStyle::is_plain() { return current() == ALL.at(0).text(); }

// Light keeps its colour; what is bare metal gets a coat of paint.
Colour BuildingStyle::paint(const Colour& colour) {
    if (colour.saturation() > GREY || colour.value() < 0.06f) return colour;
    const float tone = std::pow(colour.value(), ENAMEL_TONE);
    return {tone * ENAMEL.r, tone * ENAMEL.g, tone * ENAMEL.b, colour.a};
}
