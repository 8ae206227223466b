// A whole program on the platform alone, without the game: a night sky, and each click lights a star.
#include "base/files.h"
#include "base/random.h"
#include "base/text.h"
#include "platform/layout/Containers.h"
#include "platform/widgets/Button.h"
#include "platform/window/Window.h"

class Sky : public Fluent<Sky> {
public:
    void stars(const std::vector<Vec2>& stars) {
        stars_ = stars;
        redraw();
        changed(int(stars.size()));
    }
    Signal<int> changed;

private:
    void draw(Canvas& canvas) override {
        canvas.rect(area(), Colour::hex(0x0b1020));
        for (const Vec2& star : stars_) canvas.disc(star, 3, Colour::hex(0xffe9b0));
    }
    bool input(const Event& event) override {
        std::vector<Vec2> more = stars_;
        more.push_back(event.at);
        if (event.primary()) stars(more);
        return event.primary();
    }
    std::vector<Vec2> stars_;
};

int main() {
    packaged::set_root(SOURCE_FOLDER);                 // fonts and shaders come from its assets
    Stage stage;
    Window window(stage, {"Night sky", {640, 400}});
    auto& page = stage.root().add<Column>(8).cover();
    auto& sky = page.add<Sky>().expand();
    auto& foot = page.add<Margin>(8).add<Row>(8);
    auto& count = foot.add<Label>("Click into the sky").expand();
    foot.add<Button>("Clear").pressed.connect(&sky, [&] { sky.stars({}); });
    sky.changed.connect(&count, [&](int stars) { count.text(fmt("%d stars", stars)); });
    window.run();
}
