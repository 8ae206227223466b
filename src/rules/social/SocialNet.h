// Friends and messages of other players, as the backend tells them. The service of Net drives it.
#pragma once
#include "base/values.h"

#include <functional>

namespace SocialNet {

using Done = std::function<void()>;

void poll(bool in_use, double now, Done done);         // in_use: a view with friends or messages is open
void flush_outbox(double now, Done done);
void apply_counters(int64_t unread, int64_t requests);
void reset();                                          // another account

}
