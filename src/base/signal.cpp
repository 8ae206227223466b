#include "base/signal.h"

std::weak_ptr<const Owner*> Owner::life() const {
    if (retired_) return {};
    if (!life_) life_ = std::make_shared<const Owner*>(this);
    return life_;
}


void Owner::retire() {
    retired_ = true;
    life_.reset();
}
