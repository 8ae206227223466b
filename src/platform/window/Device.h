// What the device is and does for us.
#pragma once
#include "base/values.h"

namespace device {

bool phone();                                          // also a browser on a phone
bool browser();
bool headless();                                       // nobody sees anything: tests and tools
Text language();                                       // of the system: "de", "ja"
float keyboard_height();                               // of the keyboard on a phone's screen, in window pixels

Text clipboard();
void clipboard(const Text& text);
void vibrate(int milliseconds);
bool open_address(const Text& address);                // https only
void restart();                                        // starts the program anew; answers only when it can't

void set_headless(bool headless);                      // the window tells

}
