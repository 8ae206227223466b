#include "kit/Unread.h"

namespace {

constexpr int ABOVE_ALL = 1000;
constexpr double SECONDS = 0.6;

}

Unread::Unread() : Fluent(ABOVE_ALL) { pointer(Pointer::Ignore); }

void Unread::build() {
    after(SECONDS, [this] { free(); });
}

bool Unread::input_first(const Event& event) {
    return event.kind == Event::Press || event.kind == Event::TouchPress || event.kind == Event::KeyPress;
}
