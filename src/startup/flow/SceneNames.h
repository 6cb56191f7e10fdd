#pragma once
#include <string_view>

// The scenes that code loads by name.
namespace SceneNames {
constexpr std::string_view Downloader = "OBBDownloader", Loading = "Loading", Gameplay = "Gameplay",
                           PatternEditor = "PatternEditor";
}
