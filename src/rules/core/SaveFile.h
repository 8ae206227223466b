// The files of one saved game: the game, the one before it, a save that was not finished, and what could not be read.
#pragma once
#include "base/values.h"

namespace SaveFile {

// A saved game is {version, state, clock}. Empty when the file is missing or unusable.
Record read(const Text& path);
Record recover(const Text& path);          // the newest usable one of all; an unreadable game is moved aside, never lost
bool write(const Text& path, const Record& document);   // a failure leaves every older file as it was
bool exists(const Text& path);             // any of them, readable or not

Text tmp_path(const Text& path);
Text backup_path(const Text& path);
Text corrupt_path(const Text& path, int64_t number = 1);

}
