// The digest of secrets that ship with the game. By hand, since the browser's game has no library for it.
#pragma once
#include "base/values.h"

Text sha256(std::string_view bytes);                   // 64 hexadecimal digits
