#include "kit/pictures/IllustrationAtlas.h"

#include "base/catalogue.h"
#include "base/files.h"
#include "base/text.h"
#include "platform/widgets/Picture.h"

namespace {

constexpr const char *FOLDER = "assets/illustration_atlases/", *OWN_FILES = "assets/art/";
constexpr const char* CATALOG = "assets/illustration_atlases/catalog.json";

Catalogue catalog(CATALOG);

Texture cut_out(const Record& entry) {
    const List rect = entry.list("rect");
    const auto side = [&](int64_t index) { return float(rect.at(index).real()); };
    const Texture sheet = Texture::load(FOLDER + entry.text("atlas"));
    return sheet ? sheet.cell({side(0), side(1), side(2), side(3)}) : Texture();
}

}


// Sheets hold the small ones; a large picture is a file of its own.
Texture IllustrationAtlas::texture(const Text& group, const Text& id) {
    const Record entry = packaged::exists(CATALOG) ? catalog().record(group + "/" + id) : Value().record();
    if (!entry.empty()) return cut_out(entry);

    const Text file = OWN_FILES + group + "/" + text::replace(id, ":", "_") + ".webp";
    return Texture::exists(file) ? Texture::load(file) : Texture();
}

Node& IllustrationAtlas::make_card(Node& in, const Texture& art, float height) {
    return in.add<TextureRect>(art).min_height(height).expand_x().pointer(Pointer::Pass);
}
