// What the lobby asks about the player: in which world they live, and what they are called.
#pragma once
#include "platform/widgets/TextField.h"
#include "screens/profile/LobbySheet.h"

// The worlds side by side, each with who is up there now.
class WorldSheet : public Fluent<WorldSheet, LobbySheet> {
public:
    WorldSheet();

protected:
    void build() override;

private:
    void go_to(const Text& world);
};

class NickSheet : public Fluent<NickSheet, LobbySheet> {
public:
    NickSheet();

protected:
    void build() override;

private:
    void save();

    Handle<TextField> field_;
    Handle<Label> refusal_;
};
