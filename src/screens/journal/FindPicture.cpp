#include "screens/journal/FindPicture.h"

#include "base/random.h"
#include "base/text.h"
#include "kit/Motion.h"
#include "kit/pictures/IconLib.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/journal/JournalSlots.h"
#include "screens/body/BodyGlobe.h"
#include "screens/journal/FindSketch.h"
#include "screens/star/StarPortrait.h"

namespace {

constexpr Colour LIT = {1, 1, 1}, DARK = {0.12f, 0.16f, 0.26f, 0.9f};
constexpr int LOOKS = 997;
constexpr float STAR_ZOOM = 1.5f;

// Ruins and structures have pictures of their own, by the last part of the entry's id.
Texture painted(const JournalLogic::Find& find) {
    for (const Text& id : {find.kind, find.icon_kind, text::split(find.id, ":").back()})
        if (!id.empty() && IconLib::has("space." + id)) return IconLib::texture("space." + id);
    return {};
}

}


FindPicture::FindPicture(const JournalLogic::Find& find, bool lively) : find_(find), lively_(lively) { pointer(Pointer::Ignore); }

void FindPicture::build() {
    if (is_world()) return;                            // it comes in its turn

    steps(false);
    picture_ = add_star();
    if (!picture_) picture_ = add_icon();
    if (!picture_) picture_ = &add_sketch();
    lively(lively_);
}

// The map of a world takes a moment to read, so that only one appears in a frame.
void FindPicture::step(double) {
    static int64_t last = -1;
    if (!visible_in_tree() || last == stage().frames()) return;

    last = stage().frames();
    steps(false);
    picture_ = &add_world();
    lively(lively_);
    UiKit::fade(*picture_, 0, 1);
}

void FindPicture::lively(bool lively) {
    lively_ = lively;
    if (auto* sketch = dynamic_cast<FindSketch*>(picture_.get())) sketch->lively(lively);
    else if (picture_) picture_->steps(lively);
}

bool FindPicture::is_world() const {
    return find_.known && find_.at.body >= 0 && !JournalSlots::contents(find_.at.system).bodies().at(find_.at.body).empty();
}

Node& FindPicture::add_world() {
    const StarSystem system = JournalSlots::contents(find_.at.system);
    auto& globe = add<BodyGlobe>().cover();
    globe.show_world(system.bodies(), find_.at.body, SystemGen::display_star(system, find_.at.system));
    return globe;
}

Node* FindPicture::add_star() {
    using JournalSlots::Source;
    const int64_t system = find_.at.system;
    const JournalSlots::Slot* slot = JournalSlots::find(find_.id);
    const bool sun = slot && (slot->source == Source::Star || slot->source == Source::Landmark || slot->is_named());
    if (!sun || !find_.known || system < 0) return nullptr;

    const Star star = SystemGen::display_star(JournalSlots::contents(system), system);
    return &add<StarPortrait>(star).zoom(STAR_ZOOM).pin({0.5f, 0.5f});
}

Node* FindPicture::add_icon() {
    Texture picture = painted(find_);
    return picture ? &add<TextureRect>(picture).colour(find_.known ? LIT : DARK).cover() : nullptr;
}

Node& FindPicture::add_sketch() {
    int look = int(hash_text(find_.id) % LOOKS);
    return add<FindSketch>(FindSketch::shape_of(find_), FindSketch::tint_of(find_.category), find_.known, look).cover();
}
