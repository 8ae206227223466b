// What phrases name, in the right case and as people type it.
#include "base/numbers.h"
#include "rules/bots/BotTrade.h"
#include "rules/bots/BotVoice.h"
#include "rules/bots/Wording.h"

namespace {

// Russian words after which a noun changes.
const Names TAKE_ACCUSATIVE = {
    "бери", "возьми", "дарю", "держи", "продам", "куплю", "отдам", "отдаю", "нужна", "нужен", "нужно", "нужны", "дам", "ищу", "скину",
    "скинь", "лови", "подкину", "накинь", "верни", "хочу", "продаю", "покупаю", "меняю", "обменяю", "дай", "дайте", "купить", "продать",
    "отдать", "вижу", "потратил", "потратила", "собираю", "копить", "копи", "жду", "за", "на", "про", "под", "добыл", "добыла", "нашел",
    "нашла", "сдам", "возьму", "принесу"};
const Names TAKE_GENITIVE = {"без", "мало", "много", "нет", "немного", "хватает", "побольше", "от", "из", "до", "осталось", "маловато",
                             "хватит", "кончилось", "кончились", "нехватка", "дефицит", "запас", "запасы"};

// "1500", "2,5к" and the like.
bool is_amount(std::string_view word) {
    for (std::string_view unit : {"к", "k", "тыс"})
        if (word.ends_with(unit)) word.remove_suffix(unit.size());
    return !word.empty() && word.find_first_not_of("0123456789,.") == word.npos;
}

class Filling {
public:
    Filling(const SlotValues& values, Language language, int64_t seed) : values_(values), language_(language), seed_(seed) {}

    Text fill(std::string_view phrase) {
        while (!phrase.empty()) {
            const size_t open = phrase.find('{'), end = phrase.find('}', open);
            filled_ += phrase.substr(0, open);
            if (open == phrase.npos || end == phrase.npos) break;
            const std::string_view name = phrase.substr(open + 1, end - open - 1);
            phrase.remove_prefix(end + 1);
            filled_ += text::replace(text::replace(value(name, phrase), "{", ""), "}", "");
        }
        return filled_;
    }

private:
    Text value(std::string_view name, std::string_view after) const {
        if (name == "res") return BotData::res_name(values_.res, language_, res_case());
        if (name == "amount") return BotVoice::amount_text(values_.amount, language_, seed_);
        if (name == "price")
            return BotVoice::amount_text(values_.price.amount, language_, seed_ + 7) + " "
                + BotData::res_name(values_.price.res, language_, "gen");
        if (name == "building") return thing("building", values_.building);
        if (name == "ship") return thing("ship", values_.ship);
        if (name == "tech") return thing("tech", values_.tech);
        if (name == "nick") return values_.nick;
        if (name == "planet") return values_.planet;
        if (name == "system") return values_.system;
        if (name == "clan") return values_.clan;
        return name == "n" ? text::number(double(number(after))) : Text();
    }

    std::string_view word_before() const {
        const std::string_view before = std::string_view(filled_).substr(0, filled_.find_last_not_of(' ') + 1);
        return before.substr(before.find_last_of(' ') + 1);
    }

    const char* res_case() const {
        const std::string_view word = word_before();
        const std::string plain = Wording::norm(word);
        if (is_amount(word) || TAKE_GENITIVE.contains(plain)) return "gen";
        return TAKE_ACCUSATIVE.contains(plain) ? "acc" : "nom";
    }

    Text thing(const char* kind, const Text& id) const {
        const Text name = BotData::game_name(kind, id, language_, TAKE_ACCUSATIVE.contains(Wording::norm(word_before())));
        return name.empty() ? id : name;
    }

    // Phrases about the rules of trade mean the numbers of those rules.
    int64_t number(std::string_view after) const {
        constexpr int64_t NEARBY = 14, AHEAD = 40;
        const Text before = text::lower(text::cut(filled_, -NEARBY)), ahead = text::lower(text::cut(after, 0, AHEAD));
        if (Wording::has_any(before, {"комисс", "fee", "commission"})) return nearest_whole(BotTrade::fee() * 100);
        const bool share = text::starts(ahead, "%")
            && (Wording::has_any(ahead, {"от предела", "of the cap", "of cap", "of your"}) || text::has(before, "больше"));
        if (share) return nearest_whole(BotTrade::volume_share() * 100);
        if (Wording::has_any(ahead, {" сделок", " сделк", " deals", " trades"})) return BotTrade::deals_per_day();
        return values_.n;
    }

    const SlotValues& values_;
    Language language_;
    int64_t seed_;
    std::string filled_;
};

}


Some<Slot> SlotValues::known() const {
    Some<Slot> known;
    const std::pair<Slot, bool> all[] = {
        {Slot::Nick, !nick.empty()}, {Slot::Res, !res.empty()}, {Slot::Amount, amount > 0}, {Slot::Price, price.amount > 0},
        {Slot::Building, !building.empty()}, {Slot::Ship, !ship.empty()}, {Slot::Planet, !planet.empty()},
        {Slot::System, !system.empty()}, {Slot::Clan, !clan.empty()}, {Slot::Tech, !tech.empty()}, {Slot::N, n > 0}};
    for (const auto& [slot, is_known] : all)
        if (is_known) known.add(slot);
    return known;
}

void SlotValues::tell(const Terms& terms, bool sells) {
    const Goods& cargo = sells ? terms.get : terms.give;
    res = cargo.res;
    amount = cargo.amount;
    price = sells ? terms.give : terms.get;
}

Text BotVoice::fill(std::string_view phrase, const SlotValues& values, Language language, int64_t seed) {
    return Filling(values, language, seed).fill(phrase);
}

Text BotVoice::amount_text(int64_t amount, Language language, int64_t seed) {
    constexpr double SHORT_CHANCE = 0.45;
    const bool russian = language == Language::Russian;
    if (amount < 1000 || amount % 100 != 0 || chance(seed, "k") >= SHORT_CHANCE) return fmt("%d", amount);
    if (amount % 1000 == 0) return fmt(russian ? "%dк" : "%dk", amount / 1000);
    return fmt(russian ? "%d,%dк" : "%d.%dk", amount / 1000, amount / 100 % 10);
}
