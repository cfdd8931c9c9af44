/*
 * Loads what one chip shows and plays its animations. SetData leads to Create, which loads the
 * chip's object; OnLoadChipEnd places that and loads the skeleton, and SpineLoadEnd then sets skin
 * and grey and starts the show animation. Buff effects load on their own and may arrive before or
 * after the object. Object, skeleton and canvas may each be absent at a given moment, so the
 * methods test for what they need before using it.
 */
#include "puzzle/view/DisplayChipBase.h"

#include "config/tables/TableLink_SkillEffect.h"
#include "facade/Link.h"
#include "game/LayerConst.h"
#include "host/base/InvokeEach.h"
#include "host/canvas/Canvas.h"
#include "host/objects/GameObject.h"
#include "puzzle/basics/LevelConf.h"
#include "puzzle/board/Cell.h"
#include "resources/TheResources.h"
#include "ui/framework/GameObjectUtil.h"

using Hooks = SlgGame::Facade::Link;
using VlkGame::UIUtil::GameObjectUtil;

namespace Assets::AOTAssembly::Game::Link {
namespace {

constexpr float kSkeletonScale = 1.1f;

std::pair<const char*, ESpineType> SkeletonOf(EChipType type) {
  switch (type) {
    case CtColor: return {"Line_icon_qiu.prefab", ESpineType::Color};
    case CtBonus: return {"Line_icon_x3x5x9.prefab", ESpineType::Bonus};
    case Link_Block: return {"Line_icon_gezi.prefab", ESpineType::Block};
    case Link_Broken: return {"Line_icon_shikuai.prefab", ESpineType::Block};
    default: return {"", ESpineType::Unknown};
  }
}

// Grey while its equipment is locked, and until the opening has shown it.
std::string ColorSkin(EColor color) {
  static const std::map<EColor, std::string> kSkins = {
      {ColorRed, "red"}, {ColorGreen, "green"}, {ColorBlue, "blue"}, {ColorPurple, "purple"}, {ColorOrange, "orange"}};
  if (color == ColorNone) return "blue";
  // An empty skin makes ApplySkin leave the skeleton as it is.
  if (!kSkins.contains(color)) return "";
  // Either hook may be unset. Without the first the colour counts as locked, without the second as
  // already shown. An unlocked red that is still in its first unlock gives "PSred", and "red"
  // afterwards.
  bool open = Hooks::GetEColorEquipIsUnlock && Hooks::GetEColorEquipIsUnlock(color) &&
              !(Hooks::IsColorFirstUnLock && Hooks::IsColorFirstUnLock(color));
  return (open ? "" : "PS") + kSkins.at(color);
}

}  // namespace

host::Vec3 DisplayChipBase::baseScale{0.9f};

void DisplayChipBase::SetData(Cell* ownCell, ICellChip* ownChip, host::GameObject* parent, int32_t order,
                              std::optional<Position> birth, int32_t skillEffect) {
  cell = ownCell;
  // Takes a share in the chip, so the view can still read it after the board has let it go. The
  // chip must therefore already be held by a shared pointer.
  chip = ownChip->shared_from_this();
  root = parent;
  sortingOrder = order;
  skillEffectId = skillEffect;
  Create(birth);
}

void DisplayChipBase::Create(std::optional<Position> birth) {
  // Clears what an earlier call has loaded, buffs included, so a view can be created again.
  Destroy(true);
  cachePosition = birth;
  // Without a new birth position the former one stays, for GetBirthPos. cachePosition doesn't keep
  // its old value, and the chip is then placed at its cell.
  birthPosition = birth.value_or(birthPosition);
  Load("chip.prefab", {this, &DisplayChipBase::OnLoadChipEnd});
}

void DisplayChipBase::OnLoadChipEnd() {
  // The chip may have moved while its object was loading, so its present cell goes before the one
  // from SetData.
  Cell* now = chip->Cell() ? chip->Cell() : cell.get();
  if (!now || !Object()) return;
  // A birth position decides just where the object stands. Its name and chipData->Pos are those of
  // the cell, so input and the cell views find it there.
  Place(*Object(), root->transform(), PointOf(cachePosition.value_or(now->Pos), float(GetLayer())), baseScale);
  Object()->Name(now->Pos.ToString());
  // A bonus chip whose skill has a born effect starts hidden.
  Object()->SetActive(!BornEffect());
  chipData = Object()->GetOrAddComponent<ChipData>();
  chipData->ChipId = int32_t(chip->ChipId());
  chipData->Pos = now->Pos;
  chipData->Color = chip->Color();
  chipData->Type = chip->ChipType();
  // Effects that were loaded before this object are put on it now. An entry that is still empty is
  // placed later by OnBuffLoaded.
  for (const auto& [asset, effect] : BuffEffectList)
    if (effect) PlaceEffect(*effect, Object()->transform(), host::Vec3(0));
  auto [asset, type] = SkeletonOf(chip->ChipType());
  LoadSkeleton(asset, type, kSkeletonScale, {this, &DisplayChipBase::SpineLoadEnd});
  if (spine) spine->transform()->SetAsFirstSibling();
}

// The canvas belongs to the skeleton's object, so the order can't be set any earlier. Skin and
// grey are settled before the first animation starts.
void DisplayChipBase::SpineLoadEnd() {
  canvas = spine->SpineObj()->GetComponent<host::Canvas>();
  if (canvas) canvas->SortingOrder(sortingOrder);
  ApplySkin();
  SetGray(false);
  PlayShowAnimation();
}

void DisplayChipBase::Destroy(bool, ICellDestroyParam*) {
  RemoveBuffs();
  Unload();
  chipData = nullptr;
  canvas = nullptr;
  // An empty name makes the next animation of a colour chip start with cleared tracks.
  lastAnimation.clear();
}

// The value also serves as the depth at which OnLoadChipEnd places the chip: 1 for colour and
// bonus chips, 0 for others and without a chip.
DisplayChipLayer DisplayChipBase::GetLayer() const {
  return chip && (chip->ChipType() == CtColor || chip->ChipType() == CtBonus) ? DisplayChipLayer::NomalChip
                                                                              : DisplayChipLayer::None;
}

std::string DisplayChipBase::GetChipSkin() const {
  switch (chip ? chip->ChipType() : CtNone) {
    case CtColor: return ColorSkin(EColor(chip->Data()->color));
    case CtBonus: {
      int32_t bonus = chip->Data()->bonus_type;
      return bonus == FreeKickX3 ? "X3" : bonus == FreeKickX5 ? "X5" : bonus == FreeKickX9 ? "X7" : "";
    }
    case Link_Broken: return chip->Grade() == 2 ? "icon3" : chip->Grade() == 1 ? "icon2" : "icon1";
    default: return "";
  }
}

void DisplayChipBase::ApplySkin() {
  if (std::string skin = GetChipSkin(); spine && !skin.empty()) spine->SetSkin(skin, true);
}

// Does nothing until there is a graphic. A freeze still pending from an earlier idle is cancelled
// first, or it could stop the new animation.
void DisplayChipBase::PlayUIAnimation(const std::string& name, bool loop, Func<void> onEnd, bool clearTracks) {
  if (!Graphic()) return;
  CancelFreeze();
  EChipType type = chip->ChipType();
  std::string before = std::exchange(lastAnimation, name);
  // Just colour chips clear their tracks: when asked to, at their first animation, and after
  // "repair". For other types clearTracks has no effect.
  bool clear = type == CtColor && (clearTracks || before.empty() || before == "repair");
  // These two may stand frozen at the end of an idle and have to be set moving again.
  if (type == CtColor || type == Link_Broken) Unfreeze();
  // A bonus chip is born over its neighbours. It may fall before that is over.
  if (type == CtBonus && canvas) canvas->SortingOrder(sortingOrder + (name == kBirth ? 5 : 1));
  // Blocks take this way with any name, and all but bonus chips with "idle". `onEnd` isn't called
  // here.
  if (type == Link_Block || (type != CtBonus && name == "idle")) return PlayIdleAnimation(name, clear);
  SpineInstance::Completed ended;
  if (onEnd) ended = {this, [onEnd](host::SkeletonEntry*) { onEnd(); }};
  spine->PlayUIAnimation(name, loop, std::move(ended), clear);
}

// A bonus chip loops the animation; the others play it and freeze. Unlike PlayUIAnimation it
// doesn't cancel a pending freeze, so callers see to that.
void DisplayChipBase::PlayIdleAnimation(const std::string& name, bool clearTracks) {
  if (chip->ChipType() != CtBonus) PlayAndFreeze(name, clearTracks);
  else if (Graphic()) spine->PlayUIAnimation(name, true, nullptr, clearTracks);
}

void DisplayChipBase::PlayOnceThenIdle(const std::string& name, bool clearTracks) {
  PlayUIAnimation(name, false, {this, &DisplayChipBase::PlayAnimationEndPlayIdle}, clearTracks);
}

void DisplayChipBase::PlayAnimationEndPlayIdle() {
  CancelFreeze();
  PlayIdleAnimation("idle", false);
}

// The false matters for a bonus chip alone, which plays "idle" once here; the other types freeze
// in any case.
void DisplayChipBase::PlayAnimationEndPlayIdleWithClearTracks() {
  if (spine) spine->ResetUIAnimation();
  PlayUIAnimation("idle", false, nullptr, true);
}

void DisplayChipBase::OnDisplayChipScaleTypeChange(DisplayChipBase* view, DisplayChipScaleType type) {
  host::InvokeEach(DisPlayEvents::OnDisplayChipScaleTypeChgAct, view, type);
}

// A null param, or one of another kind, fails the cast and gives none, as does an id of 0 or less.
const TableLink_SkillEffect* DisplayChipBase::SkillOf(const ICellDestroyParam* param) {
  auto* own = dynamic_cast<const CellDestroyParam*>(param);
  return own && own->SkillEffectId() > 0 ? TableLink_SkillEffect::Get(own->SkillEffectId()) : nullptr;
}

const TableLink_SkillEffect* DisplayChipBase::BornEffect() const {
  auto* skill = chip->ChipType() == CtBonus && skillEffectId > 0 ? TableLink_SkillEffect::Get(skillEffectId) : nullptr;
  return skill && DisplayEffectType(skill->displayEffectType) == DisplayEffectType::BornEffect ? skill : nullptr;
}

void DisplayChipBase::AddUIEffect(const TableLink_SkillEffect& skill) {
  if (Object() && !skill.DestroyUIEffect.empty()) Hooks::OnAddUIEffect(skill.DestroyUIEffect, Object());
}

// One above the order given to the chip: with 10 the effect gets 11.
void DisplayChipBase::PlaceEffect(host::GameObject& effect, host::Transform* parent, const host::Vec3& point) const {
  Place(effect, parent, point);
  GameObjectUtil::SetLayer(&effect, SlgGame::LayerConst::Layer_UI);
  GameObjectUtil::SetSortingLayer(&effect, 0, sortingOrder + 1);
}

void DisplayChipBase::AddBuff(const std::string& asset) {
  // The empty entry marks the effect as wanted before it is loaded. A second call for the same
  // asset ends here, whether the first has loaded or not.
  if (!BuffEffectList.emplace(asset, nullptr).second) return;
  auto* resources = Velkin::Resources::TheResources();
  auto loaded = [this, asset](const std::string&, host::GameObject* effect) { OnBuffLoaded(asset, effect); };
  resources->Instantiate<host::GameObject>(asset, {this, loaded});
}

// One that comes before the chip's own object waits for it.
void DisplayChipBase::OnBuffLoaded(const std::string& asset, host::GameObject* effect) {
  if (!effect) return;
  auto wanted = BuffEffectList.find(asset);
  // The buff may have been removed while it loaded, and then nobody waits for it. If it was
  // removed and added again in that time, two loads are under way: the first to arrive fills the
  // entry, the second is given back.
  if (wanted == BuffEffectList.end() || wanted->second) return GiveBack(asset, effect);
  wanted->second = effect;
  if (Object()) PlaceEffect(*effect, Object()->transform(), host::Vec3(0));
  else effect->SetActive(false);
}

// The entry leaves the list first. If nothing has arrived yet there is nothing to give back, and
// OnBuffLoaded returns the object when it comes.
void DisplayChipBase::RemoveBuff(const std::string& asset) {
  auto entry = BuffEffectList.extract(asset);
  if (!entry || !entry.mapped().Assigned()) return;
  // Where the entry was filled but its object no longer exists, it is given back only if
  // Restarts() still has the value from when the view was made.
  if (entry.mapped() || start_ == Restarts()) GiveBack(entry.key(), entry.mapped());
}

// The destructor calls this too, so it names the base's RemoveBuff instead of relying on an
// override. Each call takes one entry out, loaded or not, so the loop ends.
void DisplayChipBase::RemoveBuffs() {
  while (!BuffEffectList.empty()) DisplayChipBase::RemoveBuff(BuffEffectList.begin()->first);
}

}  // namespace Assets::AOTAssembly::Game::Link
