// The living sky behind every screen. Each star system has its own; each screen moves its sun and changes its mood.
#pragma once
#include "kit/pictures/CometStreak.h"
#include "platform/tree/Snapshot.h"
#include "platform/widgets/Picture.h"
#include "rules/core/SkyLogic.h"

class UiBackground : public Fluent<UiBackground> {
public:
    static constexpr int ORDER = -2;                   // above it, at -1, is what screens show behind the bars too

    UiBackground();

    void set_screen(const Text& name);
    void set_dim(float share);                         // 0.2 to 1
    void refresh_star();                               // where the mothership is now
    void look_from(int64_t system);                    // or from there; -1: from the mothership again
    void apply_sky(const SkyLogic::Sky& sky);

protected:
    void build() override;
    void step(double dt) override;
    void resized() override;

private:
    struct Mood {
        Colour a, b, c, ember;
        float neb, band, stars, limb, dim, sun, sight;
        Mood mixed(const Mood& to, float t) const;
    };
    static Mood mood_of(const Text& screen);

    void send_mood();
    void bake();
    void fit_view();
    void follow_strength();
    void live(double dt);

    std::shared_ptr<Material> space_, pattern_;
    bool weak_ = false, crisp_ = false;
    Mood mood_;
    float dim_ = 1, mood_dim_ = 1, glow_ = 0.8f;
    Vec2 star_ = {0.84f, 0.1f}, shift_;
    bool shown_ = false, has_sky_ = false, open_ = false;
    SkyLogic::Sky sky_;
    Text signature_;
    int64_t looks_from_ = -1;
    int generation_ = 0, painted_ = 0;                 // of the sky, and of the gas that was asked for last
    double time_ = 0;                                  // of its life
    uint64_t shown_values_ = 0;                        // version of what the picture was painted with
    Tween change_, nebula_;
    Handle<Snapshot> gas_, view_;
    Handle<CometStreak> comet_;
};
