// A picture on the graphics card, or a cell of an atlas: both are used alike. Cheap to copy; empty when there is none.
#pragma once
#include "base/geometry.h"
#include "base/values.h"

#include <memory>

class Image;                                           // pixels in memory, see Image.h

class Texture {
public:
    Texture() = default;

    static Texture load(std::string_view file);        // packaged .webp or .png, cached; empty when missing or broken
    static bool exists(std::string_view file);
    static Texture from(const Image& image);           // made in code, with mipmaps when `smooth_small` is set there
    static Texture of_size(Vec2 size);                 // for what is drawn into it
    void update(const Image& image);                   // new pixels in place, for all who use it

    explicit operator bool() const { return source_ != nullptr; }
    Vec2 size() const { return region_.size(); }       // natural size in its own pixels
    Texture cell(const Rect& part) const;              // in pixels of this one; sampling stays inside
    const Rect& region() const { return region_; }     // where it lies in its atlas
    Texture atlas() const;                             // the whole picture it was cut from
    bool same_atlas(const Texture& other) const { return source_ == other.source_; }
    friend bool operator==(const Texture&, const Texture&) = default;

    struct Source;                                     // known to the renderer only
    const std::shared_ptr<Source>& source() const { return source_; }

private:
    std::shared_ptr<Source> source_;
    Rect region_;
};
