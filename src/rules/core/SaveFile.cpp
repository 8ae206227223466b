#include "rules/core/SaveFile.h"

#include "rules/core/Sim.h"

#include "base/catalogue.h"
#include "base/log.h"
#include "base/seal.h"
#include "base/text.h"

#include <algorithm>
#include <map>
#include <unordered_map>

namespace SaveFile {

namespace {

constexpr int64_t MOST_ASIDE = 200;
constexpr int PARTS_BELOW = 3;             // the document, the state and its sections: systems, colonies and the like

// A part of the game that hasn't changed since it was last saved isn't written anew.
struct Part {
    Seal seal;
    std::string text;
};
using Parts = std::unordered_map<const void*, Part>;

// What is known of the files under one path since the last look at them.
struct Slot {
    bool seen = false;
    Found found = Found::Nothing;
    Text taken;
    std::vector<Text> passed_over;         // newer than what was taken, or all there is
    std::string known;                     // the game as it was last read or written
    Parts parts;                           // of what was written
};

std::map<Text, Slot>& slots() {
    static auto& all = *new std::map<Text, Slot>;
    return all;
}

Slot& slot(const Text& path) { return slots()[path]; }

const OnFreshStart hook([] { slots().clear(); });

bool usable(const Record& document) {
    int64_t version = document.whole("version");
    return version >= 1 && version <= Sim::SAVE_VERSION && !document.record("state").empty() &&
           (!document.has("clock") || document.get("clock").kind() == Kind::Record);
}

Record parsed(std::string_view content) {
    Record document = read_json(content).record();
    return usable(document) ? document : Record().record("none");
}

// The same text as `write_json` makes. Records that lie so many levels below are parts, as is any list above them. False:
// something in it could not be read again.
bool write_parts(std::string& out, const Value& value, int levels, Parts& before, Parts& now) {
    if (value.kind() == Kind::Record && levels > 0) {
        bool readable = true;
        out += '{';
        for (auto [name, inner] : value.record()) {
            if (out.back() != '{') out += ',';
            out += write_json(name) + ':';
            readable = write_parts(out, inner, levels - 1, before, now) && readable;
        }
        out += '}';
        return readable;
    }
    if (value.kind() != Kind::Record && value.kind() != Kind::List) {
        out += write_json(value);
        return true;
    }
    auto known = before.extract(value.node());
    const bool unchanged = known && known.mapped().seal.holds(value);
    if (unchanged) now.insert(std::move(known));
    else now.try_emplace(value.node(), Part{Seal(value), write_json(value)});
    const std::string& text = now.at(value.node()).text;
    out += text;
    return unchanged || can_read_json(text);
}

bool set_file_aside(const Text& path, const Text& file) {
    if (!user::exists(file)) return true;
    int64_t number = 1;
    while (user::exists(aside_path(path, number)))
        if (++number > MOST_ASIDE) return false;
    log_warning(fmt("Sim: сохранение %s отложено в %s", file, aside_path(path, number)));
    return user::rename(file, aside_path(path, number));
}

Record take(Slot& slot, const Text& file, const Record& document) {
    slot.taken = file;
    slot.found = slot.passed_over.empty() ? Found::Newest : Found::Older;
    return document;
}

Text backup_path(const Text& path) { return path + ".bak"; }

// Brings the files into the order that a write counts on: the game that is played in its place, others out of the way.
bool put_in_order(const Text& path) {
    if (!slot(path).seen) recover(path);
    Slot& known = slot(path);
    for (const Text& file : known.passed_over)
        if (!set_file_aside(path, file)) return false;
    const bool belongs_there = !known.taken.empty() && known.taken != path && known.taken != backup_path(path);
    if (belongs_there && user::exists(known.taken) && !user::rename(known.taken, path)) return false;
    known.passed_over.clear();
    known.taken = path;
    known.found = Found::Newest;
    return true;
}

Text tmp_path(const Text& path) { return path + ".tmp"; }

}


Record read(const Text& path) { return parsed(user::read(path).value_or("")); }

Record recover(const Text& path) {
    Slot& fresh = slot(path) = {.seen = true};
    for (const Text& file : {path, tmp_path(path), backup_path(path)}) {
        std::string content = user::read(file).value_or("");
        Record document = parsed(content);
        if (!document.missing()) {
            fresh.known = std::move(content);
            if (file != path) log_warning(fmt("Sim: загружено сохранение %s", file));
            return take(fresh, file, document);
        }
        if (user::exists(file)) fresh.passed_over.push_back(file);
    }
    if (!fresh.passed_over.empty()) {
        fresh.found = Found::Unreadable;
        log_warning(fmt("Sim: сохранение %s не читается", path));
    }
    return Record().record("none");
}

Found found(const Text& path) { return slot(path).found; }

bool exists(const Text& path) {
    return user::exists(path) || user::exists(tmp_path(path)) || user::exists(backup_path(path));
}

bool write(const Text& path, const Record& document, user::Flush flush) {
    std::string content;
    Parts parts;
    const bool readable = write_parts(content, document, PARTS_BELOW, slot(path).parts, parts);
    if (!usable(document) || !readable) {
        log_error(fmt("Sim: записанный %s не читается — прежнее сохранение не тронуто", tmp_path(path)));
        return false;
    }
    const bool in_order = put_in_order(path);
    // Else another one came meanwhile: a copy put back, or half of one, or the game of another computer.
    const bool known = user::read(path) == slot(path).known;
    const bool has_room = in_order && (known || set_file_aside(path, path));
    if (!has_room || !user::write_safely(path, content, known ? backup_path(path) : Text(), flush)) {
        log_error(fmt("Sim: ошибка записи %s", tmp_path(path)));
        return false;
    }
    slot(path).known = std::move(content);
    slot(path).parts = std::move(parts);
    return true;
}


std::vector<Aside> set_aside(const Text& path) {
    std::vector<Aside> games;
    const Text begin = path.view().substr(0, path.view().rfind('.')) + std::string(".corrupt.");
    for (const Text& file : user::list()) {
        if (!text::starts(file, begin) || file == slot(path).taken) continue;
        if (const Record document = read(file); !document.missing()) games.push_back({file, document.record("clock").real("anchor_unix")});
    }
    std::stable_sort(games.begin(), games.end(), [](const Aside& a, const Aside& b) { return a.saved_at > b.saved_at; });
    return games;
}

Record take_up(const Text& path, const Text& file) {
    std::string content = user::read(file).value_or("");
    Record document = parsed(content);
    if (document.missing()) return document;

    std::vector<Text> others{path, tmp_path(path)};
    if (read(path).missing()) others.push_back(backup_path(path));     // else it is only an older state of the same game
    slot(path) = {true, Found::Newest, file, others, std::move(content), {}};
    return document;
}


Text aside_path(const Text& path, int64_t number) {
    std::string_view whole = path;
    size_t point = std::min(whole.rfind('.'), whole.size());
    Text mark = number > 1 ? fmt(".corrupt.%d", number) : Text(".corrupt");
    return Text(whole.substr(0, point)) + mark + whole.substr(point);
}

}
