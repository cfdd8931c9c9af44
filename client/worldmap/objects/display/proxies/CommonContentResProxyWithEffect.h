#pragma once
#include <map>

#include "worldmap/objects/display/parts/BattleTransparency.h"
#include "worldmap/objects/display/proxies/CommonContentResProxy.h"

namespace SlgGame {

class IMapBattleMarch;

// Keeps named effects for their next use, and lets the model sink and fade while a battle is fought on its ground.
class CommonContentResProxyWithEffect : public CommonContentResProxy {
 public:
  using CommonContentResProxy::CommonContentResProxy;

  void OnRelease() override;
  void HideModel() override;
  void DestroyModel() override;

  // One more of that name; answers its handle. A hidden one serves again, and is set up anew only for another version.
  int32_t LoadEffect(const std::string& effectName, host::GameObject* target, int32_t version, float scale = 1,
                     const Func<void, int>& callback = {}, float Rotation = 0);
  void HideEffect(const std::string& effectName);
  void HideAllEffect();
  void DestroyAllEffect();

  // None until the model has loaded.
  SlgGame::MapModelSetting* MapModelSetting();
  virtual IMapBattleMarch* GetBattleBuild() { return nullptr; }
  void StartChangeModelToTransparent();  // in half a second
  virtual void ChangeModelToTransparent();
  virtual void RevertModelToTransparent();
  // The model's dynamic attack list. None of it is seen while the model is sunken in a battle.
  virtual void ShowModelEffect(bool show);

 protected:
  Ref<SlgGame::MapModelSetting> mapModelSetting;
  BattleTransparency transparency_{0.8f};
  bool showsModelEffect_ = true;

 private:
  struct Effects {
    std::vector<int32_t> showing, cached;
    void Hide();
  };
  void LeaveModelParts();
  void SetPartsActive(bool active);

  std::map<std::string, Effects, std::less<>> effects_;
  std::vector<Ref<host::GameObject>> ownParts_;  // the model's dynamic attack list as it came
};

}  // namespace SlgGame
