/*
 * Keeps the line and the widgets of one selected object in step with what the camera sees. The
 * constructor runs Follow at once; each call compares two flags, in view and seen near, with those
 * of the call before and acts only on a change. Coming into view leads to Show, which fills line_
 * and the widget pointers; going out of view, or destruction, leads to Hide, which gives them
 * back. The object is held by reference and must outlive the Selection.
 */
#include "sample/hotfix/heads/Selection.h"

#include "army/managers/ArmyManager.h"
#include "host/draw/Camera.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/heads/bars/SubUnitHeads.h"
#include "worldmap/objects/heads/lines/MarchLinePoolMod.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/march/MapCommonMarchContent.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"

using Heads = SlgGame::GameSceneUIMod;

namespace SlgGame::Hotfix {
namespace {

// Shows once what is chosen has left the screen at its foot.
struct Pointer : GameSceneUIJustBase {
  void OnInit() override {
    GameSceneUIJustBase::OnInit();
    isSkipUpdatePos = true;
  }
  void OnLateUpdate() override {
    // Viewport y is 0 at the foot of the screen and 1 at its top, so a target at -0.1 doesn't
    // bring the pointer up yet and one at -0.2 does. Otherwise the pointer is parked far below,
    // and this test goes on.
    const bool isBelow = FollowTarget() && host::Camera::Main()->WorldToViewportPoint(FollowTarget()->Position()).y < -0.15f;
    Widget()->AnchoredPosition3D({0, isBelow ? 129 : -9000, 0});  // above the buttons
    GameSceneUIJustBase::OnLateUpdate();
  }
  bool NeedLateUpdate() const override { return true; }
};

struct Beacon : GameSceneUIBase {};

bool IsSeenNear(const ObjectDataBase& object) {
  const auto* content = dynamic_cast<const CommonContent*>(object.baseContent);
  return content && content->BaseFSM->CurrentStateType() == EObjectViewStateType::Model && !MapModMain::Inst().IsSeenFromAfar();
}

bool Walks(const ObjectDataBase& object) {
  const auto* single = dynamic_cast<const MapSingle*>(&object);
  return object.ObjType() == eMapObjType::March || (single && single->IsMoving());
}

}  // namespace

// isNear_ starts with what holds now, so an object picked in close view isn't selected a second
// time by this first Follow.
Selection::Selection(ObjectDataBase& object) : object_(object), isNear_(IsSeenNear(object)) { Follow(); }

void Selection::Follow() {
  // What all this hangs on serves others out of view.
  if (const bool shows = object_.IsLoadedAndVisible(); std::exchange(shows_, shows) != shows) shows ? Show() : Hide();
  // The object's own ring and card go with its model, and a march's while it halts.
  auto* march = dynamic_cast<MapCommonMarch*>(&object_);
  const bool isNear = IsSeenNear(object_) && (!march || march->IsMoving());
  // Goes on only when near turns from false to true. A march that halts makes it false, and its
  // next step brings the selection back.
  if (std::exchange(isNear_, isNear) || !isNear) return;
  if (march) {  // it isn't picked anew, or the camera would go after it
    march->IsSelect = true;
    march->Content()->ResProxy->Show3DUI(MapCommonMarchViewState_Model::GetSelectUIType(*march));
  } else {
    for (bool on : {false, true}) object_.EventHandler().Notify_Select(on, on);
  }
}

void Selection::Show() {
  const auto* content = dynamic_cast<const CommonContent*>(object_.baseContent);
  if (!content || !content->MainGO()) return;
  host::Transform* follow = content->MainGO()->transform();
  constexpr auto kAll = GameSceneUIBase::kAllDirty;
  auto* monster = dynamic_cast<MapMonster*>(&object_);
  Heads::CreateOrRefresh(Heads::ClassOf<Pointer>(), pointer_, "UI-HeadPointer.prefab", follow, {}, false, eUI3DType::Dynamic, kAll);
  // The ends are set once here and Follow doesn't move them, so a walking object gets no line, nor
  // does the castle itself.
  if (MapCastle* home = MapCastle::MyCastle; home && home != &object_ && !Walks(object_)) {
    line_ = MarchLinePoolMod::Inst().GetLine("HeadLine.prefab");
    line_->SetPositions(home->Position(), object_.Position());
    line_->SetWidth(0.5f);
    line_->SetColor(monster ? host::Color{1, 0.45f, 0.3f, 0.8f} : host::Color{0.5f, 0.85f, 1, 0.8f});
    line_->SetUSpeed(monster ? -2.5f : -1.5f);
  }
  if (!monster) return;

  Heads::CreateOrRefresh(Heads::ClassOf<Beacon>(), beacon_, "UI-HeadBeacon.prefab", follow, {}, false, eUI3DType::CardBattleHum,
                         kAll, -1, {0, 2.5f, 0});
  std::vector<host::entities::Entity> units;
  ECS::Zarn::ArmyManager::Inst().GetUnits(object_.id, units);
  if (units.empty()) return;
  // The widgets get this member's address, so it has to stay in place until Hide. Only the level
  // is the monster's; the 70 of 100 is fixed.
  leader_ = {.Parent = &object_, .Id = 1, .Hp = 70, .InitHp = 100, .Level = monster->Level(), .Title = Message::MHT_Main};
  Heads::CreateOrRefresh(Heads::ClassOf<UI3DSubUnitHeadHp>(), bar_, "UI-3DSubUnitHp.prefab", units[0], &leader_, false,
                         eUI3DType::Dynamic, kAll);
  Heads::CreateOrRefresh(Heads::ClassOf<UI3DSubUnitHeadName>(), name_, "UI-3DSubUnitName.prefab", units[0], &leader_, false,
                         eUI3DType::Dynamic, kAll);
}

// Also runs from the destructor, perhaps with nothing shown, so line_ is tested first and emptied
// as it is released.
void Selection::Hide() {
  if (line_) std::exchange(line_, nullptr)->Release();
  for (Widget* widget : {&pointer_, &beacon_, &bar_, &name_}) Heads::Free(*widget);
}

}  // namespace SlgGame::Hotfix
