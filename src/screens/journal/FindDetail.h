// All that the journal tells about one entry, and the way to it on the map.
#pragma once
#include "platform/layout/Containers.h"
#include "rules/journal/JournalLogic.h"

class FindDetail : public Fluent<FindDetail, Column> {
public:
    explicit FindDetail(const JournalLogic::Find& find);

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

    JournalLogic::Find find_;
};
