// The league: the player on the scales, the three heaviest, the top ten and the neighbours.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "platform/widgets/Label.h"
#include "rules/rating/RatingLogic.h"

class RatingPanel : public Fluent<RatingPanel, Column> {
public:
    RatingPanel() { name("RatingPanel").expand_x(); }

protected:
    void build() override;
    void translated() override { refresh(); }
    void resized() override { later_once("refresh", [this] { refresh(); }); }

private:
    static constexpr float WIDE = 900, MOST = 1240;

    void refresh();
    void add_frame(bool playing);
    void fill_player(const RatingLogic::Entry& me);
    void fill_lists(const std::vector<RatingLogic::Entry>& board, size_t place);
    void add_reward(Node& in);
    void add_boards(Node& in);
    void add_podium(Node& in, const std::vector<RatingLogic::Entry>& board);
    void add_rows(Node& in, const std::vector<RatingLogic::Entry>& board, size_t from, size_t to);
    static Text time_to_weighing();
    bool wide() const { return width() >= WIDE; }

    RatingLogic::Scale scale_ = RatingLogic::Scale::Total;
    Shown frame_, shown_;
    Handle<Column> scales_, player_, lists_;
    bool swung_ = false;
    Handle<Label> countdown_;
};
