#include "base/catalogue.h"

#include "base/files.h"
#include "base/log.h"

#include <algorithm>

namespace {

using Hooks = std::vector<std::function<void()>>;

Hooks& hooks() {
    static auto& all = *new Hooks;
    return all;
}

Hooks& fresh_start_hooks() {
    static auto& all = *new Hooks;
    return all;
}

void call_all(const Hooks& hooks) {
    for (size_t i = 0; i < hooks.size(); ++i) hooks[i]();
}

std::vector<Catalogue*>& in_use() {
    static auto& all = *new std::vector<Catalogue*>;
    return all;
}

}


Catalogue::~Catalogue() {
    std::erase(in_use(), this);
}


const Record& Catalogue::get() {
    if (tried_) return data_;

    note();
    auto content = packaged::read(file_);
    Value data = content ? read_json(*content) : Value();
    if (data.kind() == Kind::List) data = Record{{"rows", data}};
    if (data.kind() == Kind::Record) keep(data);
    else log_error_once(Text("unreadable catalogue: ") + file_);
    return data_;
}


void Catalogue::replace(const Record& data) {
    keep(data.copy());
}


void Catalogue::keep(const Record& data) {
    freeze(data);
    data_ = data;
    loaded_ = true;
    ++version_;
    note();
}


// Tried, and to be forgotten with all others.
void Catalogue::note() {
    if (!std::exchange(tried_, true)) in_use().push_back(this);
}


void Catalogue::forget() {
    data_ = Value().record();
    loaded_ = tried_ = false;
}


OnReset::OnReset(std::function<void()> forget) {
    hooks().push_back(std::move(forget));
}


OnFreshStart::OnFreshStart(std::function<void()> forget) {
    fresh_start_hooks().push_back(std::move(forget));
}


void reset_caches() {
    call_all(hooks());
}


void reset_catalogues() {
    for (Catalogue* catalogue : std::exchange(in_use(), {})) catalogue->forget();
    reset_caches();
    call_all(fresh_start_hooks());
}
