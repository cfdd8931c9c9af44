#pragma once
#include "config/RowKinds.h"
#include "host/base/Math.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

namespace TableMain {
struct TableMapPos_Instance;
struct TableMapPos_InstanceDeploy;
}  // namespace TableMain

// Where the tables put an object of an instance.
class InsObjComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  bool IsDirty = false, IsLoadSucceed = false;
  const TableMain::TableMapPos_InstanceDeploy* DeployCfg = nullptr;
  const TableMain::TableMapPos_Instance* InstanceCfg = nullptr;
  eInstanceDeployType DeployType = eInstanceDeployType::Invalid;
  host::Vec3 Position{0};
  host::Quat Rotation{1, 0, 0, 0};

  int64_t DeployCfgId() const { return _deployCfgId; }
  void DeployCfgId(int64_t id);
  // False, after a line in the log, for a row that is missing or malformed.
  bool LoadDeploy();

  void OnRefreshEvent(uint64_t&) override { IsDirty = false; }
  void Clear() override;

 private:
  int64_t _deployCfgId = 0;
};

}  // namespace SlgGame
