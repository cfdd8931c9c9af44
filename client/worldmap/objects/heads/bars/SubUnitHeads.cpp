/*
 * Shows the life bar and the name tag that follow one unit of an army. SubUnitHead takes the
 * SubUnitInfo out of the param, and Attach registers the widget's transform with StrategyCenter
 * under an id that Detach gives back. The bar computes its id from army and unit, while the tag
 * draws a fresh one from a range of its own, so both can follow the same unit. OnHide clears the
 * unit, and the refreshes do nothing without it.
 */
#include "worldmap/objects/heads/bars/SubUnitHeads.h"

#include "army/StrategyCenter.h"
#include "facade/Battle.h"
#include "game/Profiles.h"
#include "host/base/Numbers.h"
#include "host/canvas/Canvas.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameProgressBar.h"
#include "ui/framework/media/GameUIEffect.h"
#include "ui/widgets/effects/UIEffectScale.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/kinds/moving/MapSingle.h"
#include "worldmap/objects/model/SubUnitInfo.h"
#include "worldmap/scene/data/Profiles.h"

using Velkin::BigSceneFx::UIHeadLodProfiles;

namespace SlgGame {
namespace {

constexpr host::Color kGreenOutline{13 / 255.0f, 60 / 255.0f, 73 / 255.0f, 0.82f},
    kYellowOutline{117 / 255.0f, 78 / 255.0f, 12 / 255.0f, 0.82f};
constexpr int64_t kTagIds = int64_t(1) << 62;  // above those of all armies and bars

}  // namespace

void SubUnitHead::OnInit() {
  MapHeadWidget::OnInit();
  IsCanScale = false;
  CanCenterOffset = true;
  UseProfileLists(ProfileLists::Normal);
}

void SubUnitHead::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  auto* unit = std::any_cast<SubUnitInfo*>(&param);
  _mapUnitInfo = unit ? *unit : nullptr;
  // This calls the subclass's OnViewDist at once, before the rest of its own OnShow has run.
  // Without the zoom profile no distance is watched.
  if (ZoomProfiles::Default) Watch(ZoomProfiles::Default->NPC_Hide_Camera_Height);
}

int64_t SubUnitHead::UnitId() const {
  // Army 7 and unit 5 give 7005, and a unit without a parent gives just its Id. Ids stay apart as
  // long as Id is below 1000. The sum is unsigned, so a huge army id wraps instead of overflowing
  // a signed number. The unit must be set.
  return int64_t(uint64_t(_mapUnitInfo->Parent ? _mapUnitInfo->Parent->id : 0) * 1000 + uint64_t(_mapUnitInfo->Id));
}

void SubUnitHead::Attach(int64_t id) {
  // ECSUpdate marks the id as registered, so a second call changes nothing; without a gameObject
  // there is no transform to register.
  if (ECSUpdate || !gameObject) return;
  EntityId = id;
  ECSUpdate = true;
  StrategyCenter::UI3DCreate(EntityId, gameObject->transform(), 0, this);
}

void SubUnitHead::Detach(host::Transform* node) {
  if (!ECSUpdate) return;
  ECSUpdate = false;
  // EntityId is already 0 when UI3DDestroy runs.
  StrategyCenter::UI3DDestroy(std::exchange(EntityId, 0), node);
}

void UI3DSubUnitHeadHp::OnInit() {
  SubUnitHead::OnInit();
  Bind(_HeadHP, "HeadHP");
  Bind(_HpArea, "HeadHP:HpArea");
  Bind(hp, "HeadHP:HpArea:Hp");
  Bind(_HpFill, "HeadHP:HpArea:HpFill");
  Bind(mainMp, "HeadHP:HpArea:MainMp");
  Bind(_HpSelectEffect, "HeadHP:HpArea:HpSelectEffect");
  Bind(_HpDieEffect, "HeadHP:HpArea:HpDieEffect");
  Bind(_imgDie, "Die");
  _HpDieEffect->Visible(false);
  effScale = _HpSelectEffect->gameObject->GetOrAddComponent<UIEffectScale>();
  effScale->InitRender();
  effScale->RefreshEffectOrder();
}

void UI3DSubUnitHeadHp::OnShow(const std::any& param) {
  SubUnitHead::OnShow(param);
  Listen(Facade::Battle::OnAllianceJoin, {this, &UI3DSubUnitHeadHp::RefreshAll});
  Listen(Facade::Battle::OnAllianceOut, {this, &UI3DSubUnitHeadHp::RefreshAll});
  // The listeners above may stay even without a unit, since OnRefresh returns early then.
  if (!_mapUnitInfo) return;
  RefreshAll();
  RaiseByUnit();
  Attach(UnitId());
  if (effScale && LogicHandler && LogicHandler->Canvas())
    effScale->SetSortingOrderForce(LogicHandler->Canvas()->SortingOrder() + 1);
}

void UI3DSubUnitHeadHp::RaiseByUnit() {
  if (!UIHeadLodProfiles::Default) return;
  // A fresh copy on each showing: the unit's offset must neither change the shared profile nor add
  // up when the widget is used again.
  heights_ = UIHeadLodProfiles::Default->Normal_Lod_Height_Offsets;
  for (Vec2& height : heights_) height += _mapUnitInfo->UIOffset;
  Lod_Height_Offsets = heights_;
}

void UI3DSubUnitHeadHp::OnHide() {
  SubUnitHead::OnHide();
  Detach(gameObject ? gameObject->transform() : nullptr);
  hp->StopTween();
  _mapUnitInfo = nullptr;
  // Forgets the last unit's values, so that a next unit with life counts as changed and sets the
  // bar anew.
  TotalHp = Hp = 0;
}

void UI3DSubUnitHeadHp::OnViewDist(bool far, float) {
  if (_mapUnitInfo) _HpArea->Visible(!far);
}

void UI3DSubUnitHeadHp::OnRefresh(uint64_t dataDirtyMask) {
  SubUnitHead::OnRefresh(dataDirtyMask);
  if (!_mapUnitInfo || !gameObject) return;
  const SubUnitInfo& unit = *_mapUnitInfo;
  _HeadHP->Visible(true);
  // The main hero's bar has full size, those of the others the smaller or larger size held in
  // scale.
  _HeadHP->gameObject->transform()->LocalScale(unit.Title == Message::MarchHeroTitle::MHT_Main ? Vec3(1) : scale);

  const auto* owner = dynamic_cast<const MapSingle*>(unit.Parent);
  eRelationType relation = owner ? owner->RelationType() : eRelationType::None;
  bool showsEnergy = relation != eRelationType::None && relation != eRelationType::Other;
  // A total below 1 gives an empty energy bar instead of a division by zero.
  if (showsEnergy) mainMp->Value(unit.TotalMp < 1 ? 0 : float(unit.Mp) / float(unit.TotalMp));

  if (unit.Hp != Hp || unit.InitHp != TotalHp) {
    Hp = unit.Hp;
    TotalHp = unit.InitHp;
    // Here a total below 1 gives a full bar; otherwise 20 of 100 gives 0.2.
    float ratio = TotalHp < 1 ? 1 : float(Hp) / float(TotalHp);
    hp->Visible(true);
    _HpFill->FillAmmount(ratio);
    // A full refresh jumps to the value, since the slider may still stand where another unit left
    // it. A partial one glides there in 0.6 seconds, while _HpFill has the new ratio at once.
    if (dataDirtyMask == kAllDirty) {
      hp->StopTween();
      hp->Value(ratio);
    } else {
      hp->TweenValueWithTime(ratio, 0.6f);
    }
  }

  bool alive = unit.Hp >= 1;
  // Below 1 Hp both bars hide, and the sign of death shows only for the player's own units.
  _imgDie->SetVisible(!alive && relation == eRelationType::My);
  hp->SetVisible(alive);
  mainMp->SetVisible(alive && showsEnergy);
}

void UI3DSubUnitHeadName::OnInit() {
  SubUnitHead::OnInit();
  Bind(_root, "Root");
  Bind(_TxtName, "TxtName");
  Bind(_imgLevelBg, "LvArea");
  Bind(_txtLevel, "TxtLevel");
  Bind(_ImgStatus, "ImgStatus");
  Bind(_StatusIcon, "StatusIcon");
  Bind(_imgHeroDie, "ImgHeroDie");
  AutoClose = false;
}

void UI3DSubUnitHeadName::OnShow(const std::any& param) {
  SubUnitHead::OnShow(param);
  // Shared by all tags and never lowered, so a tag shown again gets a new id: 2^62 + 1, then 2^62
  // + 2.
  static int64_t tags = 0;
  if (_mapUnitInfo) Attach(kTagIds + ++tags);
}

void UI3DSubUnitHeadName::OnHide() {
  Detach(nullptr);
  SubUnitHead::OnHide();
  _mapUnitInfo = nullptr;
}

void UI3DSubUnitHeadName::OnViewDist(bool far, float) { _root->Visible(!far); }

void UI3DSubUnitHeadName::OnRefresh(uint64_t dataDirtyMask) {
  SubUnitHead::OnRefresh(dataDirtyMask);
  auto* owner = _mapUnitInfo ? dynamic_cast<MapSingle*>(_mapUnitInfo->Parent) : nullptr;
  // A unit whose parent is no MapSingle has no owner to name or colour by.
  if (!owner) return;
  _TxtName->Text(MapUtils::PassingShowName(owner, false));
  _TxtName->FontSize(28);
  _imgLevelBg->Sprite(owner->IsMy() ? "main_bg_level_oneself.png" : "main_bg_level_player.png");
  _txtLevel->Text(host::ToText(_mapUnitInfo->Level));
  const host::Color& outline = owner->IsMy() ? kGreenOutline : kYellowOutline;
  _txtLevel->SetOutlineColor(outline);
  // Where the node also carries a plain Outline component, that must take the same colour as the
  // label's own outline.
  if (auto* plain = _txtLevel->GetComponent<host::Outline>()) plain->EffectColor(outline);
}

}  // namespace SlgGame
