#include "rules/profile/ProfileLogic.h"

#include "rules/core/SaveFile.h"
#include "rules/core/Sim.h"

#include "base/files.h"
#include "base/log.h"
#include "base/table.h"
#include "base/text.h"

#include <algorithm>
#include <cctype>

namespace ProfileLogic {

bool memory_only = false;

namespace {

constexpr const char* FILE_NAME = "profile.json";
constexpr const char* FIRST_GAME = "save.json";
constexpr int64_t VERSION = 1;
constexpr std::string_view NOT_IN_NAMES = "<>{}[]\\|`";
constexpr int64_t LOWEST_PUBLIC_ID = 100000, HIGHEST_PUBLIC_ID = 999999;

Catalogue servers_file("data/servers.json");
Table<Server> worlds(servers_file, "rows", [](const Record& row) -> Server {
    return {row.text("id"), row.text("name"), row.flag("open")};
});

struct Held {
    Record profile;
    bool read = false;
} held;

// One that was set aside comes back to a player who has no name yet.
Record from_files() {
    const Record newest = SaveFile::recover(FILE_NAME);
    if (newest.record("state").text("nick").empty())
        for (const SaveFile::Aside& older : SaveFile::set_aside(FILE_NAME))
            if (!SaveFile::read(older.file).record("state").text("nick").empty())
                return SaveFile::take_up(FILE_NAME, older.file).record("state");
    return newest.missing() ? Record() : newest.record("state");
}

// Ids become names of files.
char file_letter(char letter) {
    const char small = char(std::tolower((unsigned char)letter));
    return (small >= 'a' && small <= 'z') || (small >= '0' && small <= '9') || small == '-' ? small : '_';
}

// A new game and a load leave the profile alone.
const OnFreshStart hook([] {
    held = {};
    memory_only = false;
    Sim::save_path = FIRST_GAME;
});

}


Record profile() {
    if (!held.read) held = {from_files(), true};
    return held.profile;
}

Record section(const Text& name) { return profile().ensure_record("sections").ensure_record(name); }

bool save() {
    if (memory_only) return true;
    if (SaveFile::found(FILE_NAME) == SaveFile::Found::Unreadable) {       // a disk that wakes up late still has it
        if (const Record late = from_files(); !late.empty()) {
            held.profile = late;
            Sim::state_changed("profile");
            return true;
        }
        if (!Sim::entered && !user::read(FILE_NAME)) return false;         // nothing replaces it from the lobby
    }
    profile().ensure_record("sections");
    if (SaveFile::write(FILE_NAME, {{"version", VERSION}, {"state", profile()}}, user::Flush::Behind)) return true;
    log_warning("ProfileLogic: профиль не записан");
    return false;
}


Text nick() { return profile().text("nick"); }

Text check_name(const Text& name, int64_t least, int64_t most) {
    const Text trimmed = text::trim(name);
    const int64_t length = int64_t(text::length(trimmed));
    if (length < least || length > most) return "name_len";
    return text::clean(trimmed) != trimmed || trimmed.view().find_first_of(NOT_IN_NAMES) != std::string_view::npos ? "name_chars" : "";
}

bool set_nick(const Text& nick) {
    if (!check_nick(nick).empty()) return false;

    profile().set("nick", text::trim(nick));
    save();
    Sim::state_changed("profile");
    return true;
}

Text public_id() {
    int64_t id = 0;
    Text written = profile().text("public_id");
    return text::read_whole(written, id) && id >= LOWEST_PUBLIC_ID && id <= HIGHEST_PUBLIC_ID ? written : Text();
}


const std::vector<Server>& servers() { return worlds.all(); }

Text server_id() {
    Text chosen = profile().text("server");
    if (worlds.find(chosen).open) return chosen;

    for (const Server& server : servers())
        if (server.open) return server.id;
    return servers().front().id;
}

Text server_name(const Text& server) {
    const Text& name = worlds.find(server).name;
    return name.empty() ? server : name;
}

Text save_path(const Text& server) {
    if (worlds.find(server).id.empty() || server == servers().front().id) return FIRST_GAME;

    std::string name(server);
    std::transform(name.begin(), name.end(), name.begin(), file_letter);
    return "save_" + Text(name) + ".json";
}

bool has_game(const Text& server) { return Sim::has_save(save_path(server)); }

void apply_server_slot() { Sim::save_path = save_path(server_id()); }

// In this order a program that ends at any moment leaves both games whole, and the player in one of the two worlds.
Text change_server(const Text& server) {
    if (!worlds.find(server).open) return "closed";
    if (server == server_id()) return {};
    if (Sim::has_save() && !Sim::save()) return "unsaved";

    Text before = server_id();
    profile().set("server", server);
    if (!save()) {
        profile().set("server", before);
        return "unsaved";
    }
    apply_server_slot();
    if (!Sim::load()) Sim::new_game();
    Sim::state_changed("profile");
    return {};
}

}
