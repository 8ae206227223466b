// All that the journal tells about one entry, and the way to it on the map.
#pragma once
#include "platform/layout/Containers.h"

class FindDetail : public Fluent<FindDetail, Column> {
public:
    FindDetail(const Record& entry, int64_t reward);   // science for the first find of its kind, 0 when it was paid

    Signal<> closed;

protected:
    void build() override;

private:
    void add_picture();
    void add_head(Node& frame);
    void add_findings();
    void add_facts();
    void add_way();
    void add_search();

    Record entry_;
    int64_t reward_;
};
