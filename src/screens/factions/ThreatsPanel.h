// Everybody who threatens the player, and every answer to them, in one room of the headquarters.
#pragma once
#include "platform/layout/Containers.h"
#include "screens/hub/HubPanel.h"

class CardSection;

class ThreatsPanel : public Fluent<ThreatsPanel, Column>, public HubPanel {
public:
    ThreatsPanel();
    void set_system(int64_t system) override;

protected:
    void build() override;

private:
    int64_t system_ = -1;
};
