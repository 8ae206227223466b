#include "screens/rating/StandingPanel.h"

#include "base/translate.h"
#include "platform/layout/Scroll.h"
#include "rules/rating/BoardsLogic.h"
#include "screens/profile/LobbyDoors.h"
#include "screens/profile/LobbySheet.h"
#include "screens/rating/BoardsPanel.h"
#include "screens/rating/RatingPanel.h"

using HubKit::u;

namespace {

constexpr const char *LEAGUE = "league", *BOARDS = "boards";

class StandingSheet : public Fluent<StandingSheet, LobbySheet> {
public:
    StandingSheet() : Fluent(tr("lobby.w.rating"), "trophy", 720.0f, true) {}

protected:
    void build() override {
        LobbySheet::build();
        content->add<StandingPanel>(StandingPanel::Home::Lobby).expand_y();
    }
};

HubSections::Offer offer("rating", [] { return Owned<Node>(new StandingPanel(StandingPanel::Home::Headquarters)); });
LobbyDoors::Offer door("rating", "trophy", [] { return Owned<Node>(new StandingSheet); }, [] {
    return fmt("#%d", BoardsLogic::player_rank(BoardsLogic::boards().at(0).record().text("id")));
});

}


StandingPanel::StandingPanel(Home home) : Fluent(std::round(u(10))), home_(home) { name("StandingPanel").expand_x(); }

void StandingPanel::build() {
    choice_ = &add<HubKit::Seg>();
    choice_->picked.connect(this, [this](const Text& part) {
        later_once("show", [this, part] { show(part); });
    });
    room_ = &add<Column>().expand_y();
    show(home_ == Home::Lobby ? BOARDS : LEAGUE);
    translated();
}

void StandingPanel::translated() {
    if (choice_) choice_->items({{LEAGUE, tr("rating.kicker"), "", "", false}, {BOARDS, tr("boards.kicker"), "", "", false}});
}

void StandingPanel::show(const Text& part) {
    choice_->current(part);
    room_->free_children();
    Node& page = home_ == Home::Lobby ? static_cast<Node&>(room_->add<Scroll>().expand_y()) : *room_;
    if (part == BOARDS) page.add<BoardsPanel>();
    else page.add<RatingPanel>();
}
