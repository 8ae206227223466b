#include "rules/core/DebugArgs.h"

#include "base/text.h"

namespace DebugArgs {

namespace {

struct Given {
    List arguments;
    bool any = false;
};

Given& given() {
    static Given one;
    return one;
}

}


void set(const List& arguments) { given() = {arguments, true}; }

bool enabled() { return given().any; }

List args() { return given().arguments; }

bool has(const Text& flag) { return args().has(flag); }

Text value(const Text& prefix) {
    for (Text argument : args())
        if (text::starts(argument, prefix)) return argument.view().substr(prefix.view().size());
    return {};
}

}
