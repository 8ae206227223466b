// Who do you want to be? First whose portrait it is, then one of twenty-five faces. A press wears it at once.
#pragma once
#include "kit/widgets/Sheet.h"
#include "screens/profile/AvatarView.h"

class AvatarPicker : public Fluent<AvatarPicker, Sheet> {
public:
    AvatarPicker();

protected:
    void fill() override;

private:
    void choose(const Text& gender);
    void ask_gender();
    void show_faces();
    void wear(const Text& avatar);
    bool upright() const;

    Text gender_;                                      // "": still to be asked
    Handle<AvatarView> large_;
    Handle<Grid> faces_;
};
