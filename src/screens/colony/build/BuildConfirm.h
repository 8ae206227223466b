// Asks before something is built, raised or taken down: what it brings, what it costs, what is missing, where that comes
// from and how soon. It never acts and never closes by itself; whoever shows it does both.
#pragma once
#include "kit/Shown.h"
#include "kit/widgets/Sheet.h"

// A resource of which there isn't enough.
struct Shortage {
    Text resource, text, hint;                         // how much is missing; where it comes from, and how soon
};

struct BuildRequest {
    enum class Kind : unsigned char { Build, Upgrade, Demolish };

    Kind kind = Kind::Build;
    Text id, name, badge, about, ok;
    int64_t level = 1;                                 // that the picture shows
    Texture land;                                      // where it stands
    List gives, changes, facts;                        // texts
    Record cost;                                       // or what comes back
    double seconds = -1;
    Text warning;                                      // why it can't be done now
    std::vector<Shortage> shortages;
    bool can_turn = false;
};

class BuildConfirm : public Fluent<BuildConfirm, Sheet> {
public:
    BuildConfirm();
    void show_request(const BuildRequest& request);    // again while it is open: filled anew in place

    Signal<> confirmed, cancelled, turn_pressed;

protected:
    Room room(Vec2 window) const override;
    void fill_head() override {}
    void fill() override;
    void leave() override { cancelled(); }
    void pressed_beside(const Event& event) override;
    void gone() override { hide(); }

private:
    void update();
    void add_hero();
    void fill_body();
    void fill_foot();

    BuildRequest request_;
    Shown hero_shown_, body_shown_, foot_shown_;
    Handle<Column> hero_, body_;
};
