// What is said in a channel, or between the player and one captain, the newest at the foot. It follows by itself: `refresh`
// adds what is new, and the reader keeps the place.
#pragma once
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "screens/chat/ChatLines.h"

class Conversation : public Fluent<Conversation, Scroll> {
public:
    explicit Conversation(const Text& channel, const Text& peer = {}) : channel_(channel), peer_(peer) {}
    void refresh();

    Signal<ChatMessage, Rect> pressed;                 // a message of a captain, and where it stands in the window

protected:
    void build() override;

private:
    ChatMessages messages() const;
    List typing() const;
    bool goes_on(const ChatMessages& all) const;
    void fill(const ChatMessages& all);
    void add_message(const ChatMessage& message);
    void add_fate(const ChatMessage& message);
    void show_foot();
    void look_back();

    Text channel_, peer_;
    Handle<Column> lines_;
    std::vector<Text> shown_;                          // keys of the messages
    size_t most_ = 60;
    Text last_from_;
    double last_t_ = 0;
    Handle<Node> foot_;
    List typers_;
    bool at_foot_ = true;
    float from_foot_ = -1;                             // to be kept while older ones come in above; below 0: nothing
};
