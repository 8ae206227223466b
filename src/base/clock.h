// Time and calendar. Every clock can be replaced in tests.
#pragma once
#include "base/values.h"

namespace wall {

double now();                                          // Unix seconds
int64_t milliseconds();                                // since the program began
inline double seconds() { return double(milliseconds()) / 1000; }
int64_t zone_minutes();                                // of the local time to UTC, looked up anew each second

void pretend(double unix_seconds);                     // tests: stand still at this moment
void pretend_zone(int64_t minutes);
void advance(double seconds);                          // moves the pretended time, and the milliseconds with it
void back_to_real();

}

struct Date { int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0, weekday = 4; };   // Sunday is 0

Date utc_date(double unix_seconds);
Date local_date(double unix_seconds);
int64_t utc_day(double unix_seconds);                  // days since 1970
Text date_text(double unix_seconds, bool local = true);        // "2031-04-09"
Text short_date(double unix_seconds, bool local = true);       // "09.04.2031"
Text date_and_time(double unix_seconds, bool local = true);    // "09.04 17:05"
double unix_time(const Date& utc);
double unix_time(std::string_view date, double otherwise = 0); // "2031-04-09", with or without "T17:05:00"
