// The catalogue of stars, bodies and phenomena, and how large the window shows a unit of the interface.
#pragma once
#include "base/random.h"
#include "base/values.h"

namespace Data {

List stars();
List bodies();
List phenomena();
Record meta();

Record get_entry(const Text& id);
bool has_entry(const Text& id);
Text display_name(const Text& id);         // in the player's language
Record pick_weighted(const List& entries, Random& random);   // by `rarity`, with one draw; empty when there is nothing
List filter_class(const List& entries, const Text& class_);


// The window tells its width in pixels and in units of the interface; 0 when there is none.
void set_window(double pixels, double units);
double ui_scale();                         // pixels per unit, 0.2 to 4
double px(double pixels);                  // the same size in units
bool is_phone();                           // narrower than 700 pixels, or than 700 units

}
