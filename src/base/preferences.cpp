#include "base/preferences.h"

#include "base/files.h"
#include "base/log.h"
#include "base/text.h"

#include <algorithm>
#include <cctype>

namespace {

constexpr const char* FILE_NAME = "ui_prefs.cfg";
constexpr const char* BACKUP = "ui_prefs.cfg.bak";

struct Preferences {
    Record sections;
    bool read = false;
};

Preferences& held() {
    static auto& all = *new Preferences;
    return all;
}

Record sections() {
    if (!held().read) preferences::reload();
    return held().sections;
}

// Takes a plain word or a quoted text off the front, up to the mark.
bool take_name(std::string_view& line, char mark, Text& name) {
    size_t end = line.find(mark);
    if (!line.empty() && line[0] == '"') {
        size_t quote = 1;
        while (quote < line.size() && line[quote] != '"') quote += line[quote] == '\\' ? 2 : 1;
        end = line.find(mark, std::min(quote, line.size()));
    }
    if (end == line.npos) return false;

    name = text::trim(line.substr(0, end));
    if (Value quoted = read_json(name.view()); quoted.is_text()) name = quoted;
    line.remove_prefix(end + 1);
    return true;
}

bool is_plain(std::string_view name) {
    auto is_odd = [](char c) { return !std::isalnum((unsigned char)c) && !text::has("_-./:", {&c, 1}); };
    return !name.empty() && std::none_of(name.begin(), name.end(), is_odd);
}

std::string written_name(const Text& name) {
    return is_plain(name.view()) ? std::string(name.view()) : write_json(name);
}

}


namespace preferences {

Value get(std::string_view section, std::string_view key, const Value& otherwise) {
    Value found = sections().record(section).get(key);
    return found.kind() == Kind::Nil ? otherwise : found;
}


bool has(std::string_view section, std::string_view key) {
    return sections().record(section).has(key);
}


void set(std::string_view section, std::string_view key, const Value& value) {
    sections().ensure_record(section).set(key, value);
}


bool save() {
    if (user::write_safely(FILE_NAME, write_ini(sections()), BACKUP, user::Flush::Behind)) return true;
    log_error("the settings could not be saved");
    return false;
}


// What a power cut took of the file stands in the one before it.
void reload() {
    const std::string content = user::read(FILE_NAME).value_or("");
    const bool readable = !read_ini(content).empty(), whole = readable && content.ends_with('\n');
    held().sections = read_ini(whole ? content : user::read(BACKUP).value_or("") + content);
    held().read = true;

    if (readable || !user::exists(FILE_NAME)) return;
    if (user::rename(FILE_NAME, "ui_prefs.damaged.cfg")) log_error("damaged settings were set aside");
}


Record read_ini(std::string_view rest) {
    Record all, section;
    while (!rest.empty()) {
        size_t end = std::min(rest.find('\n'), rest.size());
        Text trimmed = text::trim(rest.substr(0, end));
        std::string_view line = trimmed.view();
        rest.remove_prefix(std::min(end + 1, rest.size()));
        if (line.empty() || line[0] == ';' || line[0] == '#') continue;

        Text name;
        if (line[0] == '[') {
            line.remove_prefix(1);
            if (take_name(line, ']', name)) section = all.ensure_record(name);
        } else if (take_name(line, '=', name)) {
            Text written = text::trim(line);
            Value value = read_json(written.view());
            section.set(name, value.kind() == Kind::Nil ? Value(written) : value);
        }
    }
    return all;
}


std::string write_ini(const Record& all) {
    std::string out;
    for (auto [name, section] : all) {
        if (!out.empty()) out += "\n";
        out += "[" + written_name(name) + "]\n";
        for (auto [key, value] : section.record()) out += written_name(key) + "=" + write_json(value) + "\n";
    }
    return out;
}

}
