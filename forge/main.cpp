// Makes the pictures of the game from their recipes, and the tables that say what stands in them. Only what is new or
// has changed is painted.
//
//     forge                 all of them
//     forge keyart npc/     those whose files are called so
//     forge --processes=2   side by side; each takes the next one that is left
#include "base/random.h"
#include "base/text.h"
#include "forge/Brush.h"
#include "forge/Field.h"
#include "forge/Files.h"
#include "forge/Globes.h"
#include "forge/Grounds.h"
#include "forge/Illustrations.h"
#include "forge/Portraits.h"
#include "forge/Scenery.h"
#include "forge/Ships.h"
#include "forge/SmallThings.h"
#include "forge/Textures.h"
#include "forge/Things.h"
#include "forge/Worlds.h"

#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <filesystem>

namespace {

struct Request {
    std::vector<Text> names;
    int processes = 1;

    bool wants(const Job& job) const {
        return names.empty() || std::any_of(names.begin(), names.end(), [&](const Text& name) { return text::has(job.file, name); });
    }
};

Request read(int count, char** arguments) {
    Request request;
    for (int i = 1; i < count; ++i)
        if (std::sscanf(arguments[i], "--processes=%d", &request.processes) != 1) request.names.push_back(arguments[i]);
    return request;
}

Jobs all() {
    Jobs jobs;
    for (const auto& of_a_kind : {portraits, scenery, ships, small_things, things, grounds, field, illustrations, textures, globes, worlds})
        for (Job& job : of_a_kind()) jobs.push_back(std::move(job));
    return jobs;
}


std::string path(const Text& file) { return std::string(SOURCE_FOLDER) + "/" + file.c_str(); }

// "assets/npc/human.webp" leaves its mark in forge/stamps/npc/human.
std::string mark(const Job& job) {
    return path("forge/stamps/") + std::string(std::filesystem::path(job.file.c_str()).lexically_relative("assets").replace_extension());
}

bool is_stale(const Job& job) { return !std::filesystem::exists(path(job.file)) || content(mark(job)) != job.stamp; }

void renew(const Job& job) {
    write(path(job.file), job.make());
    write(mark(job), job.stamp.c_str());
    std::printf("%s\n", job.file.c_str());
    std::fflush(stdout);
}

// Tables take no time, and have no mark.
void renew_tables(Jobs& jobs) {
    const auto is_table = [](const Job& job) { return job.stamp.empty(); };
    for (const Job& job : jobs)
        if (std::string made; is_table(job) && (made = job.make()) != content(path(job.file))) write(path(job.file), made);
    jobs.erase(std::remove_if(jobs.begin(), jobs.end(), is_table), jobs.end());
}

// The graphics start in each process of its own, so nothing may be painted before.
int paint(const Jobs& jobs, int processes) {
    void* shared = mmap(nullptr, sizeof(std::atomic<size_t>), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    auto& next = *new (shared) std::atomic<size_t>(0);
    for (int i = 0; i < processes; ++i) {
        if (fork() != 0) continue;
        if (!brush::ready()) std::_Exit(1);
        for (size_t mine; (mine = next++) < jobs.size();) renew(jobs[mine]);
        std::_Exit(0);
    }
    int faults = 0, status = 0;
    while (wait(&status) > 0) faults += status != 0;
    return faults;
}

}

int main(int count, char** arguments) {
    const Request request = read(count, arguments);
    Jobs jobs = all();
    renew_tables(jobs);
    jobs.erase(std::remove_if(jobs.begin(), jobs.end(), [&](const Job& job) { return !request.wants(job) || !is_stale(job); }), jobs.end());
    const int faults = jobs.empty() ? 0 : paint(jobs, request.processes);
    if (faults == 0) std::printf("%d painted\n", int(jobs.size()));
    else std::puts("there are no graphics here, or a painter failed");
    return faults != 0;
}
