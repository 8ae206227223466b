// A packaged JSON document, read on first use and kept; an unreadable one is tried once. Tests replace it. A document
// that is a list stands under `rows`.
#pragma once
#include "base/values.h"
#include <functional>

class Catalogue {
public:
    explicit Catalogue(const char* file) : file_(file) {}   // "data/resources.json"
    Catalogue(const Catalogue&) = delete;
    ~Catalogue();

    const Record& get();                               // frozen; empty when unreadable
    Record operator()() { return get(); }
    bool readable() { get(); return loaded_; }
    void replace(const Record& data);                  // until `reset_catalogues`
    int64_t version() const { return version_; }       // grows with every new content, for caches built from it

private:
    friend void reset_catalogues();
    void keep(const Record& data);
    void note();
    void forget();

    const char* file_;
    Record data_ = Value().record();
    bool loaded_ = false, tried_ = false;
    int64_t version_ = 0;
};

// Static caches hang on these hooks: static OnReset hook([] { known = {}; });
struct OnReset {                                       // a new game, a load and each test
    explicit OnReset(std::function<void()> forget);
};
struct OnFreshStart {                                  // each test only: what outlives a game, as the player's profile
    explicit OnFreshStart(std::function<void()> forget);
};
void reset_caches();
void reset_catalogues();                               // all of these, and forgets what was read or replaced; for tests
