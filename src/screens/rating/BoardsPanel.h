// The leaderboards: whose world or all of them, which board, its first fifty, and the player's own place below.
#pragma once
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"

class BoardsPanel : public Fluent<BoardsPanel, Column> {
public:
    BoardsPanel();
    static Owned<Node> in_sheet();                     // over the lobby, or over the game

protected:
    void build() override;
    void translated() override { fill(); }

private:
    void fill();
    void add_scope(Node& row);
    void add_groups();
    void add_head();
    void fill_list();
    void fit_list();
    void choose(const Text& board);

    Handle<Scroll> list_;
    Handle<Column> own_;
};
