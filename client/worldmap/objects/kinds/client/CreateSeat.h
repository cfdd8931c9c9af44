#pragma once
// A numbered place of an instance on which the player puts a troop, under the id of its deployment row. It shows only while he
// drags one.
#include <any>

#include "worldmap/objects/components/InsObjComponent.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/display/layers/ClientObjectMgrBase.h"

namespace SlgGame {

class CreateSeatContent;

class CreateSeat : public ClientObjBase {
 public:
  static constexpr KindInfo Kind{.type = eMapObjType::CreateSeat,
                                 .clickType = MapConst::ClickType_CreateSeat,
                                 .modelType = KindInfo::ModelType::ParticleGameObject,
                                 .states = KindInfo::ModelAt(1, 4)};

  int32_t Seat = 0;       // its marker shows one more
  bool IsMarked = false;  // while the player drags a troop

  // False, after a line in the log, for a row that doesn't place it.
  bool InitData(int64_t cfgId, int32_t seat);
  bool FakeInit(const std::any& param) { return true; }
  const TableMain::TableMapPos_InstanceDeploy* DeployCfg() const { return _basicesData->DeployCfg; }
  CreateSeatContent* Content() const;

  eMapObjType ObjType() const override { return Kind.type; }
  host::Vec3 Position() const override { return _basicesData->Position; }
  host::Quat Rotation() const { return _basicesData->Rotation; }
  host::Vec2 Radius() const override { return {1, 1}; }
  std::string GetDebugString(bool isDetail) const override;

 private:
  InsObjComponent* const _basicesData = AddComponent<InsObjComponent>();
};

class CreateSeatContentResProxy : public CommonContentResProxy {
 public:
  using CommonContentResProxy::CommonContentResProxy;

  void ShowModel() override;
  void HideModel() override { RefreshVisible(false); }
  void DestroyModel() override;
  void OnModelLoaded(int32_t handle) override;
  void RefreshVisible(bool isDraging);

 private:
  void Load(int32_t& handle, const std::string& resName, uint32_t index);

  int32_t _seatHandle = 0;  // its number
};

using CreateSeatViewFSM = ObjectViewFSM<CreateSeatContent, CreateSeat>;

class CreateSeatContent : public CommonObjectContent<CreateSeat> {
 public:
  CreateSeatContent();
  CreateSeatContentResProxy* ResProxy;
  CreateSeatViewFSM* ViewFSM;

  void OnClick(int64_t childObjId) override;
  void RemoveContent() override;
};

class CreateSeatViewState_Model : public ObjectViewState<CreateSeatContent, CreateSeat> {
 public:
  void OnEnable(CreateSeatContent* owner) override { owner->ResProxy->ShowModel(); }
  void OnDisable(CreateSeatContent* owner) override { owner->ResProxy->HideModel(); }
  void OnClick(CreateSeatContent*, int64_t) override {}
};

class CreateSeatMgr : public ClientObjectMgrBase<CreateSeat, CreateSeatContent> {
 public:
  // Only in a prairie: one for each of its rows that take the player's troops, by their ids.
  void LoadCreateSeat();
  bool InitDataFromTable() override;
  void Clear() override;
  // All of them for an id below 1.
  void RefreshVisible(bool isDraging, int64_t objId = 0);
  // On the ground, and no farther than that.
  CreateSeat* GetNearestObj(const host::Vec3& pos, float minRadius) const;

 private:
  std::vector<const TableMain::TableMapPos_InstanceDeploy*> _cfgList;
};

}  // namespace SlgGame
