// Says that the game can't be saved, from the first failure until a save succeeds.
#pragma once
#include "platform/layout/Containers.h"
#include "platform/widgets/Label.h"

class SaveNotice : public Fluent<SaveNotice, Panel> {
public:
    SaveNotice();

protected:
    void build() override;
    void translated() override;

private:
    Handle<Label> text_;
};
