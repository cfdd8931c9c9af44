#pragma once
#include <string>
#include <vector>

#include "worldmap/objects/display/proxies/CommonContentResProxyWithLod.h"
#include "worldmap/objects/kinds/building/MapBuildBattle.h"

namespace SlgGame {

// Shows a MapBuildBattle with the effects that its row of Model_Map gives the model: mines, and what the league duel is fought over.
// The effects join the model's dynamic attack list.
class ModelEffectsResProxy : public CommonContentResProxyWithLodAndEffect {
 public:
  using CommonContentResProxyWithLodAndEffect::CommonContentResProxyWithLodAndEffect;

  void OnRelease() override;
  void ShowModel() override;
  void HideModel() override;
  void OnLodChanged(int32_t lod) override;
  IMapBattleMarch* GetBattleBuild() override { return Build(); }

  // Once the model has loaded, in place of those that are there or on their way. None at low quality.
  void LoadMineResEffect();
  void OnInstanceEffect(const std::string& name, host::GameObject* instance);
  host::Vec3 GetEffectScale(const std::string& name) const;
  void ReleaseEffect();

 private:
  using Base = CommonContentResProxyWithLodAndEffect;
  MapBuildBattle* Build() const { return static_cast<MapBuildBattle*>(_baseData); }

  const TableMain::TableModel_Map* row_ = nullptr;
  Ref<SlgGame::MapModelSetting> setting_;
  std::vector<Ref<host::GameObject>> effectObjList;
  int32_t load_ = 0;  // counts the loads: what an earlier one brings is given back
};

}  // namespace SlgGame
