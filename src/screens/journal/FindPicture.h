// What a find looks like: the star or the world itself where it has been seen, a painted picture where there is one,
// else its sketch. What is not found yet stands in the dark.
#pragma once
#include "platform/tree/Node.h"
#include "rules/journal/JournalLogic.h"

class FindPicture : public Fluent<FindPicture> {
public:
    explicit FindPicture(const JournalLogic::Find& find, bool lively = false);
    void lively(bool lively);                          // it turns; one at a time does

protected:
    void build() override;
    void step(double dt) override;

private:
    bool is_world() const;
    Node& add_world();
    Node* add_star();
    Node* add_icon();
    Node& add_sketch();

    JournalLogic::Find find_;
    bool lively_;
    Handle<Node> picture_;
};
