#include "base/signal.h"

#include <gtest/gtest.h>
#include <string>

namespace {

struct Listener : Owner {
    std::string* heard;
    explicit Listener(std::string* heard) : heard(heard) {}
};

}


TEST(Signals, CallInOrderWithAsManyArgumentsAsTheHandlerTakes) {
    Signal<int, std::string> signal;
    std::string heard;
    signal.connect([&](int number, const std::string& word) { heard += std::to_string(number) + word; });
    signal.connect([&](int number) { heard += std::to_string(number); });
    signal.connect([&] { heard += "."; });
    signal(7, "a");
    EXPECT_EQ(heard, "7a7.");
}


TEST(Signals, HandlersMayChangeEverything) {
    auto signal = std::make_unique<Signal<>>();
    std::string heard;
    auto first = std::make_unique<Listener>(&heard), second = std::make_unique<Listener>(&heard);

    signal->once(first.get(), [&] {
        heard += "1";
        signal->connect([&] { heard += "new"; });   // hears the next one
        second.reset();                             // is not called any more
    });
    signal->connect(second.get(), [&] { heard += "2"; });
    Connection last = signal->connect([&] { heard += "3"; });
    signal->emit();
    EXPECT_EQ(heard, "13");

    heard.clear();
    signal->disconnect(last);
    signal->connect([&] { signal.reset(); });       // the sender dies while it speaks
    signal->connect([&] { heard += "after"; });
    signal->emit();
    EXPECT_EQ(heard, "newafter");
}


TEST(Signals, HandlesKnowWhenTheirOwnerIsGone) {
    std::string heard;
    auto listener = std::make_unique<Listener>(&heard);
    Handle<Listener> handle = listener.get();
    EXPECT_TRUE(handle);

    Signal<> signal;
    signal.connect(listener.get(), [] {});
    EXPECT_TRUE(signal.has_listeners());
    listener.reset();
    EXPECT_FALSE(handle);
    EXPECT_FALSE(signal.has_listeners());
}
