// What players see in the settings, and tell whoever helps them. It rises with every release.
#pragma once

inline constexpr const char* GAME_VERSION = "0.9.0";
