#include "screens/profile/AvatarPicker.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubWidgets.h"
#include "platform/tree/Stage.h"
#include "rules/profile/AvatarLogic.h"

using namespace palette;
using HubKit::fs;
using HubKit::u;

namespace {

constexpr float WIDEST = 1060;

// Three faces that could be anybody's, and the word for them.
class GenderCard : public Fluent<GenderCard, HubKit::DrawnButton> {
public:
    explicit GenderCard(const Text& gender) : gender_(gender), label_(tr("avatar.gender." + gender)) {
        accessible(label_).name(gender);
    }

protected:
    float content_width() override { return u(150); }
    float content_height(float width) override { return std::round(0.56f * width + u(76)); }

    void draw(Canvas& canvas) override {
        const bool women = gender_ == "f";
        const Text trio[] = {women ? "f18" : "m02", women ? "f04" : "m10", women ? "f07" : "m12"};
        HubKit::glass(canvas, area().grown(-1), 0.15f, hover(), u(12));
        const float large = 0.56f * width(), small = 0.38f * width(), foot = height() - u(48), middle = width() / 2;
        Avatars::draw(canvas, trio[0], {0.05f * width(), foot - small, small, small});
        Avatars::draw(canvas, trio[2], {0.95f * width() - small, foot - small, small, small});
        canvas.disc({middle, foot - large / 2}, 0.62f * large, GRAPHITE.with_alpha(0.75f), GRAPHITE.with_alpha(0));
        Avatars::draw(canvas, trio[1], {middle - large / 2, foot - large, large, large}, Avatars::Watch::Unknown, hover());
        HubKit::draw_centered(canvas, UiKit::FONT_DISPLAY, {middle, height() - u(24)}, label_, fs(18), WHITE);
        HubKit::light_bar(canvas, area(), u(12), 0.5f + 0.5f * hover());
    }

private:
    Text gender_, label_;
};

}


AvatarPicker::AvatarPicker() : Fluent("avatar.gender", "user", WIDEST) { name("AvatarPicker"); }

bool AvatarPicker::upright() const { return stage().size().y > stage().size().x; }

void AvatarPicker::fill() {
    if (gender_.empty()) ask_gender();
    else show_faces();
}

void AvatarPicker::choose(const Text& gender) {
    gender_ = gender;
    title = gender.empty() ? "avatar.gender" : "avatar.pick";
    refill();
}

void AvatarPicker::ask_gender() {
    auto& row = content->add<Row>(std::round(u(14)));
    for (const char* gender : {"f", "m"})
        row.add<GenderCard>(gender).expand_x().pressed.connect(this, [this, gender] { choose(gender); });
}

void AvatarPicker::show_faces() {
    const Text worn = AvatarLogic::current();
    const bool small = upright() || UiKit::is_flat_phone();
    auto& box = content->add<Box>(upright(), std::round(u(18)));
    auto& left = box.add<Column>(std::round(u(12)));
    large_ = &left.add<AvatarView>(worn, std::round(u(small ? 150 : 462))).chosen(true, true).center_x();
    if (!small) left.spacer();
    auto& back = HubWidgets::btn(upright() ? static_cast<Node&>(*foot) : left, tr("ui.back"), "", false, true);
    back.pressed.connect(this, [this] { choose({}); });

    const float gap = std::round(u(small ? 6 : 8));
    faces_ = &box.add<Grid>(5, gap).expand_x().center_x();
    int number = 0;
    for (Text id : AvatarLogic::ids(gender_)) {
        auto& face = faces_->add<AvatarView>(id, std::round(u(small ? 62 : 98))).clickable(true).chosen(id == worn, true)
            .name(id);
        face.accessible(fmt(tr("avatar.face"), ++number)).pressed.connect(this, [this, id] { wear(id); });
    }
}

void AvatarPicker::wear(const Text& avatar) {
    AvatarLogic::set_avatar(avatar);
    large_->avatar(avatar);
    UiKit::pop_in(*large_);
    for (auto* face : faces_->children<AvatarView>()) face->chosen(face->name() == avatar);
}
