#include "rules/bots/PhraseIndex.h"

#include "base/random.h"
#include "rules/bots/Wording.h"

#include <cstring>

using Wording::has_any;

namespace {

constexpr uint32_t hours_from(int from, int to) {
    uint32_t hours = 0;
    for (int hour = from; hour < to; ++hour) hours |= 1u << (hour % 24);
    return hours;
}

struct PartOfDay { uint32_t hours; std::initializer_list<const char*> words; };
const PartOfDay PARTS[] = {
    {hours_from(5, 12), {"утр", "завтрак", "рассвет", "morning", "breakfast", "sunrise", "dawn"}},
    {hours_from(16, 24), {"вечер", "evening", "sunset", "ужин", "dinner", "supper"}},
    {hours_from(11, 16), {"обед", "lunch"}},
    {hours_from(21, 30), {"ночь", "ночи", "ночью", "ночн", "полноч", "спать", "спит", "сплю", "засып", "бессонн", "постел", "night",
                          "midnight", "asleep", "sleep", "insomnia", "bedtime", "going to bed", "tonight"}}};

constexpr const char* DAYS[7][2] = {{"воскресень", "sunday"}, {"понедельник", "monday"}, {"вторник", "tuesday"},
                                    {"сред", "wednesday"}, {"четверг", "thursday"}, {"пятниц", "friday"}, {"суббот", "saturday"}};
constexpr uint8_t WORKDAYS = 0b0111110;

const std::initializer_list<const char*> OVER = {
    "ушло", "ушёл", "ушла", "ушли", "продал", "продан", "распродан", "раскупил", "уже взяли", "уже забрал", "уже отдал", "разобрали",
    "забрали", "купил", "купили", "отдали", "кончилось", "закончилось", "sold", "gone", "already taken", "got taken", "was taken",
    "ran out", "yesterday", "вчера", "bought"};
const std::initializer_list<const char*> SELLS = {
    "wts", "продаю", "продам", "отдам", "отдаю", "sell", "есть лишн", "лишнее", "лишний", "сбагр", "отдаём", "на продажу", "spare",
    "surplus", "скину", "скидк", "скидок", "уступлю", "уступаю", "уступка", "снижу", "в наличии", "девать некуда", "горами", "акция",
    "лишн", "не отдам", "не опущусь", "ниже не", "discount", "in stock", "ill drop", "i'll drop", "drop it", "drop to",
    "can't go below", "cant go below", "lowest i'll go", "lowest ill go", "for sale"};
const std::initializer_list<const char*> BUYS = {
    "wtb", "куплю", "покупаю", "нужн", "ищу", "беру", "платёж", "платеж", "приму", "need", "buy", "looking for", "берём", "возьму",
    "дороговато", "дорого", "многовато", "слишком много", "подешевле", "давай дешевле", "ниже?", "меньше можно", "потолок",
    "больше не дам", "дороже рынка", "накину", "добавлю", "доплач", "плачу", "заплачу", "поднимусь", "дам {price}", "pricey",
    "too much", "too high", "expensive", "cheaper", "lower?", "how about", "ill add", "i'll add", "add a bit", "go up to", "from me",
    "my ceiling", "ill pay", "i'll pay", "paying"};

}


Hours Hours::of(std::string_view text) {
    Hours when;
    for (const PartOfDay& part : PARTS)
        if (has_any(text, part.words)) when.hours &= part.hours;
    for (int day = 0; day < 7; ++day)
        if (has_any(text, {DAYS[day][0], DAYS[day][1]})) when.days &= uint8_t(1 << day);
    when.weekend = has_any(text, {"выходн", "weekend"});
    if (has_any(text, {"будн", "weekday", "workday"})) when.days &= WORKDAYS;
    return when;
}

bool Hours::fit(int64_t hour, int64_t weekday) const {
    if (weekend && weekday != 0 && weekday != 6 && !(weekday == 5 && hour >= 15)) return false;
    return (hours >> hour & 1) && (days >> weekday & 1);
}


Side Side::of(std::string_view text) {
    const Text plain = text::replace(text, "’", "'");
    return {has_any(plain, OVER), has_any(plain, BUYS), has_any(plain, SELLS)};
}

bool Side::fits(std::optional<bool> seller) const { return !over && !(seller && (*seller ? buys : sells)); }


bool PhraseIndex::open(std::shared_ptr<const std::string_view> block) {
    Head head;
    if (!block || block->size() < sizeof head) return false;
    std::memcpy(&head, block->data(), sizeof head);
    if (std::memcmp(head.name, Head().name, sizeof head.name) || head.version != VERSION) return false;

    bool whole = true;
    const Run* table = head.tables;
    auto take = [&]<class Item>(std::span<const Item>& rows) {
        const Run place = *table++;
        whole = whole && uint64_t(place.from) + uint64_t(place.count) * sizeof(Item) <= block->size();
        if (whole) rows = {reinterpret_cast<const Item*>(block->data() + place.from), place.count};
    };
    std::apply([&](auto&... rows) { (take(rows), ...); }, all());
    if (whole) block_ = std::move(block);
    return whole;
}

Run PhraseIndex::find(Lookup lookup, std::string_view word) const {
    if (entries.empty()) return {};
    for (uint32_t at = place(lookup, word);; ++at) {
        const Entry& entry = entries[at & (entries.size() - 1)];
        if (entry.found.count == 0) return {};
        if (entry.lookup == lookup && view(entry.word) == word) return entry.found;
    }
}

uint32_t PhraseIndex::place(Lookup lookup, std::string_view word) { return fmix32(fnv1a32(word) + uint32_t(lookup)); }
