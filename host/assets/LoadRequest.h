#pragma once
// Something that is being loaded: read and decoded on worker threads, then built on the main thread, within a share of
// the frame. Main thread only.
#include <cstdint>
#include <memory>

#include "host/base/Action.h"

namespace host {

class LoadRequest : public std::enable_shared_from_this<LoadRequest> {
 public:
  virtual ~LoadRequest() = default;

  bool IsDone() const { return done_; }
  virtual float Progress() const;  // 0 to 1
  // Called once it is done, at the start of a frame; at once where it has been told already.
  void Then(Func<void> done);

  // How much of the machine loading may take: more threads, and milliseconds of each frame for building.
  static void HighPriority(bool high);
  static void FrameTime(int milliseconds);
  // Before the program ends, since what they use would be gone. A thread finishes what it is at; later requests get new ones.
  static void EndThreads();

 protected:
  friend class LoadQueue;
  virtual void Prepare() = 0;  // on any thread
  virtual void Build() = 0;    // on the main thread, after Prepare
  // False while the request must wait with building.
  virtual bool MayBuild() const { return true; }

  // `foreign`: made of what other players or servers send. That has a thread of its own, and never keeps the game's assets waiting.
  void Begin(int priority, bool foreign = false);
  // Goes through what is left of it now.
  void Finish();

 private:
  void Tell();

  enum class State : uint8_t { Waiting, Preparing, Prepared };
  State state_ = State::Waiting;  // guarded by the queue's lock until prepared
  int priority_ = 0;
  bool foreign_ = false, done_ = false, told_ = false;
  Action<> then_;
};

}  // namespace host
