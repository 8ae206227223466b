// A window of a shipyard over its screen: a title, a cross, and what there is to read and to order. The cross, a press
// beside it and the way back close it.
#pragma once
#include "platform/tree/Layer.h"

class Column;
class NeonPanel;

class YardWindow : public Fluent<YardWindow, Layer> {
public:
    explicit YardWindow(const Text& title);
    void close();

protected:
    void build() override;
    void translated() override { close(); }            // it is made for one language; whoever changes that opens it again
    bool input_last(const Event& event) override;
    void notified(Notice notice) override;

    virtual void add_tags(Node& /*head*/) {}           // between the title and the cross
    virtual void furnish(Column& column) = 0;          // once
    virtual void refresh() = 0;                        // whenever the game or its wallet changes

    Handle<NeonPanel> window_;

private:
    Text title_;
    bool closing_ = false;
    Handle<Node> scrim_;
};
