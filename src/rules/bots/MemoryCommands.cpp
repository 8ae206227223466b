// Players may ask captains what they remember, and ask them to forget.
#include "base/short_texts.h"
#include "rules/bots/BotData.h"
#include "rules/bots/BotMemory.h"
#include "rules/bots/Reading.h"
#include "rules/bots/Wording.h"

using BotMemory::Command;

namespace {

const Names FORGET = {"забудь", "забыть", "забудьте", "forget", "zabud"};
const Names NOT = {"не", "ни", "dont", "not", "never", "wont", "didnt", "cant", "no"};
const Names ME = {"me", "меня"};

// The clause around a "forget", and whether "me" stands beside it. "Don't forget me" is a goodbye.
struct Wish {
    std::string clause;
    bool me = false, alone = true;                     // alone: nothing else is said

    static std::optional<Wish> in(const Reading::Words& read) {
        const auto& words = read.words;
        for (size_t i = 0; i < words.size(); ++i) {
            if (!FORGET.contains(words[i])) continue;
            auto near = [&](int64_t at, const Names& names) {
                at += int64_t(i);
                return at >= 0 && at < int64_t(words.size()) && read.clauses[size_t(at)] == read.clauses[i]
                    && names.contains(words[size_t(at)]);
            };
            if (near(-1, NOT) || near(-2, NOT)) continue;
            Wish wish;
            wish.me = near(-1, ME) || near(1, ME);
            for (size_t k = 0; k < words.size(); ++k) {
                if (read.clauses[k] == read.clauses[i]) wish.clause += words[k] + " ";
                else wish.alone = false;
            }
            return wish;
        }
        return {};
    }
};

Text counted(const char* one, const char* several, Language language, int64_t number) {
    return number == 1 ? fixed_line(one, language) : fill(fixed_line(several, language), {{"n", number}});
}

const char* feeling(int64_t rel) {
    return rel >= 4 ? "rel_friend" : rel >= 2 ? "rel_good" : rel <= -3 ? "rel_bad" : rel < 0 ? "rel_tense" : "rel_none";
}

}


Command BotMemory::command(const Text& message) {
    const std::string said = Wording::norm(message);
    const bool of_me = Wording::has_any_word(said, {"меня", "обо мне", "про меня"});
    if ((of_me && Wording::has_words(said, "помнишь")) || Wording::has_any_word(said, {
            "что ты помнишь", "что помнишь", "что ты обо мне знаешь", "что ты знаешь обо мне", "what do you remember",
            "what do you know about me", "do you remember me", "what you remember", "что у тебя обо мне", "chto ty pomnish"}))
        return Command::Recall;
    const auto wish = Wish::in(Reading::words_of(text::lower(message)));
    if (!wish) return Command::None;
    auto holds = [&](std::initializer_list<const char*> phrases) { return Wording::has_any_word(wish->clause, phrases); };
    if (wish->me || holds({"обо мне", "все", "about me", "everything"})) return Command::ForgetAll;
    if (holds({"тему", "тема", "разговор", "this topic", "the topic", "our talk"})) return Command::ForgetTopic;
    // "Forget it, sell me metal" asks for metal.
    return wish->alone && holds({"это", "этот", "it", "that", "this"}) ? Command::ForgetThis : Command::None;
}

Text BotMemory::recall_text(const Text& id, Language language) {
    const Record peer = BotMemory::peer(id);
    const int64_t talks = peer.whole("msgs"), deals = peer.whole("deals"), gifts = peer.whole("gifts");
    if (talks <= 1 && deals == 0 && gifts == 0) return fixed_line("know_little", language);
    List parts = List::of(counted("know_talked", "know_talks", language, std::max<int64_t>(talks, 1)));
    if (deals > 0) parts.append(counted("know_deal", "know_deals", language, deals));
    if (gifts > 0) parts.append(counted("know_gift", "know_gifts", language, gifts));
    if (peer.whole("grudges") > 0) parts.append(fixed_line("know_quarrels", language));
    if (const Text res = peer.record("entity").text("res"); !res.empty())
        parts.append(fill(fixed_line("know_topic", language), {{"res", BotData::res_name(res, language, "acc")}}));
    parts.append(fixed_line(feeling(peer.whole("rel")), language));
    return listed(parts);
}

Text BotMemory::forget_reply(Command scope, Language language) {
    const char* forgot = scope == Command::ForgetAll ? "forgot_all" : scope == Command::ForgetTopic ? "forgot_topic" : "forgot_this";
    return fixed_line(forgot, language);
}
