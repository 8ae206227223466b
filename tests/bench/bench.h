// What `./bench` measures: one line each, `name value unit`. A file in this folder holds the measures of one area.
#pragma once
#include <functional>
#include <vector>

namespace bench {

// At namespace scope: static bench::Measure measure("galaxy_ms", "ms", [] { return bench::milliseconds(make_galaxy); });
struct Measure {                                       // a value that is no number: it could not be measured
    Measure(const char* name, const char* unit, std::function<double()> value);
};

// What one run takes: the best of many batches, since other programs only ever slow it down.
double milliseconds(const std::function<void()>& work);
inline double nanoseconds(const std::function<void()>& work) { return milliseconds(work) * 1e6; }

// The slowest frame of a scene, in milliseconds of processor time of our own thread. The scene answers one number a frame
// and is played several times, each time in a process of its own; of each frame the quickest counts.
double slowest_frame(const std::function<std::vector<double>()>& scene);
double thread_ms();                                    // spent so far

int64_t allocations();                                 // since the start of the program

// Keeps the compiler from leaving out a result that nobody reads.
template <class T> void keep(const T& value) { asm volatile("" : : "r,m"(value) : "memory"); }

}
