// What the device is and does for us.
#pragma once
#include "base/geometry.h"
#include "base/signal.h"
#include "base/values.h"

namespace device {

bool phone();                                          // also a browser on a phone
bool browser();
bool headless();                                       // nobody sees anything: tests and tools
Text language();                                       // of the system: "de", "ja"
void typing(const Rect* field);                        // in window pixels, null when it is over; keyboards and input methods follow

Text clipboard();
void clipboard(const Text& text);
void vibrate(int milliseconds);
bool open_address(const Text& address);                // https only
void warn(const char* title, const char* words);       // in a plain window of the system's own, where there can be no other

// In a browser; elsewhere these do nothing.
void keep_files();                                     // what was written goes to the browser's storage
extern Signal<bool> files_kept;                        // whether it arrived there, a little later
void keep_for_long();                                  // asks the browser not to clear its storage by itself
void speak(const Text& language);                      // the page is in the game's language
void leave_page();                                     // the way back, when the game has nothing left to close

void restart();                                        // starts the program anew; answers only when it can't

void set_headless(bool headless);                      // the window tells

}
