#include "base/translate.h"

#include "base/files.h"
#include "base/log.h"

#include <algorithm>
#include <memory>
#include <unordered_map>

namespace {

constexpr const char* CODES[] = {"ru", "en", "zh", "es", "pt", "de", "fr", "ja", "ko", "tr"};
constexpr size_t LANGUAGES = std::size(CODES), ENGLISH = 1;

// One line of a table. Its texts stay in the file's content until they are asked for.
struct Row {
    const char* texts;                // behind the key
    const char* end;
    const uint8_t* columns;           // language of each column
    size_t count;
    Text shown;                       // in the current language
    bool ready = false;
};

struct Texts {
    std::vector<std::unique_ptr<std::string>> files;
    std::vector<std::unique_ptr<std::vector<uint8_t>>> headers;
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

// A line ends at the first break outside quotes.
const char* end_of_line(const char* at, const char* end) {
    for (bool quoted = false; at != end && (quoted || *at != '\n'); ++at) quoted ^= *at == '"';
    return at;
}

uint8_t language_of(std::string_view code) {
    return uint8_t(std::find(std::begin(CODES), std::end(CODES), code) - std::begin(CODES));
}

Text text_in(const Row& row, size_t language) {
    const char* at = row.texts;
    for (size_t column = 0; column < row.count && at != row.end; ++column) {
        std::string field = take_field(at, row.end);
        if (row.columns[column] == language) return field;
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
    for (const Text& file : packaged::list("i18n")) {
        if (!file.view().ends_with(".csv")) continue;
        auto content = packaged::read("i18n/" + file);
        if (!content || !add_table(*content)) log_error("unreadable table of texts: " + file);
    }
}


void forget() {
    texts().rows.clear();
    texts().headers.clear();
    texts().files.clear();
    texts().loaded = false;
}


bool add_table(std::string_view csv) {
    auto& content = *texts().files.emplace_back(std::make_unique<std::string>(csv));
    const char *at = content.data(), *end = at + content.size();

    const char* line = end_of_line(at, end);
    if (take_field(at, line) != "key") return false;
    auto& header = *texts().headers.emplace_back(std::make_unique<std::vector<uint8_t>>());
    while (at != line) header.push_back(language_of(take_field(at, line)));

    for (at = line; at != end; at = line) {
        ++at;
        line = end_of_line(at, end);
        const char* comma = std::find(at, line, ',');
        if (comma == line) continue;
        std::string_view key(at, size_t(comma - at));
        texts().rows.try_emplace(key, Row{comma + 1, line, header.data(), header.size(), {}});
    }
    return true;
}


Text locale() {
    return CODES[texts().language];
}


bool set_locale(std::string_view code) {
    size_t language = language_of(code.substr(0, code.find_first_of("_-")));
    if (language == LANGUAGES) return false;
    if (language == texts().language) return true;

    texts().language = language;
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
