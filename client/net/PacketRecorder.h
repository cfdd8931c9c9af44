#pragma once
// Writes the messages that the client receives into a file, with the time of each, and plays such a file back to the
// dispatcher at the same pace. A trouble with the file ends the recording or the play, nothing else.
#include <atomic>
#include <fstream>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "util/threads/ThreadSafeQueue.h"

namespace VlkGame {

class PacketRecorder {
 public:
  struct PacketInfo {
    float RecordTime = 0;  // seconds since the start
    int32_t MessageType = 0;
    std::vector<uint8_t> Content;
  };

  void StartRecord();
  // Any thread; nothing while no recording runs.
  void RecordMessage(int32_t type, std::span<const uint8_t> content);
  void StopRecord();
  bool IsRecording() const { return recording_; }

  // Reads the HeroObjectID of a record.
  void PreparePlayRecord(const std::string& name);
  void PlayRecord(const std::string& name, int startSeconds);
  void StopPlaying();
  bool IsPlaying() const { return playing_; }

  void Update();

  Action<> OnPlaybackFinish;
  int64_t HeroObjectID = 0;
  int32_t SceneID = 0;

 private:
  void Flush();
  bool Open(const std::string& name);
  // The next record of the file; none at its end.
  std::optional<PacketInfo> Read();

  std::atomic<bool> recording_{false};
  bool playing_ = false;
  double start_ = 0, flushed_ = 0;
  int32_t index_ = 0;
  ::Utils::ThreadSafeQueue<PacketInfo> queue_;
  std::fstream file_;
  std::fstream::pos_type end_ = 0;  // of the file that plays
  std::optional<PacketInfo> next_;
};

}  // namespace VlkGame
