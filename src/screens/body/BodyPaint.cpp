#include "screens/body/BodyPaint.h"

namespace {

Material::Setting setting(const Value& value) {
    const List rgb = value.list();
    if (value.kind() == Kind::Flag) return value.flag();
    if (rgb.missing()) return float(value.real());
    return Colour{float(rgb.at(0).real()), float(rgb.at(1).real()), float(rgb.at(2).real())};
}

}


Colour BodyPaint::colour(const Record& values, Key name, const Colour& otherwise) {
    return values.has(name) ? std::get<Colour>(setting(values.get(name))) : otherwise;
}

float BodyPaint::number(const Record& values, Key name, float otherwise) {
    return float(values.real(name, otherwise));
}

void BodyPaint::lay(Material& material, const Record& values) {
    for (auto [name, value] : values) material.set(name, setting(value));
}

std::shared_ptr<Material> BodyPaint::material(const char* shader, const Record& values) {
    auto made = Material::of(shader);
    lay(*made, values);
    return made;
}
