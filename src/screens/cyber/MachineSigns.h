// How machines look from afar: a hologram that does not hold still, the trace of their signal, and how far they have come.
#pragma once
#include "platform/tree/Node.h"
#include "rules/cyber/CyberLogic.h"

// Flickers while it is seen, unless the player wants things at rest.
class MachineSign : public Fluent<MachineSign> {
protected:
    MachineSign() { pointer(Pointer::Ignore); }
    void build() override;

    double time_ = 0;
};

class MachineHologram : public Fluent<MachineHologram, MachineSign> {
public:
    MachineHologram(const CyberLogic::Contact& contact, double corruption);    // from 0 to 1

protected:
    void draw(Canvas& canvas) override;

private:
    void draw_frame(Canvas& canvas) const;
    void draw_debris(Canvas& canvas) const;

    Texture picture_;
    Colour accent_;
    int64_t seed_;
    double corruption_;
};

class MachineSignal : public Fluent<MachineSignal, MachineSign> {
public:
    MachineSignal(const Text& contact, double strength);

protected:
    void draw(Canvas& canvas) override;

private:
    int64_t seed_;
    double strength_;
};

// A notch for each level that waves can reach.
class ThreatNotches : public Fluent<ThreatNotches> {
public:
    ThreatNotches(int64_t level, int64_t highest) : level_(level), highest_(std::max<int64_t>(highest, 1)) { pointer(Pointer::Ignore); }

protected:
    void draw(Canvas& canvas) override;

private:
    int64_t level_, highest_;
};
