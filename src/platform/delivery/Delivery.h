// In the browser, most pictures and sounds lie on the server until they are first asked for. Elsewhere all files are at
// hand. A file that is still to come exists like any other, and a picture knows its size.
#pragma once
#include <functional>
#include <string>

namespace delivery {

bool is_here(const std::string& file);
void send_for(const std::string& file, std::function<void()> arrived);   // at once when it is here
void when_complete(std::function<void()> then);        // all that code reads at once has come; see web/pack.js

}
