#include "base/numbers.h"

#include "base/values.h"

#include <algorithm>

int64_t to_whole(double v) {
    return detail::cut(v);
}


double snapped(double v, double step) {
    return step == 0 ? v : std::floor(v / step + 0.5) * step;
}


double posmod(double v, double by) {
    if (by == 0) return 0;
    double rest = std::fmod(v, by);
    return rest != 0 && (rest < 0) != (by < 0) ? rest + by : rest;
}


int64_t posmod(int64_t v, int64_t by) {
    if (by == 0 || by == -1) return 0;
    int64_t rest = v % by;
    return rest != 0 && (rest < 0) != (by < 0) ? rest + by : rest;
}


double inverse_lerp(double a, double b, double v) {
    return a == b ? 0 : (v - a) / (b - a);
}


double smoothstep(double from, double to, double v) {
    if (from == to) return v < from ? 0 : 1;
    double t = clamp((v - from) / (to - from), 0.0, 1.0);
    return t * t * (3 - 2 * t);
}


double move_toward(double v, double target, double step) {
    if (std::fabs(target - v) <= step) return target;
    return target > v ? v + step : v - step;
}


bool nearly(double a, double b) {
    if (a == b) return true;
    double magnitude = std::max(std::fabs(a), std::fabs(b));
    return std::fabs(a - b) <= 1e-5 * std::max(magnitude, 1.0);
}
