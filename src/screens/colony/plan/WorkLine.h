// How far a task is and how long it still takes, told four times a second.
#pragma once
#include "kit/widgets/NeonProgress.h"
#include "platform/layout/Containers.h"
#include "platform/widgets/Label.h"

class WorkLine : public Fluent<WorkLine, Column> {
public:
    // words: key of a text with the time
    explicit WorkLine(int64_t task, const char* words = nullptr) : Fluent(4), task_(task), words_(words) {}
    // what is done, and beside it the time alone
    WorkLine(int64_t task, const Text& title) : Fluent(4), task_(task), title_(title) {}

protected:
    void build() override;

private:
    void refresh();

    int64_t task_;
    const char* words_ = nullptr;
    Text title_;
    Handle<Label> time_;
    Handle<NeonProgress> bar_;
};
