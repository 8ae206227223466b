#include "rules/bots/PhraseIndex.h"

#include "base/random.h"

#include <cstring>

bool Hours::fit(int64_t hour, int64_t weekday) const {
    if (weekend && weekday != 0 && weekday != 6 && !(weekday == 5 && hour >= 15)) return false;
    return (hours >> hour & 1) && (days >> weekday & 1);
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
