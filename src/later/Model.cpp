#include "later/Model.h"

#include "base/files.h"
#include "base/log.h"
#include "platform/textures/Image.h"

#include <cstring>
#include <map>

namespace {

constexpr uint32_t HEAD_MARK = 0x46546c67, TEXT_MARK = 0x4e4f534a, DATA_MARK = 0x004e4942;   // "glTF", "JSON", "BIN"
constexpr int MOST_NESTED = 64;

enum : int64_t { BYTE = 5121, SHORT = 5123, WORD = 5125, REAL = 5126, TRIANGLES = 4 };

uint32_t word_at(std::string_view bytes, size_t at) {
    uint32_t word = 0;
    if (at + 4 <= bytes.size()) std::memcpy(&word, bytes.data() + at, 4);
    return word;
}

Vec3 triple(const List& numbers, const Vec3& otherwise) {
    if (numbers.size() < 3) return otherwise;
    return {float(numbers.at(0).real()), float(numbers.at(1).real()), float(numbers.at(2).real())};
}

// The file counts amounts of light, materials take display colours.
Colour display(const Vec3& light, float alpha = 1) {
    const Vec3 shown = glm::pow(glm::max(light, 0.0f), Vec3(1 / 2.2f));
    return {shown.x, shown.y, shown.z, alpha};
}

}


class GlbReader {
public:
    explicit GlbReader(std::string_view file) {
        if (word_at(file, 0) != HEAD_MARK || word_at(file, 4) != 2) return;
        for (size_t at = 12; at + 8 <= file.size();) {
            const size_t length = word_at(file, at);
            const uint32_t mark = word_at(file, at + 4);
            if (length > file.size() - at - 8) return;
            const std::string_view content = file.substr(at + 8, length);
            if (mark == TEXT_MARK) root_ = read_json(content).record();
            if (mark == DATA_MARK) data_ = content;
            at += 8 + length;
        }
    }

    Model read() {
        const List scenes = root_.list("scenes");
        for (Value node : scenes.at(root_.whole("scene")).record().list("nodes")) add(node.whole(-1), -1, 0);
        return std::move(model_);
    }

private:
    void add(int64_t index, int parent, int depth) {
        const List all = root_.list("nodes");
        const Record node = all.at(index).record();
        const bool in_circles = depth > MOST_NESTED || model_.nodes_.size() >= all.size();
        if (node.missing() || in_circles) return;

        Model::Joint joint;
        joint.parent = parent;
        set_place(joint, node);
        const Record mesh = root_.list("meshes").at(node.whole("mesh", -1)).record();
        for (Record piece : mesh.list("primitives")) add_piece(joint, piece);
        const int own = int(model_.nodes_.size());
        model_.nodes_.push_back(std::move(joint));
        for (Value child : node.list("children")) add(child.whole(-1), own, depth + 1);
    }

    static void set_place(Model::Joint& joint, const Record& node) {
        joint.place = triple(node.list("translation"), Vec3(0));
        joint.scale = triple(node.list("scale"), Vec3(1));
        if (const List turn = node.list("rotation"); turn.size() == 4)
            joint.turn = Turn(float(turn.at(3).real()), triple(turn, Vec3(0)));
        const List matrix = node.list("matrix");
        if (matrix.size() != 16) return;
        glm::mat3 axes;
        for (int i = 0; i < 12; ++i)
            if (i % 4 < 3) axes[i / 4][i % 4] = float(matrix.at(i).real());
        joint.place = {float(matrix.at(12).real()), float(matrix.at(13).real()), float(matrix.at(14).real())};
        for (int i = 0; i < 3; ++i) {
            joint.scale[i] = std::max(glm::length(axes[i]), 1e-6f);
            axes[i] /= joint.scale[i];
        }
        joint.turn = glm::quat_cast(axes);
    }

    void add_piece(Model::Joint& joint, const Record& written) {
        std::vector<Mesh::Corner> corners = corners_of(written.record("attributes"));
        if (corners.empty() || written.whole("mode", TRIANGLES) != TRIANGLES) return;

        const int64_t index = written.whole("material", -1);
        const Record paint = root_.list("materials").at(index).record();
        std::vector<uint32_t> order = triangles(written, uint32_t(corners.size()));
        const bool has_normals = written.record("attributes").has("NORMAL");
        const Mesh mesh = has_normals ? Mesh(std::move(corners), std::move(order)) : angular(corners, order);
        joint.pieces.push_back({mesh, material(index), paint.flag("doubleSided"), paint.text("alphaMode") == "BLEND"});
    }

    std::vector<Mesh::Corner> corners_of(const Record& attributes) const {
        const std::vector<float> places = numbers(attributes.whole("POSITION", -1), 3);
        const std::vector<float> normals = numbers(attributes.whole("NORMAL", -1), 3);
        const std::vector<float> uvs = numbers(attributes.whole("TEXCOORD_0", -1), 2);
        std::vector<Mesh::Corner> corners(places.size() / 3);
        for (size_t i = 0; i < corners.size(); ++i) {
            corners[i].at = {places[3 * i], places[3 * i + 1], places[3 * i + 2]};
            if (3 * i + 2 < normals.size())
                corners[i].normal = {normals[3 * i], normals[3 * i + 1], normals[3 * i + 2]};
            if (2 * i + 1 < uvs.size()) corners[i].uv = {uvs[2 * i], uvs[2 * i + 1]};
        }
        return corners;
    }

    static Mesh angular(const std::vector<Mesh::Corner>& corners, const std::vector<uint32_t>& order) {
        std::vector<Vec3> places;
        for (uint32_t corner : order) places.push_back(corners[corner].at);
        return Mesh::flat(places);
    }

    // The other way round than in the file: ours are clockwise.
    std::vector<uint32_t> triangles(const Record& piece, uint32_t corners) const {
        std::vector<uint32_t> written, order;
        if (piece.has("indices"))
            written = wholes(piece.whole("indices"));
        else
            for (uint32_t i = 0; i < corners; ++i) written.push_back(i);
        for (size_t i = 0; i + 2 < written.size(); i += 3) {
            const uint32_t a = written[i], b = written[i + 1], c = written[i + 2];
            if (std::max({a, b, c}) < corners) order.insert(order.end(), {a, c, b});
        }
        return order;
    }

    std::shared_ptr<Material> material(int64_t index) {
        std::shared_ptr<Material>& made = materials_[index];
        if (made) return made;
        made = Material::of("surface");
        const Record paint = root_.list("materials").at(index).record(), body = paint.record("pbrMetallicRoughness");
        const List colour = body.list("baseColorFactor");
        made->set("albedo", display(triple(colour, Vec3(1)), colour.size() > 3 ? float(colour.at(3).real()) : 1));
        made->set("metallic", float(body.real("metallicFactor", 1)));
        made->set("roughness", float(body.real("roughnessFactor", 1)));
        made->set("emission", display(triple(paint.list("emissiveFactor"), Vec3(0))));
        const Record extras = paint.record("extensions");
        made->set("emission_energy",
                  float(extras.record("KHR_materials_emissive_strength").real("emissiveStrength", 1)));
        made->set("unlit", extras.has("KHR_materials_unlit"));
        if (paint.text("alphaMode") == "MASK") made->set("cutoff", float(paint.real("alphaCutoff", 0.5)));
        made->set("albedo_map", picture(body.record("baseColorTexture")));
        made->set("surface_map", picture(body.record("metallicRoughnessTexture")));
        made->set("normal_map", picture(paint.record("normalTexture")));
        made->set("emission_map", picture(paint.record("emissiveTexture")));
        return made;
    }

    Texture picture(const Record& use) {
        if (!use.has("index")) return {};
        const int64_t image = root_.list("textures").at(use.whole("index")).record().whole("source", -1);
        const auto [found, fresh] = pictures_.try_emplace(image);
        const int64_t view = root_.list("images").at(image).record().whole("bufferView", -1);
        if (fresh) found->second = Texture::from(Image::decode(stretch(view)));
        return found->second;
    }

    // A piece of the data, empty where the file says more than it holds.
    std::string_view stretch(int64_t view) const {
        const Record place = root_.list("bufferViews").at(view).record();
        const int64_t from = place.whole("byteOffset"), length = place.whole("byteLength"),
                      size = int64_t(data_.size());
        const bool inside = from >= 0 && length >= 0 && from <= size && length <= size - from;
        return inside ? data_.substr(size_t(from), size_t(length)) : std::string_view();
    }

    // Numbers as they lie in the data: so many beside each other, then the next ones after a stride.
    struct Rows {
        std::string_view bytes;
        int64_t type = 0, first = 0, stride = 0, count = 0;
        int parts = 1;

        static int64_t size_of(int64_t type) {
            return type == BYTE ? 1 : type == SHORT ? 2 : type == WORD || type == REAL ? 4 : 0;
        }
        const char* at(int64_t row, int part) const {
            return bytes.data() + first + row * stride + part * size_of(type);
        }

        bool inside() const {
            const int64_t one = size_of(type) * parts, room = int64_t(bytes.size());
            if (one == 0 || first < 0 || count < 0 || stride < one) return false;
            return count == 0 || (first <= room - one && count - 1 <= (room - one - first) / stride);
        }
    };

    Rows rows(int64_t accessor, int parts) const {
        const Record list = root_.list("accessors").at(accessor).record();
        const int64_t view = list.whole("bufferView", -1);
        Rows found = {stretch(view), list.whole("componentType"), list.whole("byteOffset"), 0, list.whole("count"),
                      parts};
        const int64_t close = Rows::size_of(found.type) * parts;
        found.stride = root_.list("bufferViews").at(view).record().whole("byteStride", close);
        if (!found.inside()) found.count = 0;
        return found;
    }

    std::vector<float> numbers(int64_t accessor, int parts) const {
        const Rows list = rows(accessor, parts);
        std::vector<float> found;
        for (int64_t row = 0; row < list.count; ++row)
            for (int part = 0; part < parts; ++part) found.push_back(number(list.at(row, part), list.type));
        return found;
    }

    std::vector<uint32_t> wholes(int64_t accessor) const {
        const Rows list = rows(accessor, 1);
        std::vector<uint32_t> found;
        for (int64_t row = 0; row < list.count; ++row) {
            const char* at = list.at(row, 0);
            found.push_back(list.type == BYTE ? uint8_t(*at) : list.type == SHORT ? short_at(at) : word_at({at, 4}, 0));
        }
        return found;
    }

    // Whole ones are shares of their largest.
    static float number(const char* at, int64_t type) {
        if (type == BYTE) return float(uint8_t(*at)) / 255;
        if (type == SHORT) return float(short_at(at)) / 65535;
        float number = 0;
        std::memcpy(&number, at, 4);
        return number;
    }

    static uint16_t short_at(const char* at) {
        uint16_t number = 0;
        std::memcpy(&number, at, 2);
        return number;
    }

    Record root_;
    std::string_view data_;
    Model model_;
    std::map<int64_t, std::shared_ptr<Material>> materials_;
    std::map<int64_t, Texture> pictures_;
};


Model Model::read(std::string_view bytes) { return GlbReader(bytes).read(); }

Model Model::load(std::string_view file) {
    static std::map<std::string, Model> known;
    const auto [found, fresh] = known.try_emplace(std::string(file));
    if (!fresh) return found->second;
    if (const auto bytes = packaged::read(file)) found->second = read(*bytes);
    if (!found->second && packaged::exists(file)) log_error_once("model is damaged: " + Text(file));
    return found->second;
}

Part& Model::add_to(Part& parent) const {
    Part& whole = parent.add();
    std::vector<Part*> made;
    for (const Joint& joint : nodes_) {
        Part& part = (joint.parent < 0 ? whole : *made[size_t(joint.parent)]).add();
        part.place(joint.place).turn(joint.turn).scale(joint.scale);
        for (const Piece& piece : joint.pieces)
            part.add(piece.mesh, piece.material).both_sides(piece.both_sides).hides(!piece.clear);
        made.push_back(&part);
    }
    return whole;
}
