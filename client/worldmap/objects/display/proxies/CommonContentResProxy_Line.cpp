// The line along the route of what moves.
#include "config/tables/TableMonster_Template.h"
#include "facade/March.h"
#include "render/effects/CSMapObjectScale.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"
#include "worldmap/view/visuals/IGameObj.h"

namespace SlgGame {

using namespace Message;

namespace {
// The number is the colour's share in a line's version. It must stay below 10, because DrawLine
// adds the move version times ten.
constexpr CommonContentResProxy::LineLook kGreen{"marchline_green.prefab", 0}, kBlue{"marchline_blue.prefab", 1},
    kRed{"marchline_red.prefab", 2}, kWhite{"marchline_white.prefab", 3};

// Null and objects of other kinds both give null, so the callers need no check of their own. The
// static cast rests on ObjType alone.
const MapMonster* AsMonster(const MapSingle* obj) {
  return obj && obj->ObjType() == eMapObjType::Monster ? static_cast<const MapMonster*>(obj) : nullptr;
}

bool HeadsForCityKeeper(const MapSingle& march) {
  if (march.HMarchState() != HS_MOVING || MapObjRule::ToClientObjType(march.TargetObjectId()) != eMapObjType::Monster) return false;
  // The integer division drops the last two digits, so 10203 looks up row 102. A missing row
  // counts as no city keeper.
  const auto* row = TableMain::TableMonster_Template::Get(march.TargetTabId() / 100, false);
  return row && eMonsterType(row->Type) == eMonsterType::Type_CityKeeper;
}

// A line's points; one that leads to a city keeper goes a unit further, to end under him.
const auto& PointsOf(const MapSingle& march) {
  const auto& route = march.RoutePosList();
  if (route.size() < 2 || !HeadsForCityKeeper(march)) return route;
  // One buffer serves all marches, so the result must be used up before the next call. The route
  // itself stays as it is.
  static std::vector<::ECS::Zarn::BPVector3> points;
  points = route;
  // The height is left out, so the line is lengthened level with the ground. From (0, 2, 0) to (3,
  // 5, 4) the way is (3, 0, 4) with length 5, and the end moves to (3.6, 5, 4.8).
  host::Vec3 way = (points.back().pos - points[points.size() - 2].pos) * host::Vec3(1, 0, 1);
  // Two last points at the same spot give no direction, and normalizing a zero vector would yield
  // invalid coordinates.
  if (glm::length(way) >= 0.00001f) points.back().pos += glm::normalize(way);
  return std::as_const(points);
}
}  // namespace

CommonContentResProxy::LineLook CommonContentResProxy::LineOf(eRelationType relation) {
  using enum eRelationType;
  return relation == My ? kGreen : relation == Ally ? kBlue : relation == Enemy ? kRed : kWhite;
}

bool CommonContentResProxy::IsBountyCity(const MapSingle* mapSingle) {
  return AsMonster(mapSingle) && AsMonster(mapSingle)->Is(eMonsterType::Type_BountyCity);
}

bool CommonContentResProxy::IsBossInvade(const MapSingle* mapSingle) {
  return AsMonster(mapSingle) && AsMonster(mapSingle)->Is(eMonsterType::Type_BossInvade, eMonsterType::Type_BossInvadeOnlyShow);
}

bool CommonContentResProxy::ShowLineBossInvade(const MapSingle* mapSingle) {
  return AsMonster(mapSingle) && AsMonster(mapSingle)->BossInvadeShowLine != EBossInvadeLineType::None;
}

void CommonContentResProxy::RefreshLine(MapSingle* mapSingle) {
  // The player's own marches and invading bosses pass even with march lines switched off.
  if (!mapSingle->IsMy() && !IsBossInvade(mapSingle) && !Facade::MapSetting::ShowMarchLine) return;
  if (mapSingle->HMarchType() == HM_ESCORT && !Facade::MapSetting::ShowescEscortMarchLine) return;
  const HMarchState state = mapSingle->HMarchState();
  // A bounty city, or a boss whose line kind isn't None, gets its line in whatever march state it
  // is.
  const bool drawn = state == HS_MOVING || state == HS_BACKING || state == HS_RALLY_GOING || IsBountyCity(mapSingle) ||
                     ShowLineBossInvade(mapSingle);
  if (!drawn || mapSingle->RoutePosList().empty()) return ReleaseLine();

  const MapMonster* monster = AsMonster(mapSingle);
  // The relation counts only for what is no monster. A monster's line is red unless its line kind
  // says white, and that goes for a bounty city too.
  const LineLook look = !monster                                                    ? LineOf(mapSingle->RelationType())
                        : monster->BossInvadeShowLine == EBossInvadeLineType::White ? kWhite
                                                                                    : kRed;
  DrawLine(*mapSingle, look, nullptr);
}

void CommonContentResProxy::DrawLine(const MapSingle& march, LineLook look, const std::vector<host::Vec3>* path) {
  // Colour and route share one number: a green line at move version 7 has 70, a red one 72, and
  // the next move of the green one 80. A change of either makes the positions be set again.
  const int32_t version = look.baseVersion + 10 * march.MoveVersion();
  // A loaded line of another colour stays on view as the former one while its successor loads. The
  // swap leaves the handle of the line just destroyed in _lineHandle, which is why the check below
  // then creates a new one.
  if (VF::IsLoaded(_lineHandle) && VF::GetResName(_lineHandle) != look.resName) {
    VF::DestroyGameObject(_formerLineHandle, false, false);
    std::swap(_lineHandle, _formerLineHandle);
  }
  bool load = VF::IsInvalid(_lineHandle);
  if (load) {
    _lineHandle = VF::CreateCommonlyGameObject(CommonlyGameObjType::LineRenderGameObject,
                                               VF::GetKeyForMapObj(int(eMapObjType::Army), march.id, 500));
    // Among a thousand marches their lines would hold up whatever the player looks at next.
    if (auto* line = march.IsMy() ? nullptr : VF::GetSafeObj(_lineHandle)) line->LoadPriority(Velkin::Resources::LoadPriority::Low);
  }
  // One from the cache may show the route of an earlier object of this id, which counted its moves from 0 too.
  if (load || VF::GetVersion(_lineHandle) != version) {
    load |= VF::SetResName(_lineHandle, look.resName);
    if (path) VF::SetLinePositions(_lineHandle, std::make_shared<const std::vector<host::Vec3>>(*path), false);
    else VF::SetLinePositions(_lineHandle, PointsOf(march), false, true, 0);
    VF::SetVersion(_lineHandle, version);
    VF::SetLayer(_lineHandle, 23);
  }
  // Needed on each call, since ReleaseLine only hides the line and an unchanged version skips the
  // block above.
  VF::SetLineVisiable(_lineHandle, true);
  if (load) VF::Load(_lineHandle, {this, &CommonContentResProxy::LoadLineEnd});
  else LoadLineEnd(_lineHandle);
}

// Also called directly when nothing had to be loaded, so both ways drop the former line and set
// the width.
void CommonContentResProxy::LoadLineEnd(int32_t handle) {
  // After a failed load the line in the former colour is kept.
  if (VF::IsLoaded(handle)) VF::DestroyGameObject(_formerLineHandle, false, false);
  host::GameObject* line = VF::TryGetGameObject(handle);
  if (auto* width = line ? line->GetComponent<CSMarchlineScale>() : nullptr) width->LineWidthScale = 1;
}

void CommonContentResProxy::UpdateLineCenterPoint() {
  if (_baseData) UpdateLineCenterPoint(_baseData->Position());
}

void CommonContentResProxy::ReleaseLine() {
  // UpdateLineCenterPoint is overloaded, and the cast picks the one without arguments, which is
  // the step to be cancelled.
  _owner->Steps.Cancel({this, static_cast<void (CommonContentResProxy::*)()>(&CommonContentResProxy::UpdateLineCenterPoint)});
  // The handles stay, so a later DrawLine can show the same line without loading it again.
  for (int32_t handle : {_lineHandle, _formerLineHandle}) VF::SetLineVisiable(handle, false);
  VF::SetVisible(_lineBeginHandle, false);
  VF::SetVisible(_lineEndHandle, false);
}

void CommonContentResProxy::DestroyLine() {
  // Pointers are used so that VF gets the members themselves and not copies of the handles.
  for (int32_t* handle : {&_lineHandle, &_formerLineHandle, &_lineBeginHandle, &_lineEndHandle})
    VF::DestroyGameObject(*handle, true, false);
}

}  // namespace SlgGame
