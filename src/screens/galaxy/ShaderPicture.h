// A picture that a costly shader paints once, as soon as somebody can see it. Others draw it as a texture.
#pragma once
#include "platform/canvas/Material.h"
#include "platform/tree/Snapshot.h"

class ShaderPicture : public Fluent<ShaderPicture> {
public:
    ShaderPicture(std::shared_ptr<Material> material, Vec2 pixels);

    bool is_painted() const { return painted_; }
    const Texture& texture() const { return snapshot_->texture(); }
    Signal<> painted;

protected:
    void build() override;
    void shown() override { paint(); }

private:
    void paint();

    std::shared_ptr<Material> material_;
    Vec2 pixels_;
    Handle<Snapshot> snapshot_;
    bool painted_ = false;
};
