#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "host/base/Math.h"

namespace TimelineExt {
enum class EBattleEvent : int32_t { None, ScreenEffect_Blur };
}
namespace Velkin::Scenes {
class IEntity;
}

namespace SlgGame::Facade {

// What acts and the puzzle ask of a card battle. Its rules fill these while one runs.
struct CardBattle {
  using Entity = Velkin::Scenes::IEntity;
  using Text = const std::string&;

  static Action<Entity*, int32_t, Text> SkillPointEvent;  // event and its parameter
  static Action<Entity*, int32_t> SkillHurtPointEvent;
  static Action<Entity*, int32_t, Text> SkillShowTipsPointEvent;               // kind of tip and its parameter
  static Action<Entity*, float, Text, Text, const host::Vec2&> ShowNameEvent;  // seconds, name, icon, place on the screen

  static Action<bool> SetUnitToSkillPos, SetCameraToFull, SetUILinkPlayAnimation;
  static Action<Entity*, bool> SetCameraToSkillPoint;
  static Action<Text> PlaySceneCameraAnimation;
  static Action<float> SetSceneCameraAnimationSpeed;
  static Action<TimelineExt::EBattleEvent, bool> SetScreenEffect;
  // By the name of the attachment: which animation, how fast.
  static Action<Entity*, Text, Text> PlayAttacheAnimation;
  static Action<Entity*, Text, float> AttacheAnimationSpeed;

  // A chain of chips was taken, each as x * 100 + y.
  static Action<const std::vector<int32_t>&, Text> OnCastNoramlSkillBall;
  static Action<const std::vector<int32_t>&> OnCastNoramlSkillBallToServer;
  static Action<const std::vector<int32_t>&> SetBallLightEffect;
};

}  // namespace SlgGame::Facade
