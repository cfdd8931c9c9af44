/*
 * Dresses flags, fortresses and fields in the scene with banner, alliance colour, scaffold and
 * battle effects, and adds fire and land markings for those that hold territory. OnModelLoaded
 * mounts the banner and paints the model, and later changes of alliance come back through
 * SetAllianceInfo. The territory layer extends the alliance layer's overrides by calling them
 * along with its own work. On release it gives up its own ring and fire first, because both depend
 * on the main object.
 */
#include "worldmap/objects/kinds/alliance/shared/AllianceBuildingResProxy.h"

#include "config/tables/TableModel_Map.h"
#include "engine/core/D.h"
#include "host/base/Type.h"
#include "host/draw/MeshRenderer.h"
#include "host/particles/LineRenderer.h"
#include "resources/pools/DynamicResMod.h"
#include "worldmap/objects/constants/ResDef.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/kinds/alliance/MapAllianceFlag.h"
#include "worldmap/objects/kinds/alliance/MapAllianceFortress.h"
#include "worldmap/objects/kinds/alliance/MapAllianceRes.h"

namespace SlgGame {

using host::Vec3;
using Velkin::BigSceneFx::View::VF;
using VlkGame::D;

static host::GameObject* Descendant(host::GameObject& root, std::string_view name) {
  for (host::Transform* part : root.GetComponentsInChildren<host::Transform>(true))
    if (part->Name() == name) return part->gameObject();
  return nullptr;
}

template <class Base, class MAPOBJ>
void AllianceBuildingResProxy<Base, MAPOBJ>::OnRelease() {
  ShowBeAttackedEffect(false);
  Base::OnRelease();
}

template <class Base, class MAPOBJ>
void AllianceBuildingResProxy<Base, MAPOBJ>::HideModel() {
  Base::HideModel();
  DestroyBuildingAnimation();
}

template <class Base, class MAPOBJ>
void AllianceBuildingResProxy<Base, MAPOBJ>::DestroyModel() {
  // The banner hangs on the model's mount, so it is disposed of before the model goes.
  _allianceFlagModelProcessor.Dispose();
  Base::DestroyModel();
  DestroyBuildingAnimation();
}

template <class Base, class MAPOBJ>
void AllianceBuildingResProxy<Base, MAPOBJ>::OnModelLoaded(int32_t handle) {
  host::GameObject* model = this->LoadedModel(handle);
  if (!model) return;
  // Loading can end after the content was hidden. OnModelShown is then skipped, but the banner is
  // set up all the same.
  if (this->_owner->IsShowing()) OnModelShown();
  host::GameObject* mount = Descendant(*model, "flag");
  // Each model needs a part named "flag". Without one the method ends here, before
  // SetAllianceInfo, so the colour isn't painted at this point either.
  if (!mount)
    return D::Error("{0}::SetAllianceFlag 模型：{1}中找不到 flag 挂载点，请检查", host::ShortName(typeid(*this)), model->Name());
  _allianceFlagModelProcessor.InitFlagRoot(mount);
  SetAllianceInfo();
}

template <class Base, class MAPOBJ>
void AllianceBuildingResProxy<Base, MAPOBJ>::OnLodChanged(int32_t lod) {
  Base::OnLodChanged(lod);
  UpdateBuildingAnimation(lod);
}

template <class Base, class MAPOBJ>
void AllianceBuildingResProxy<Base, MAPOBJ>::SetAllianceInfo() {
  SetAllianceFlag();
  if (!this->Obj()) return;
  this->transparency_.Repaint([this] { VF::ChangeColor(this->_modelHandle, this->Obj()->FlagData().BgColor(), 0.08f); });
}

template <class Base, class MAPOBJ>
void AllianceBuildingResProxy<Base, MAPOBJ>::SetAllianceFlag() {
  if (!this->Obj()) return;
  const AllianceFlagData& banner = this->Obj()->FlagData();
  // With no banner string the processor isn't called, and an earlier banner stays as it was.
  if (!banner.BannerString().empty())
    _allianceFlagModelProcessor.SetAllianceFlag(banner.ModelFrameImg(), banner.ModelBgImg(), banner.ModelIconImg(),
                                                banner.BgColor());
}

template <class Base, class MAPOBJ>
void AllianceBuildingResProxy<Base, MAPOBJ>::UpdateBuildingAnimation(int32_t) {
  UpdateConstruction(this->Obj() && this->Obj()->IsBuilding());
}

template <class Base, class MAPOBJ>
void AllianceBuildingResProxy<Base, MAPOBJ>::ShowBeAttackedEffect(bool show) {
  if (show) _beAttackedEffect.Play(ResDef::GetBeAttackedEffectString(), this->_mainGo, GetEffectScale(), 2);
  else _beAttackedEffect.Stop();
}

template <class Base, class MAPOBJ>
void TerritoryResProxy<Base, MAPOBJ>::OnRelease() {
  HideFlagEffectRing();
  FireInSight(false);
  AllianceBuildingResProxy<Base, MAPOBJ>::OnRelease();
}

template <class Base, class MAPOBJ>
void TerritoryResProxy<Base, MAPOBJ>::HideModel() {
  AllianceBuildingResProxy<Base, MAPOBJ>::HideModel();
  // This clears the flag as well as stopping the effect; otherwise a later RefreshFire or lod
  // change could light the fire again while the model is hidden.
  FireInSight(false);
}

template <class Base, class MAPOBJ>
void TerritoryResProxy<Base, MAPOBJ>::DestroyModel() {
  AllianceBuildingResProxy<Base, MAPOBJ>::DestroyModel();
  _AlncAreaEffectName.clear();
  _AlncAreaEffectGo = nullptr;
}

template <class Base, class MAPOBJ>
void TerritoryResProxy<Base, MAPOBJ>::OnLodChanged(int32_t lod) {
  AllianceBuildingResProxy<Base, MAPOBJ>::OnLodChanged(lod);
  // A burning building in sight shows its fire at lod 2 and loses it at lod 3.
  ShowFire(lod < 3 && Burns());
}

template <class Base, class MAPOBJ>
bool TerritoryResProxy<Base, MAPOBJ>::Burns() const {
  return fireInSight_ && this->Obj() && this->Obj()->BuildingInfoComponent()->IsFire();
}

template <class Base, class MAPOBJ>
void TerritoryResProxy<Base, MAPOBJ>::ShowFire(bool show) {
  if (show) _fireEffect.Play(ResDef::GetBurnEffectName(), this->_mainGo, this->GetEffectScale(), -1);
  else _fireEffect.Stop();
}

template <class Base, class MAPOBJ>
Vec3 TerritoryResProxy<Base, MAPOBJ>::CellCenter() const {
  constexpr float kCell = TerritoryBuilding::kCellSize;
  const Vec3 at = this->_mainGo->transform()->Position();
  // With cells of 4, x = 13 gives trunc(3.25) = 3 and 12 + 2 = 14, the middle of the cell from 12
  // to 16. This holds for coordinates from 0 up, as trunc rounds toward zero. The height is kept.
  return {kCell * std::trunc(at.x / kCell) + kCell / 2, at.y, kCell * std::trunc(at.z / kCell) + kCell / 2};
}

template <class Base, class MAPOBJ>
void TerritoryResProxy<Base, MAPOBJ>::ShowFlagEffectRing(int32_t radius, bool) {
  // The pointer doubles as the sign that the plate is showing, so a new radius takes effect only
  // after HideFlagEffectRing. The plate is fetched last in the condition, so none is borrowed when
  // there is no main object.
  if (_flagEffectRing || !this->_mainGo || !(_flagEffectRing = ResUtilsMain::Inst().GetFlagArea())) return;
  host::Transform& ring = *_flagEffectRing->transform();
  ring.Parent(this->_mainGo->transform(), false);
  ring.LocalPose(Vec3(0), {1, 0, 0, 0}, Vec3(float(radius)));
  // Has to follow LocalPose, which would put the plate back on the building's own position instead
  // of the centre of its cell.
  ring.Position(CellCenter() + Vec3(0, 0.1f, 0));
  _flagEffectRing->SetActive(true);

  PaintFlagEffectRing();
}

template <class Base, class MAPOBJ>
void TerritoryResProxy<Base, MAPOBJ>::PaintFlagEffectRing() {
  // Does nothing while no plate shows, so SetAllianceInfo can call it at any time.
  auto* renderer = _flagEffectRing ? _flagEffectRing->template GetComponent<host::MeshRenderer>() : nullptr;
  host::Material* material =
      renderer && this->Obj() ? ResUtilsMain::Inst().FlagAreaMaterial(this->Obj()->AllianceColor()) : nullptr;
  if (material) renderer->SharedMaterial(material);
}

template <class Base, class MAPOBJ>
void TerritoryResProxy<Base, MAPOBJ>::SetAllianceInfo() {
  AllianceBuildingResProxy<Base, MAPOBJ>::SetAllianceInfo();
  PaintFlagEffectRing();
}

template <class Base, class MAPOBJ>
void TerritoryResProxy<Base, MAPOBJ>::HideFlagEffectRing() {
  // The pointer is cleared as the plate is handed back, so a second call releases nothing and the
  // next show fetches a new one.
  if (host::GameObject* ring = std::exchange(_flagEffectRing, nullptr)) ResUtilsMain::Inst().ReleaseFlagArea(ring);
}

template <class Base, class MAPOBJ>
void TerritoryResProxy<Base, MAPOBJ>::OnEffectLoaded(int32_t handle) {
  if (!this->Obj()) return;
  // The line may have been switched off while its effect was loading, in which case it is hidden
  // on arrival.
  if (!IsShowBuildingLine) return this->HideEffect(_AlncAreaEffectName);
  host::GameObject* effect = VF::TryGetGameObject(handle);
  if (!effect)
    return D::Error("{0}::OnEffectLoaded GameObject 加载失败 ViewState:{1} ResName:{2}", host::ShortName(typeid(*this)),
                    NameOf(this->_owner->ViewState()), _AlncAreaEffectName);
  _AlncAreaEffectGo = effect;
  // The corners below are worked out from the building's world position, so the effect sits at the
  // origin and adds no offset.
  effect->transform()->Position(Vec3(0));
  auto* line = effect->GetComponent<host::LineRenderer>();
  if (!line) return;
  const Vec3 center = CellCenter();
  // FlagEffectRadius serves as the full side of the square here: a range of 5 cells gives 20, so
  // half is 10, and a centre at x = 14 puts the sides at 4 and 24. The same value is used along z.
  const float half = float(this->Obj()->FlagEffectRadius()) / 2;
  auto corner = [&](float east, float north) { return Vec3(center.x + east * half, 105.05f, center.z + north * half); };
  // The first corner comes again at the end to close the outline: five points for four sides.
  const Vec3 corners[] = {corner(-1, -1), corner(-1, 1), corner(1, 1), corner(1, -1), corner(-1, -1)};
  line->SetPositions(corners);
}

template class AllianceBuildingResProxy<CommonContentResProxyWithLodAndEffect, MapAllianceFlag>;
template class AllianceBuildingResProxy<CommonContentResProxyWithEffect, MapAllianceFortress>;
template class AllianceBuildingResProxy<CommonContentResProxyWithLodAndEffect, MapAllianceRes>;
// Fields have no line here, as they use the alliance layer without the territory one.
template class TerritoryResProxy<CommonContentResProxyWithLodAndEffect, MapAllianceFlag>;
template class TerritoryResProxy<CommonContentResProxyWithEffect, MapAllianceFortress>;

}  // namespace SlgGame
