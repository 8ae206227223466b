// What a captain offers under a message: a trade, a gift, a loan. It can be taken or declined; once settled, a line says how
// it ended.
#pragma once
#include "base/values.h"
#include "platform/layout/Containers.h"
#include "platform/widgets/Label.h"

class BotActionRow : public Fluent<BotActionRow, Column> {
public:
    BotActionRow(const Text& peer, const Record& action);

    Signal<> changed;                                  // the player has chosen, or the offer had gone cold

protected:
    void build() override { fill(); }

private:
    void fill();
    void add_picture();
    void add_buttons();
    void accept();
    void settled();

    Text peer_;
    Record action_;                                    // the stored one, not a copy
    Handle<Label> error_;
};
