// Reading recipes and writing pictures.
#pragma once
#include "platform/textures/Image.h"

#include <functional>
#include <string>
#include <string_view>

std::string content(const std::string& file);          // empty when there is none
std::string project_file(const std::string& name);     // from the root of the project
void write(const std::string& file, const std::string& bytes);   // with the folders it needs

// Smaller and with cleaner colours at edges than the game itself would write it, and slower.
std::string webp(const Image& picture, float quality, bool cells = false);   // `cells`: no colour runs from one into the next

// As the name of the file says: .png without loss, anything else as webp.
std::string encoded(std::string_view file, const Image& picture, float quality);

// Cells of one size in reading order, each painted by its number. An empty picture leaves its place clear.
Image sheet_of(int cells, int columns, int width, int height, const std::function<Image(int cell)>& paint);
