#pragma once
#include <filesystem>
#include <vector>

#include "Synth.h"

// One list of samples for each channel.
void WriteVorbis(const std::filesystem::path& file, const std::vector<Samples>& channels);
