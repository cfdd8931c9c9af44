#pragma once
// The device's default microphone. One recording at a time, in one channel. Main thread only.
#include <cstdint>
#include <string>

namespace host {

class AudioClip;

class Microphone {
 public:
  // A sound file is heard in the microphone's place, at the pace of the Clock. Empty: the real one again.
  static void Source(std::string path);

  // The clip is the caller's: silent at first, it fills up until it is full or End is called. Play it only after that.
  // None, with an error in the log, where nothing can be heard.
  static AudioClip* Start(int seconds, int frequency);
  static void End();
  static bool IsRecording();
  // The samples that the clip has got; 0 while nothing is recorded.
  static int64_t GetPosition();
};

}  // namespace host
