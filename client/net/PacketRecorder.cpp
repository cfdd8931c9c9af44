/*
 * Records messages into a file and plays them back, one or the other at a time, since both use
 * file_, index_ and start_. A file is the 8 bytes of HeroObjectID, then for each message a Head
 * and its content. RecordMessage only fills the queue, which Update empties into the file through
 * Flush. A play keeps one record read ahead in next_, and Update hands it to OnReceivePayload once
 * its time has come.
 */
#include "net/PacketRecorder.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/base/Date.h"
#include "host/base/Folders.h"
#include "net/Net.h"

namespace VlkGame {
namespace {

using host::Clock;

constexpr double FlushInterval = 5;

// In front of each record's content. Files are little-endian, as is every device that we run on.
struct Head {
  // Counts from 0 in each file; Read takes a gap for damage. The struct is written as it lies in
  // memory, 16 bytes, so a change to its fields makes older files unreadable.
  int32_t index;
  float time;
  int32_t type, length;
};

std::string PathOf(const std::string& name) { return Format("{0}/{1}.rec", host::Folders::PersistentData(), name); }

std::string NameNow() {
  auto now = host::Date::Now();
  return Format("log_{0}_{1}_{2}_{3}_{4}", now.year, now.month, now.day, now.hour, now.minute);
}

template <class T>
bool Get(std::fstream& file, T& value) {
  return bool(file.read(reinterpret_cast<char*>(&value), sizeof value));
}
template <class T>
void Put(std::fstream& file, const T& value) {
  file.write(reinterpret_cast<const char*>(&value), sizeof value);
}

}  // namespace

void PacketRecorder::StartRecord() {
  if (recording_ || playing_) return;
  std::string path = PathOf(NameNow());
  file_.open(path, std::ios::binary | std::ios::out | std::ios::trunc);
  Put(file_, HeroObjectID);
  // One check covers the open and the write, as a stream that failed to open also refuses the
  // write.
  if (!file_) {
    D::Error("[PacketRecorder] can't write {0}", path);
    file_ = {};
    return;
  }
  // Another thread may have added a message while the last recording was stopping.
  queue_.Clear();
  index_ = 0;
  start_ = Clock::RealTimeNow();
  // Comes last, so that a message from another thread finds start_ already set.
  recording_ = true;
}

void PacketRecorder::RecordMessage(int32_t type, std::span<const uint8_t> content) {
  if (!recording_) return;
  queue_.Enqueue({float(Clock::RealTimeNow() - start_), type, {content.begin(), content.end()}});
}

void PacketRecorder::Flush() {
  for (PacketInfo info; queue_.Dequeue(info);) {
    Put(file_, Head{index_++, info.RecordTime, info.MessageType, int32_t(info.Content.size())});
    file_.write(reinterpret_cast<const char*>(info.Content.data()), std::streamsize(info.Content.size()));
  }
  // Stream errors stick, so this one test also catches a failure of the writes above.
  if (file_.flush()) return;
  D::Error("[PacketRecorder] can't write the record, it ends here");
  recording_ = false;
  file_ = {};
}

void PacketRecorder::StopRecord() {
  if (!recording_) return;
  // Cleared before the last Flush, so that new messages are turned away while the queue is
  // emptied.
  recording_ = false;
  Flush();
  file_ = {};
}

bool PacketRecorder::Open(const std::string& name) {
  if (recording_ || playing_) return false;
  file_.open(PathOf(name), std::ios::binary | std::ios::in);
  end_ = file_.seekg(0, std::ios::end).tellg();
  file_.seekg(0);
  // With a missing file the steps before it fail quietly, and this read reports it.
  if (Get(file_, HeroObjectID)) return true;
  file_ = {};
  return false;
}

void PacketRecorder::PreparePlayRecord(const std::string& name) {
  if (Open(name)) file_ = {};
}

void PacketRecorder::PlayRecord(const std::string& name, int startSeconds) {
  if (!Open(name)) return;
  playing_ = true;
  index_ = 0;
  // The start is moved back: with startSeconds 1, a record of time 0 is skipped and one of time 1
  // is due at once.
  start_ = Clock::RealTimeNow() - startSeconds;
  do next_ = Read();
  while (next_ && next_->RecordTime < float(startSeconds));
}

std::optional<PacketRecorder::PacketInfo> PacketRecorder::Read() {
  Head head;
  if (!Get(file_, head)) return {};
  // The length is held against the bytes left in the file before memory is taken for it.
  if (head.index != index_++ || head.length < 0 || head.length > end_ - file_.tellg()) {
    D::Error("[PacketRecorder] record {0} is damaged, the play ends there", index_ - 1);
    return {};
  }
  PacketInfo info{head.time, head.type, std::vector<uint8_t>(size_t(head.length))};
  file_.read(reinterpret_cast<char*>(info.Content.data()), head.length);
  return info;
}

void PacketRecorder::StopPlaying() {
  if (!playing_) return;
  playing_ = false;
  next_.reset();
  file_ = {};
  // Called last, with the file closed and playing_ false, so that the callback can start another
  // play.
  OnPlaybackFinish();
}

void PacketRecorder::Update() {
  double now = Clock::RealTimeNow();
  if (recording_ && now - flushed_ > FlushInterval) {
    flushed_ = now;
    Flush();
  }
  while (playing_ && next_ && next_->RecordTime <= float(now - start_)) {
    PacketInfo info = std::move(*next_);
    // The next record is read before this one is delivered, because the receiver may stop the
    // play, which resets next_.
    next_ = Read();
    try {
      Facade::Net::Externals::OnReceivePayload(info.MessageType, info.Content);
    } catch (const std::exception& error) {
      D::Error("[PacketRecorder] record of {0}: {1}", info.MessageType, error.what());
    }
  }
  if (playing_ && !next_) StopPlaying();
}

}  // namespace VlkGame
