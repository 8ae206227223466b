#include "rules/core/DebugArgs.h"

#include "base/text.h"

namespace DebugArgs {

namespace {

List& given() {
    static List arguments;
    return arguments;
}

}


void set(const List& arguments) { given() = arguments; }

bool enabled() {
#ifdef DEVELOPER
    return true;
#else
    return false;
#endif
}

List args() { return enabled() ? given() : List(); }

bool has(const Text& flag) { return args().has(flag); }

Text value(const Text& prefix) {
    for (Text argument : args())
        if (text::starts(argument, prefix)) return argument.view().substr(prefix.view().size());
    return {};
}

}
