#pragma once
#include <filesystem>
#include <map>
#include <string>

#include "engine/render/PictureFile.h"

// The names of content/styles/colors.json with their values, such as "#2B1A40".
using ColorNames = std::map<std::string, std::string, std::less<>>;
ColorNames ReadColorNames(const std::filesystem::path& file);

// Turns an SVG file into a picture. Throws std::runtime_error with the reason.
engine::PictureFile Draw(const std::filesystem::path& svg, const ColorNames& colors);
