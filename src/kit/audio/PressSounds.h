// Gives every button and every scroll area of the tree its sound, so that no view has to.
#pragma once
#include "platform/tree/Node.h"

class Button;
class Scroll;

class PressSounds : public Node {
public:
    static Text button_sound(const Text& name, const Text& caption, bool is_tab);

private:
    void entered() override;
    void watch(Node& node);
    void pressed(Button& button);
    bool input_first(const Event& event) override;
    void scrolled(Scroll& area);
};
