#include "platform/delivery/Delivery.h"

#ifdef __EMSCRIPTEN__
#include "base/files.h"

#include <emscripten.h>
#include <unordered_map>
#include <vector>

namespace {

// What lies in the place of a file that is still to come: for a picture the head of an empty one of the same size, for
// others nothing. See web/pack.js.
constexpr int64_t LONGEST_STUB = 26;

std::unordered_map<std::string, std::vector<std::function<void()>>> awaited;

}

extern "C" EMSCRIPTEN_KEEPALIVE void delivery_arrived(const std::string* file) {
    auto waiting = awaited.extract(*file);
    for (auto& arrived : waiting.mapped()) arrived();
}

bool delivery::is_here(const std::string& file) { return packaged::size(file) > LONGEST_STUB; }

void delivery::send_for(const std::string& file, std::function<void()> arrived) {
    if (is_here(file)) return arrived();

    auto [waiting, is_new] = awaited.try_emplace(file);
    waiting->second.push_back(std::move(arrived));
    if (is_new) EM_ASM({ Module.deliver(UTF8ToString($0)).then(() => _delivery_arrived($1)); }, file.c_str(), &waiting->first);
}

extern "C" EMSCRIPTEN_KEEPALIVE void delivery_complete(std::function<void()>* then) {
    (*then)();
    delete then;
}

void delivery::when_complete(std::function<void()> then) {
    EM_ASM({ Module.rest.then(() => _delivery_complete($0)); }, new std::function<void()>(std::move(then)));
}

#else

void delivery::when_complete(std::function<void()> then) { then(); }

bool delivery::is_here(const std::string&) { return true; }

void delivery::send_for(const std::string&, std::function<void()> arrived) { arrived(); }

#endif
