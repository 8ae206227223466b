// Who do you want to be? First whose portrait it is, then one of twenty-five faces. A press wears it at once.
#pragma once
#include "screens/profile/AvatarView.h"
#include "screens/profile/LobbySheet.h"

class AvatarPicker : public Fluent<AvatarPicker, LobbySheet> {
public:
    AvatarPicker();

protected:
    void build() override;

private:
    void ask_gender();
    void show_faces(const Text& gender);
    void wear(const Text& avatar);
    bool upright() const;

    Handle<AvatarView> large_;
    Handle<Grid> faces_;
};
