#include "rules/bots/BotData.h"

#include "base/catalogue.h"
#include "base/files.h"
#include "rules/bots/BotVoice.h"
#include "rules/bots/PhrasePacker.h"
#include "rules/bots/Wording.h"

namespace {

Catalogue forms_file("data/bots/res_forms.json"), names_file("data/bots/names.json"), clan_file("data/bots/bm.json"),
    lines_file("data/bots/fixed.json");

std::string source(const char* name) { return fmt("data/bots/talk/%s.json", name).c_str(); }

// Sources that don't ship with this build are not compared.
bool is_fresh(const std::string_view& block) {
    PhraseIndex::Head head;
    if (block.size() < sizeof head) return false;
    std::copy_n(block.data(), sizeof head, reinterpret_cast<char*>(&head));
    for (size_t i = 0; i < PhraseIndex::SOURCES.size(); ++i) {
        const int64_t size = packaged::size(source(PhraseIndex::SOURCES[i]));
        if (size >= 0 && size != head.sizes[i]) return false;
    }
    return true;
}

PhraseIndex held(std::string block) {
    struct Held { std::string block; std::string_view view; };
    auto kept = std::make_shared<Held>(Held{std::move(block), {}});
    kept->view = kept->block;
    PhraseIndex index;
    index.open({kept, &kept->view});
    return index;
}

PhraseIndex load() {
    PhraseIndex index;
    const auto block = packaged::view(PhrasePacker::FILE);
    if (block && is_fresh(*block) && index.open(block)) return index;
    return held(PhrasePacker::pack([](const char* name) { return packaged::read(source(name)).value_or(""); }).block);
}

std::optional<PhraseIndex> replaced;

}


const PhraseIndex& BotData::index() {
    static const PhraseIndex loaded = load();
    return replaced ? *replaced : loaded;
}

void BotData::use_index(std::string block) {
    static const OnFreshStart hook([] { replaced.reset(); });
    replaced = held(std::move(block));
}

Text BotData::res_name(const Text& id, Language language, const char* form) {
    const Record names = forms_file().record("res").record(id).record(word_of(language));
    return names.text(form, names.text("nom", id));
}

Text BotData::game_name(const char* kind, const Text& id, Language language, bool accusative) {
    const Record names = names_file().record(kind).record(id);
    if (language == Language::English) return names.text("en");
    return accusative ? names.text("ru_acc", names.text("ru")) : names.text("ru");
}

List BotData::game_ids(const char* kind) {
    List ids;
    for (auto [id, names] : names_file().record(kind)) ids.append(id);
    return ids;
}

bool BotData::names_thing(std::string_view normed) {
    constexpr int64_t LEAST = 4;                       // letters; shorter words have no forms
    const std::string said = " " + std::string(normed) + " ";
    auto is_said = [&](std::string_view word) {
        const auto length = int64_t(text::length(word));
        const Text stem = length > LEAST ? text::cut(word, 0, length - 1) : Text(word);
        return said.find(fmt(length < LEAST ? " %s " : " %s", stem).view()) != said.npos;
    };
    for (auto [kind, things] : names_file())
        for (auto [id, names] : things.record())
            for (const char* language : {"ru", "en"}) {
                bool all = true;
                Wording::words(Wording::norm(names.record().text(language)), [&](std::string_view word) { all = all && is_said(word); });
                if (all) return true;
            }
    return false;
}

Text BotData::clan_name() { return clan_file().text("name"); }
List BotData::clan_days() { return clan_file().list("days"); }

Text fixed_line(const char* name, Language language, int64_t seed) {
    const List lines = lines_file().record(word_of(language)).list(name);
    return lines.empty() ? Text() : lines.at(seed == 0 ? 0 : BotVoice::roll(seed, name) % int64_t(lines.size())).text();
}
