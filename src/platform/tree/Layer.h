// Stands above the normal tree and covers the window, wherever it was added; higher numbers above lower ones.
// It lets the pointer through where nothing stands. It is hidden and freed with its parent.
#pragma once
#include "platform/tree/Node.h"

class Layer : public Fluent<Layer> {
public:
    explicit Layer(int number);

    int number() const { return number_; }
    void number(int number);

private:
    int number_;
};
