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
Texture painted(const Record& entry) {
    for (const Text& id : {entry.text("kind"), entry.text("icon_kind"), text::split(entry.text("id"), ":").back()})
        if (!id.empty() && IconLib::has("space." + id)) return IconLib::texture("space." + id);
    return {};
}

}


FindPicture::FindPicture(const Record& entry, bool lively) : entry_(entry), lively_(lively) { pointer(Pointer::Ignore); }

void FindPicture::build() {
    if (!bodies().empty()) return;                     // it comes in its turn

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

List FindPicture::bodies() const {
    int64_t system = entry_.whole("system_id", -1), body = entry_.whole("body_id", -1);
    if (!entry_.flag("known") || system < 0 || body < 0) return {};

    List bodies = JournalSlots::contents(system).list("bodies");
    return body < int64_t(bodies.size()) ? bodies : List();
}

Node& FindPicture::add_world() {
    int64_t system = entry_.whole("system_id");
    auto& globe = add<BodyGlobe>().cover();
    globe.show_world(bodies(), entry_.whole("body_id"), SystemGen::display_star(JournalSlots::contents(system), system));
    return globe;
}

Node* FindPicture::add_star() {
    int64_t system = entry_.whole("system_id", -1);
    const JournalSlots::Slot* slot = JournalSlots::find(entry_.text("id"));
    bool sun = slot && (slot->source == "star" || slot->source == "landmark" || slot->is_named());
    if (!sun || !entry_.flag("known") || system < 0) return nullptr;

    Record star = SystemGen::display_star(JournalSlots::contents(system), system);
    return &add<StarPortrait>(star).zoom(STAR_ZOOM).pin({0.5f, 0.5f});
}

Node* FindPicture::add_icon() {
    Texture picture = painted(entry_);
    return picture ? &add<TextureRect>(picture).colour(entry_.flag("known") ? LIT : DARK).cover() : nullptr;
}

Node& FindPicture::add_sketch() {
    int look = int(hash_text(entry_.text("id")) % LOOKS);
    return add<FindSketch>(FindSketch::shape_of(entry_), FindSketch::tint_of(entry_), entry_.flag("known"), look).cover();
}
