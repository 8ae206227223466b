// Where captains talk: channels, who is on watch, what is said, and letters between two.
#pragma once
#include "kit/Navigator.h"
#include "platform/layout/Containers.h"
#include "screens/chat/Conversation.h"

#include <optional>

class EmojiPicker;
class FaceStack;
class TextField;

class ChatScreen : public Fluent<ChatScreen>, public LinkTarget {
public:
    ChatScreen() { name("Chat"); }

    void open_channel(const Text& channel);            // "global", "system" …, "friends"
    void open_peer(const Text& id);                    // letters with a captain; "" closes them
    bool open_card(const Text& kind, const Text& id) override;         // "channel", "peer"

protected:
    void build() override;
    void resized() override;
    void translated() override { fill(); }
    void shown() override;
    void hidden() override { look_at(false); }

private:
    static constexpr float WIDE = 1100;

    bool wide() const { return width() >= WIDE; }
    bool shows_watch() const;
    void look_at(bool seen);
    void follow();                                     // what has happened since
    Text terms() const;                                // when they change, all of the page does
    void live();                                       // lets the captains go on

    void fit();
    void fit_low();
    void fill(Conversation* open = nullptr);           // with the one that is open already
    void fill_sides();
    void add_threads(Node& in);
    void add_watch(Node& in);
    void add_peer(Node& in);
    void add_room(Node& in, Conversation* open);
    void add_head(Node& in);
    Node& add_way_out(Node& in);
    void add_clan_hint(Node& in);
    void add_input(Node& in);

    void send();
    void mention(const Text& nick);

    void choose_channel(const Rect& beside);
    void open_menu(const ChatMessage& message, const Rect& beside);
    void report(const Text& id, const ChatMessage& message, const Rect& beside);
    void ask(const char* action, const char* icon, const Text& id, std::function<void()> act);     // whether they really want it
    void silence(const Text& id);

    // Where the player is, and whom he seeks among the friends: also for the screen that is made anew when a tablet is turned.
    static inline Text channel_ = "global", peer_, sought_;
    static inline Record drafts_;                      // what was typed and not sent, by channel or captain
    bool was_wide_ = false;
    Text terms_;                                       // under which the page was filled
    struct {                                           // what they show: each is made anew only when that has changed
        std::optional<Threads> threads;
        std::optional<People> watch;
        std::optional<std::pair<Person, Text>> peer;
    } sides_;
    Handle<Node> page_, top_, way_out_, head_, threads_, watch_;
    Handle<FaceStack> faces_;
    Handle<Conversation> conversation_;
    Handle<TextField> field_;
    Handle<EmojiPicker> emoji_;
};
