// What the next level of a mothership takes, the order for it, and how far it is.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "rules/vessa/VessaFleetLogic.h"

class WorkList;

class NextLevel : public Fluent<NextLevel, Column> {
public:
    explicit NextLevel(const Text& vessa);
    void refresh();                                    // as often as anything changes
    void follow_work();                                // with the clock

protected:
    void build() override;

private:
    void fill(const Text& code, const VessaFleetLogic::LevelNeeds& needs);
    void add_needs(const Text& code, const VessaFleetLogic::LevelNeeds& needs);

    Text vessa_;
    Shown shown_;
    Handle<Column> wanted_;
    Handle<WorkList> work_;
};
