#include "platform/tree/Snapshot.h"

#include "platform/textures/TextureSource.h"
#include "platform/tree/StageWork.h"

#include <algorithm>

Snapshot::Snapshot(Vec2 size, float scale) : inner_size_(size), scale_(scale) { apart_ = true; }

Snapshot::~Snapshot() = default;

Snapshot& Snapshot::inner_size(Vec2 size, float scale) {
    if (size == inner_size_ && scale == scale_) return *this;
    inner_size_ = size;
    scale_ = scale;
    content_changed();
    return *this;
}

Snapshot& Snapshot::small_copies(bool on) {
    compositor_.small_copies(on);
    return *this;
}

void Snapshot::render() {
    if (!in_tree()) return;
    auto& waiting = stage().work_->snapshots;
    if (std::none_of(waiting.begin(), waiting.end(), [&](const auto& other) { return other.get() == this; })) waiting.push_back(this);
}

const Texture& Snapshot::texture() const { return compositor_.picture(); }

void Snapshot::arrange(Vec2) {
    for (Node& child : members()) place(child, {Vec2(), inner_size_});
}

// A picture that fits to the pixel is not stretched by a fraction of one.
Rect Snapshot::shown_place() const {
    const Vec2 whole = texture().size() / scale_;
    return std::max(std::fabs(whole.x - width()), std::fabs(whole.y - height())) * scale_ < 1 ? Rect({}, whole) : area();
}

void Snapshot::resized() { live(texture(), shown_place()); }

void Snapshot::take() {
    if (!visible_in_tree()) return;
    const auto& list = order_.list_inside(*this, inner_size_, scale_);
    painter_.list_changed();
    painter_.record(order_, list);
    painter_.list(list, inner_size_);
    const int64_t waits = Texture::Source::waits();
    if (compositor_.draw(painter_.drawn(), inner_size_, scale_, {0, 0, 0, 0})) complete_ = waits == Texture::Source::waits();
    live(texture(), shown_place());
    complete_ ? rendered() : render();
}
