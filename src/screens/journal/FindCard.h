// One entry in the grid of the journal: its picture, name and kind, and where it was found or is to be looked for.
#pragma once
#include "kit/hub/HubParts.h"
#include "screens/journal/FindPicture.h"

class FindCard : public Fluent<FindCard, HubKit::Pressable> {
public:
    static float height();                             // the same for all

    explicit FindCard(const JournalLogic::Find& find);
    void selected(bool selected);
    void read();                                       // it is new no more

protected:
    void build() override;
    void draw(Canvas& canvas) override;

private:
    JournalLogic::Find find_;
    bool selected_ = false;
    Handle<FindPicture> picture_;
};
