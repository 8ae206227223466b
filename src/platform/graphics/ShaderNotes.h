// What the comment behind a shader's declaration says about the value, and holds.
#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

namespace shader_notes {

uint8_t sampling(std::string_view comment);            // "repeats", "repeats in u", "no mipmaps"
std::vector<float> initial(std::string_view comment, int parts);   // "// = 18, ...": until a material says otherwise

}
