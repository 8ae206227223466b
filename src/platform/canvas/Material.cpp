#include "platform/canvas/Material.h"

#include <vector>

struct Material::Data {
    Text shader;
    std::vector<std::pair<Text, Setting>> settings;
    uint64_t version = 1;
};

std::shared_ptr<Material> Material::of(std::string_view shader) {
    auto material = std::make_shared<Material>();
    material->data_ = std::make_shared<Data>();
    material->data_->shader = shader;
    return material;
}

void Material::set(Key name, const Setting& value) {
    if (const Setting* known = find(name)) {
        if (*known == value) return;
        *const_cast<Setting*>(known) = value;
    } else {
        data_->settings.emplace_back(Text(name.view()), value);
    }
    ++data_->version;
}

const Text& Material::shader() const { return data_->shader; }

uint64_t Material::version() const { return data_->version; }

const Material::Setting* Material::find(Key name) const {
    for (const auto& [known, value] : data_->settings)
        if (known == name.view()) return &value;
    return nullptr;
}
