/*
 * Connects the module's touch handlers when a story starts and disconnects them when it stops or
 * the module is disposed of; _playing remembers which state holds.
 */
#include "audio/timeline/StoryMod.h"

#include "facade/Touch.h"
#include "facade/Wiring.h"

namespace SlgGame {

StoryMod& StoryMod::Inst() {
  static auto* inst = new StoryMod;
  return *inst;
}

void StoryMod::Play(bool inHomeStory) {
  _inHomeStory = inHomeStory;
  // A second Play only changes _inHomeStory, so the handlers aren't connected twice.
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
  const Wiring wire{listen};
  wire(Facade::Touch::OnSingleTouchBeginIgnoreUI, {this, &StoryMod::OnTouchBegin});
  wire(Facade::Touch::OnSingleTouchMovedIgnoreUI, {this, &StoryMod::OnTouchMoved});
  wire(Facade::Touch::OnSingleTouchEndIgnoreUI, {this, &StoryMod::OnTouchEnd});
}

}  // namespace SlgGame
