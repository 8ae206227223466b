#include "platform/input/Robot.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Answer.h"
#include "platform/tree/Layer.h"
#include "platform/widgets/Button.h"

#include <gtest/gtest.h>

namespace {

struct Moon {
    Text name;
    int yield = 0;
    bool surveyed = false;
};

class MoonCard : public Panel {
public:
    explicit MoonCard(Moon& moon) : moon_(moon) {}
    Signal<> surveyed;

private:
    void build() override {
        auto& row = add<Margin>(8).add<Row>(8);
        row.add<Label>(moon_.name).shorten().expand();
        if (moon_.surveyed) row.add<Label>(Text(std::to_string(moon_.yield) + " t/h"));
        else row.add<Button>("Survey").name(moon_.name).pressed.connect(this, [this] { survey(); });
    }

    void survey() {
        moon_.surveyed = true;
        surveyed();
    }

    Moon& moon_;
};

class Confirm : public Layer {
public:
    Confirm(const Text& question, std::function<void(bool)> then)
        : Layer(90), question_(question), answer_([then](bool yes) { then(yes); }, false) {}

private:
    void build() override {
        keep_focus(true);
        auto& middle = add<Center>(Vec2{480, 0}).cover().pointer(Pointer::Stop);
        auto& card = middle.add<Panel>().add<Margin>(16).add<Column>(12);
        card.add<Label>(question_).wrap();
        auto& buttons = card.add<Row>(8).justify(Align::End);
        buttons.add<Button>("No").pressed.connect(this, [this] { close(false); });
        buttons.add<Button>("Yes").pressed.connect(this, [this] { close(true); });
        animate().opacity(0, 1, 0.2).ease(Ease::CubicOut);
    }

    bool input_last(const Event& event) override {
        if (event.cancel()) close(false);
        return event.cancel();
    }

    void close(bool yes) {
        answer_.give(yes);
        free();
    }

    Text question_;
    Answer<bool> answer_;
};

class MoonPanel : public Panel {
public:
    explicit MoonPanel(std::vector<Moon>& moons) : moons_(moons) {}

private:
    void build() override {
        auto& page = add<Column>(12);
        auto& head = page.add<Row>(8);
        title_ = &head.add<Label>().expand();
        head.add<Button>("Leave").center_y().pressed.connect(this, [this] { ask_to_leave(); });
        cards_ = &page.add<Scroll>().expand().add<Grid>(1, 8).cell_width(220);
        refresh();
    }

    void refresh() {
        cards_->free_children();
        for (Moon& moon : moons_) cards_->add<MoonCard>(moon).surveyed.connect(this, [this] { refresh(); });
        title_->text(Text("Moons: " + std::to_string(moons_.size())));
    }

    void ask_to_leave() {
        add<Confirm>("Leave the moons?", [this](bool yes) {
            if (yes) free();
        });
    }

    std::vector<Moon>& moons_;
    Handle<Label> title_;
    Handle<Grid> cards_;
};

}


TEST(View, reads_and_plays_as_a_player_sees_it) {
    std::vector<Moon> moons = {{"Io", 12}, {"Europa", 7}, {"Ganymede", 9}};
    Stage stage;
    Robot robot(stage);
    Handle<MoonPanel> panel = &stage.root().add<MoonPanel>(moons).cover();
    robot.frames();

    EXPECT_TRUE(robot.press("Europa"));
    EXPECT_TRUE(moons[1].surveyed);
    EXPECT_FALSE(robot.press("Europa"));

    auto press = [&](const char* caption) {
        for (Button* button : stage.all<Button>())
            if (button->text() == caption) return robot.press(*button);
        return false;
    };
    press("Leave");
    robot.key(Keys::Escape);
    EXPECT_EQ(stage.count<Confirm>(), 0);
    EXPECT_TRUE(panel);
    press("Leave");
    EXPECT_FALSE(robot.press("Io"));
    press("Yes");
    EXPECT_FALSE(panel);
}
