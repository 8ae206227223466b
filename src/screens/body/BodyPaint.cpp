#include "screens/body/BodyPaint.h"

#include "rules/body/looks.h"

Colour BodyPaint::colour(const Record& values, Key name) { return colour_of(values.list(name)); }

float BodyPaint::number(const Record& values, Key name) { return float(values.real(name)); }

void BodyPaint::lay(Material& material, const Record& values) {
    for (auto [name, value] : values) {
        if (value.kind() == Kind::List) material.set(name, colour_of(value.list()));
        else if (value.kind() == Kind::Flag) material.set(name, value.flag());
        else if (value.is_text()) material.set(name, Texture::load(value.view()));
        else material.set(name, float(value.real()));
    }
}

std::shared_ptr<Material> BodyPaint::material(const char* shader, const Record& values) {
    auto made = Material::of(shader);
    lay(*made, values);
    return made;
}
