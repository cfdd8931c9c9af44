/*
 * Shows a stone being hit and broken. Destroy and OnDamage both go through WhenHit, which holds
 * the reaction back until a skill's flight arrives, or runs it at once. The effects hang on the
 * root, not on the stone, so they outlast its object and keep IsGone false until their timers drop
 * them.
 */
#include "puzzle/view/DisplayChipBroken.h"

#include "config/tables/TableLink_SkillEffect.h"
#include "engine/core/TimerMod.h"
#include "facade/Link.h"
#include "host/base/Clock.h"
#include "host/objects/GameObject.h"
#include "puzzle/board/CellDestroyParam.h"

using Hooks = SlgGame::Facade::Link;

namespace Assets::AOTAssembly::Game::Link {
namespace {

constexpr float kEffectSeconds = 2, kShortestPause = 0.1f;

}  // namespace

void DisplayChipBroken::PlayShowAnimation() {
  if (skillEffectId > 0) PlayOnceThenIdle("appear");
  else PlayUIAnimation("idle", false);
}

void DisplayChipBroken::WhenHit(const TableLink_SkillEffect* skill, Func<void> show) {
  if (!skill || !Hooks::OnFlyEffectToBrokenChip || !Object()) return show();
  auto arrived = [this, skill, show] {
    AddUIEffect(*skill);
    show();
  };
  Hooks::OnFlyEffectToBrokenChip(skill->FlyUIEffect, Object()->transform()->Position(), {this, arrived});
}

void DisplayChipBroken::Destroy(bool immediately, ICellDestroyParam* param) {
  if (immediately) return DestroyNow();
  WhenHit(SkillOf(param), {this, [this] {
                             // Must come before DestroyNow, as LoadEffect reads the position of
                             // the stone's object.
                             LoadDestroyEffect();
                             DestroyNow();
                           }});
}

void DisplayChipBroken::OnDamage(int32_t grade, ICellDestroyParam* param) {
  const TableLink_SkillEffect* skill = SkillOf(param);
  if (skill) PlaySound(skill->soundid);
  // A skill's hit that destroys the stone gives just the sound here.
  if (!skill || !param->IsDesotryDamage()) WhenHit(skill, {this, [this, grade] { DoDamage(grade); }});
}

void DisplayChipBroken::DoDamage(int32_t grade) {
  if (!spine) return;
  spine->SetSkin("icon" + std::to_string(std::clamp(grade, 0, 2) + 1), true);
  double now = host::Clock::RealTime();
  // The skin has changed already; this only holds back the shake and its effect. After a hit at
  // 1.00 s one at 1.05 is skipped without moving the time, so one at 1.12 shows again.
  if (lastDamgeTime && now - *lastDamgeTime <= kShortestPause) return;
  lastDamgeTime = now;
  LoadDamageEffect();
  PlayOnceThenIdle("shake");
}

void DisplayChipBroken::LoadEffect(const std::string& asset) {
  if (!Object()) return;
  GameObjectResource& effect = *effects_.emplace_back(NewResource(asset));
  // The position is taken now, since the stone may be gone when the effect has loaded. The
  // reference holds because the list keeps pointers.
  effect.OnResLoaded += [this, &effect, cachePos = Object()->transform()->LocalPosition()] {
    if (effect.GameObject() && root) PlaceEffect(*effect.GameObject(), root->transform(), cachePos);
  };
  effect.Load();
  // All effects get the same time, so the front one is the one whose time is up.
  VlkGame::TimerMod::SetTimeout({this, [this] { effects_.pop_front(); }}, kEffectSeconds);
}

}  // namespace Assets::AOTAssembly::Game::Link
