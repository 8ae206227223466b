// The window in which a new sister of the Vessa is chosen and laid down.
#pragma once
#include "kit/Shown.h"
#include "screens/fleet/YardWindow.h"

class SisterYard : public Fluent<SisterYard, YardWindow> {
public:
    SisterYard();

protected:
    void furnish() override;
    void refresh() override;

private:
    void list_types();
    void add_type(const Text& type);
    void add_price(Node& column, const Text& type);

    Text selected_;
    Shown shown_;
    Handle<Column> types_;
};
