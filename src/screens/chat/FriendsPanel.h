// Friends, who wants to be one, and looking for others.
#pragma once
#include "screens/chat/PersonRow.h"

class FriendsPanel : public Fluent<FriendsPanel, Margin> {
public:
    explicit FriendsPanel(Text& query) : query_(query) {}              // who is looked for, kept by whoever makes it anew

    Signal<Text> write;                                // to whom

    // As toasts: why something was refused, else what has come of it.
    static void tell(Node& host, const Text& error, const Text& done = {});
    static bool tell_news(Node& host);                 // who has answered the player meanwhile, as toasts; whether anybody

protected:
    void build() override;

private:
    void fill();
    void add_found();
    void add_people();
    void offer(Node& in, const char* key, std::function<Text()> act, bool first = false);
    void add_friends(const People& friends);
    void add_invitation();
    Row& add_row(const Person& person);
    void tell(const Text& error, const Text& done = {});

    Text& query_;
    People people_;                                    // as they were when the list was filled
    Timer settled_;                                    // what is typed
    Handle<Label> count_;
    Handle<Column> list_;
};
