#include "screens/planetary_ops/Expedition.h"

#include "kit/audio/AudioHub.h"
#include "kit/Unread.h"

void Expedition::build() {
    connect_field();
    screen_ = &add<FieldScreen>(field_).cover();
    screen_->unit_chosen.connect(this, [this](Landing::Unit unit) {
        FieldOrders::select(field_, unit);
        screen_->refresh();
    });
    screen_->ordered.connect(this, [this](const Text& id) { order(id); });
    screen_->commanded.connect(this, [this](const FieldMap::Command& tap) { command(tap); });
    sounds_->file("01-deployment");
}

void Expedition::connect_field() {
    field_.feedback.connect(this, [this](const Text& cue) { sounds_->cue(cue); });
    field_.sound.connect(this, [this](const Text& file) { sounds_->file(file); });
    field_.voice.connect(this, [](const Field::Voice& line) { AudioHub::voice(line.id, line.priority, line.group); });
    field_.finished.once(this, [this](const Landing::Report& report) { finished(report); });
}

void Expedition::step(double dt) { Deployment::advance(field_, dt); }

void Expedition::notified(Notice notice) {
    if (notice == Notice::WindowResized && camera_) after_frames(2, [this] { open_camera(); });       // it goes with the old screen
    if (notice != Notice::Paused && notice != Notice::WindowFocusOut && notice != Notice::CloseRequest) return;
    Deployment::suspend(field_);
    screen_->refresh();
}

void Expedition::back() {
    if (catalogue_) return catalogue_->free();
    FieldOrders::request_evacuation(field_);
    screen_->refresh();
}

void Expedition::order(const Text& id) {
    if (id == "build" || id == "train") open_catalogue(id == "train");
    else if (id == "camera") open_camera();
    else if (id == "pause") FieldOrders::toggle_pause(field_);
    else if (id == "leave") leave();
    else FieldOrders::order(field_, id);
    if (screen_) screen_->refresh();
}

// The question takes the place of the button.
void Expedition::leave() {
    if (!field_.evacuating) add<Unread>();
    FieldOrders::evacuate(field_);
}

void Expedition::command(const FieldMap::Command& tap) {
    const Landing::Unit chosen = field_.selection;
    const FieldOrders::Catalogue wanted = FieldOrders::map_order(field_, {tap.point, tap.radius, tap.direct, tap.touch, tap.inspect});
    if (wanted.kind) open_catalogue(wanted.kind == wanted.Vehicles, wanted.chosen);
    if (!tap.direct && !tap.touch && chosen == field_.selection) explain_buttons(tap);
    screen_->refresh();
}

// The left button only chooses. Who wants to send somebody with it is told of the other one.
void Expedition::explain_buttons(const FieldMap::Command& click) {
    const FieldMotion::Pose* unit = screen_->map().motion.pose(field_.selection);
    const bool on_itself = unit && unit->position.distance(click.point) < std::max(click.radius.x, click.radius.y);
    if (unit && !on_itself && field_.selection != Landing::Unit::Harvester && !field_.paused) FieldOrders::note(field_, "right_button");
}

void Expedition::open_catalogue(bool vehicles, const Text& first) {
    if (catalogue_ || !FieldOrders::can_open_catalogue(field_)) return;
    field_.catalogue_open = true;
    catalogue_ = &add<BuildOrders>(field_, vehicles, first);           // the screen is made anew when a phone is turned
    catalogue_->ordered.connect(this, [this](const Text& id) { FieldOrders::order(field_, id); });
    catalogue_->closed.connect(this, [this, vehicles] {
        field_.catalogue_open = false;
        later([this, vehicles] {
            screen_->refresh();
            screen_->focus_order(vehicles ? "train" : "build");
        });
    });
}

void Expedition::open_camera() {
    if (camera_ || field_.drone_state == Landing::Drones::Docked || field_.ended) return;
    camera_ = &screen_->add<ConstructionCamera>(field_, screen_->map());
}
