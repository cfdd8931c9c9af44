/*
 * Runs the queue of numbers that pop up over a battle. PopUp3DHead looks the type up in a table
 * and queues an entry with its place and its two timers. Update counts ShowTime down, lets ShowUI
 * make the widget, then counts HideTime down and hands widget and entry back. Entries and hit
 * parameters are pooled, so an entry must leave UIList when it is freed, or its next user would
 * share it.
 */
#include "worldmap/objects/heads/popups/BattleUIMod.h"

#include "engine/core/ClearMode.h"
#include "engine/core/D.h"
#include "game/GameState.h"
#include "host/base/Clock.h"
#include "util/CommonUtil.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/heads/popups/HeroBattleNumbers.h"
#include "worldmap/objects/heads/popups/PopUps.h"
#include "worldmap/objects/model/ObjectDataBase.h"

using VlkGame::D;

namespace SlgGame {
namespace {

using enum EHeadUIType;

constexpr float kSecondsApart = 0.5f, kSpace = 0.4f, kStay = 3;
constexpr int kHeights = 4, kMapLayer = 9, kHomeLayer = 24;

enum class Takes {
  Text,
  TextAtRoot,  // and only the form of PopUp3DHead that names its root shows it
  Hit,         // what it is given, a BattleUIParam* above all
};

struct PopUp {
  EHeadUIType type;
  const GameSceneUIMod::WidgetClass& of;
  std::string resName;
  Takes takes = Takes::Text;
};

template <class T>
constexpr auto Of = GameSceneUIMod::ClassOf<T>;

// Null for a type without a row, which PopUp3DHead reports as false. Rows may share a prefab but
// differ in class: SingleOwnDamage and HBattle_Normal_Damage both use the red font, one fed with
// text and the other with a hit.
const PopUp* PopUpOf(EHeadUIType type) {
  static const PopUp all[] = {
      {OwnDamage, Of<UI3DOwnDamage>(), "UI-3DOwnDamage.prefab"},
      {EnemyDamage, Of<UI3DEnemyDamage>(), "UI-3DEnemyDamage.prefab"},
      {EnemyHeroSkillDamage, Of<UI3DEnemyHeroSkillDamage>(), "UI-3DEnemySkillDamage.prefab"},
      {OwnHeroSkillDamage, Of<UI3DOwnHeroSkillDamage>(), "UI-3DOwnSkillDamage.prefab"},
      {Buff, Of<UI3DBuff>(), "UI-3DBuff.prefab"},
      {DeBuff, Of<UI3DDeBuff>(), "UI-3DDeBuff.prefab"},
      {OwnTreatment, Of<UI3DOwnTreatment>(), "UI-3DOwnTreatment.prefab"},
      {Pinch, Of<UI3DPinch>(), "UI-3DPinch.prefab"},
      {EnemySoldierSkillDamage, Of<UI3DEnemySoldierSkillDamage>(), "UI-3DEnemySoldierSkillDamage.prefab"},
      {TowerDamage, Of<UI3DTowerDamage>(), "UI-3DTowerDamage.prefab"},
      {SingleKillSteak, Of<UI3DSingleKillSteak>(), "UI-3DKillStreak_Single.prefab"},
      {SingleOwnDamage, Of<UI3DSingleOwnDamage>(), "UI-3DBattleFontRed.prefab"},
      {SingleEnemyDamage, Of<UI3DSingleEnemyDamage>(), "UI-3DEnemyDamage_Single.prefab"},
      {SingleEnemySkillDamage, Of<UI3DSingleEnemySkillDamage>(), "UI-3DEnemySkillDamage_Single.prefab"},
      {SingleOwnSkillDamage, Of<UI3DSingleOwnSkillDamage>(), "UI-3DOwnSkillDamage_Single.prefab"},
      {SingleBuff, Of<UI3DSingleBuff>(), "UI-3DBuff_Single.prefab"},
      {SingleDeBuff, Of<UI3DSingleDeBuff>(), "UI-3DDeBuff_Single.prefab"},
      {SingleOwnTreatment, Of<UI3DSingleOwnTreatment>(), "UI-3DOwnTreatment_Single.prefab"},
      {SingleOwnShield, Of<UI3DSingleOwnShield>(), "UI-3DOwnShield.prefab", Takes::TextAtRoot},
      {SingleExtraDamage, Of<UI3DSingleExtraDamage>(), "UI-3DExtraDamage.prefab", Takes::TextAtRoot},
      {SingleImageFont, Of<UI3DSingleImageFont>(), "UI-3DImageFont.prefab", Takes::TextAtRoot},
      {HBattle_Normal_Damage, Of<UI3DHNormalDamage>(), "UI-3DBattleFontRed.prefab", Takes::Hit},
      {HBattle_Add_Unit, Of<UI3DHNormalAddUnit>(), "UI-3DBattleFontGreen.prefab", Takes::Hit},
      {HBattle_Mecha_Damage, Of<UI3DHNormalMechaDamage>(), "UI-3DBattleFontOrange.prefab", Takes::Hit},
  };
  const PopUp* found = std::ranges::find(all, type, &PopUp::type);
  return found == std::end(all) ? nullptr : found;
}

}  // namespace

void BattleUIStruct::Clear() {
  // The cast gives null unless Param holds exactly a BattleUIParam*. The pointer has to go back to
  // the pool before the next line resets Param, or it would be lost to reuse.
  if (auto* param = std::any_cast<BattleUIParam*>(&Param)) BattleUIMod::Inst().FreeBattleUIParam(*param);
  *this = {.OverrideEUI3DType = {}};
}

BattleUIMod& BattleUIMod::Inst() {
  // Made on first use and never deleted, so no destructor of it runs at exit.
  static auto* inst = new BattleUIMod;
  return *inst;
}

bool BattleUIMod::EnableInCurrentState() const { return GameState::CurrentState() == GameState::NORMAL; }

BattleUIStruct& BattleUIMod::Queue(EHeadUIType type, const host::Vec3& pos, std::string_view value, int frequency, float delayTime,
                                   float space, std::any expandParam) {
  BattleUIStruct& entry = *UIList.emplace_back(AllocBattleUI());
  entry.Type = type;
  // Heights repeat after four hits: with a space of 0.4, hit 3 stands 1.2 above pos, hit 4 at pos
  // again and hit 5 at 0.4.
  entry.Pos = pos + host::Vec3(0, float(frequency % kHeights) * space, 0);
  entry.Value = value;
  entry.Param = std::move(expandParam);
  entry.Frequency = frequency;
  // Hit 5 without a delay waits 2.5 seconds. Hit 0 starts at 0, which still counts as waiting, so
  // it shows in the next Update that has time to subtract.
  entry.ShowTime = float(frequency) * kSecondsApart + delayTime;
  entry.HideTime = kStay;
  entry.OverrideEUI3DType = eUI3DType::Dynamic;
  return entry;
}

bool BattleUIMod::PopUp3DHead(ObjectDataBase* mapObj, EHeadUIType type, const host::Vec3& pos, std::string_view value,
                              int frequency, float delayTime, std::any expandParam, float hideTime) {
  // True although nothing is queued: after Dispose the number counts as dealt with, and a caller
  // that acts on false doesn't pass it on elsewhere.
  if (_isDisposed) return true;
  const PopUp* popUp = PopUpOf(type);
  // A TextAtRoot type is refused here because this form has no root to give it; the other overload
  // takes it.
  if (!popUp || popUp->takes == Takes::TextAtRoot) return false;
  BattleUIStruct& entry = Queue(type, pos, value, frequency, delayTime, kSpace, std::move(expandParam));
  entry.HideTime = hideTime;
  // Lets DropWaiting find the entry by its object. Without an object the id stays 0.
  if (mapObj) entry.ObjId = mapObj->id;
  return true;
}

bool BattleUIMod::PopUp3DHead(eUI3DType ui3dType, EHeadUIType type, const host::Vec3& pos, std::string_view value, int frequency,
                              float delayTime, float space, std::any expandParam) {
  if (_isDisposed) return true;
  if (!PopUpOf(type)) return false;
  // Queue has filled in Dynamic and a stay of three seconds; only the root is replaced.
  Queue(type, pos, value, frequency, delayTime, space, std::move(expandParam)).OverrideEUI3DType = ui3dType;
  return true;
}

void BattleUIMod::Update() {
  float seconds = host::Clock::DeltaTime();
  // Whoever hears of a widget may hide them all.
  for (size_t i = UIList.size(); i-- > 0 && i < UIList.size();) {
    // The walk goes from the back, so an erase at i moves only entries already visited. The size
    // is checked again at each step because a callback may have emptied the list.
    BattleUIStruct* entry = UIList[i];
    // The sign of ShowTime is the state: zero or more waits, negative shows. The frame that shows
    // an entry takes nothing off HideTime.
    if (entry->ShowTime >= 0) {
      if ((entry->ShowTime -= seconds) < 0) ShowUI(entry);
    } else if ((entry->HideTime -= seconds) <= 0) {
      // Out of the list before it is hidden. If hiding led to HideAllUI while the entry was still
      // listed, it would be freed twice and later be handed to two users.
      UIList.erase(UIList.begin() + std::ptrdiff_t(i));
      HideUI(entry);
    }
  }
}

void BattleUIMod::ShowUI(BattleUIStruct* entry) try {
  const PopUp* popUp = PopUpOf(entry->Type);
  if (!popUp) return D::Error("[BattleUIMod.PopPopUp3DHead]{0} 未处理3DUI类型", NameOf(entry->Type));
  // A hit type queued without a parameter falls back to Value, which HeroBattleNumber takes as
  // plain text.
  const bool takesParam = popUp->takes == Takes::Hit && entry->Param.has_value();
  eUI3DType root = entry->OverrideEUI3DType;
  GameSceneUIMod::CreateOrRefresh(popUp->of, entry->UI, popUp->resName, entry->Pos, takesParam ? entry->Param : entry->Value,
                                  entry->Type == TowerDamage ? eUI3DType::Dynamic : root, GameSceneUIBase::kAllDirty);
  // The layer is left alone when there is no widget or when the root is below Static.
  if (!entry->UI || root < eUI3DType::Static) return;
  int layer = root == eUI3DType::Dynamic ? kMapLayer : kHomeLayer;
  // Layer is stored even while there is no gameObject; the objects themselves are touched only
  // when the value changes.
  if (std::exchange(entry->UI->Layer, layer) != layer && entry->UI->gameObject)
    CommonUtil::SetLayer(entry->UI->gameObject, layer, true);
} catch (...) {
  // The exception ends here, so Update goes on to the other entries. This one stays in UIList with
  // ShowTime already negative and leaves when HideTime runs out.
  D::Error("[BattUIMod.ShowUI] UIType={0}, Exception: {1}", NameOf(entry->Type), host::ExceptionText());
}

void BattleUIMod::HideUI(BattleUIStruct* entry) {
  // The widget goes first, since FreeBattleUI clears the entry and with it the pointer to the
  // widget.
  GameSceneUIMod::Free(entry->UI);
  FreeBattleUI(entry);
}

void BattleUIMod::HideAllUI() {
  // The list is swapped for an empty one first, so a call back into HideAllUI during the loop
  // finds nothing to free again.
  for (BattleUIStruct* entry : std::exchange(UIList, {})) HideUI(entry);
}

// The range excludes `end`: 10 to 20 drops ids 10 through 19. Entries that already show run their
// time out.
void BattleUIMod::DropWaiting(int64_t first, int64_t end) {
  std::erase_if(UIList, [&](BattleUIStruct* entry) {
    const bool drops = entry->ShowTime >= 0 && entry->ObjId >= first && entry->ObjId < end;
    // A waiting entry has no widget yet, so freeing the entry is enough. The comma makes the
    // result true, which removes it from the list.
    return drops && (FreeBattleUI(entry), true);
  });
}

void BattleUIMod::Clear(int mode) {
  // Numbers outlive a reconnect; any other mode hides them and empties the queue.
  if (mode != ClearMode::ForReconnect) HideAllUI();
}

// The caller must take the entry out of UIList. Its memory stays in the pool's deque, whose growth
// at the end doesn't move elements, so pointers to other entries hold.
void BattleUIMod::FreeBattleUI(BattleUIStruct* entry) {
  entry->Clear();
  entries_.free.push_back(entry);
}

void BattleUIMod::FreeBattleUIParam(BattleUIParam* param) {
  // Null is accepted. A param may be given back only once, since the pool doesn't look for
  // duplicates.
  if (!param) return;
  param->Clear();
  params_.free.push_back(param);
}

}  // namespace SlgGame
