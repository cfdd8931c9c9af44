#pragma once
#include <cstdint>

#include "engine/core/VlkModule.h"

namespace SlgGame {

// Says that a story is being told. Meanwhile every touch, also one on a screen, drops what the player had picked.
class StoryMod : public VlkGame::VlkModule {
 public:
  static StoryMod& Inst();

  void Play(bool inHomeStory);
  void Stop();
  void Dispose() override;

 private:
  void Listen(bool listen);
  void OnTouchBegin(int /*x*/, int /*y*/) { _dragToObjId = 0; }
  void OnTouchMoved(int /*x*/, int /*y*/) {}
  void OnTouchEnd(int /*x*/, int /*y*/, bool /*moving*/) { _selectedArmyId = _dragToObjId = 0; }

  int64_t _selectedArmyId = 0, _dragToObjId = 0;
  bool _playing = false, _inHomeStory = false;
};

}  // namespace SlgGame
