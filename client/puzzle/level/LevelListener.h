/*
 * Declares what a level tells its parts, with empty defaults so that a class overrides only what
 * it needs.
 */
#pragma once
#include "host/base/Ref.h"
#include "puzzle/basics/PBDataHandler.h"

namespace Assets::AOTAssembly::Game::Link {

class ILevelListener {
 public:
  virtual ~ILevelListener() = default;
  virtual void Setup() = 0;
  virtual void Start() = 0;
  virtual void Pause() = 0;
  virtual void Resume() = 0;
  virtual void Stop() = 0;
};

// Listens to its level for as long as both are there.
class LevelListener : public ILevelListener {
 public:
  ~LevelListener() override;
  // A copy would never have been added to the level.
  LevelListener(const LevelListener&) = delete;

  void Setup() override {}
  void Start() override {}
  void Pause() override {}
  void Resume() override {}
  void Stop() override {}

 protected:
  explicit LevelListener(Level* level);

 private:
  // Empty once the level has expired, which the destructor asks before it signs off.
  Ref<Level> level_;
};

template <class TPBData>
class LevelListenerBindPBData : public PBDataHandler<TPBData>, public LevelListener {
 protected:
  // The data is set before the listener signs on.
  LevelListenerBindPBData(Level* level, TPBData* data) : PBDataHandler<TPBData>(data), LevelListener(level) {}
};

}  // namespace Assets::AOTAssembly::Game::Link
