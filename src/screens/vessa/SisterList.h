// The Vessa and her sisters: where each is, what she is good for and how she gets better, and where she could be sent.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "screens/vessa/SisterYard.h"

class Label;
class NeonButton;

class SisterList : public Fluent<SisterList, Column> {
public:
    SisterList();
    bool show_vessa(const Text& id);                   // opens her card; false when there is no such ship

protected:
    void build() override;
    void translated() override;

private:
    void refresh();
    void follow_work();
    void open_yard();

    Text selected_;
    bool all_ = false;                                 // else only the first ones and the one that is open
    Shown shown_;
    Handle<Label> title_, rules_;
    Handle<Column> cards_;
    Handle<NeonButton> how_, more_, yard_button_;
    Handle<SisterYard> yard_;
};
