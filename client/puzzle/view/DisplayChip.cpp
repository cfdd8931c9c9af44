/*
 * Shows one chip from birth to destruction: its animations, tint, scale and movement. In a fall,
 * Drop stores the path, Update places the object on it by the progress of the level's own fall,
 * and DropEnd puts it on its final point. The object may be absent at any time, so methods check
 * for it or for its graphic before they use it.
 */
#include "puzzle/view/DisplayChip.h"

#include "config/tables/TableLink_SkillEffect.h"
#include "facade/Link.h"
#include "host/animation/Tween.h"
#include "host/base/Log.h"
#include "host/base/Random.h"
#include "host/objects/GameObject.h"
#include "puzzle/board/Cell.h"

using host::Tween;
using host::Vec3;
using Hooks = SlgGame::Facade::Link;

namespace Assets::AOTAssembly::Game::Link {
namespace {

constexpr host::Color kGray{0.7f, 0.7f, 0.7f, 1}, kNotGuided{0.4f, 0.4f, 0.4f, 1};

}  // namespace

DisplayChipDropParam::DisplayChipDropParam(Position begin, Position end, const CellList& crossCells,
                                           ICellFallingProcess* moveProgress, DisplayChipLayer layer)
    : beginPos(SkeletonView::PointOf(begin, float(layer))),
      endPos(SkeletonView::PointOf(end, float(layer))),
      moveProgress(moveProgress) {
  // The path has to start at `begin`. The point is added only if the crossed cells don't start
  // there, which avoids a doubled first point.
  if (crossCells.empty() || crossCells[0]->Pos != begin) crossPoints.push_back(beginPos);
  for (const Cell* cell : crossCells) crossPoints.push_back(SkeletonView::PointOf(cell->Pos, float(layer)));
}

// Walks the path by length, not by number of points, so the speed is even over long and short
// stretches. For points at 0, 1 and 3 on a line and a fraction of 0.5, 1.5 of 3 is to be covered:
// the first stretch takes 1, and the remaining 0.5 / 2 gives a quarter of the second, point 1.5.
Vec3 DisplayChipDropParam::PointAt(float fraction) const {
  if (crossPoints.size() < 2) {
    host::Console::Write(host::LogType::Error, "At least two points are required");
    return Vec3(0);
  }
  auto length = [&](size_t to) { return glm::distance(crossPoints[to - 1], crossPoints[to]); };
  float left = 0;
  for (size_t to = 1; to < crossPoints.size(); ++to) left += length(to);
  left *= std::max(fraction, 0.0f);
  // A stretch of no length is never chosen, so there is no division by zero. A fraction of 1 or
  // more runs through to the last point.
  for (size_t to = 1; to < crossPoints.size(); left -= length(to++))
    if (left < length(to)) return glm::mix(crossPoints[to - 1], crossPoints[to], left / length(to));
  return crossPoints.back();
}

void DisplayChip::PlayShowAnimation() {
  if (!Object()) return;
  if (chip->ChipType() != CtBonus) return skillEffectId > 0 ? PlayOnceThenIdle("boss_appear") : PlayIdleAnimation();
  const TableLink_SkillEffect* skill = BornEffect();
  // Without a flight to wait for, or anyone to show it, the bonus appears at once.
  if (!skill || skill->FlyUIEffect.empty() || skill->startEquipType < 1 || !Hooks::OnChipFlyEffectToChip) return ShowBonus();
  auto arrived = [this, skill] {
    AddUIEffect(*skill);
    ShowBonus();
  };
  Hooks::OnChipFlyEffectToChip(skill->FlyUIEffect, skill->startEquipType, Object()->transform()->Position(), {this, arrived});
}

void DisplayChip::ShowBonus() {
  // Checked again, since the object may have gone during the flight.
  if (!Object()) return;
  Object()->SetActive(true);
  PlayUIAnimation(kBirth, false, {this, [this] { PlayIdleAnimation(); }});
}

void DisplayChip::PlayTipAnimation() {
  if (!Graphic()) return;
  spine->ResetUIAnimation();
  PlayOnceThenIdle(kTip, true);
}

void DisplayChip::SetGray(bool gray) {
  if (!Graphic()) return;
  // An alpha of 0 marks a colour that was never set.
  if (grayColor.a <= 0) grayColor = kGray;
  // Ending the gray returns to the guide's tint if that is still on.
  Graphic()->Color(gray ? grayColor : guided_ ? kNotGuided : host::Color());
  PlayTweenScale(gray ? DisplayChipScaleType::Samll : DisplayChipScaleType::Nomal);
}

void DisplayChip::SetGuideState(bool guided) {
  // Kept even without a graphic, so that a later SetGray(false) can use it.
  guided_ = guided;
  if (Graphic()) Graphic()->Color(guided ? kNotGuided : host::Color());
}

void DisplayChip::PlayTweenScale(DisplayChipScaleType type) {
  using enum DisplayChipScaleType;
  // A repeated call neither restarts the tween nor raises the event again.
  if (type == curScaleType) return;
  DisplayChipScaleType before = std::exchange(curScaleType, type);
  TweenToScale(type, baseScale);
  if (tweenScale && type == Big) PlayUIAnimation("Hold", false);
  if (tweenScale && type == Nomal && before == Big) PlayIdleAnimation();
  OnDisplayChipScaleTypeChange(this, type);
}

void DisplayChip::HeadFor(Position end) {
  cachePosition.reset();  // an object that comes only now no longer belongs where the chip was born
  if (!chipData) return;
  chipData->Pos = end;
  chipData->Name(end.ToString());
  Tween::KillAll(chipData->transform());  // a slow frame may leave it on its way from a reshuffle
}

void DisplayChip::Drop(Position begin, const CellList& crossCells, ICellFallingProcess* moveProgress) {
  if (!chip || crossCells.empty()) return;
  HeadFor(crossCells.back()->Pos);
  // Must follow HeadFor, which clears it.
  cachePosition = begin;
  dropParam.emplace(begin, crossCells.back()->Pos, crossCells, moveProgress, GetLayer());
  state = DisplayChipState::Drop;
  PlayUIAnimation("drop", false);
}

// Drop sets dropParam before the state, and DropEnd and Destroy clear both, so the parameter
// exists whenever the state is Drop.
void DisplayChip::Update() {
  // The fall lies in a cell of the level, which may be gone.
  if (state == DisplayChipState::Drop && Object() && cell && dropParam->moveProgress)
    Object()->transform()->LocalPosition(dropParam->PointAt(dropParam->moveProgress->CompletedPercent));
}

void DisplayChip::DropEnd(int32_t) {
  // The last Update may have stopped short of the end, so the object is set exactly on it.
  if (Object() && dropParam) Object()->transform()->LocalPosition(dropParam->endPos);
  state = DisplayChipState::None;
  dropParam.reset();
  cachePosition.reset();
  PlayOnceThenIdle("onland");
}

void DisplayChip::Reshuffle(const Vec3& center, Position end) {
  HeadFor(end);
  if (!Object()) return;
  host::Transform* place = Object()->transform();
  // Drawn once per chip and used for both moves, so each chip takes 0.4 to 1 s in all and they
  // don't move in step.
  float seconds = host::Random::Range(0.2f, 0.5f);
  Tween::Sequence().Append(Tween::LocalMove(place, center, seconds)).Append(Tween::LocalMove(place, PointOf(end, 1), seconds));
}

// Ends the fall and lets go of chipData first, so that neither Update nor HeadFor moves the object
// while its last animation plays. DestroyNow runs when that animation ends.
void DisplayChip::Destroy(bool immediately, ICellDestroyParam* param) {
  dropParam.reset();
  chipData = nullptr;
  state = DisplayChipState::None;
  // No animation would ever end on a skeleton that isn't there, or doesn't show yet.
  if (immediately || !Graphic() || !Object() || !Object()->ActiveSelf()) return DestroyNow();
  const TableLink_SkillEffect* skill = SkillOf(param);
  if (skill) ShowSkillEffects(*skill);
  PlayUIAnimation(skill ? std::string(skill->DestroyAnimation) : "glow", false, {this, &DisplayChip::DestroyNow});
}

void DisplayChip::ShowSkillEffects(const TableLink_SkillEffect& skill) {
  PlaySound(skill.soundid);
  if (DisplayEffectType(skill.displayEffectType) != DisplayEffectType::DestroyEffect) return;
  Vec3 point = Object()->transform()->Position();
  // Below 1 the effect shows at once, beside any flight. From 1 on it shows only when the flight
  // arrives, so without a FlyUIEffect there is none.
  if (skill.startEquipType < 1) AddUIEffect(skill);
  if (skill.FlyUIEffect.empty()) return;
  if (skill.startEquipType < 1) Hooks::OnChipFlyEffect(skill.FlyUIEffect, int32_t(chip->ChipId()), point);
  else Hooks::OnChipFlyEffectToChip(skill.FlyUIEffect, skill.startEquipType, point, {this, [this, &skill] { AddUIEffect(skill); }});
}

}  // namespace Assets::AOTAssembly::Game::Link
