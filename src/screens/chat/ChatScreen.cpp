#include "screens/chat/ChatScreen.h"

#include "base/catalogue.h"
#include "base/clock.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/Fields.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/NeonToast.h"
#include "kit/widgets/Pieces.h"
#include "kit/PhoneSizes.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/RichText.h"
#include "platform/window/Device.h"
#include "rules/bots/BotWorld.h"
#include "rules/chat/ChatLogic.h"
#include "rules/mind/BotMind.h"
#include "rules/profile/Net.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/social/SocialLogic.h"
#include "rules/united/UnitedLogic.h"
#include "screens/chat/EmojiPicker.h"
#include "screens/chat/FriendsPanel.h"
#include "screens/chat/Wheel.h"

using namespace palette;
using HubKit::fs;
using HubKit::u;

namespace {

constexpr float LEFT = 300, RIGHT = 320, GAP = 10, LOW = 180, ROOM_FOR_EMOJI = 400;
constexpr double FOLLOW_SECONDS = 1, LIVE_SECONDS = 4;

struct Channel { const char *id, *icon; Colour colour; bool of_players = false; };
constexpr Channel CHANNELS[] = {{"global", "earth", CYAN}, {"galaxy", "galaxy", LILAC, true}, {"region", "pin", LIME, true},
                                {"united", "united", ORANGE}, {"system", "book", COSMIC_SMALL}, {"friends", "users", MAGENTA}};

// The game's own captains talk in the first: without other players nobody would ever answer in some.
bool is_open(const Channel& channel) { return !channel.of_players || Net::mp::active() || !ChatLogic::is_silent(channel.id); }

const Channel& entry_of(const Text& id) {
    for (const Channel& channel : CHANNELS)
        if (id == channel.id) return channel;
    return CHANNELS[0];
}

Text name_of(const Text& id) { return tr(id == "friends" ? Text("social.friends.title") : "ui.chat.ch." + id); }

// The player's clan goes by its own name.
Text title_of(const Text& channel) {
    if (channel != "united" || !UnitedLogic::has_united()) return name_of(channel);
    const UnitedLogic::Clan clan = UnitedLogic::clan();
    return fmt("%s [%s]", clan.name, clan.tag);
}

// Who hears what is said there.
People awake_in(const Text& channel) {
    if (channel != "united" || !UnitedLogic::has_united()) return BotWorld::on_watch();
    People members;
    for (const Captain& captain : UnitedLogic::listeners()) members.push_back(SocialLogic::info(captain));
    return members;
}

// On phones the letters lie with the friends.
int64_t unread_in(const Text& channel, bool with_letters) {
    if (channel != "friends") return ChatLogic::unread(channel);
    return int64_t(SocialLogic::incoming().size()) + (with_letters ? SocialLogic::unread_total() : 0);
}

List faces_of(const People& people) {
    List faces;
    for (const Person& person : people) faces.append(person.avatar);
    return faces;
}

template <class State> bool is_new(std::optional<State>& shown, State now) {
    if (shown == now) return false;
    shown = std::move(now);
    return true;
}

// The light of the room falls where the newest words stand.
void draw_lamplight(Canvas& canvas, Vec2 size) {
    canvas.push({size.x / 2, size.y}, 0, {1, 0.62f});
    canvas.disc({0, 0}, 0.62f * size.x, ORANGE.with_alpha(0.13f), ORANGE.with_alpha(0));
    canvas.pop();
}

// Which channel is open: a press offers the others. The number tells what is new in them.
class ChannelHead : public Fluent<ChannelHead, HubKit::DrawnButton> {
public:
    explicit ChannelHead(const Channel& channel) : channel_(channel), label_(title_of(channel.id)) { accessible(label_); }
    void line(const Text& line) {                      // below its name
        line_ = line;
        accessible(label_, line_);
        redraw();
    }
    void unread(int64_t count) {
        unread_ = count;
        redraw();
    }

protected:
    float content_height(float) override { return std::round(u(54)); }

    void draw(Canvas& canvas) override {
        const float ring = u(21), x = 2 * ring + u(16), cy = height() / 2, room = width() - x - u(26);
        const float size = HubKit::fit_size(UiKit::FONT_DISPLAY, label_, fs(21), room, fs(14));
        const Vec2 middle = {ring + u(4), cy};
        if (hover() > 0.02f) HubKit::glass(canvas, area().grown(-0.5f), 0, hover(), u(9));
        canvas.disc(middle, ring, channel_.colour.with_alpha(0.16f));
        canvas.circle(middle, ring, channel_.colour.with_alpha(0.8f), 1.2f);
        HubKit::draw_icon(canvas, channel_.icon, {middle - Vec2{u(13), u(13)}, Vec2{u(26), u(26)}}, channel_.colour, 0.6f);
        if (unread_ > 0) HubKit::draw_unread(canvas, middle + Vec2{ring - u(3), u(5) - ring}, unread_);
        const float top = cy - (line_.empty() ? 0 : u(9));
        const Text name = HubKit::ellipsize(UiKit::FONT_DISPLAY, label_, size, room);
        const float end = x + HubKit::draw_text(canvas, UiKit::FONT_DISPLAY, x, top, name, size, channel_.colour.mix(WHITE, 0.35f)) + u(9);
        const std::vector<Vec2> down = {{end, top - u(3)}, {end + u(11), top - u(3)}, {end + u(5.5f), top + u(4)}};
        canvas.polygon(down, MUTED.mix(WHITE, hover()));
        HubKit::draw_text(canvas, UiKit::FONT_REGULAR, x, cy + u(14), HubKit::ellipsize(UiKit::FONT_REGULAR, line_, fs(13), room), fs(13),
                          HubKit::TEXT_SOFT);
    }

private:
    const Channel& channel_;
    Text label_, line_;
    int64_t unread_ = 0;
};

}


void ChatScreen::build() {
    static const OnReset hook([] {
        channel_ = "global";
        peer_ = sought_ = {};
        drafts_ = {};
    });
    page_ = &add<Node>().cover();
    was_wide_ = wide();
    fill();
    every(FOLLOW_SECONDS, [this] { if (visible_in_tree()) follow(); });
    every(LIVE_SECONDS, [this] { if (visible_in_tree()) live(); });
}

void ChatScreen::resized() {
    fit_low();
    if (page_) later_once("fit", [this] { fit(); });
}

// More room can wait while somebody writes: a field that is made anew may lose what stands in it, and a phone's keyboard with it.
void ChatScreen::fit() {
    const bool writes = stage().typing() && contains(*stage().focused());
    if ((writes && wide()) || std::exchange(was_wide_, wide()) == wide()) return;
    Conversation* open = terms() == terms_ ? conversation_.get() : nullptr;
    if (open) open->move_to(*this);                    // whoever has gone back in it keeps the place
    fill(open);
}

void ChatScreen::open_channel(const Text& channel) {
    channel_ = channel;
    peer_ = sought_ = {};
    if (page_) fill();
}

void ChatScreen::open_peer(const Text& id) {
    peer_ = id;
    if (page_) fill();
}

bool ChatScreen::open_card(const Text& kind, const Text& id) {
    if (kind == "channel") open_channel(id);
    else if (kind == "peer") open_peer(id);
    else return false;
    return true;
}


// --- what goes on

void ChatScreen::shown() {
    live();
    look_at(true);
    follow();
}

// What lies open is never new.
void ChatScreen::look_at(bool seen) {
    SocialLogic::open_peer = seen ? peer_ : Text();
    ChatLogic::open_channel = seen && peer_.empty() ? channel_ : Text();
    if (!seen) return;
    if (peer_.empty()) ChatLogic::mark_read(channel_);
    else SocialLogic::dm_mark_read(peer_);
}

void ChatScreen::live() {
    if (BotWorld::tick_light() > 0) follow();
}

void ChatScreen::follow() {
    SocialLogic::catch_up();
    if (terms() != terms_) return fill();
    fit();
    if (!peer_.empty() || channel_ != "friends") FriendsPanel::tell_news(*this);
    if (conversation_) conversation_->refresh();
    fill_sides();
}


// --- the page

// On its side a phone may leave room for the newest line and one's own alone. Then the way out stands beside that.
void ChatScreen::fit_low() {
    const bool low = way_out_ && height() < UiKit::touchable(LOW);
    if (top_) top_->visible(!low);
    if (way_out_) way_out_->visible(low);
    if (!emoji_) return;
    if (UiKit::is_handheld() && stage().typing()) emoji_->hide();      // the keyboard takes its place
    conversation_->visible(!emoji_->visible() || height() > UiKit::touchable(ROOM_FOR_EMOJI));
}

// A phone on its side has room for two columns.
bool ChatScreen::shows_watch() const { return wide() && !UiKit::is_flat_phone(); }

// A clan may be founded meanwhile, and letters of yesterday bear a date.
Text ChatScreen::terms() const { return fmt("%d %s %s", ChatLogic::can_write(channel_), title_of(channel_), date_text(wall::now())); }

void ChatScreen::fill(Conversation* open) {
    if (visible_in_tree()) look_at(true);
    const UiKit::Writing writing(*page_);
    page_->free_children();
    sides_ = {};
    terms_ = terms();
    const float gap = std::round(u(GAP));
    auto& box = page_->add<Box>(!wide(), gap).cover();
    if (wide()) {
        auto& left = box.add<Column>(gap).min_width(UiKit::on_phone(270, LEFT));
        threads_ = &left.add<HubKit::GlassBox>(8.0f).expand_y();
    }
    add_room(box, open);
    if (shows_watch()) watch_ = &box.add<HubKit::GlassBox>(peer_.empty() ? 8.0f : 16.0f, peer_.empty() ? 0.0f : 0.12f).min_width(RIGHT);
    fill_sides();
}

// Made anew when somebody has come, gone or written.
void ChatScreen::fill_sides() {
    int64_t elsewhere = 0;
    for (const Channel& channel : CHANNELS) elsewhere += channel_ == channel.id ? 0 : unread_in(channel.id, !wide());
    if (head_) static_cast<ChannelHead&>(*head_).unread(elsewhere);
    if (threads_ && is_new(sides_.threads, SocialLogic::dm_threads())) add_threads(*threads_);
    if (!peer_.empty()) {
        if (!is_new(sides_.peer, {SocialLogic::person(peer_), BotMind::mood(SocialLogic::bot(peer_))})) return;
        top_->free_children();
        add_head(*top_);
        if (watch_) add_peer(*watch_);
        return;
    }
    if (!is_new(sides_.watch, awake_in(channel_))) return;
    if (watch_) add_watch(*watch_);
    if (faces_) faces_->faces(faces_of(*sides_.watch));
    if (head_ && !wide()) static_cast<ChannelHead&>(*head_).line(fmt(tr("ui.chat.online"), int(sides_.watch->size())));
}

// The newest letters first. On phones they stand above the friends, in a window of three.
void ChatScreen::add_threads(Node& in) {
    constexpr float ROW = 56, ON_PHONES = 3;
    in.free_children();
    const Threads& threads = *sides_.threads;
    auto& list = in.add<Column>(std::round(u(4)));
    HubWidgets::sec(list, tr("social.dm.title"));
    auto& window = list.add<Scroll>().expand_y();
    if (!wide()) window.min_height(std::round(u(ROW) * std::clamp(float(threads.size()), 1.0f, ON_PHONES)));
    auto& rows = window.add<Column>(std::round(u(2)));
    if (threads.empty()) HubKit::note(rows, tr("social.dm.empty_hint"));
    for (const Thread& thread : threads) {
        const Text id = thread.public_id;
        PersonRow::Look look = PersonRow::of(SocialLogic::person(id));
        look.line = thread.typing ? tr("social.dm.typing") : thread.last_mine ? fmt(tr("social.dm.mine"), thread.last) : thread.last;
        look.right = ChatTime::clock(thread.t);
        look.unread = thread.unread;
        look.chosen = id == peer_;
        rows.add<PersonRow>(look, 40.0f).pressed.connect(this, [this, id] { open_peer(id); });
    }
}

void ChatScreen::add_watch(Node& in) {
    in.free_children();
    const People& awake = *sides_.watch;
    auto& list = in.add<Column>(std::round(u(4)));
    HubWidgets::sec(list, fmt(tr("ui.chat.online"), int(awake.size())));
    auto& rows = list.add<Scroll>().expand_y().add<Column>(std::round(u(2)));
    for (const Person& person : awake)
        rows.add<PersonRow>(PersonRow::of(person), 44.0f).pressed.connect(this, [this, id = person.public_id] { open_peer(id); });
}

// Who one is talking to: the portrait as large as there is room, and what they say about themselves.
void ChatScreen::add_peer(Node& in) {
    in.free_children();
    const auto& [person, mood] = *sides_.peer;
    auto& column = in.add<Scroll>().add<Column>(std::round(u(8)));
    column.add<AvatarView>(person.avatar, std::min(RIGHT - 2 * u(16), std::round(0.42f * height())))
        .watch(person.online ? Avatars::Watch::On : Avatars::Watch::Asleep).center_x();
    auto& nick = HubKit::label(column, person.nick, 24).font(UiKit::FONT_DISPLAY).shorten();
    UiKit::glow_text(nick, Avatars::light(person.avatar), 0.4f);
    nick.colour(Avatars::name_colour(person.avatar));
    HubKit::label(column, person.server_name + " · " + person.title, 13, HubKit::TEXT_SOFT).shorten();
    if (!person.about.empty())
        HubKit::label(column, quoted(person.about), 16, WHITE.mix(HubKit::TEXT_SOFT, 0.25f)).font({FontRole::Regular, 0, 0.16f}).wrap();
    if (!mood.empty()) HubWidgets::tag(column, "heart", tr("mind.mood." + mood));
    if (!person.online) HubKit::label(column, tr("social.dm.later"), 13, MUTED).font(UiKit::FONT_REGULAR).wrap();
    column.spacer();
    if (person.is_bot) HubKit::label(column, tr("social.bot.hint"), 12, MUTED).font(UiKit::FONT_REGULAR).wrap();
    HubWidgets::btn(column, tr(person.blocked ? "social.friends.unblock" : "social.friends.block"), "mute")
        .pressed.connect(this, [this] { silence(peer_); });
}

// --- the middle

void ChatScreen::add_room(Node& in, Conversation* open) {
    auto& panel = in.add<NeonPanel>(peer_.empty() ? entry_of(channel_).colour.mix(NEON_BLUE, 0.6f) : NEON_BLUE).padding(16)
        .white_tick(false).expand();
    panel.add<Drawing>(draw_lamplight);
    auto& column = panel.add<Column>(std::round(u(8)));
    top_ = &column.add<Column>();
    if (peer_.empty()) add_head(*top_);                // that of a captain follows them
    if (peer_.empty() && channel_ == "friends") {
        auto& page = column.add<Scroll>().expand().add<Column>(std::round(u(8)));          // letters may leave little room
        if (!wide()) threads_ = &page.add<HubKit::GlassBox>(8.0f);
        page.add<FriendsPanel>(sought_).expand().write.connect(this, [this](const Text& id) { open_peer(id); });
        return;
    }
    if (peer_.empty() && channel_ == "united" && !ChatLogic::can_write(channel_)) return add_clan_hint(column);
    if (open) {
        open->move_to(column);
    } else {
        conversation_ = &column.add<Conversation>(channel_, peer_).expand_y();
        conversation_->pressed.connect(this, [this](const ChatMessage& message, const Rect& beside) { open_menu(message, beside); });
    }
    if (!peer_.empty() || ChatLogic::can_write(channel_)) add_input(column);
    fit_low();
}

void ChatScreen::add_head(Node& in) {
    auto& row = in.add<Row>(std::round(u(10)));
    if (!peer_.empty()) {
        add_way_out(row);
        const Person peer = SocialLogic::person(peer_);
        PersonRow::Look look = PersonRow::of(peer);
        look.line = fmt("%s · %s", peer.server_name, peer.title);
        row.add<PersonRow>(look, 48.0f).expand_x();
        auto& more = HubWidgets::btn(row, "⋯").center_y().tooltip(tr("ui.radial.more"));
        more.pressed.connect(this, [this, &more] { open_menu({}, more.window_rect()); });
        return;
    }
    auto& head = row.add<ChannelHead>(entry_of(channel_));
    if (wide()) head.line(ProfileLogic::server_name(ProfileLogic::server_id()));
    head.expand_x().name("Channels").pressed.connect(this, [this, &head] {
        choose_channel({head.window_rect().position(), Vec2{1, 1} * head.height()});
    });
    head_ = &head;
    if (!shows_watch()) faces_ = &row.add<FaceStack>(std::round(u(34)), 3).center_y();     // else they stand at the side
}

// Back from a captain to the channel, or on from there to another.
Node& ChatScreen::add_way_out(Node& in) {
    const bool back = !peer_.empty();
    auto& button = HubWidgets::btn(in, back ? "‹" : "", back ? "" : entry_of(channel_).icon).center_y();
    button.tooltip(name_of(channel_)).accessible(name_of(channel_)).name(back ? "Back" : "Channels");
    button.pressed.connect(this, [this, back, &button] { back ? open_peer("") : choose_channel(button.window_rect()); });
    return button;
}

void ChatScreen::add_clan_hint(Node& in) {
    in.add<Node>().expand_y();
    HubWidgets::empty(in, "united", tr("ui.chat.united_title"), tr("ui.chat.united_hint"));
    auto& button = Pieces::for_touch(in.add<NeonButton>(tr("ui.chat.united_create"), NeonButton::Primary, ORANGE)).center_x();
    button.pressed.connect(this, [] { if (auto* main = Navigator::current()) main->show_screen("united"); });
    in.add<Node>().expand_y();
}

void ChatScreen::add_input(Node& in) {
    emoji_ = &in.add<EmojiPicker>().expand_y();
    emoji_->hide();
    auto& row = in.add<Row>(std::round(u(8)));
    way_out_ = &add_way_out(row);
    auto& field = UiKit::add_field(row, tr(peer_.empty() ? "ui.chat.placeholder" : "social.dm.placeholder")).expand_x().name("Input");
    const int longest = peer_.empty() ? 400 : int(SocialLogic::MAX_LENGTH);
    field.longest(longest);
    const Text place = peer_.empty() ? channel_ : peer_;
    field.text(drafts_.text(place));
    field.written.connect(this, [place](const Text& text) { drafts_.set(place, text); });
    field.entered_text.connect(this, [this] { send(); });
    field_ = &field;
    emoji_->picked.connect(this, [this, longest](const Text& code) {
        if (int(text::length(field_->text() + code)) <= longest) field_->put(code);
    });

    auto& emoji = row.add<NeonButton>(Text(), NeonButton::Ghost, NEON_BLUE).emoji("smile", 20);
    emoji.least_height(UiKit::touchable(48)).min_width(UiKit::touchable(52)).tooltip(tr("ui.chat.emoji")).accessible(tr("ui.chat.emoji"));
    emoji.name("Emoji").pressed.connect(this, [this] {
        emoji_->visible(!emoji_->visible());
        fit_low();
        if (!UiKit::is_handheld()) field_->grab_focus();               // there a keyboard would come up
    });

    const Text send = tr(peer_.empty() ? "ui.chat.send" : "social.dm.send");
    auto& button = row.add<NeonButton>(wide() ? send : Text(), NeonButton::Primary, NEON_BLUE).emoji("send", 20)
        .text_size(UiKit::readable(15));
    button.least_height(UiKit::touchable(48)).min_width(wide() ? 130 : UiKit::touchable(52)).accessible(send).name("Send");
    button.pressed.connect(this, [this] { this->send(); });
}


// --- what the player does

void ChatScreen::send() {
    if (!field_) return;
    const Text message = field_->text();
    const Text error = peer_.empty() ? ChatLogic::send(channel_, message) : SocialLogic::dm_send(peer_, message);
    if (!error.empty()) {
        NeonToast::toast(*this, tr((peer_.empty() ? "ui.chat.err." : "social.err.") + error), ORANGE);
        return;
    }
    if (peer_.empty() && (channel_ == "global" || channel_ == "united")) BotWorld::on_player_message(message, channel_);
    field_->text("");
    drafts_.erase(peer_.empty() ? channel_ : peer_);
    field_->grab_focus();
    follow();
}

void ChatScreen::mention(const Text& nick) {
    if (!field_) return;
    const Text before = field_->text();
    field_->text(before.empty() ? nick + ", " : before + " " + nick + " ");
    field_->grab_focus();
}

void ChatScreen::choose_channel(const Rect& beside) {
    std::vector<Wheel::Choice> choices;
    for (const Channel& channel : CHANNELS) {
        if (!is_open(channel)) continue;
        const int64_t unread = unread_in(channel.id, !wide());
        choices.push_back({channel.icon, unread > 0 ? fmt("%s · %d", name_of(channel.id), unread) : name_of(channel.id), channel.colour,
                           [this, id = Text(channel.id)] { open_channel(id); }});
    }
    Wheel::open(*this, beside, std::move(choices));
}

// `message` is missing when the whole conversation is meant.
void ChatScreen::open_menu(const ChatMessage& message, const Rect& beside) {
    const Text id = peer_.empty() ? message.from : peer_;
    std::vector<Wheel::Choice> choices;
    auto offer = [&](const char* icon, const char* key, const Colour& colour, std::function<void()> act) {
        choices.push_back({icon, tr(key), colour, std::move(act)});
    };
    if (peer_.empty()) {                               // long names at the sides, short ones above
        offer("mute", "ui.mod.mute_title", ORANGE, [this, id, beside] {
            const Text scope = channel_ == "united" ? "united" : "global";
            Wheel::open_silence(*this, beside, ChatLogic::mute_left(id, scope) > 0, [this, id, scope](int64_t minutes) {
                if (minutes > 0) ChatLogic::mute(id, minutes, scope);
                else ChatLogic::unmute(id, scope);
                follow();
            });
        });
        offer("reply", "ui.chat.mention", CYAN, [this, message] { mention(message.nick); });
        offer("mail", "social.friends.write", CYAN, [this, id] { open_peer(id); });
    } else if (ChatLogic::mute_left(id, "global") > 0) {               // in the chat nothing of theirs is left to press
        offer("speaker", "ui.mod.unmute", CYAN, [this, id] {
            ChatLogic::unmute(id, "global");
            NeonToast::toast(*this, fmt(tr("ui.mod.unmuted_done"), SocialLogic::person(id).nick), LIME);
        });
    }
    if (!message.text.empty()) {
        offer("book", "ui.chat.copy", LIME, [this, message] {
            device::clipboard(message.text);
            NeonToast::toast(*this, tr("ui.chat.copied"), LIME);
        });
        if (!SocialLogic::has_reported(id, message))
            offer("warning", "social.report.open", RED, [this, id, message, beside] { report(id, message, beside); });
    }
    if (SocialLogic::is_friend(id))
        offer("cross", "social.friends.remove", ORANGE, [this, id] {
            ask("remove", "users", id, [id] { SocialLogic::remove_friend(id); });
        });
    else if (!SocialLogic::is_blocked(id) && !SocialLogic::has_request(id))
        offer("users", "social.friends.add", MAGENTA, [this, id] {
            FriendsPanel::tell(*this, SocialLogic::add_friend(id), fmt(tr("social.friends.sent"), SocialLogic::person(id).nick));
        });
    if (!peer_.empty())
        offer("mute", SocialLogic::is_blocked(id) ? "social.friends.unblock" : "social.friends.block", RED, [this, id] { silence(id); });
    Wheel::open(*this, beside, std::move(choices));
}

void ChatScreen::report(const Text& id, const ChatMessage& message, const Rect& beside) {
    std::vector<Wheel::Choice> choices;
    for (const Text reason : SocialLogic::REPORT_REASONS)
        choices.push_back({"warning", tr("social.report.reason." + reason), RED, [this, id, message, reason] {
            FriendsPanel::tell(*this, SocialLogic::report_message(id, message, reason), tr("social.report.sent"));
        }});
    Wheel::open(*this, beside, std::move(choices));
}

void ChatScreen::ask(const char* action, const char* icon, const Text& id, std::function<void()> act) {
    const Text key = Text("social.friends.") + action;
    const Text question = fmt(tr(key + "_q"), RichText::escape(SocialLogic::person(id).nick));
    NeonDialog::ask(*this, {.title = tr(key), .text = question, .icon = icon, .ok = tr(key), .cancel = tr("social.cancel")},
                    [act](bool yes) { if (yes) act(); });
}

void ChatScreen::silence(const Text& id) {
    if (SocialLogic::unblock(id)) return fill();
    ask("block", "mute", id, [this, id] {
        SocialLogic::block(id);
        open_peer("");
    });
}
