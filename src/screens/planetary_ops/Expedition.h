// An expedition while it is on the ground: gives the field its frames, carries the player's orders to it, and lets it be
// heard. Whoever shows it hears how it ended.
#pragma once
#include "rules/planetary_ops/Deployment.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "screens/planetary_ops/BuildOrders.h"
#include "screens/planetary_ops/ConstructionCamera.h"
#include "screens/planetary_ops/FieldScreen.h"
#include "screens/planetary_ops/FieldSounds.h"

class Expedition : public Fluent<Expedition> {
public:
    Expedition(const Landing::Dossier& dossier, const Deployment::Choices& choices, FieldSounds& sounds)
        : field_(Deployment::start(dossier, choices)), sounds_(&sounds) { cover().pointer(Pointer::Stop); }

    const Field& field() const { return field_; }
    void back();                                       // closes what is open, or else asks whether to leave

    Signal<Landing::Report> finished;

protected:
    void build() override;
    void step(double dt) override;
    void notified(Notice notice) override;

private:
    void connect_field();
    void order(const Text& id);
    void leave();
    void command(const FieldMap::Command& tap);
    void explain_buttons(const FieldMap::Command& click);
    void open_catalogue(bool vehicles, const Text& first = {});
    void open_camera();

    Field field_;
    Handle<FieldSounds> sounds_;
    Handle<FieldScreen> screen_;
    Handle<BuildOrders> catalogue_;
    Handle<ConstructionCamera> camera_;
};
