// The packaged folder, read only, and the player's own folder. Paths are relative; unsafe ones are refused.
#pragma once
#include "base/values.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

bool safe_path(std::string_view path);                 // no "..", no absolute path, no control characters

// What ships with the game. A mounted folder's files win over those below it; the last mounted one wins.
namespace packaged {

void set_root(const std::string& folder);
std::string path(std::string_view file);               // of the layer that has it; empty when none has
bool exists(std::string_view file);                    // cached, misses too; a mount forgets them
std::optional<std::string> read(std::string_view file);
int64_t size(std::string_view file);                   // in bytes; -1 when there is no such file
std::vector<Text> list(std::string_view folder);       // names, sorted
void mount(const std::string& folder, std::string_view only_below = {});

// A file's content where it lies on disk, without a copy; null when unreadable. It must not shrink while it is held.
std::shared_ptr<const std::string_view> view(std::string_view file);

}

// Saves and settings.
namespace user {

void set_root(const std::string& folder);              // another one per run for tests and pictures
const std::string& root();

// One program at a time writes here. From one whose claim was taken by force nothing is written any more.
bool claim(bool by_force = false);                     // false: another program has it
bool taken_over();

bool exists(std::string_view file);                    // also one that can't be read just now, or a link to a disk that is away
std::optional<std::string> read(std::string_view file);
int64_t size(std::string_view file);
bool write(std::string_view file, std::string_view content);   // plain; see write_safely
bool remove(std::string_view file);
bool rename(std::string_view from, std::string_view to);       // replaces the target
std::vector<Text> list(std::string_view folder = {});
bool make_folder(std::string_view folder);

// Temporary file, flush to disk, read back, old file to `backup` when named, replacing rename.
// A failure leaves the old file as it was, or as the backup. A slow disk flushes for seconds: `Behind` lets the program go on
// meanwhile, and the backup is there for whoever loses power just then.
enum class Flush : unsigned char { Now, Behind };
bool write_safely(std::string_view file, std::string_view content, std::string_view backup = {}, Flush flush = Flush::Now);
bool flushed(std::string_view file);                   // not while it is on its way to the disk

// The browser keeps files in memory until this is called; elsewhere it does nothing.
extern void (*after_write)();

}
