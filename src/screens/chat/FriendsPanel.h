// Friends, and who wants to be one.
#pragma once
#include "screens/chat/PersonRow.h"

class FriendsPanel : public Fluent<FriendsPanel, Margin> {
public:
    FriendsPanel() = default;

    Signal<Text> write;                                // to whom

protected:
    void build() override { fill(); }

private:
    void fill();
    void add_request(Node& in, const Record& person);
    void add_friends(Node& in, const List& friends);
    void answer(const Text& id, bool yes);
};
