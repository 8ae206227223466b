// Makes anything a link: to the card of a resource, to the tech, building or ship that is missing, to a screen.
#pragma once
#include "base/palette.h"
#include "kit/Navigator.h"
#include "platform/widgets/Label.h"

namespace ReqLink {

using Callback = std::function<void()>;

bool open_resource(Node& host, const Text& resource, double need = 0);
bool open_tech(const Text& id);
bool open_building(const Text& id);
bool open_ship(const Text& id);
// What is what: any of these, a "branch" of science, "coats", the "deck", a "workshop", a "screen", a section of the "hub", a part
// of the "fleet", a "system", a world with or for an "orbital" station.
bool go(const Text& type, const Text& id);

// Writes a text that leads somewhere, or a plain one where there is nowhere to go. `way` may do more than go there.
void lead(Label& label, const Text& words, const Destination& to, Callback way = {});
void tap(Node& node, Callback callback);               // press and release within 14 units
void unbind(Node& node);
bool bind_resource(Node& node, const Text& resource, double need = 0);     // false for one that the game does not have
void bind_link(Node& node, const Text& kind, const Text& id, double need = 0, Callback closer = {});
Owned<Label> make_req(const Text& kind, const Text& id, int64_t level = 0, Callback closer = {});

bool try_header_click(Node& host, Vec2 window_point);  // a resource chip of the top bar lies there, its card opens

}
