#include "rules/shop/GiftCodeLogic.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/sha256.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/shop/ShopLogic.h"

#include <algorithm>

namespace GiftCodeLogic {

namespace {

constexpr int64_t MOST_FAILURES = 5;                   // unless the catalogue says otherwise, as the next
constexpr double PAUSE = 60;
constexpr std::u32string_view BETWEEN_LETTERS = U"-_.\u2010\u2011\u2012\u2013\u2014\u2212";

Record section() { return Sim::state().ensure_record("gift"); }

double pause_seconds() { return catalogue()().real("pause_seconds", PAUSE); }

Record code_for(const Text& typed) {
    const Text digest = sha256(catalogue()().text("salt") + normalize(typed));
    for (Record code : catalogue()().list("codes"))
        if (code.text("hash") == digest) return code;
    return {};
}

// The named day is the last.
bool expired(const Record& code) {
    const Text until = code.text("until");
    return !until.empty() && wall::now() >= unix_time(until) + DAY;
}

double hours_saved(const Record& items) {
    double seconds = 0;
    for (auto [id, count] : items) {
        const ShopLogic::Effect effect = ShopLogic::effect_of(id);
        if (effect.use == ShopLogic::Use::Reduce) seconds += effect.seconds * count.real();
    }
    return seconds / HOUR;
}

Result only(Status status) { return {.status = status, .wait = pause_left()}; }

Result refuse(Record gift) {
    const int64_t left = catalogue()().whole("max_fails", MOST_FAILURES) - gift.whole("fails") - 1;
    gift.set("fails", left > 0 ? gift.whole("fails") + 1 : 0);
    if (left <= 0) gift.set("pause_until", wall::now() + pause_seconds());
    Result result = only(Status::Bad);
    result.left = std::max<int64_t>(left, 0);
    return result;
}

Result give(const Record& code) {
    const Reward gift = Reward::of(code.record("reward"));
    List used = section().ensure_list("used");
    if (!used.has(code.get("id"))) used.append(code.get("id"));
    gift.give();
    Sim::state_changed("shop");
    return {.status = Status::Ok, .items = gift.items, .hours = hours_saved(gift.items)};
}

}


Catalogue& catalogue() {
    static Catalogue file("data/gift_codes.json");
    return file;
}

Text normalize(const Text& typed) {
    const Text upper = text::upper(typed);
    std::string letters;
    for (std::string_view rest = upper; !rest.empty();)
        if (const char32_t letter = text::next(rest); !text::is_blank(letter) && BETWEEN_LETTERS.find(letter) == BETWEEN_LETTERS.npos)
            text::put(letters, letter);
    return letters;
}

// Whoever sets the clock back waits no longer for it.
double pause_left() { return clamp(Sim::state().record("gift").real("pause_until") - wall::now(), 0.0, pause_seconds()); }

Result activate(const Text& typed) {
    if (!Sim::started()) return only(Status::NoGame);
    if (normalize(typed).empty()) return only(Status::Empty);
    if (pause_left() > 0) return only(Status::Pause);

    Record gift = section();
    const Record code = code_for(typed);
    if (code.empty()) return refuse(gift);

    gift.set("fails", 0);
    if (expired(code)) return only(Status::Expired);
    const bool again = code.flag("once", true) && gift.list("used").has(code.get("id"));
    return again ? only(Status::Used) : give(code);
}

}
