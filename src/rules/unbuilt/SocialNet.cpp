// Nobody but the captains.
#include "rules/social/SocialNet.h"

namespace SocialNet {

// done runs before poll() returns, so whatever it uses must be ready before the call.
void poll(bool, double, Done done) { done(); }
void flush_outbox(double, Done done) { done(); }
void apply_counters(int64_t, int64_t) {}
void reset() {}

}
