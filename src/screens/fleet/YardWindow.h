// A window of a shipyard: what there is to read and to order, as the stocks are now.
#pragma once
#include "kit/widgets/Sheet.h"

class YardWindow : public Fluent<YardWindow, Sheet> {
public:
    YardWindow(const Text& title, float widest, Place place = Middle);

protected:
    void translated() override { close(); }            // it is made for one language; whoever changes that opens it again
    void fill() final;

    virtual void furnish() = 0;                        // again when the window gets another size
    virtual void refresh() = 0;                        // whenever the game or its wallet changes
};
