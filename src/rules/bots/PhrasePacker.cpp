#include "rules/bots/PhrasePacker.h"

#include "base/numbers.h"
#include "base/random.h"
#include "rules/bots/PhraseIndex.h"
#include "rules/bots/Wording.h"

#include <bit>
#include <cstring>
#include <map>
#include <set>

using Wording::norm;

namespace {

constexpr uint32_t FORM = 50, SLANG = 40, MARKER = 30, HEAVIEST = 100000;   // how much a word of each kind weighs
constexpr int64_t HIGHEST_STAGE = 7, HEAVIEST_TENTHS = 31;
constexpr auto LANGUAGES = WORDS<Language>;

// Latin words that players of both languages use.
constexpr const char* NEUTRAL[] = {"wtb", "wts", "wtt", "pls", "plz", "gg", "wp", "ok", "okay", "lol", "afk", "brb", "clan", "build",
                                   "scan", "bot", "ai", "xd", "xdd", "lmao", "rofl", "omg", "gz"};

template <class Item> using Drafted = std::vector<Item>;

class Packer : PhraseTables<Drafted> {
public:
    explicit Packer(const std::function<std::string(const char*)>& read) {
        for (size_t i = 0; i < PhraseIndex::SOURCES.size(); ++i) {
            const std::string file = read(PhraseIndex::SOURCES[i]);
            head_.sizes[i] = int32_t(file.size());
            files_[i] = read_json(file);
        }
        add_intents(file("intents").record());
        add_resources(file("intents").record());
        add_language(file("lang").record());
        add_slang(file("slang").list());
        for (size_t i = 0; i < PhraseIndex::SOURCES.size(); ++i)
            if (text::starts(PhraseIndex::SOURCES[i], "phrases_")) read_phrases(files_[i].list(), i);
        add_columns();
        add_facts(file("kb").list());
        add_entries();
    }

    PhrasePacker::Packed packed() {
        std::string block(sizeof head_, 0);
        Run* table = head_.tables;
        auto put = [&](const auto& rows) {
            block.resize((block.size() + 7) / 8 * 8);
            *table++ = {uint32_t(block.size()), uint32_t(rows.size())};
            block.append(reinterpret_cast<const char*>(rows.data()), rows.size() * sizeof rows[0]);
        };
        std::apply([&](const auto&... rows) {
            static_assert(sizeof...(rows) == std::size(PhraseIndex::Head().tables));
            (put(rows), ...);
        }, all());
        std::memcpy(block.data(), &head_, sizeof head_);
        return {std::move(block), std::move(faults_)};
    }

private:
    Value file(std::string_view name) const {
        for (size_t i = 0; i < PhraseIndex::SOURCES.size(); ++i)
            if (name == PhraseIndex::SOURCES[i]) return files_[i];
        return {};
    }

    void fault(const char* what, const Text& which) { faults_.push_back(fmt("%s: %s", what, which)); }

    // Equal texts are kept once.
    Run put(std::string_view text) {
        auto [known, is_new] = known_.try_emplace(std::string(text));
        if (is_new) {
            known->second = {uint32_t(letters.size()), uint32_t(text.size())};
            letters.insert(letters.end(), text.begin(), text.end());
        }
        return known->second;
    }

    Run put(const Strings& several) {
        const Run run = {uint32_t(texts.size()), uint32_t(several.size())};
        for (const std::string& text : several) texts.push_back(put(std::string_view(text)));
        return run;
    }

    void enter(Lookup lookup, std::string_view word, Run found = {0, 1}) {
        if (!word.empty()) words_[{lookup, std::string(word)}] = found;
    }
    void enter_new(Lookup lookup, std::string_view word, Run found) {
        if (!word.empty()) words_.try_emplace({lookup, std::string(word)}, found);
    }
    void number(Lookup lookup, std::string_view word, size_t which) {
        auto& known = numbers_[{lookup, std::string(word)}];
        if (known.empty() || known.back() != which) known.push_back(uint32_t(which));
    }
    void know(std::string_view word, uint32_t weight) {
        if (text::length(word) < 2 || text::has(word, "*")) return;
        uint32_t& known = words_[{Lookup::Weight, std::string(word)}].count;
        known = std::min(known + weight, HEAVIEST);
    }

    static Strings normed(const List& rows, bool keep_star = false) {
        Strings all;
        for (Text row : rows)
            if (std::string plain = norm(row, keep_star); !plain.empty()) all.push_back(plain);
        return all;
    }
    static std::string_view start_of(std::string_view word) {
        std::string_view rest = word;
        for (int i = 0; i < 3 && !rest.empty(); ++i) text::next(rest);
        return word.substr(0, word.size() - rest.size());
    }

    void add_intents(const Record& file) {
        List rows = file.list("intents").shallow_copy();
        rows.sort([](const Record& a, const Record& b) { return a.whole("prio") < b.whole("prio"); });
        for (Record row : rows) {
            Intent intent;
            intent.code = put(row.text("code").view());
            intent.group = put(row.text("group").view());
            intent.prio = int32_t(row.whole("prio"));
            for (int language = 0; language < 2; ++language) {
                intent.keys[language] = put(keys_of(row.list(fmt("keys_%s", LANGUAGES[language]))));
                intent.against[language] = put(normed(row.list(fmt("neg_%s", LANGUAGES[language]))));
            }
            for (Text slot : row.list("extract"))
                for (size_t i = 0; i < WORDS<Slot>.size(); ++i)
                    if (slot == WORDS<Slot>[i]) intent.expects.add(Slot(i));
            intents.push_back(intent);
        }
    }

    Strings keys_of(const List& rows) {
        Strings keys;
        std::set<std::string> seen = {"*"};
        for (std::string& key : normed(rows, true)) {
            if (!seen.insert(key).second) continue;
            Wording::words(key, [&](std::string_view word) {
                if (word == "*") return;
                const bool open = word.ends_with('*');
                if (open) number(Lookup::KeyStart, start_of(word.substr(0, word.size() - 1)), intents.size());
                else number(Lookup::KeyWord, word, intents.size());
                if (!open) know(word, KEY_WORD);
            });
            keys.push_back(std::move(key));
        }
        return keys;
    }

    void add_resources(const Record& file) {
        for (Record row : file.list("resources")) {
            const Run number = {uint32_t(resources.size()), 1};
            resources.push_back(put(row.text("id").view()));
            const Strings weak = normed(row.list("weak_forms"));
            for (const char* language : LANGUAGES)
                for (const std::string& form : normed(row.list(fmt("forms_%s", language)))) {
                    const bool is_weak = std::find(weak.begin(), weak.end(), form) != weak.end();
                    enter(is_weak ? Lookup::WeakResource : Lookup::Resource, form, number);
                    enter(Lookup::PlainLatin, form);
                    Wording::words(form, [&](std::string_view word) { know(word, FORM); });
                }
            for (const std::string& form : normed(row.list("short_after_number"))) enter(Lookup::ShortResource, form, number);
            for (const char* language : LANGUAGES) enter_new(Lookup::Resource, norm(row.text(fmt("name_%s", language))), number);
        }
        for (const char* language : {"en", "ru"})          // Russian numerals count first
            for (auto [word, value] : file.record(fmt("number_words_%s", language)))
                enter(Lookup::Numeral, norm(word), {uint32_t(value.whole()), 1});
    }

    void add_language(const Record& file) {
        auto add_markers = [&](const char* name, Lookup lookup) {
            for (auto [group, words] : file.record(name).record("groups"))
                for (const std::string& word : normed(words.list())) {
                    enter(lookup, word);
                    know(word, MARKER);
                }
        };
        add_markers("ru_markers", Lookup::RussianWord);
        add_markers("en_markers", Lookup::EnglishWord);
        for (Text word : file.list("translit_markers")) enter(Lookup::TypedRussian, word);
        for (Text word : file.list("ambiguous")) {
            enter(Lookup::InBoth, word);
            enter(Lookup::PlainLatin, word);
        }
        for (Text word : file.list("ru_abbr_in_english")) enter(Lookup::PlainLatin, word);
        for (const char* word : NEUTRAL) enter(Lookup::PlainLatin, word);
        for (Record pair : file.list("translit_reverse")) sounds.push_back({put(pair.text("lat").view()), put(pair.text("ru").view())});
        std::stable_sort(sounds.begin(), sounds.end(),
                         [](const TypedSound& a, const TypedSound& b) { return a.latin.count > b.latin.count; });
        for (auto [key, letter] : file.record("layout").record("en_to_ru")) enter(Lookup::RussianKey, key, put(letter.view()));
    }

    void add_slang(const List& rows) {
        for (Record row : rows) {
            const std::string word = norm(row.text("word"));
            if (word.empty()) continue;
            Explanation explanation;
            if (!row.list("tags").has("rude"))
                for (int language = 0; language < 2; ++language) explanation.texts[language] = put(explained(row, LANGUAGES[language]));
            const Run number = {uint32_t(slang.size()), 1};
            slang.push_back(explanation);
            enter(Lookup::SlangWord, word, number);
            know(word, SLANG);
            for (const std::string& form : normed(row.list("forms"))) enter_new(Lookup::SlangWord, form, number);
        }
    }

    static Strings explained(const Record& row, const char* language) {
        Strings texts;
        for (Text text : row.list(fmt("explain_%s", language))) texts.emplace_back(text.view());
        const Text meaning = row.text(fmt("meaning_%s", language));
        if (texts.empty() && !meaning.empty()) texts.emplace_back(fmt("%s - %s", row.text("word"), meaning).view());
        return texts;
    }

    void read_phrases(const List& rows, size_t source) {
        const bool of_mind = text::ends(PhraseIndex::SOURCES[source], "_mind");
        for (Record row : rows) {
            const Text language = row.text("lang"), text = row.text("text");
            if (language != "ru" && language != "en") continue;
            Phrase phrase;
            const Text plain = text::lower(text);
            phrase.text = put(text.view());
            phrase.plain = put(plain.view());
            phrase.hash = uint32_t(hash_text(text));
            phrase.hours = Hours::of(plain);
            phrase.side = Side::of(plain);
            phrase.length = uint16_t(text::length(text));
            phrase.arch = arch_named(row.text("arch", "any"));
            if (phrase.arch == Arch::Any && row.text("arch", "any") != "any") fault("no such temper", row.text("arch"));
            phrase.tone = named(row.text("tone"), Tone::Neutral);
            phrase.context = row.text("ctx") == "reply" ? Phrase::Reply : row.text("ctx") == "memory" ? Phrase::Memory : Phrase::Always;
            phrase.stage = uint8_t(clamp<int64_t>(row.whole("stage"), 0, HIGHEST_STAGE));
            phrase.tenths = uint8_t(clamp<int64_t>(nearest_whole(row.real("w", 1) * 10), 0, HEAVIEST_TENTHS));
            phrase.of_mind = of_mind || row.flag("mind");
            phrase.safe = row.text("group") == "safety";
            phrase.asks = text::has(text, "?");
            for (size_t i = 0; i < WORDS<Slot>.size(); ++i)
                if (text::has(text, fmt("{%s}", WORDS<Slot>[i]))) phrase.slots.add(Slot(i));
            columns_[std::string((row.text("intent") + "|" + language).view())].push_back(phrase);
            if (!of_mind) Wording::words(norm(text), [this](std::string_view word) { know(word, 1); });
        }
    }

    void add_columns() {
        for (const auto& [name, column] : columns_) {
            enter(Lookup::Column, name, {uint32_t(phrases.size()), uint32_t(column.size())});
            phrases.insert(phrases.end(), column.begin(), column.end());
        }
    }

    void add_facts(const List& rows) {
        for (Record row : rows) {
            if (row.text("status") != "verified") continue;
            Fact fact;
            for (int language = 0; language < 2; ++language) {
                const Strings keys = normed(row.list(fmt("keys_%s", LANGUAGES[language])));
                for (const std::string& key : keys) {
                    const std::string start(start_of(key.substr(0, key.find(' '))));
                    number(Lookup::FactStart, LANGUAGES[language] + (":" + start), facts.size());
                }
                fact.keys[language] = put(keys);
                Strings answers;
                for (Text answer : row.list(fmt("a_%s", LANGUAGES[language])))
                    if (!text::trim(answer).empty()) answers.emplace_back(answer.view());
                fact.answers[language] = put(answers);
            }
            facts.push_back(fact);
        }
    }

    void add_entries() {
        for (const auto& [key, known] : numbers_) {
            words_[key] = {uint32_t(numbers.size()), uint32_t(known.size())};
            numbers.insert(numbers.end(), known.begin(), known.end());
        }
        entries.resize(std::bit_ceil(words_.size() * 4 / 3 + 1));
        for (const auto& [key, found] : words_) {
            uint32_t at = PhraseIndex::place(key.first, key.second);
            while (entries[at & (entries.size() - 1)].found.count > 0) ++at;
            entries[at & (entries.size() - 1)] = {put(key.second), key.first, found};
        }
    }

    using Word = std::pair<Lookup, std::string>;

    PhraseIndex::Head head_;
    Value files_[PhraseIndex::SOURCES.size()];
    std::vector<Text> faults_;
    std::map<std::string, Run> known_;
    std::map<Word, Run> words_;
    std::map<Word, std::vector<uint32_t>> numbers_;
    std::map<std::string, std::vector<Phrase>> columns_;
};

}


PhrasePacker::Packed PhrasePacker::pack(const std::function<std::string(const char*)>& read) { return Packer(read).packed(); }
