#include "platform/graphics/ShaderNotes.h"

#include "base/text.h"
#include "platform/graphics/Graphics.h"

uint8_t shader_notes::sampling(std::string_view comment) {
    uint8_t how = 0;
    if (text::has(comment, "repeats")) how |= graphics::RepeatX;
    if (text::has(comment, "repeats") && !text::has(comment, "repeats in u")) how |= graphics::RepeatY;
    if (text::has(comment, "no mipmaps")) how |= graphics::NoSmallCopies;
    if (text::has(comment, "whole mipmaps")) how |= graphics::WholeCopies;
    return how;
}

std::vector<float> shader_notes::initial(std::string_view comment, int parts) {
    std::vector<float> numbers(size_t(parts), 0.0f);
    if (!text::starts(comment, "// = ")) return numbers;
    const std::vector<Text> written = text::split(comment.substr(5), " ", false);
    for (size_t i = 0; i < written.size() && i < numbers.size(); ++i) {
        double number = 0;
        if (!text::read_real(text::trim(written[i], ",;:."), number)) break;
        numbers[i] = float(number);
    }
    return numbers;
}
