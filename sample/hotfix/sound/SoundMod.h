#pragma once
#include "engine/core/VlkModule.h"
#include "facade/Audio.h"

namespace SlgGame::Hotfix {

// Tells the client what the sounds' ids stand for, plays the music, and lets buttons click.
class SoundMod : public VlkGame::VlkModule {
 public:
  enum Id { Click = 1, TownMusic, Herald, March, Clash };
  static SoundMod& Inst();

  void Start() override;
  void Dispose() override;
  void OnStateChange() override;

 private:
  void Clicked(host::GameObject*);
  Facade::Audio::Handle music_;
};

}  // namespace SlgGame::Hotfix
