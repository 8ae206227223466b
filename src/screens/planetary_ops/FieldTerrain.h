// The ground under a field map. It is drawn once; only the clouds above it move.
#pragma once
#include "platform/tree/Node.h"
#include "rules/planetary_ops/Field.h"

class FieldTerrain : public Fluent<FieldTerrain> {
public:
    explicit FieldTerrain(const Field& field);

protected:
    void draw(Canvas& canvas) override;
    void step(double dt) override;

private:
    const Field& field_;
};
