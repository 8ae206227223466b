/*
 * Reads whole files, writes them and packs pictures for storage. Painters read recipes and shaders
 * through `project_file`, gather their cells with `sheet_of` and turn the result into bytes with
 * `webp`. Those bytes go back to the caller; only `write` puts anything on disk.
 */
#include "forge/Files.h"

#include "base/text.h"

#include <webp/encode.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

std::string content(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    std::stringstream text;
    text << stream.rdbuf();
    return text.str();
}

std::string project_file(const std::string& name) { return content(std::string(SOURCE_FOLDER) + "/" + name); }

void write(const std::string& file, const std::string& bytes) {
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
    std::ofstream(file, std::ios::binary) << bytes;
}

std::string webp(const Image& picture, float quality, bool cells) {
    WebPConfig config;
    WebPPicture source;
    WebPMemoryWriter made;
    WebPConfigPreset(&config, WEBP_PRESET_PICTURE, quality);
    config.method = 6;
    config.use_sharp_yuv = 1;
    config.alpha_quality = 100;
    if (cells) config.filter_type = 0;                 // smooths brightness alone
    WebPPictureInit(&source);
    WebPMemoryWriterInit(&made);
    // Has to be set before the import: the pixels then stay RGB until WebPEncode, which makes the
    // sharp conversion chosen above.
    source.use_argb = 1;
    source.width = picture.width();
    source.height = picture.height();
    source.writer = WebPMemoryWrite;
    source.custom_ptr = &made;
    WebPPictureImportRGBA(&source, picture.at(0, 0), picture.width() * 4);
    WebPEncode(&config, &source);

    // Copied out first, as the memory belongs to the writer and goes when that is cleared.
    std::string bytes(reinterpret_cast<const char*>(made.mem), made.size);
    WebPPictureFree(&source);
    WebPMemoryWriterClear(&made);
    return bytes;
}

std::string encoded(std::string_view file, const Image& picture, float quality) {
    return text::ends(file, ".png") ? picture.to_png() : webp(picture, quality);
}

Image sheet_of(int cells, int columns, int width, int height, const std::function<Image(int cell)>& paint) {
    // Rounds up to full rows: 7 cells in 3 columns give 9 / 3 = 3 rows.
    Image sheet(columns * width, (cells + columns - 1) / columns * height);
    for (int i = 0; i < cells; ++i) {
        const Image cell = paint(i);
        // Nothing is clipped, so a painted cell must not be larger than width by height. In 3
        // columns, cell 4 goes to column 1, row 1.
        for (int y = 0; y < cell.height(); ++y)
            std::copy_n(cell.at(0, y), size_t(cell.width()) * 4, sheet.at(i % columns * width, i / columns * height + y));
    }
    return sheet;
}
