#include "later/Model.h"

#include <gtest/gtest.h>

namespace {

// One triangle under a node that lifts it, written as such files are.
std::string small_model(const std::string& accessor_count) {
    const float corners[] = {-1, -1, 0, 1, -1, 0, 0, 1, 0};
    std::string data(reinterpret_cast<const char*>(corners), sizeof corners);
    std::string text =
        R"({"scenes":[{"nodes":[0]}],"nodes":[{"translation":[0,2,0],"children":[1]},{"mesh":0,"scale":[3,3,3]}],)"
        R"("meshes":[{"primitives":[{"attributes":{"POSITION":0},"material":0}]}],)"
        R"("materials":[{"pbrMetallicRoughness":{"baseColorFactor":[1,0,0,1],"metallicFactor":0}}],)"
        R"("accessors":[{"bufferView":0,"componentType":5126,"count":)" +
        accessor_count +
        R"(,"type":"VEC3"}],)"
        R"("bufferViews":[{"buffer":0,"byteLength":36}],"buffers":[{"byteLength":36}]})";
    while (text.size() % 4) text += ' ';
    auto word = [](size_t number) {
        const uint32_t value = uint32_t(number);
        return std::string(reinterpret_cast<const char*>(&value), 4);
    };
    return "glTF" + word(2) + word(28 + text.size() + data.size()) + word(text.size()) + "JSON" + text +
           word(data.size()) + std::string("BIN\0", 4) + data;
}

}

TEST(View3d, ModelsBringPlacesShapesAndMaterials) {
    Part world;
    const Model model = Model::read(small_model("3"));
    ASSERT_TRUE(model);
    const Bounds bounds = model.add_to(world).bounds();
    EXPECT_EQ(bounds.low, Vec3(-3, -1, 0));
    EXPECT_EQ(bounds.high, Vec3(3, 5, 0));

    const Part* deepest = &world;
    while (!deepest->parts().empty()) deepest = deepest->parts().back().get();
    EXPECT_EQ(deepest->material()->get<Colour>("albedo"), Colour(1, 0, 0));
    EXPECT_EQ(deepest->mesh().corners()[0].normal, Z_AXIS) << "seen from where the file has its front";
}

TEST(View3d, DamagedModelsAreEmpty) {
    const std::string whole = small_model("3");
    for (size_t length : {0, 3, 12, 19, 40, int(whole.size()) - 44}) {
        Part world;
        EXPECT_TRUE(Model::read(whole.substr(0, length)).add_to(world).bounds().empty()) << length;
    }
    for (const char* count : {"4000000000", R"(3,"byteOffset":9223372036854775800)"}) {
        Part world;
        EXPECT_TRUE(Model::read(small_model(count)).add_to(world).bounds().empty()) << count;
    }
}
