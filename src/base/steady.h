// Logarithm, power and angles with the same last digit on every device. The C libraries differ there, and a world that
// is made from a seed must not. Accurate to about 1e-15.
#pragma once

namespace steady {

double ln(double v);                                   // -infinity at 0, NaN below
double exp(double v);
double pow(double base, double exponent);              // 0 for a base that is not above 0
double halved(double times);                           // what is left of 1 after so many half-lives
double sin(double angle);
double cos(double angle);

}
