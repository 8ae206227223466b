// What is worked out from a catalogue, once. Follows when the catalogue gets other content:
//
//     Digest<Index> index(catalogue(), read_index);
//     index().ships
#pragma once
#include "base/catalogue.h"

template <class Made> class Digest {
public:
    using Make = std::function<Made(const Record& content)>;

    Digest(Catalogue& catalogue, Make make) : catalogue_(catalogue), make_(std::move(make)) {}

    Made& operator()() {
        const Record& content = catalogue_.get();
        if (version_ == catalogue_.version()) return made_;

        version_ = catalogue_.version();
        made_ = make_(content);
        return made_;
    }

private:
    Catalogue& catalogue_;
    Make make_;
    Made made_;
    int64_t version_ = -1;
};
