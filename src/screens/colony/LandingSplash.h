// The new home, for a few seconds after the first landing. It goes by itself or at a touch.
#pragma once
#include "platform/tree/Node.h"

class LandingSplash : public Fluent<LandingSplash> {
public:
    static LandingSplash* show_on(Node& host, const Text& colony, const Texture& art);   // null without a picture

    LandingSplash(const Text& name, const Texture& art);
    void close();

protected:
    void build() override;
    bool input(const Event& event) override;

private:
    Text name_;
    Texture art_;
    bool closing_ = false;
};
