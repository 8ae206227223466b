#include "base/files.h"
#include "tests/bench/bench.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <new>
#include <string>
#include <sys/wait.h>
#include <time.h>
#include <unistd.h>

namespace {

int64_t allocated = 0;

}


void* operator new(size_t size) {
    ++allocated;
    if (void* made = std::malloc(size)) return made;
    std::abort();
}

void operator delete(void* old) noexcept { std::free(old); }

void operator delete(void* old, size_t) noexcept { std::free(old); }


namespace {

struct Measured {
    const char* unit;
    std::function<double()> value;
};

std::map<std::string, Measured>& measures() {
    static auto& all = *new std::map<std::string, Measured>;
    return all;
}

double time_of(const std::function<void()>& work, int64_t runs) {
    auto start = std::chrono::steady_clock::now();
    for (int64_t i = 0; i < runs; ++i) work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

}


namespace bench {

int64_t allocations() { return allocated; }

Measure::Measure(const char* name, const char* unit, std::function<double()> value) {
    if (measures().try_emplace(name, Measured{unit, std::move(value)}).second) return;
    std::fprintf(stderr, "two measures are called %s\n", name);
    std::abort();
}


double milliseconds(const std::function<void()>& work) {
    constexpr double BATCH_MS = 10, ENOUGH_MS = 300;
    constexpr int FEWEST = 3;

    int64_t runs = 1;
    double best = time_of(work, runs), spent = best;
    while (best * double(runs) < BATCH_MS) {
        runs *= 2;
        double batch = time_of(work, runs);
        spent += batch;
        best = batch / double(runs);
    }
    for (int batch = 0; batch < FEWEST || spent < ENOUGH_MS; ++batch) {
        double took = time_of(work, runs);
        spent += took;
        best = std::min(best, took / double(runs));
    }
    return best;
}

double thread_ms() {
    timespec spent = {};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &spent);
    return double(spent.tv_sec) * 1e3 + double(spent.tv_nsec) / 1e6;
}

}


namespace {

// In a process of its own: none finds what another has left behind, and a list of them measures what each does alone.
std::vector<double> apart(const std::function<std::vector<double>()>& values) {
    int ends[2];
    if (pipe(ends)) return {};
    const pid_t child = fork();
    if (child == 0) {
        for (double value : values())
            if (write(ends[1], &value, sizeof value) < 0) break;
        _exit(0);
    }
    close(ends[1]);
    std::vector<double> found;
    for (double value; read(ends[0], &value, sizeof value) == sizeof value;) found.push_back(value);
    close(ends[0]);
    waitpid(child, nullptr, 0);
    return found;
}

bool print(const std::string& name, const Measured& measured) {
    const std::vector<double> found = apart([&] { return std::vector{measured.value()}; });
    const bool fine = !found.empty() && !std::isnan(found[0]);
    if (fine) std::printf("%s %.4g %s\n", name.c_str(), found[0], measured.unit);
    else std::fprintf(stderr, "%s could not be measured\n", name.c_str());
    std::fflush(stdout);
    return fine;
}

}


namespace bench {

double slowest_frame(const std::function<std::vector<double>()>& scene) {
    constexpr int RUNS = 5;
    std::vector<double> least = apart(scene);
    for (int run = 1; run < RUNS; ++run) {
        const std::vector<double> again = apart(scene);
        if (again.size() != least.size()) return NAN;
        for (size_t i = 0; i < least.size(); ++i) least[i] = std::min(least[i], again[i]);
    }
    return least.empty() ? NAN : *std::max_element(least.begin(), least.end());
}

}

// Without arguments all, else those whose names begin with one of them.
int main(int count, char** arguments) {
    packaged::set_root(SOURCE_FOLDER);
    user::set_root((std::filesystem::temp_directory_path() / "vantor-vessa-bench").string());
    bool any = false, fine = true;
    for (auto& [name, measured] : measures()) {
        auto begins_it = [&known = name](const char* start) { return known.starts_with(start); };
        bool wanted = count < 2 || std::any_of(arguments + 1, arguments + count, begins_it);
        if (!wanted) continue;
        fine = print(name, measured) && fine;
        any = true;
    }
    if (!any) std::fprintf(stderr, "no measure has that name\n");
    return any && fine ? 0 : 1;
}
