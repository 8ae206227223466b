// Today's tasks by block, with their rewards to claim, and the time until the next list.
#pragma once
#include "rules/daily/DailyLogic.h"
#include "screens/hub/TermPanel.h"

class DailyPanel : public Fluent<DailyPanel, TermPanel> {
protected:
    Term term() const override;
    List content() override;
    void show() override;

private:
    void add_banner(int64_t claimed, int64_t total);
    void add_block(const DailyLogic::Block& block);
    void add_task(Node& in, const DailyLogic::Task& task);
    void add_bonus(const DailyLogic::Progress& today);
    void lead_to(Node& row);
    bool low() const;                                  // the window has no room for a tall banner

    bool led_ = false;                                 // to the first reward that can be claimed
};
