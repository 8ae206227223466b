#include "rules/bots/BotData.h"

#include "base/catalogue.h"
#include "base/files.h"
#include "rules/bots/BotVoice.h"
#include "rules/bots/Wording.h"

namespace {

Catalogue forms_file("data/bots/res_forms.json"), names_file("data/bots/names.json"), clan_file("data/bots/bm.json"),
    lines_file("data/bots/fixed.json");

PhraseIndex opened(std::shared_ptr<const std::string_view> block) {
    PhraseIndex index;
    index.open(std::move(block));
    return index;
}

std::optional<PhraseIndex> replaced;

}


const PhraseIndex& BotData::index() {
    static const PhraseIndex loaded = opened(packaged::view(PhraseIndex::FILE));
    return replaced ? *replaced : loaded;
}

void BotData::use_index(std::string block) {
    static const OnFreshStart hook([] { replaced.reset(); });
    struct Held { std::string block; std::string_view view; };
    auto kept = std::make_shared<Held>(Held{std::move(block), {}});
    kept->view = kept->block;
    replaced = opened({kept, &kept->view});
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
