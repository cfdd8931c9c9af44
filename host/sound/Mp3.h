#pragma once
#include <cstdint>
#include <span>
#include <string>

namespace host {

// An MP3 file without tags, of one or two channels side by side. `preset` is one of LAME's: from 8 to 320 it is the average
// of kbit/s. A rate that MP3 doesn't have becomes the nearest. Throws std::runtime_error for what LAME refuses.
std::string EncodeMp3(std::span<const int16_t> samples, int channels, int rate, int preset);
// The same from one file into another, which stays as it was where that fails.
void WaveFileToMp3(const std::string& wavePath, const std::string& mp3Path, int preset);

}  // namespace host
