#include "kit/pictures/IconLib.h"

#include "base/files.h"
#include "base/log.h"

#include <map>

namespace IconLib {

namespace {

constexpr const char* TABLE_PATH = "data/icons.json";
constexpr const char* EXT = ".webp";

struct Library {
    bool read = false, preloaded = false;
    Text folder = "assets/icons/";
    Record icons, emoji;                   // id -> file
    std::map<Text, Texture> loaded;        // by file
};

Library& library() {
    static Library all;
    return all;
}

Record read_table() {
    std::string content = packaged::read(TABLE_PATH).value_or("");
    Value table = read_json(content);
    if (content.empty()) log_error(fmt("IconLib: не прочитан %s", TABLE_PATH));
    else if (table.kind() != Kind::Record) log_error(fmt("IconLib: %s — не JSON-объект", TABLE_PATH));
    return table.record();
}

Library& with_table() {
    Library& l = library();
    if (l.read) return l;

    l.read = true;                         // also when it fails: it is not tried again
    Record table = read_table();
    l.folder = table.text("dir", l.folder);
    if (!text::ends(l.folder, "/")) l.folder = l.folder + "/";
    l.icons = table.record("icons");
    l.emoji = table.record("emoji");
    return l;
}

}


bool has(const Text& id) {
    return with_table().icons.has(id);
}


List ids() {
    List all;
    for (auto [id, file] : with_table().icons) all.append(id);
    return all;
}


Text file_of(const Text& id) {
    return with_table().icons.text(id);
}


Texture texture(const Text& id) {
    return load_file(file_of(id));
}


bool has_emoji(const Text& emoji) {
    return with_table().emoji.has(emoji);
}


Text emoji_file(const Text& emoji) {
    return with_table().emoji.text(emoji);
}


Texture peek_emoji(const Text& emoji) {
    return peek_file(emoji_file(emoji));
}


Text path_of(const Text& file) {
    return with_table().folder + file + EXT;
}


Texture load_file(const Text& file) {
    if (file.empty()) return {};
    if (Texture known = peek_file(file)) return known;

    Texture fresh = Texture::load(path_of(file));
    if (fresh) library().loaded[file] = fresh;
    return fresh;
}


Texture peek_file(const Text& file) {
    auto known = library().loaded.find(file);
    return known == library().loaded.end() ? Texture() : known->second;
}


void preload_all() {
    Library& l = with_table();
    if (l.preloaded) return;

    l.preloaded = true;
    for (auto [id, file] : l.emoji) load_file(file);
}


void reload() {
    library() = {.folder = library().folder};
    with_table();
}

}
