#include "rules/core/SaveFile.h"

#include "rules/core/Sim.h"

#include "base/files.h"
#include "base/log.h"

namespace SaveFile {

namespace {

// What was last written, so that the game in the slot need not be parsed again before it becomes the backup.
struct Written {
    Text path;
    std::string content;
};

Written& last() {
    static Written written;
    return written;
}

bool usable(const Record& document) {
    int64_t version = document.whole("version");
    return version >= 1 && version <= Sim::SAVE_VERSION && !document.record("state").empty() &&
           (!document.has("clock") || document.get("clock").kind() == Kind::Record);
}

Record parsed(std::string_view content) {
    Record document = read_json(content).record();
    return usable(document) ? document : Record().record("none");
}

bool holds_a_game(const Text& path) {
    auto content = user::read(path);
    if (!content) return false;
    return (path == last().path && *content == last().content) || !parsed(*content).missing();
}

bool is_record(const Text& path) {
    auto content = user::read(path);
    return content && read_json(*content).kind() == Kind::Record;
}

// A copy that still parses may be the good game of a newer version: it keeps a numbered name of its own.
void set_aside(const Text& path) {
    Text aside = corrupt_path(path);
    log_warning(fmt("Sim: сохранение %s не читается — отложено в %s", path, aside));
    if (is_record(aside)) {
        int64_t number = 2;
        while (user::exists(corrupt_path(path, number))) ++number;
        user::rename(aside, corrupt_path(path, number));
    }
    user::rename(path, aside);
}

}


Record read(const Text& path) {
    auto content = user::read(path);
    return content ? parsed(*content) : Record().record("none");
}

Record recover(const Text& path) {
    Record document = read(path);
    if (!document.missing()) return document;

    if (user::exists(path)) set_aside(path);
    document = read(tmp_path(path));
    if (!document.missing()) {
        log_warning(fmt("Sim: загружен недописанный переименованием %s", tmp_path(path)));
        return document;
    }
    document = read(backup_path(path));
    if (!document.missing()) log_warning(fmt("Sim: загружена резервная копия %s", backup_path(path)));
    return document;
}

bool write(const Text& path, const Record& document) {
    std::string content = write_json(document);
    if (parsed(content).missing()) {
        log_error(fmt("Sim: записанный %s не читается — прежнее сохранение не тронуто", tmp_path(path)));
        return false;
    }

    // An earlier save that was never put in place would be overwritten now, and may be the only good one.
    bool sound = holds_a_game(path);
    if (!sound && holds_a_game(tmp_path(path))) sound = user::rename(tmp_path(path), path);

    if (!user::write_safely(path, content, sound ? backup_path(path) : Text())) {
        log_error(fmt("Sim: ошибка записи %s", tmp_path(path)));
        return false;
    }
    last() = {path, std::move(content)};
    return true;
}

bool exists(const Text& path) {
    return user::exists(path) || user::exists(tmp_path(path)) || user::exists(backup_path(path));
}


Text tmp_path(const Text& path) { return path + ".tmp"; }

Text backup_path(const Text& path) { return path + ".bak"; }

Text corrupt_path(const Text& path, int64_t number) {
    std::string_view whole = path;
    size_t point = std::min(whole.rfind('.'), whole.size());
    Text mark = number > 1 ? fmt(".corrupt.%d", number) : Text(".corrupt");
    return Text(whole.substr(0, point)) + mark + whole.substr(point);
}

}
