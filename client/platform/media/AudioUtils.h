#pragma once
// Makes the MP3 file of a voice message from what the microphone recorded. One at a time; files that fail throw.
#include <cstdint>
#include <fstream>
#include <span>
#include <string>
#include <vector>

#include "host/base/Action.h"

namespace host {
class AudioClip;
}

namespace ZarnThird {

struct AudioUtils {
  // As far as the microphone has come, as 16-bit PCM: ask before ending the recording. `recordedClip` becomes a new clip of
  // that length; both are the caller's to destroy.
  static std::vector<uint8_t> GetRealAudio(host::AudioClip*& recordedClip);
  // The file stays until the next one takes its place.
  static void SaveAudioClipToMp3(const host::AudioClip* clip, std::span<const uint8_t> data,
                                 const Func<void, const std::string&>& callback);
  static void WaveToMP3(const std::string& waveFileName, const std::string& mp3FileName, int bitRate);

  // A WAV file with room for its header, and the header once the samples follow it.
  static std::ofstream CreateEmpty(const std::string& filepath);
  static void WriteHeader(std::ostream& stream, const host::AudioClip* clip);
};

}  // namespace ZarnThird
