// Where the player stands among others: on the scales of the league, and on the leaderboards.
#pragma once
#include "kit/hub/HubParts.h"
#include "screens/hub/HubPanel.h"

class StandingPanel : public Fluent<StandingPanel, Column>, public HubPanel {
public:
    enum class Home : unsigned char { Headquarters, Lobby };       // the lobby leaves it a room that doesn't scroll
    explicit StandingPanel(Home home);

protected:
    void build() override;
    void translated() override;

private:
    void show(const Text& part);

    Home home_;
    Handle<HubKit::Seg> choice_;
    Handle<Column> room_;
};
