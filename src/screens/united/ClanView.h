// The player's clan: its sign, who sits in it, who would like to, and the common pantry.
#pragma once
#include "platform/layout/Containers.h"
#include "rules/united/UnitedLogic.h"
#include "screens/united/ClanWidgets.h"

class ClanView : public Fluent<ClanView, Column> {
public:
    explicit ClanView(bool wide);

protected:
    void build() override;

private:
    void add_head();
    void add_photograph(Node& in);
    void add_members(Node& in);
    void add_member(Node& in, const UnitedLogic::Member& member);
    void add_guests(Node& in);
    void add_treasury(Node& in);
    void add_actions(Node& in);

    void choose_role(const Text& nick, const Node& beside);
    void choose_silence(const Text& nick, const Node& beside);
    void expel(const Text& nick);
    void invite();
    void leave();

    UnitedLogic::Clan clan_;
    std::vector<UnitedLogic::Member> members_;
    bool wide_;
};
