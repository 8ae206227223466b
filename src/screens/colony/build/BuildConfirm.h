// Asks before something is built, raised or taken down: what it brings, what it costs, what is missing, where that comes
// from and how soon. It never acts and never closes by itself; whoever shows it does both.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Layer.h"

class NeonButton;
class NeonPanel;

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

class BuildConfirm : public Fluent<BuildConfirm, Layer> {
public:
    BuildConfirm();
    void show_request(const BuildRequest& request);    // again while it is open: filled anew in place
    void close();
    bool is_open() const { return open_; }

    Signal<> confirmed, cancelled, turn_pressed;

protected:
    void build() override;
    void resized() override;
    bool input_last(const Event& event) override;
    void notified(Notice notice) override;

private:
    void fill();
    void fill_head();
    void fill_body(Node& column);
    void fill_foot(Node& column);
    void fit();
    bool low() const;                                  // the picture stands beside the words then
    void cancel();

    BuildRequest request_;
    Shown head_shown_, body_shown_, foot_shown_;
    bool open_ = false;
    Handle<Node> scrim_;
    Handle<NeonPanel> window_;
    Handle<Scroll> scroll_;
    Handle<Node> side_, page_, head_, body_, foot_;
};
