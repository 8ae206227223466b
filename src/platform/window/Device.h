// What the device is and does for us.
#pragma once
#include "base/geometry.h"
#include "base/values.h"

namespace device {

bool phone();                                          // also a browser on a phone
bool browser();
bool headless();                                       // nobody sees anything: tests and tools
Text language();                                       // of the system: "de", "ja"
void typing(const Rect* field);                        // in window pixels, null when it is over; keyboards and input methods follow
float keyboard_height();                               // of the keyboard on a phone's screen, in window pixels

Text clipboard();
void clipboard(const Text& text);
void vibrate(int milliseconds);
bool open_address(const Text& address);                // https only
void keep_files();                                     // what was written goes to the browser's storage
void restart();                                        // starts the program anew; answers only when it can't

void set_headless(bool headless);                      // the window tells

}
