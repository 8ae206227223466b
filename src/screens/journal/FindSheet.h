// Rises from the bottom of a phone's screen with the details of an entry.
#pragma once
#include "platform/layout/Scroll.h"
#include "screens/journal/FindDetail.h"

class FindSheet : public Fluent<FindSheet> {
public:
    FindSheet();
    FindDetail& tell(const JournalLogic::Find& find);

    Signal<> closed;                                   // a press beside it, or the way back

protected:
    void build() override;
    void resized() override { fit(); }
    bool input(const Event& event) override;
    bool input_last(const Event& event) override;

private:
    void fit();

    Handle<Panel> panel_;
    Handle<Scroll> scroll_;
    Handle<Column> foot_;                              // the way there, in sight however long the rest is
    Handle<FindDetail> detail_;
};
