// The connection to the online services. The whole game can be played without it.
#pragma once

namespace Net {

void start();                              // connects in the background when the player has opted in
bool online();

}
