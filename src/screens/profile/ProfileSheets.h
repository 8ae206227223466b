// What the lobby asks about the player: in which world they live, and what they are called.
#pragma once
#include "kit/widgets/Sheet.h"
#include "platform/widgets/TextField.h"

// The worlds side by side, each with who is up there now.
class WorldSheet : public Fluent<WorldSheet, Sheet> {
public:
    WorldSheet();

protected:
    void fill() override;

private:
    void go_to(const Text& world);
};

class NickSheet : public Fluent<NickSheet, Sheet> {
public:
    NickSheet();

protected:
    void fill() override;
    void come_in(Node& panel) override;

private:
    void save();

    Handle<TextField> field_;
    Handle<Label> refusal_;
};
