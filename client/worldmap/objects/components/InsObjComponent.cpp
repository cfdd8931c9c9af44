/*
 * Works out where an object of an instance stands from two config rows. The deploy row gives its
 * type, rotation and offset and names the instance row, whose position the offset is added to. A
 * new DeployCfgId starts the lookup and leaves the outcome in IsLoadSucceed.
 */
#include "worldmap/objects/components/InsObjComponent.h"

#include "config/tables/TableMapPos_Instance.h"
#include "config/tables/TableMapPos_InstanceDeploy.h"
#include "engine/core/D.h"
#include "util/CommonUtil.h"

namespace SlgGame {

using namespace TableMain;

void InsObjComponent::DeployCfgId(int64_t id) {
  if (id == _deployCfgId) return;
  _deployCfgId = id;
  IsDirty = true;
  IsLoadSucceed = LoadDeploy();
}

// The fields are filled step by step, so a refusal can leave some from this row and others from
// the one before. Check IsLoadSucceed before reading them.
bool InsObjComponent::LoadDeploy() {
  auto refuse = [](const char* why, int64_t id) { return VlkGame::D::Error(why, id), false; };
  DeployCfg = TableMapPos_InstanceDeploy::Get(_deployCfgId, false);
  if (!DeployCfg) return refuse("TableMapPos_InstanceDeploy 中找不到id:{0}的数据", _deployCfgId);
  if (DeployCfg->LocalPosition.size() != 3)
    return refuse("TableMapPos_InstanceDeploy id:{0}的数据 LocalPosition 格式错误", _deployCfgId);
  if (DeployCfg->Rotation.size() != 3) return refuse("TableMapPos_InstanceDeploy Rotation 字段格式错误", _deployCfgId);
  Rotation = host::FromEuler(CommonUtil::ParseVector3(DeployCfg->Rotation));
  DeployType = eInstanceDeployType(DeployCfg->ObjType);

  InstanceCfg = TableMapPos_Instance::Get(DeployCfg->InstanceId, false);
  if (!InstanceCfg) return refuse("TableMapPos_Instance 中找不到id:{0}的数据", DeployCfg->InstanceId);
  if (InstanceCfg->Position.size() != 3)
    return refuse("TableMapPos_Instance id:{0}的数据 Position 格式错误", DeployCfg->InstanceId);
  Position = CommonUtil::ParseVector3(InstanceCfg->Position) + CommonUtil::ParseVector3(DeployCfg->LocalPosition);
  return true;
}

void InsObjComponent::Clear() {
  // With the id back at 0, setting the same id after Clear loads it again.
  _deployCfgId = 0;
  DeployCfg = nullptr;
  InstanceCfg = nullptr;
  DeployType = eInstanceDeployType::Invalid;
  Position = host::Vec3(0);
  Rotation = host::Quat(1, 0, 0, 0);
  IsLoadSucceed = IsDirty = false;
}

}  // namespace SlgGame
