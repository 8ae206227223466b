// Arithmetic that gives the same result on every device.
#pragma once
#include <cmath>
#include <concepts>
#include <cstdint>

constexpr double PI = 3.14159265358979323846;
constexpr double TAU = 2 * PI;

// Unlike the standard one it is defined for lo > hi: clamp(4, 5, 3) is 5.
template <class T> constexpr T clamp(T v, T lo, T hi) { return v < lo ? lo : v > hi ? hi : v; }

inline double or_zero(double v) { return std::isfinite(v) ? v : 0; }   // what is no number counts as none
int64_t to_whole(double v);                            // cuts toward zero, saturates; NaN is 0
inline double nearest(double v) { return std::round(v); }   // halves away from zero
inline int64_t nearest_whole(double v) { return to_whole(std::round(v)); }
double snapped(double v, double step);                 // halves upward; step 0 leaves v

double posmod(double v, double by);                    // in 0..by, also for negative v; 0 when by is 0
int64_t posmod(int64_t v, int64_t by);
template <std::integral V, std::integral By> int64_t posmod(V v, By by) { return posmod(int64_t(v), int64_t(by)); }

inline double lerp(double a, double b, double t) { return a + (b - a) * t; }
double inverse_lerp(double a, double b, double v);     // 0 when a equals b
double smoothstep(double from, double to, double v);
double move_toward(double v, double target, double step);
inline double smoothing(double rate, double dt) { return 1 - std::exp(-rate * dt); }

bool nearly(double a, double b);                       // within 1e-5 of the magnitude, at least 1e-5
