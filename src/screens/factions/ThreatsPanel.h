// Everybody who threatens the player, and every answer to them, in one room of the headquarters.
#pragma once
#include "platform/layout/Containers.h"

class CardSection;

class ThreatsPanel : public Fluent<ThreatsPanel, Column> {
public:
    ThreatsPanel();
    void set_system(int64_t system);

protected:
    void build() override;

private:
    int64_t system_ = -1;
};
