#include "base/translate.h"

#include "base/files.h"
#include "base/log.h"

#include <algorithm>
#include <cstring>
#include <deque>
#include <memory>
#include <unordered_map>

namespace {

constexpr const char* CODES[] = {"ru", "en", "zh", "es", "pt", "de", "fr", "ja", "ko", "tr"};
constexpr size_t LANGUAGES = std::size(CODES), ENGLISH = 1;

constexpr size_t MANY = 8192;   // texts; more only take a little longer to load

struct Table {
    std::shared_ptr<const void> content;   // holds what the rows point into
    std::vector<uint8_t> languages;        // of the columns behind the key
};

// One line of a table. Its texts stay where they are until they are asked for.
struct Row {
    const Table* table;
    std::string_view texts;                // behind the key
    Text shown;                            // in the current language
    bool ready = false;
};

struct Texts {
    std::deque<Table> tables;
    std::unordered_map<std::string_view, Row, NameHash> rows;
    size_t language = ENGLISH;
    bool loaded = false;
};

Texts& texts() {
    static auto& all = *new Texts;
    return all;
}

// Takes a field and the comma behind it off the front of a line.
std::string take_field(const char*& at, const char* end) {
    std::string field;
    if (at != end && *at == '"') {
        for (++at; at != end; ++at) {
            if (*at == '"' && (++at == end || *at != '"')) break;
            field += *at;
        }
    }
    while (at != end && *at != ',') field += *at++;
    if (at != end) ++at;
    return field;
}

const char* next(char wanted, const char* at, const char* end) {
    auto* found = at == end ? nullptr : static_cast<const char*>(std::memchr(at, wanted, size_t(end - at)));
    return found ? found : end;
}

// A line ends at the first break outside quotes.
const char* end_of_line(const char* at, const char* end) {
    bool quoted = false;
    while (true) {
        const char* stop = next('\n', at, end);
        for (at = next('"', at, stop); at != stop; at = next('"', at + 1, stop)) quoted = !quoted;
        if (!quoted || stop == end) return stop;
        at = stop + 1;
    }
}

uint8_t language_of(std::string_view code) {
    return uint8_t(std::find(std::begin(CODES), std::end(CODES), code) - std::begin(CODES));
}

std::string own_table() { return std::string("i18n/") + CODES[texts().language] + ".csv"; }

Text text_in(const Row& row, size_t language) {
    const char *at = row.texts.data(), *end = at + row.texts.size();
    for (uint8_t column : row.table->languages) {
        std::string field = take_field(at, end);
        if (column == language) return field;
    }
    return {};
}

Row* find(std::string_view key) {
    if (!texts().loaded) translations::load();
    auto row = texts().rows.find(key);
    return row == texts().rows.end() ? nullptr : &row->second;
}

const Text& shown(Row& row) {
    if (!row.ready) {
        row.shown = text_in(row, texts().language);
        if (row.shown.empty()) row.shown = text_in(row, ENGLISH);
        row.ready = true;
    }
    return row.shown;
}

// The first of two rows with the same key counts.
bool keep_table(std::string_view csv, std::shared_ptr<const void> content) {
    const char *at = csv.data(), *end = at + csv.size();
    const char* line = end_of_line(at, end);
    if (take_field(at, line) != "key") return false;

    Table& table = texts().tables.emplace_back();
    table.content = std::move(content);
    while (at != line) table.languages.push_back(language_of(take_field(at, line)));

    for (at = line; at != end; at = line) {
        ++at;
        line = end_of_line(at, end);
        const char* comma = next(',', at, line);
        if (comma == line) continue;
        std::string_view key(at, size_t(comma - at));
        texts().rows.try_emplace(key, Row{&table, {comma + 1, size_t(line - comma - 1)}, {}});
    }
    return true;
}

}


Text tr(std::string_view key) {
    Row* row = find(key);
    return row && !shown(*row).empty() ? shown(*row) : Text(key);
}


Text tr_or(std::string_view key, const Text& otherwise) {
    Row* row = find(key);
    return row && !shown(*row).empty() ? shown(*row) : otherwise;
}


bool has_tr(std::string_view key) {
    Row* row = find(key);
    return row && !shown(*row).empty();
}


Text capitals(std::string_view text) {
    return text::upper(text, translations::locale());
}


namespace translations {

Signal<> locale_changed;


const List& locales() {
    static const List& codes = *new List([] {
        List all;
        for (const char* code : CODES) all.append(code);
        freeze(all);
        return all;
    }());
    return codes;
}


void load() {
    if (texts().loaded) return;
    texts().loaded = true;
    texts().rows.reserve(MANY);
    if (auto content = packaged::view(own_table())) {
        keep_table(*content, content);
        return;
    }
    for (const Text& file : packaged::list("i18n")) {
        if (!file.view().ends_with(".csv")) continue;
        auto content = packaged::view("i18n/" + file);
        if (!content || !keep_table(*content, content)) log_error("unreadable table of texts: " + file);
    }
}


void forget() {
    texts().rows.clear();
    texts().tables.clear();
    texts().loaded = false;
}


bool add_table(std::string_view csv) {
    auto content = std::make_shared<const std::string>(csv);
    return keep_table(*content, content);
}


Text locale() {
    return CODES[texts().language];
}


bool set_locale(std::string_view code) {
    size_t language = language_of(code.substr(0, code.find_first_of("_-")));
    if (language == LANGUAGES) return false;
    if (language == texts().language) return true;

    texts().language = language;
    if (packaged::exists(own_table())) forget();
    for (auto& [key, row] : texts().rows) row.ready = false;
    locale_changed();
    return true;
}


Record row(std::string_view key) {
    Record all;
    if (Row* found = find(key))
        for (size_t language = 0; language < LANGUAGES; ++language) all.set(CODES[language], text_in(*found, language));
    return all;
}

}
