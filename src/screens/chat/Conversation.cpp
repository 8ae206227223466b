#include "screens/chat/Conversation.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "rules/bots/BotWorld.h"
#include "rules/chat/ChatLogic.h"
#include "rules/social/SocialLogic.h"
#include "screens/chat/BotActionRow.h"

using HubKit::u;

namespace {

constexpr double TOGETHER = 300;                       // seconds within which messages share one face
constexpr float WIDEST = 980, BESIDE_BAR = 6, LAST_FACE = 2;      // the rim of a face goes a little beyond its line
constexpr size_t MORE = 100;

Text key_of(const ChatMessage& message) {
    if (!message.id.empty()) return fmt("%s|%d", message.id, int(message.state));
    return fmt("%d|%s|%s|%d", int64_t(message.t * 10), message.from, message.entry.key(), message.entry.times());
}

}

void Conversation::build() {
    lines_ = &add<Margin>(0.0f, 0.0f, BESIDE_BAR, LAST_FACE).add<Center>(Vec2{u(WIDEST), 1e6f}).add<Column>(std::round(u(5)));
    range_changed.connect(this, [this] {               // new words push old ones up, unless the reader has gone back
        if (from_foot_ >= 0) value_y(furthest().y - std::exchange(from_foot_, -1));
        else if (at_foot_) value_y(furthest().y);
    });
    scrolled.connect(this, [this](Vec2 at) {
        at_foot_ = at.y >= furthest().y - u(24);
        if (at.y <= 0 && furthest().y > 0) later_once("back", [this] { look_back(); });
    });
    fill(messages());
}

void Conversation::refresh() {
    const ChatMessages all = messages();
    if (!goes_on(all)) return fill(all);
    size_t next = all.size();
    while (next > 0 && key_of(all[next - 1]) != shown_.back()) --next;
    if (next == all.size() && typing() == typers_) return;
    if (foot_) foot_->free();
    for (; next < all.size(); ++next) add_message(all[next]);
    show_foot();
}

ChatMessages Conversation::messages() const {
    return peer_.empty() ? ChatLogic::messages(channel_) : SocialLogic::dm_messages(peer_);
}

List Conversation::typing() const {
    if (!peer_.empty()) return SocialLogic::is_typing(peer_) ? List::of(peer_) : List();
    return BotWorld::typing(channel_);
}

// All that is shown still stands there in the same order.
bool Conversation::goes_on(const ChatMessages& all) const {
    if (shown_.empty() || shown_.size() > all.size()) return false;
    size_t at = 0;
    for (const ChatMessage& message : all) {
        if (at < shown_.size() && key_of(message) == shown_[at]) ++at;
        else if (at > 0) break;
    }
    return at == shown_.size();
}

void Conversation::fill(const ChatMessages& all) {
    lines_->free_children();
    shown_.clear();
    last_from_ = "nobody";
    if (all.empty()) {
        lines_->spacer();
        const Text about = peer_.empty() ? tr("ui.chat.empty." + channel_) : tr("social.dm.empty");
        HubWidgets::empty(*lines_, peer_.empty() ? "chat" : "mail", about);
        lines_->spacer();
        return show_foot();
    }
    lines_->spacer();                                  // short conversations begin at the foot
    for (size_t i = all.size() - std::min(all.size(), most_); i < all.size(); ++i) add_message(all[i]);
    show_foot();
}

void Conversation::add_message(const ChatMessage& message) {
    shown_.push_back(key_of(message));
    if (!message.entry.empty()) {
        lines_->add<LogLine>(message);
        return;
    }
    const bool follows = message.from == last_from_ && message.t - last_t_ < TOGETHER;
    if (!follows && lines_->child_count() > 1) lines_->add<Node>().min_height(std::round(u(5)));
    auto& line = lines_->add<ChatLine>(message, follows);
    line.pressed.connect(this, [this, &line, message] {
        if (!message.mine()) pressed(message, line.window_rect());
    });
    last_from_ = message.from;
    last_t_ = message.t;
    if (message.state != ChatMessage::State::Arrived) add_fate(message);
    if (message.action.empty()) return;
    auto& offer = lines_->add<Margin>(std::round(u(56)), 2, 0, 4).add<BotActionRow>(peer_, message.action);
    offer.changed.connect(this, [this] { later_once("refresh", [this] { refresh(); }); });
}

// What has not arrived yet says so, and can be sent again.
void Conversation::add_fate(const ChatMessage& message) {
    auto& row = lines_->add<Row>(std::round(u(8)));
    row.spacer();
    const bool failed = message.state == ChatMessage::State::Failed;
    HubKit::label(row, tr(failed ? "social.dm.failed" : "social.dm.sending"), 12, failed ? palette::RED : palette::MUTED).center_y();
    if (failed) HubWidgets::btn(row, tr("social.dm.retry")).pressed.connect(this, [this, id = message.id] {
        SocialLogic::dm_retry(peer_, id);
        later_once("refresh", [this] { refresh(); });
    });
}

// Who is about to say something, or why nobody does.
void Conversation::show_foot() {
    typers_ = typing();
    foot_ = nullptr;
    if (!typers_.empty()) foot_ = &lines_->add<TypingLine>(typers_);
    else if (!peer_.empty() && last_from_ == "me" && !SocialLogic::person(peer_).online)
        foot_ = &HubKit::note(*lines_, tr("social.dm.later"), palette::MUTED);
}

void Conversation::look_back() {
    const ChatMessages all = messages();
    if (shown_.size() >= all.size()) return;
    from_foot_ = furthest().y - value().y;
    most_ = shown_.size() + MORE;
    fill(all);
}
