#pragma once
#include <string>
#include <vector>

#include "host/objects/GameObject.h"

namespace SlgGame {

class CommonContentResProxyWithEffect;
class MapModelSetting;
namespace TableMain {
struct TableModel_Map;
}

// By the level that is set, or by that which the device was rated at.
bool IsLowQuality();

// The effects that a row of Model_Map gives its model. They join the model's dynamic attack list.
class ModelEffects : public host::Tracked {
 public:
  explicit ModelEffects(CommonContentResProxyWithEffect* proxy) : proxy_(*proxy) {}

  // Once the model has loaded, in place of those that are there or on their way. None at low quality.
  void Load(const TableMain::TableModel_Map* row);
  void OnInstanceEffect(const std::string& name, host::GameObject* instance);
  host::Vec3 GetEffectScale(const std::string& name) const;
  void Show(bool show);
  void Release();

 private:
  CommonContentResProxyWithEffect& proxy_;
  const TableMain::TableModel_Map* row_ = nullptr;
  Ref<MapModelSetting> setting_;
  std::vector<Ref<host::GameObject>> effectObjList;
  int32_t load_ = 0;  // counts the loads: what an earlier one brings is given back
  bool shown_ = true;
};

}  // namespace SlgGame
