/*
 * Loads the seats of a prairie instance from its deployment rows, shows them during a drag and
 * finds the one nearest to a point. LoadCreateSeat chooses and sorts the rows, and
 * InitDataFromTable makes seats of them. _dataMap owns the seats, while _dataArray holds plain
 * pointers in row order. The manager writes the drag state to IsMarked, which the display proxy
 * reads again when a model finishes loading, so a late load still follows the drag.
 */
#include "worldmap/objects/kinds/client/CreateSeat.h"

#include "config/tables/TableMapPos_Instance.h"
#include "config/tables/TableMapPos_InstanceDeploy.h"
#include "engine/core/D.h"
#include "util/math/MathUtil.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/hooks/HotfixMods.h"
#include "worldmap/objects/kinds/client/InsObjExtension.h"
#include "worldmap/objects/kinds/client/InstanceObjMod.h"
#include "worldmap/view/visuals/SimpleGameObjParam.h"

namespace SlgGame {

using VlkGame::D;
using SeatLayer = ClientObjectLayerHandler<CreateSeat, CreateSeatContent>;

MAP_LAYER(CreateSeat, SeatLayer);

// The deployment id has to be set before IsLoadSucceed is read, since the answer is about that
// row. On failure Seat and id keep their defaults, and InitDataFromTable drops the object.
bool CreateSeat::InitData(int64_t cfgId, int32_t seat) {
  _basicesData->DeployCfgId(cfgId);
  if (!_basicesData->IsLoadSucceed) return false;
  Seat = seat;
  id = cfgId;
  return true;
}

CreateSeatContent* CreateSeat::Content() const { return static_cast<CreateSeatContent*>(baseContent); }

std::string CreateSeat::GetDebugString(bool) const {
  return Format("{0} id={1} position={2}", "CreateSeat", id, Utils::MathUtil::Vector3ToString(Position()));
}

// A seat has two parts, a marker and its number. A type other than OurTroop is logged and gets no
// marker, but its number is still loaded.
void CreateSeatContentResProxy::ShowModel() {
  const auto* seat = static_cast<CreateSeat*>(_baseData);
  if (!seat) return;
  const auto type = eInstanceDeployType(seat->DeployCfg()->ObjType);
  if (type == eInstanceDeployType::OurTroop) Load(_modelHandle, "eff_scene_fuben_dige_jiahao_01.prefab", 0);
  else D::Error("未处理的 eInstanceDeployType:{0}", NameOf(type));
  // Seat counts from 0 and the prefabs from 1, so seat 0 loads
  // "eff_scene_fuben_dige_shuzi_1.prefab".
  Load(_seatHandle, Format("eff_scene_fuben_dige_shuzi_{0}.prefab", seat->Seat + 1), 1);
  // Load skips a part that already has a handle, so parts kept from an earlier showing get their
  // visibility here.
  RefreshVisible(seat->IsMarked);
}

void CreateSeatContentResProxy::Load(int32_t& handle, const std::string& resName, uint32_t index) {
  // A valid handle means that the part exists or is on its way, so showing the model again makes
  // no second one.
  if (VF::IsValid(handle)) return;
  const auto* seat = static_cast<CreateSeat*>(_baseData);
  // Both parts share the seat's type and id; only the index, 0 or 1, keeps their keys apart.
  handle = VF::CreateCommonlyGameObject(_mainModelGameObjectType, VF::GetKeyForMapObj(int(seat->ObjType()), seat->id, index));
  Velkin::BigSceneFx::View::SimpleGameObjParam param;
  param.ResName(resName);
  param.Layer(_goLayer);
  param.LocalRotation(seat->Rotation());
  VF::SetParam(handle, param);
  VF::SetVersion(handle, seat->version);
  VF::AttachTo(handle, _mainGo);
  VF::Load(handle, {this, &CreateSeatContentResProxy::OnModelLoaded});
}

// The drag may have begun or ended while the model was loading, so the flag is read now and not
// when the load was requested.
void CreateSeatContentResProxy::OnModelLoaded(int32_t) { RefreshVisible(static_cast<CreateSeat*>(_baseData)->IsMarked); }

void CreateSeatContentResProxy::RefreshVisible(bool isDraging) {
  for (int32_t handle : {_modelHandle, _seatHandle})
    if (VF::IsValid(handle)) VF::SetVisible(handle, isDraging);
}

void CreateSeatContentResProxy::DestroyModel() {
  CommonContentResProxy::DestroyModel();
  // The number's handle belongs to this class and not to the base, so it is detached and destroyed
  // here.
  VF::Detach(_seatHandle);
  VF::DestroyGameObject(_seatHandle, true, false);
}

CreateSeatContent::CreateSeatContent() {
  // All the contents share this one state object. It must keep nothing about a single seat, which
  // is why its methods take the owner.
  static const auto model = std::make_shared<CreateSeatViewState_Model>();
  ResProxy = MakeResProxy<CreateSeatContentResProxy>(this);
  ViewFSM = MakeFSM<CreateSeatViewFSM>(this);
  ViewFSM->RegisterState(EObjectViewStateType::Model, model);
}

void CreateSeatContent::OnClick(int64_t childObjId) {
  CommonObjectContent::OnClick(childObjId);
  // InitData makes the id that of the deployment row, so the window opens for this place.
  InstanceMod::Inst().ShowCreateMyArmyUI(OBJ->id);
}

void CreateSeatContent::RemoveContent() {
  if (SeatLayer::Inst) SeatLayer::Inst->RemoveContent(this);
}

void CreateSeatMgr::LoadCreateSeat() {
  const auto& instance = InstanceObjMod::Inst();
  // All three are needed: the list below is looked up by the current instance's row, and only a
  // prairie has seats.
  if (!instance.IsInInstance || instance.InstanceType != InstanceTypeDefine::IPT_Prairie || !instance.InstanceCfg()) return;
  // Loading twice without a Clear is logged and the old seats are dropped, so they don't stay
  // beside the new ones.
  if (_dataInitialized) {
    D::Error("CreateSeatMgr 重复加载 请检查");
    Clear();
  }
  _cfgList = InstanceObjMod::GetPlaceArmyCfg(instance.InstanceCfg()->id).value_or(InstanceObjMod::Deploys());
  // Seat numbers follow from this order, not from that of the table: rows 30, 10 and 20 give 10
  // seat 0, 20 seat 1 and 30 seat 2.
  std::ranges::sort(_cfgList, {}, &TableMain::TableMapPos_InstanceDeploy::id);
  LoadData();
}

bool CreateSeatMgr::InitDataFromTable() {
  for (int32_t index = 0; const auto* row : _cfgList) {
    auto seat = std::make_shared<CreateSeat>();
    // The index moves on even when a row fails. If the second of three does, the others get Seat 0
    // and 2, but IndexInMgr 0 and 1.
    if (!seat->InitData(row->id, index++)) continue;
    seat->IndexInMgr = int32_t(_dataArray.size());
    // The plain pointer is taken before the move below, which empties the shared one.
    _dataArray.push_back(seat.get());
    _dataMap[row->id] = std::move(seat);
  }
  return true;
}

// Unlike the base it leaves the layer standing, for the next instance.
void CreateSeatMgr::Clear() {
  // A second call, or one before any load, ends here.
  if (!std::exchange(_dataInitialized, false)) return;
  if (_ownerLayer)
    for (CreateSeat* seat : _dataArray) RemoveNodeAndContent(*seat);
  // The plain pointers go before their owners are freed, and the map is emptied before its seats
  // are passed to Free.
  _dataArray.clear();
  for (auto& [id, seat] : std::exchange(_dataMap, {})) Free(std::move(seat));
  _ownerLayer = nullptr;
}

void CreateSeatMgr::RefreshVisible(bool isDraging, int64_t objId) {
  // An unknown id is logged and changes no seat.
  if (objId >= 1 && !GetObject(objId)) return D::Error("找不到 id:{0} 的CreateSeat", objId);
  for (CreateSeat* seat : _dataArray) {
    if (objId >= 1 && seat->id != objId) continue;
    // The mark is stored even for a seat without content, so ShowModel can apply it later.
    seat->IsMarked = isDraging;
    if (seat->Content()) seat->Content()->ResProxy->RefreshVisible(isDraging);
  }
}

CreateSeat* CreateSeatMgr::GetNearestObj(const host::Vec3& pos, float minRadius) const {
  CreateSeat* nearest = nullptr;
  for (CreateSeat* seat : _dataArray) {
    const float distance = std::sqrt(Velkin::BigSceneFx::GroundDistanceSqr(seat->Position(), pos));
    // The limit shrinks to each match. With a radius of 5 and distances of 4, 6 and 3, the third
    // seat wins. At equal distances the later one does, and null means that none is within reach.
    if (distance <= minRadius) {
      nearest = seat;
      minRadius = distance;
    }
  }
  return nearest;
}

}  // namespace SlgGame
