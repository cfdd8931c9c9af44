#include "worldmap/objects/home/animation/CollapsibleAnimationMod.h"

#include "host/base/Clock.h"
#include "worldmap/objects/home/animation/CollapsibleAnimationPlayer.h"

namespace SlgGame::Collapsiable {

CollapsibleAnimationMod& CollapsibleAnimationMod::Inst() {
  static auto* inst = new CollapsibleAnimationMod;
  return *inst;
}

void CollapsibleAnimationMod::Register(std::shared_ptr<CollapsibleAnimationPlayer> player) {
  if (player->IsAnimationPlaying() && _playDic.insert(player.get()).second) _playList.push_back(std::move(player));
}

void CollapsibleAnimationMod::Update() { UpdateAnimation(host::Clock::DeltaTime()); }

void CollapsibleAnimationMod::UpdateAnimation(float deltaTime) {
  // The idle go first: one that another's animation starts again in this pass registers anew, and isn't lost.
  std::erase_if(_playList, [&](const auto& player) { return !player->IsAnimationPlaying() && _playDic.erase(player.get()); });
  for (size_t i = 0, count = _playList.size(); i < count; ++i) _playList[i]->Update(deltaTime);
}

}  // namespace SlgGame::Collapsiable
