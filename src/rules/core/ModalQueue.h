// Windows that must not pile up wait here; the main screen opens one at a time, when nothing else is in the way.
#pragma once
#include "base/signal.h"
#include "base/values.h"

#include <functional>

namespace ModalQueue {

// An id that waits already keeps its first opener. With an owner, the opener is dropped when he is gone.
void enqueue(const Text& id, std::function<void()> opener);
void enqueue(const Text& id, const Owner* owner, std::function<void()> opener);

bool pump(bool busy);                      // whether an entry was taken off
List pending();
void clear();

}
