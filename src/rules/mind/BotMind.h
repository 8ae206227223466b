// Whether characters have a mind at all, and what the captains' one makes of the player.
#pragma once

namespace BotMind {

bool enabled();

}
