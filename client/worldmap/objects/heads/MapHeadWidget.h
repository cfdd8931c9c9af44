#pragma once
// What the widgets over the map's objects share. Whatever one starts with Watch, Listen or UntilHide ends when it hides.
#include "worldmap/objects/heads/GameSceneUIBase.h"
#include "worldmap/objects/model/ObjectDataBase.h"

namespace VlkGame {
class GameButton;
class GameCountDown;
class GameImage;
class GameLabel;
class GameProgressBar;
class GameUIEffect;
}  // namespace VlkGame

namespace SlgGame {

class MapHeadWidget : public GameSceneUIBase {
 public:
  void OnHide() override;
  void OnLanguageChanged() override;

 protected:
  using Node = Ptr<GameUIComponent>;
  using Button = Ptr<VlkGame::GameButton>;
  using CountDown = Ptr<VlkGame::GameCountDown>;
  using Image = Ptr<VlkGame::GameImage>;
  using Label = Ptr<VlkGame::GameLabel>;
  using Bar = Ptr<VlkGame::GameProgressBar>;
  using Effect = Ptr<VlkGame::GameUIEffect>;

  // The common parameters PREFIX_MinScale, _MaxScale, _MinDistance and _MaxDistance, and what holds without them.
  struct ScaleRange {
    const char* prefix = "LODBuilding";
    float minScale = 0.3f, maxScale = 1, minDistance = 12, maxDistance = 100;
  };
  enum class ProfileLists { Normal, ResStatus, CastleFlag };

  // None where the parameter is no T.
  template <class T = ObjectDataBase>
  static T* ObjectOf(const std::any& param) {
    auto* object = std::any_cast<ObjectDataBase*>(&param);
    return object ? dynamic_cast<T*>(*object) : nullptr;
  }
  static std::string Describe(const std::any& param);  // for the log
  static float ViewLodDist(int viewLod);
  static bool IsBeyond(int viewLod);
  static int64_t SecondsUntil(int64_t serverTime);

  void UseScaleRange(const ScaleRange& range);
  void UseScaleRange() { UseScaleRange({}); }
  // Unless forced, only where the template has no setting of its own.
  void UseProfileLists(ProfileLists lists, bool force = false);
  void RefreshAll() { OnRefresh(kAllDirty); }

  void UntilHide(Func<void> end) { untilHide_.push_back(std::move(end)); }
  // OnViewDist hears when the camera crosses that distance; with `callNow` also at once.
  void Watch(float distance, bool callNow = true);
  virtual void OnViewDist(bool far, float distance) {}
  template <class... Args>
  void Listen(Action<Args...>& hook, typename Action<Args...>::Handler handler) {
    hook += handler;
    UntilHide([&hook, handler] { hook -= handler; });
  }

 private:
  void Crossed(int far, float distance, bool) { OnViewDist(far > 0, distance); }

  std::vector<float> watched_;
  std::vector<Func<void>> untilHide_;
};

}  // namespace SlgGame
