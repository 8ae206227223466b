// Reading recipes and writing pictures.
#pragma once
#include <string>

std::string content(const std::string& file);          // empty when there is none
void write(const std::string& file, const std::string& bytes);   // with the folders it needs
