// Today's tasks by block, with their rewards to claim, and the time until the next list.
#pragma once
#include "kit/hub/HubCards.h"

class DailyPanel : public Fluent<DailyPanel, Column> {
public:
    DailyPanel();
    void refresh();

    static Text short_left(double seconds);            // "5h", below an hour "12m"

protected:
    void build() override;
    void resized() override;
    void translated() override;

private:
    void show(const Record& progress);
    void add_banner(int64_t claimed, int64_t total);
    void add_block(const Record& block);
    void add_task(Node& in, const Record& task);
    void add_bonus(const Record& bonus, int64_t claimed, int64_t total);
    void show_time();
    bool low() const;                                  // the window has no room for a tall banner

    Handle<Label> time_;
    Handle<HubKit::RingStat> ring_;
    Text shown_;
};
