// Five stars for a value from 0 to 5.
#pragma once
#include "platform/tree/Node.h"

class StarRating : public Fluent<StarRating> {
public:
    StarRating() { min_size(130, 24).pointer(Pointer::Ignore); }
    StarRating& value(double value);

protected:
    void draw(Canvas& canvas) override;

private:
    double value_ = 0;
};
