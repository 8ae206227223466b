#include "base/clock.h"

#include "base/numbers.h"
#include "base/text.h"

#include <chrono>
#include <ctime>
#include <optional>

namespace {

constexpr int64_t DAY = 86400;
constexpr double EARLIEST = -62135596800.0, LATEST = 253402300799.0;   // the years 1 to 9999

struct Pretended {
    double now;
    int64_t milliseconds;
};

std::optional<Pretended> pretended;
std::optional<int64_t> pretended_zone;

int64_t milliseconds_since_start() {
    using namespace std::chrono;
    static const auto start = steady_clock::now();
    return duration_cast<std::chrono::milliseconds>(steady_clock::now() - start).count();
}

const int64_t started = milliseconds_since_start();

// The player may travel, or change the setting, while the game runs. Looking costs a file, and whole lists ask at once.
void look_at_zone() {
    constexpr int64_t KNOWN = 1000;
    static int64_t looked = -KNOWN;
    if (milliseconds_since_start() - looked < KNOWN) return;
    looked = milliseconds_since_start();
    tzset();
}

int64_t zone_minutes_at(double unix_seconds) {
    if (pretended_zone) return *pretended_zone;

    look_at_zone();
    time_t moment = time_t(clamp(unix_seconds, EARLIEST, LATEST));
    tm local{};
    localtime_r(&moment, &local);
    return local.tm_gmtoff / 60;
}

// Counted in years that begin in March, so that the leap day comes last.
int64_t days_since_1970(int64_t year, int64_t month, int64_t day) {
    year -= month <= 2;
    int64_t era = (year >= 0 ? year : year - 399) / 400;
    int64_t year_of_era = year - era * 400;
    int64_t day_of_year = (153 * (month + (month > 2 ? -3 : 9)) + 2) / 5 + day - 1;
    return era * 146097 + year_of_era * 365 + year_of_era / 4 - year_of_era / 100 + day_of_year - 719468;
}

void set_day(Date& date, int64_t days) {
    int64_t shifted = days + 719468;
    int64_t era = (shifted >= 0 ? shifted : shifted - 146096) / 146097;
    int64_t day_of_era = shifted - era * 146097;
    int64_t year = (day_of_era - day_of_era / 1460 + day_of_era / 36524 - day_of_era / 146096) / 365;
    int64_t day_of_year = day_of_era - (365 * year + year / 4 - year / 100);
    int64_t month = (5 * day_of_year + 2) / 153;

    date.day = int(day_of_year - (153 * month + 2) / 5 + 1);
    date.month = int(month < 10 ? month + 3 : month - 9);
    date.year = int(year + era * 400 + (date.month <= 2));
    date.weekday = int(posmod(days + 4, int64_t(7)));
}

Date date_of(double unix_seconds, bool local) {
    return local ? local_date(unix_seconds) : utc_date(unix_seconds);
}

// Takes the next number of so many digits.
bool take(std::string_view& rest, size_t digits, int& out) {
    int64_t value;
    if (rest.size() < digits || !text::read_whole(rest.substr(0, digits), value) || value < 0) return false;
    rest.remove_prefix(digits);
    out = int(value);
    return true;
}

bool take(std::string_view& rest, char mark) {
    if (rest.empty() || rest[0] != mark) return false;
    rest.remove_prefix(1);
    return true;
}

}


namespace wall {

double now() {
    if (pretended) return pretended->now;
    using namespace std::chrono;
    return duration<double>(system_clock::now().time_since_epoch()).count();
}


int64_t milliseconds() {
    return pretended ? pretended->milliseconds : milliseconds_since_start();
}


int64_t zone_minutes() {
    return zone_minutes_at(now());
}


void pretend(double unix_seconds) {
    pretended = Pretended{unix_seconds, milliseconds()};
}


void pretend_zone(int64_t minutes) {
    pretended_zone = minutes;
}


void advance(double seconds) {
    if (!pretended) pretend(now());
    pretended->now += seconds;
    pretended->milliseconds += nearest_whole(seconds * 1000);
}


void back_to_real() {
    pretended.reset();
    pretended_zone.reset();
}

}


Date utc_date(double unix_seconds) {
    int64_t seconds = to_whole(std::floor(clamp(unix_seconds, EARLIEST, LATEST)));
    int64_t of_day = posmod(seconds, DAY);

    Date date;
    set_day(date, (seconds - of_day) / DAY);
    date.hour = int(of_day / 3600);
    date.minute = int(of_day / 60 % 60);
    date.second = int(of_day % 60);
    return date;
}


Date local_date(double unix_seconds) {
    return utc_date(unix_seconds + double(zone_minutes_at(unix_seconds) * 60));
}


int64_t utc_day(double unix_seconds) {
    return to_whole(std::floor(unix_seconds / double(DAY)));
}


Text date_text(double unix_seconds, bool local) {
    Date d = date_of(unix_seconds, local);
    return fmt("%04d-%02d-%02d", d.year, d.month, d.day);
}


Text short_date(double unix_seconds, bool local) {
    Date d = date_of(unix_seconds, local);
    return fmt("%02d.%02d.%04d", d.day, d.month, d.year);
}


Text date_and_time(double unix_seconds, bool local) {
    Date d = date_of(unix_seconds, local);
    return fmt("%02d.%02d %02d:%02d", d.day, d.month, d.hour, d.minute);
}


double unix_time(const Date& utc) {
    int64_t seconds = int64_t(utc.hour) * 3600 + utc.minute * 60 + utc.second;
    return double(days_since_1970(utc.year, utc.month, utc.day) * DAY + seconds);
}


double unix_time(std::string_view date, double otherwise) {
    Date d;
    bool day = take(date, 4, d.year) && take(date, '-') &&
               take(date, 2, d.month) && take(date, '-') && take(date, 2, d.day);
    if (!day || d.month < 1 || d.month > 12 || d.day < 1 || d.day > 31) return otherwise;

    if (!date.empty()) {
        bool time = (take(date, 'T') || take(date, ' ')) && take(date, 2, d.hour) && take(date, ':') &&
                    take(date, 2, d.minute) && take(date, ':') && take(date, 2, d.second);
        if (!time || d.hour > 23 || d.minute > 59 || d.second > 60) return otherwise;
    }
    return unix_time(d);
}
