// The goods, amounts and prices that a message names, and the word that it asks about.
#include "rules/bots/BotBrain.h"
#include "rules/bots/BotData.h"
#include "rules/bots/Reading.h"
#include "rules/bots/Wording.h"

namespace {

const Names TIMES = {"час", "часа", "часов", "hour", "hours", "hr", "h", "мин", "минут", "минуты", "минуту", "min", "mins", "minutes",
                     "minute"};
const Names PRICED = {"T_SELL_RESOURCE", "T_BUY_RESOURCE", "T_OFFER", "T_COUNTER", "T_ULTIMATUM"};
const Names EXPLAINED = {"S_WHAT_WORD", "S_ABBREV", "S_SLANG_LIST"};
const Names NOT_EXPLAINED = {"что", "такое", "значит", "означает", "this", "that", "the", "a", "an", "does", "mean", "means", "is",
                             "what", "whats", "word", "слово", "за", "это", "такой", "there", "ли", "by", "meaning", "of", "kto", "же",
                             "вообще", "такая", "такие"};

int64_t value_of(const std::string& word) {
    const int64_t digits = Reading::number_in(word);
    if (digits >= 0) return digits;
    const Run numeral = BotData::index().find(Lookup::Numeral, word);
    return numeral.count ? int64_t(numeral.from) : -1;
}

// A number or a resource, and the words it covers.
struct Mention {
    size_t from, end;
    int64_t number = -1;
    Text res = {};
};

class Mentions {
public:
    explicit Mentions(const Strings& words) : words_(words) {
        for (size_t i = 0; i < words.size();) {
            if (is_time(i)) {
                ++i;
                continue;
            }
            const int64_t value = value_of(words[i]);
            if (value >= 0 && (Reading::number_in(words[i]) >= 0 || i + 1 < words.size())) found_.push_back({i, i + 1, value});
            else if (const Mention resource = resource_at(i); !resource.res.empty()) found_.push_back(resource);
            i = found_.empty() ? i + 1 : std::max(i + 1, found_.back().end);
        }
    }

    struct Item {
        Text res;
        std::optional<int64_t> number;
    };
    std::vector<Item> items() const {
        std::vector<Item> items;
        for (size_t i = 0; i < found_.size(); ++i) {
            const Mention& one = found_[i];
            const bool follows = i + 1 < found_.size() && found_[i + 1].from <= one.end + 1;
            if (one.number >= 0) {
                const bool pair = follows && found_[i + 1].number < 0;
                items.push_back({pair ? found_[i + 1].res : Text(), one.number});
                i += pair;
                continue;
            }
            // "metal, 100 water": the number belongs to what comes after it.
            const bool taken = i + 2 < found_.size() && found_[i + 2].number < 0 && found_[i + 2].from == found_[i + 1].end;
            const bool pair = follows && found_[i + 1].number >= 0 && !taken;
            items.push_back({one.res, pair ? std::optional(found_[i + 1].number) : std::nullopt});
            i += pair;
        }
        return items;
    }

private:
    bool is_time(size_t i) const {
        return Reading::number_in(words_[i]) >= 0 && i + 1 < words_.size() && TIMES.contains(words_[i + 1]);
    }

    Mention resource_at(size_t i) const {
        const PhraseIndex& index = BotData::index();
        const bool after = i > 0 && value_of(words_[i - 1]) >= 0;      // a number
        const bool near = after || (i + 1 < words_.size() && value_of(words_[i + 1]) >= 0);
        Run found = i + 1 < words_.size() ? index.find(Lookup::Resource, words_[i] + " " + words_[i + 1]) : Run();
        const size_t end = i + (found.count ? 2 : 1);
        if (!found.count) found = index.find(Lookup::Resource, words_[i]);
        if (!found.count && near) found = index.find(Lookup::WeakResource, words_[i]);
        if (!found.count && after) found = index.find(Lookup::ShortResource, words_[i]);
        if (!found.count) found = index.find(Lookup::Resource, Reading::resource_meant(words_[i], near));
        return {i, end, -1, found.count ? Text(index.view(index.resources[found.from])) : Text()};
    }

    const Strings& words_;
    std::vector<Mention> found_;
};

std::string word_to_explain(const Strings& words) {
    auto worth = [&](size_t i) { return i < words.size() && !NOT_EXPLAINED.contains(words[i]); };
    for (size_t i = 0; i + 1 < words.size(); ++i) {
        const std::string& word = words[i];
        const bool leads = Names{"значит", "означает", "такое", "такая", "такой"}.contains(word)
            || (word == "of" && i > 0 && words[i - 1] == "meaning")
            || (word == "does" && i + 2 < words.size() && words[i + 2].starts_with("mean"));
        if (leads && worth(i + 1)) return words[i + 1];
    }
    for (size_t i = words.size(); i-- > 0;)
        if (worth(i) && Reading::number_in(words[i]) < 0) return words[i];
    return {};
}

}


Extract BotBrain::extract(const Strings& words, std::string_view intent) {
    Extract named;
    const auto items = Mentions(words).items();
    if (!items.empty()) {
        named.res = items[0].res;
        named.amount = items[0].number;
    }
    if (items.size() > 1) {
        if (!items[1].res.empty() || PRICED.contains(intent)) named.price = items[1].number;
        if (items[1].res != named.res) named.res2 = items[1].res;
    }
    if (EXPLAINED.contains(intent)) named.word = word_to_explain(words);
    return named;
}
