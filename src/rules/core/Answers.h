// Answers that are costly to work out, kept under the question until a game begins or is loaded. When there are too
// many, all are forgotten.
#pragma once
#include "base/catalogue.h"

#include <map>

template <class Answer> class Answers {
public:
    explicit Answers(size_t most) : most_(most) { OnReset([this] { forget(); }); }

    template <class Work> Answer get(const Text& question, const Work& work) {
        if (auto known = known_.find(question); known != known_.end()) return known->second;

        Answer answer = work();                        // may ask other questions meanwhile
        if (known_.size() > most_) known_.clear();
        known_[question] = answer;
        return answer;
    }
    void forget() { known_.clear(); }

private:
    size_t most_;
    std::map<Text, Answer> known_;
};
