#include "base/opt.h"

#include <map>
#include <string>

namespace {

using Functions = std::map<std::string, Opt::Function, std::less<>>;

// Made on first use, because offers register before main() in any order; never destroyed.
std::map<std::string, Functions, std::less<>>& owners() {
    static auto& all = *new std::map<std::string, Functions, std::less<>>;
    return all;
}

const Opt::Function* find(std::string_view owner, std::string_view function) {
    auto functions = owners().find(owner);
    if (functions == owners().end()) return nullptr;

    auto found = functions->second.find(function);
    return found == functions->second.end() ? nullptr : &found->second;
}

}


namespace Opt {

Offer::Offer(const char* owner, const char* function, Function call) {
    owners()[owner][function] = std::move(call);
}


bool has(std::string_view owner, std::string_view function) {
    return find(owner, function) != nullptr;
}


Value v(std::string_view owner, std::string_view function, const List& args, const Value& otherwise) {
    auto* call = find(owner, function);
    if (!call) return otherwise;

    Value result = (*call)(args);
    return result.kind() == Kind::Nil ? otherwise : result;
}


double f(std::string_view owner, std::string_view function, const List& args, double otherwise) {
    return v(owner, function, args).real(otherwise);
}

}
