// What the player may order on the deck of the Vessa: a new module, a higher level of one, or its end. It knows what to
// say about itself, whether it may happen, and how to make it happen.
#pragma once
#include "screens/colony/build/BuildConfirm.h"
#include "screens/colony/build/BuildList.h"
#include "screens/vessa/DeckPlan.h"

struct DeckOrder {
    using Kind = BuildRequest::Kind;

    Kind kind = Kind::Build;
    Text module;
    Cell at;
    bool turned = false;

    static DeckOrder new_module(const Text& module, Cell near);      // where there is room, first of all there
    static DeckOrder for_module(Kind kind, const Built& module);

    Text check() const;                                // "" or the code of the refusal
    bool fits() const;                                 // there is room for it, whatever else is missing
    BuildRequest request() const;
    bool carry_out() const;

    static std::vector<BuildCategory> categories();    // the zones of the deck
    static std::vector<BuildItem> items(Cell near);
    static Text name_of(const Text& module);
    static Text zone_name(const Text& letter);
};
