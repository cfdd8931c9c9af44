#include "audio/timeline/StoryMod.h"

#include "facade/Touch.h"

namespace SlgGame {

StoryMod& StoryMod::Inst() {
  static auto* inst = new StoryMod;
  return *inst;
}

void StoryMod::Play(bool inHomeStory) {
  _inHomeStory = inHomeStory;
  if (!_playing) Listen(true);
}

void StoryMod::Stop() {
  if (_playing) Listen(false);
}

void StoryMod::Dispose() {
  VlkModule::Dispose();
  Listen(false);
}

void StoryMod::Listen(bool listen) {
  _playing = listen;
  auto link = [&](auto& slot, auto method) {
    slot -= {this, method};
    if (listen) slot += {this, method};
  };
  link(Facade::Touch::OnSingleTouchBeginIgnoreUI, &StoryMod::OnTouchBegin);
  link(Facade::Touch::OnSingleTouchMovedIgnoreUI, &StoryMod::OnTouchMoved);
  link(Facade::Touch::OnSingleTouchEndIgnoreUI, &StoryMod::OnTouchEnd);
}

}  // namespace SlgGame
