#include "platform/tree/Layer.h"

#include "platform/tree/Stage.h"

Layer::Layer(int number) : number_(number) {
    layer_ = true;
    cover();
}

void Layer::number(int number) {
    if (std::exchange(number_, number) != number && in_tree()) stage().reordered();
}
