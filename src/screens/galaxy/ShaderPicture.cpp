#include "screens/galaxy/ShaderPicture.h"

#include "platform/widgets/Picture.h"

ShaderPicture::ShaderPicture(std::shared_ptr<Material> material, Vec2 pixels) : material_(std::move(material)), pixels_(pixels) {
    size({0, 0}).pointer(Pointer::Ignore);
}

void ShaderPicture::build() {
    auto& snapshot = add<Snapshot>(pixels_).size({0, 0});
    snapshot.add<ColourRect>().material(material_).cover();
    snapshot.rendered.once(this, [this] {
        painted_ = true;
        painted();
    });
    snapshot_ = &snapshot;
    paint();
}

void ShaderPicture::paint() {
    if (snapshot_ && !painted_ && visible_in_tree()) snapshot_->render();
}
