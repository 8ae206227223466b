// Sends scouts to one enemy and follows them: how many, how long, how risky, and what came of it.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"

class ReconBar : public Fluent<ReconBar, Column> {
public:
    explicit ReconBar(const Text& target);

protected:
    void build() override;
    void translated() override;

private:
    void refresh();
    Text terms() const;
    void add_flight();
    void add_outcome();
    void add_order();
    void choose(int64_t scouts);
    void follow_flight();

    Text target_;
    Shown shown_;
    int64_t scouts_ = 0;
};
