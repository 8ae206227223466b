// A dim picture behind the shell, another one for each screen. Upright windows have pictures of their own.
#pragma once
#include "platform/widgets/Picture.h"

class MenuBackdrop : public Fluent<MenuBackdrop, TextureRect> {
public:
    MenuBackdrop();

    void show_screen(const Text& name);

protected:
    void notified(Notice notice) override;

private:
    Text file_for(const Text& screen) const;
    void show_file(const Text& file);

    int64_t seed_;                                     // which of several upright pictures
    Text screen_, file_;
    Tween fade_;
};
