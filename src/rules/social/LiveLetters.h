// Letters between the player and other players. What is sent shows at once, is tried again when the line breaks, and never
// arrives twice. Kept in memory only; SocialNet says when to look for news.
#pragma once
#include "rules/social/People.h"

#include <functional>

namespace LiveLetters {

using Done = std::function<void()>;

Threads threads();
ChatMessages messages(const Text& id);                 // the newest last
int64_t unread();
void mark_read(const Text& id);
void send(const Text& id, const Text& message);
bool retry(const Text& id, const Text& message);       // one that has failed

void load_threads(const Done& done);
void load_history(const Text& id, const Done& done);   // unless it is up to date
void flush(double now, const Done& done);              // what has to be tried again
void expect(int64_t unread);                           // before the first threads have come
void forget(const Text& id);
void reset();

}
