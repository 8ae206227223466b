// The files of one saved game: the game, the one before it, a save that was not finished, and games that were set aside.
// Looking for a game changes none of them.
#pragma once
#include "base/files.h"

#include <vector>

namespace SaveFile {

enum class Found { Nothing, Newest, Older, Unreadable };   // Older: something newer could not be read

// A saved game is {version, state, clock}. Empty when the file is missing or unusable.
Record read(const Text& path);
Record recover(const Text& path);          // the newest usable one of all
Found found(const Text& path);             // what the last look there came to
bool exists(const Text& path);             // any of them, readable or not

// Whatever the last look had to pass over first gets a name of its own. A failure leaves every older file as it was.
bool write(const Text& path, const Record& document, user::Flush flush);

// Games that were set aside and can still be played, the newest first. The one taken up takes the place of the present
// one with the next write, and that one is set aside in turn.
struct Aside {
    Text file;
    double saved_at = 0;                   // Unix seconds
};
std::vector<Aside> set_aside(const Text& path);
Record take_up(const Text& path, const Text& file);

Text aside_path(const Text& path, int64_t number = 1);

}
