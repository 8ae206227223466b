#include "rules/chat/ChatLogic.h"

#include "base/catalogue.h"
#include "base/clock.h"
#include "base/numbers.h"
#include "base/rows.h"
#include "base/text.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/social/SocialLogic.h"

namespace {

constexpr size_t KEPT = 500, LOG_SHOWN = 100;
constexpr double LEAST_GAP = 1;                        // seconds between two messages of the player

Catalogue rules("data/chat.json");
const List CHANNELS = List::of("global", "galaxy", "region", "united", "system");

double last_sent = 0;
const OnFreshStart hook([] { last_sent = 0; });

Record section() { return Sim::state().ensure_record("chat"); }
List stored(const Text& channel) { return section().ensure_record("said").ensure_list(channel); }

bool is_cjk(std::string_view text) { return text::next(text) >= 0x2E80; }

Text stars(std::string_view word) { return std::string(text::length(word), '*'); }

// "damn*" also means what begins with it. Languages without blanks have no words to compare.
bool is_bad(const Text& word) {
    for (Text bad : rules().list("bad_words")) {
        const bool open = text::ends(bad, "*");
        const Text start = open ? text::cut(bad, 0, int64_t(text::length(bad)) - 1) : bad;
        if (open ? text::starts(word, start) : word == bad) return true;
    }
    return false;
}

Text masked(Text message) {
    for (Text bad : rules().list("bad_words"))
        if (const Text plain = text::replace(bad, "*", ""); is_cjk(plain)) message = text::replace(message, plain, stars(plain));
    std::string out, word;
    auto end_word = [&] {
        out += word.empty() || !is_bad(text::lower(word)) ? Text(word) : stars(word);
        word.clear();
    };
    for (std::string_view rest = message; !rest.empty();) {
        const char32_t point = text::next(rest);
        const bool inside = text::is_letter(point) || text::is_digit(point);
        if (!inside) end_word();
        text::put(inside ? word : out, point);
    }
    end_word();
    return out;
}

void put(const Text& channel, const Record& message) { push(stored(channel), message, KEPT); }

// Entries of the log count in seconds of the game.
ChatMessages watch_log() {
    const List log = Sim::log();
    ChatMessages shown;
    for (size_t i = log.size() - std::min(log.size(), LOG_SHOWN); i < log.size(); ++i) {
        const Sim::LogEntry entry = log.at(int64_t(i));
        const double age = (Clock::base_seconds() - entry.time()) / std::max(Clock::time_scale(), 1e-6);
        shown.push_back({.t = wall::now() - age, .entry = entry});
    }
    return shown;
}

bool is_muted(const Record& entry) { return entry.real("until") > Clock::base_seconds(); }

}

namespace ChatLogic {

Text open_channel;

bool can_write(const Text& channel) {
    return CHANNELS.has(channel) && channel != "system" && (channel != "united" || !Sim::state().record("united").empty());
}

Text download_page() { return rules().text("download_page"); }

ChatMessages messages(const Text& channel) {
    if (channel == "system") return watch_log();
    ChatMessages shown;
    for (Record message : stored(channel)) {
        const Text from = message.text("from");
        const Captain& captain = SocialLogic::bot(from);
        if (!is_heard(from, channel)) continue;
        shown.push_back({.id = message.text("id"), .from = from, .nick = from == "me" ? SocialLogic::my_nick() : captain.nick,
                         .text = message.text("text"), .t = message.real("t"), .is_bot = captain.is_bot,
                         .in_clan = SocialLogic::in_clan(captain)});
    }
    return shown;
}

void forget(const Text& channel) {
    for (const char* part : {"said", "unread"}) section().record(part).erase(channel);
}

bool is_silent(const Text& channel) { return section().record("said").list(channel).empty(); }

Text send(const Text& channel, const Text& message) {
    const Text said = text::trim(text::clean(text::replace(message, "\n", " ")));
    const double now = wall::now();
    if (!can_write(channel)) return "unavailable";
    if (said.empty()) return "empty";
    if (int64_t(text::length(said)) > rules().whole("max_len", 400)) return "too_long";
    if (now >= last_sent && now - last_sent < LEAST_GAP) return "spam";
    last_sent = now;
    put(channel, {{"id", fmt("m%d", int64_t(now * 1000))}, {"from", "me"}, {"text", masked(said)}, {"t", now}});
    return "";
}

bool receive(const Text& channel, const ChatMessage& message) {
    if (!Sim::started() || !can_write(channel)) return false;
    const Text said = masked(text::cut(text::trim(message.text), 0, rules().whole("max_len", 400)));
    if (said.empty() || !row_with(message.id, stored(channel)).missing()) return false;
    put(channel, {{"id", message.id}, {"from", message.from}, {"text", said}, {"t", message.t}});
    if (channel != open_channel && is_heard(message.from, channel)) section().ensure_record("unread").add(channel, 1);
    return true;
}


int64_t unread(const Text& channel) { return section().record("unread").whole(channel); }

void mark_read(const Text& channel) {
    if (unread(channel) > 0) section().record("unread").set(channel, 0);
}


void mute(const Text& player, int64_t minutes, const Text& scope) {
    unmute(player, scope);
    const double until = Clock::base_seconds() + double(minutes) * 60;
    section().ensure_list("mutes").append(Record{{"player", player}, {"scope", scope}, {"until", until}});
    Sim::state_changed("chat");
}

bool unmute(const Text& player, const Text& scope) {
    List left;
    const List mutes = section().ensure_list("mutes");
    for (Record entry : mutes)
        if (is_muted(entry) && (entry.text("player") != player || (!scope.empty() && entry.text("scope") != scope))) left.append(entry);
    const bool found = left.size() < mutes.size();
    section().set("mutes", left);
    if (found) Sim::state_changed("chat");
    return found;
}

double mute_left(const Text& player, const Text& scope) {
    double left = 0;
    for (Record entry : section().list("mutes"))
        if (entry.text("player") == player && entry.text("scope") == scope)
            left = std::max(left, entry.real("until") - Clock::base_seconds());
    return left;
}

bool is_heard(const Text& player, const Text& channel) {
    return mute_left(player, channel == "united" ? "united" : "global") <= 0 && !SocialLogic::is_blocked(player);
}

}
