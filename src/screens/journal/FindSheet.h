// Rises from the bottom of a phone's screen with the details of an entry.
#pragma once
#include "kit/widgets/Sheet.h"
#include "screens/journal/FindDetail.h"

class FindSheet : public Fluent<FindSheet, Sheet> {
public:
    explicit FindSheet(const JournalLogic::Find& find) : find_(find) {}

protected:
    Node& add_panel() override;
    Room room(Vec2 window) const override;
    void come_in(Node& panel) override;
    void fill_head() override {}
    void fill() override;

private:
    JournalLogic::Find find_;
};
