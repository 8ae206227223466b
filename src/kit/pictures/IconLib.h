// Painted pictures of the things of the game, by the ids of `data/icons.json`: "ach.crown", "res.metal", and those that
// replace drawn emoji. Each file is loaded once; drawing only peeks and never waits for a file.
#pragma once
#include "platform/textures/Texture.h"

namespace IconLib {

bool has(const Text& id);
List ids();
Text file_of(const Text& id);              // "" when there is no such icon
Texture texture(const Text& id);           // loaded when need be

bool has_emoji(const Text& emoji);
Text emoji_file(const Text& emoji);
Texture peek_emoji(const Text& emoji);

Text path_of(const Text& file);
Texture load_file(const Text& file);
Texture peek_file(const Text& file);

void preload_all();                        // the emoji, once, at the end of the first frame
void reload();

}
