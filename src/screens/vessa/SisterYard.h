// The window in which a new sister of the Vessa is chosen and laid down.
#pragma once
#include "kit/Shown.h"
#include "platform/tree/Layer.h"

class Column;
class NeonPanel;

class SisterYard : public Fluent<SisterYard, Layer> {
public:
    SisterYard();
    void close();

protected:
    void build() override;
    void resized() override;
    void translated() override;
    bool input_last(const Event& event) override;

private:
    void refresh();
    void fill();
    void add_type(const Text& type);
    void add_price(Node& column, const Text& type);

    Text selected_;
    Shown shown_;
    Handle<NeonPanel> window_;
    Handle<Column> types_;
};
