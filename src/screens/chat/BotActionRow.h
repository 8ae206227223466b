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
    float content_height(float width) override { return Column::content_height(line_width(width)); }
    void arrange(Vec2 size) override { Column::arrange({line_width(size.x), size.y}); }

private:
    static float line_width(float room);               // however wide the talk is
    void fill();
    void add_picture();
    void add_buttons();
    void accept();
    void settled();

    Text peer_;
    Record action_;                                    // the stored one, not a copy
    Handle<Label> error_;
};
