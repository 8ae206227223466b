#include "base/steady.h"

#include <cmath>
#include <limits>

namespace steady {

namespace {

constexpr double LN2 = 0.6931471805599453;
constexpr double LN2_HIGH = 0x1.62e42feep-1;           // short enough that its multiples are exact
constexpr double LN2_LOW = 0x1.a39ef35793c76p-33;
constexpr double SQRT_HALF = 0.7071067811865476;

constexpr double QUARTER_TURN = 1.5707963267948966;
constexpr double QUARTER_HIGH = 0x1.921fb544p0;
constexpr double QUARTER_LOW = 0x1.0b4611a626331p-34;

// Σ term / n!, from the smallest term up.
double sine_near_zero(double a) {
    double square = a * a, sum = 0;
    for (int n = 19; n >= 3; n -= 2) sum = square / (n * (n - 1)) * (1 - sum);
    return a * (1 - sum);
}

double cosine_near_zero(double a) {
    double square = a * a, sum = 0;
    for (int n = 20; n >= 2; n -= 2) sum = square / (n * (n - 1)) * (1 - sum);
    return 1 - sum;
}

// The sine of an angle that is `quarters` quarter turns further on.
double sine_after(double angle, int quarters) {
    double turns = std::round(angle / QUARTER_TURN);
    double rest = angle - turns * QUARTER_HIGH - turns * QUARTER_LOW;
    int quarter = (int(std::fmod(turns, 4)) + 4 + quarters) % 4;
    double value = quarter % 2 == 0 ? sine_near_zero(rest) : cosine_near_zero(rest);
    return quarter < 2 ? value : -value;
}

}


double ln(double v) {
    if (std::isnan(v) || v < 0) return std::numeric_limits<double>::quiet_NaN();
    if (v == 0) return -std::numeric_limits<double>::infinity();
    if (std::isinf(v)) return v;

    int power;
    double part = std::frexp(v, &power);
    if (part < SQRT_HALF) {
        part *= 2;
        --power;
    }

    // ln part = 2 artanh s
    double s = (part - 1) / (part + 1), square = s * s, sum = 0;
    for (int n = 23; n >= 1; n -= 2) sum = sum * square + 1.0 / n;
    return power * LN2_HIGH + (power * LN2_LOW + 2 * s * sum);
}

double exp(double v) {
    if (std::isnan(v)) return v;
    if (v > 709.78) return std::numeric_limits<double>::infinity();
    if (v < -745.2) return 0;

    double power = std::round(v / LN2);
    double rest = v - power * LN2_HIGH - power * LN2_LOW, sum = 1;
    for (int n = 14; n >= 1; --n) sum = 1 + rest / n * sum;
    return std::ldexp(sum, int(power));
}

double pow(double base, double exponent) {
    return base > 0 ? exp(exponent * ln(base)) : 0;
}

double halved(double times) { return exp(-LN2 * times); }


double sin(double angle) {
    return std::isfinite(angle) ? sine_after(angle, 0) : std::numeric_limits<double>::quiet_NaN();
}

double cos(double angle) {
    return std::isfinite(angle) ? sine_after(angle, 1) : std::numeric_limits<double>::quiet_NaN();
}

}
