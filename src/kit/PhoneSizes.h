// Sizes for desktop and phone: there a unit is less than a pixel, so that texts and buttons must grow in units. They grow
// alike however the phone is held; only arrangements ask whether it is upright.
#pragma once

namespace UiKit {

bool is_phone();                                       // upright: narrower than 700 pixels, or than 700 units
bool is_tablet();                                      // one of these with 700 pixels and more: bars show what they do on desktops
bool is_flat_phone();                                  // on its side
bool is_low_phone();                                   // on its side, or small: what opens leaves little of the screen
bool is_handheld();                                    // one or the other
float px(float pixels);                                // the same length in units, or as many units where these are larger
float on_phone(float pixels, float units);             // these pixels on phones, else these units

// Sizes are those of a view's making. However a phone is turned they hold, but not in a window that became one, nor when it is
// unfolded.
float pixel();                                         // of a phone, in units; 0 on desktops
bool still_suits(float pixel);                         // what was made for this one

float readable(float size);                            // of a text: on phones a little smaller in pixels, never below eleven
float touchable(float length);                         // of what is pressed or looked at: as many pixels on phones
float for_thumb(float length = 0);                     // of what is pressed: on phones at least forty pixels

}
