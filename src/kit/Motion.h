// Everything that moves in the interface moves through here: one set of lengths and curves, a budget of optional
// animations, and one switch that keeps things still. What may not move is put where it would have ended, at once.
#pragma once
#include "base/palette.h"
#include "platform/widgets/Picture.h"

#include <functional>

namespace UiKit {

inline constexpr double EASE_T = 0.22, T_HOVER = 0.15, T_PRESS_IN = 0.1, T_PRESS_OUT = 0.16, T_APPEAR = 0.26, T_LEAVE = 0.19,
                        T_SCAN = 0.38, T_RIPPLE = 0.42, T_TAB = 0.18, T_COUNT = 0.35, T_FLASH = 0.25, T_BRACKET = 0.2;
inline constexpr double D_FAST = 0.12, D_BASE = 0.2, D_SLOW = 0.32, D_EXIT = 0.14, D_SPRING = 0.3, D_REDUCED = 0.12;
inline constexpr float SHIFT_S = 8, SHIFT_M = 16, SHIFT_L = 24;
inline constexpr double STAGGER = 0.035, CTA_PERIOD = 2.6;
inline constexpr int STAGGER_MAX = 8, MAX_TWEENS = 16, MAX_SHINE = 8;
inline constexpr float POP_SCALE = 0.96f, PRESS_SCALE = 0.97f, BUMP_SCALE = 1.12f;

inline constexpr Ease OUT = Ease::CubicOut, EMPH = Ease::QuintOut, IN = Ease::CubicIn, SPRING = Ease::BackOut;

enum class Side : unsigned char { Left, Right, Top, Bottom };

using Then = std::function<void()>;

// An animation of the node, or an empty one when it is refused. Essential ones are only refused off the tree.
Tween tween(Node& node, bool essential = false);
int tween_budget();

// While the player reads, all that moves by itself keeps to the steps of the stage: true in frames in which one is due.
constexpr double READS_AFTER = 4;                      // seconds without a touch
bool step_is_due();

// The same for what only adorns. Signs rest when nobody is there; pictures already while he reads, since each of them costs as
// much as a page full of signs.
bool signs_move();
bool pictures_move();

// The time of an ornament, a picture unless told. It goes on where it stopped.
class OrnamentTime {
public:
    bool passes(const Node& node, double dt, bool moves = pictures_move());    // in its step; false while it rests
    operator double() const { return time_; }

private:
    double time_ = 0, waited_ = 0;
};

bool is_weak();                                        // phones, and devices whose pictures take long
bool reduce_motion();
void set_reduce_motion(bool on);                       // kept in the saved game, when there is one
void debug_reduce_motion(int forced);                  // -1: as saved, 0: off, 1: on

// Coming and going. A node has one such animation; a new one ends the last.
Tween reveal(Node& node, Vec2 from = {0, SHIFT_S}, double seconds = D_BASE, double delay = 0);
Tween pop_in(Node& node, double delay = 0, float from_scale = POP_SCALE);
Tween slide_in(Node& node, Side from = Side::Bottom, float distance = SHIFT_L, double delay = 0);
void fade_in(Node& node, Vec2 from = {0, 12}, double seconds = EASE_T);
Tween pop_out(Node& node, Then then = {});
Tween slide_out(Node& node, Side to = Side::Bottom, Then then = {}, float distance = SHIFT_L);
Tween fade(Node& node, float from, float to, double seconds = D_BASE, Then then = {});

// Darkens what lies below a dialog. The owner frees it.
ColourRect& scrim(Node& host, float alpha = 0.66f, const Colour& colour = palette::GRAPHITE);
void scrim_out(ColourRect* overlay, Then then = {});

// Answers to the player's hand.
void press(Node& node, bool down);
void bump(Node& node, float peak = BUMP_SCALE);
void shake(Node& node, float by = 3);
Tween roll(Node& node, std::function<void(float)> setter, float from, float to, double seconds = T_COUNT);
void haptic(bool primary);                             // phones only

// A value that glides to its target and has its node drawn anew on the way, or tells `show`. It jumps where less than a
// fiftieth is missing, where nobody sees it, and in no time.
class Gliding {
public:
    Gliding(float value = 0);
    void to(Node& node, float target, double seconds = T_TAB, std::function<void(float)> show = {});
    Gliding& from(float value);                        // where the next move begins
    bool moves() const { return move_.running(); }
    bool is_new() const;                               // made in this frame: it begins at its first target
    operator float() const { return value_; }

private:
    float value_;
    int64_t made_;
    Tween move_;
};

}
