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
    if (loaded_) return data_;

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
    if (std::find(in_use().begin(), in_use().end(), this) == in_use().end()) in_use().push_back(this);
}


void Catalogue::forget() {
    data_ = Value().record();
    loaded_ = false;
}


void on_reset(std::function<void()> forget) {
    hooks().push_back(std::move(forget));
}


void on_fresh_start(std::function<void()> forget) {
    fresh_start_hooks().push_back(std::move(forget));
}


void reset_caches() {
    call_all(hooks());
}


void reset_catalogues() {
    for (Catalogue* catalogue : in_use()) catalogue->forget();
    reset_caches();
    call_all(fresh_start_hooks());
}
