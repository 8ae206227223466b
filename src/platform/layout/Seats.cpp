#include "platform/layout/Seats.h"

std::vector<Seats::Seat>& Seats::pool() {
    static std::vector<Seat> seats;
    return seats;
}

void Seats::raise(size_t i, float least, float ratio) {
    Seat& seat = pool()[begin_ + i];
    seat.least = seat.size = std::max(seat.least, least);
    seat.ratio = std::max(seat.ratio, ratio);
}

float Seats::sum(float gap) const {
    float sum = 0;
    for (size_t i = begin_; i < begin_ + count_; ++i) sum += pool()[i].size;
    return count_ > 0 ? sum + gap * float(count_ - 1) : 0;
}

// Whoever would get less than the least size keeps that, and the others share again without it.
void Seats::share(float room, float gap) {
    if (count_ == 0) return;
    room -= gap * float(count_ - 1);

    auto& seats = pool();
    for (size_t i = begin_; i < begin_ + count_; ++i) seats[i].settled = seats[i].ratio <= 0;

    double unit = 0;
    for (bool again = true; again;) {
        double left = room, ratios = 0;
        for (size_t i = begin_; i < begin_ + count_; ++i) {
            if (seats[i].settled) left -= seats[i].size;
            else ratios += seats[i].ratio;
        }
        if (ratios <= 0) return;

        again = false;
        unit = left / ratios;
        for (size_t i = begin_; i < begin_ + count_; ++i) {
            if (seats[i].settled || unit * seats[i].ratio >= seats[i].least) continue;
            seats[i].settled = again = true;
        }
    }

    double exact = 0;
    float given = 0;
    for (size_t i = begin_; i < begin_ + count_; ++i) {
        if (seats[i].settled) continue;
        exact += unit * seats[i].ratio;
        seats[i].size = float(std::round(exact)) - given;
        given += seats[i].size;
    }
}
