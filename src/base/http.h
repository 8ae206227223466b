// Calls to other machines, over https alone. They travel in the background; the answers come on this thread, with
// `deliver`. What is sent and received is never logged: it holds what proves who the player is.
#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace http {

struct Call {
    std::string url;
    std::vector<std::string> headers;      // "name: value"
    std::string body;                      // JSON
    double seconds = 15;                   // until it is given up
};

struct Reply {
    int status = 0;                        // 0: nobody has answered
    std::string body;
    int retry_after = 0;                   // seconds that the other side asks to wait
};

extern bool trusts_this_machine;           // tests: also http://127.0.0.1 with a port
bool is_safe(std::string_view url);

void post(Call call, std::function<void(const Reply&)> answered);      // an unsafe address counts as silent
size_t deliver();                          // how many answers are still to come

}
