/*
 * Shows the numbers of a hero battle with image glyphs. Each class binds its nodes and clips
 * through BindNumber in OnInit; the shared OnRefresh then writes the text, lets the class place
 * it, scales it and plays the clip. BindNumber must come first, because OnRefresh uses uiRoot
 * unchecked. The horizontal offsets are static, read from the config by the first widget that
 * finds them negative.
 */
#include "worldmap/objects/heads/popups/HeroBattleNumbers.h"

#include "config/tables/TableBattle_GameParams.h"
#include "engine/core/AtRestart.h"
#include "facade/Battle.h"
#include "host/animation/Animation.h"
#include "host/base/Random.h"
#include "host/base/Text.h"
#include "ui/widgets/text/AdvancedText.h"
#include "worldmap/objects/heads/popups/BattleUIParam.h"

namespace SlgGame {
namespace {

// A missing row or a value that isn't a number gives 0. That counts as read, so the lookup isn't
// repeated.
int ReadOffset(const char* key) {
  TableMain::TableBattle_GameParams* row = nullptr;
  if (!TableMain::TableBattle_GameParams::GetConfig("key", key, row)) return 0;
  return host::ParseNumber<int32_t>(row->value).value_or(0);
}

}  // namespace

int UI3DHNormalDamage::ShowDamageOffset = -1, UI3DHNormalMechaDamage::ShowDamageOffset = -1;
// Back to negative at a restart, so the next OnInit reads the offsets from the config again.
static const VlkGame::AtRestart renew([] { UI3DHNormalDamage::ShowDamageOffset = UI3DHNormalMechaDamage::ShowDamageOffset = -1; });
host::Vec2 UI3DHNormalMechaDamage::DamgeBirthPosition{-50, -15}, UI3DHNormalMechaDamage::DamgeBirthPosition2{-50, 15};

void HeroBattleNumber::BindNumber(std::string_view rootId, const char* reportClip, const char* worldClip) {
  AutoClose = false;
  Bind(uiRoot, rootId);
  damage_txt = uiRoot->GetComponent<VkGUI::AdvancedText>();
  animation = GetComponent<host::Animation>();
  reportClip_ = reportClip;
  worldClip_ = worldClip;
}

void HeroBattleNumber::OnRefresh(uint64_t dataDirtyMask) {
  GameSceneUIBase::OnRefresh(dataDirtyMask);
  if (!gameObject) return;
  // The hook may be unset; the number is then drawn as on the map, at 0.8.
  bool report = Facade::BattleReportAOT::IsInPlayReport && Facade::BattleReportAOT::IsInPlayReport();
  float scale = report ? 1 : 0.8f;
  auto* param = std::any_cast<BattleUIParam*>(&Parameter);
  const BattleUIParam* hit = param ? *param : nullptr;
  // A null BattleUIParam* ends up here without text, since Parameter doesn't hold a string either.
  // Text and place then stay, but scale and clip are still set.
  if (const std::string* text = hit ? &hit->Value : std::any_cast<std::string>(&Parameter)) {
    if (damage_txt) damage_txt->text(*text);
    Place(hit, scale);
  }
  uiRoot->gameObject->transform()->LocalScale(Vec3(scale));
  if (!animation) return;
  animation->Stop();
  animation->Play(report ? reportClip_ : worldClip_);
}

void UI3DHNormalDamage::OnInit() {
  GameSceneUIBase::OnInit();
  BindNumber("OwnTreatment:Info", "Anim_ImageFont_Red", "Anim_ImageFont_Red");
  if (ShowDamageOffset < 0) ShowDamageOffset = ReadOffset("BattleDamgeNormal_XOffset");
}

void UI3DHNormalDamage::Place(const BattleUIParam* hit, float scale) {
  constexpr float kRows[] = {10, 35, 60};
  // Hits climb through three rows and start over: index 4 has remainder 1 and stands at 35, index
  // 5 at 60. Index -1 has remainder -1 and leaves the number where it was.
  if (!hit) uiRoot->UIPosition({0, 0});
  else if (int row = hit->DamageIndex % 3; row >= 0) uiRoot->UIPosition(scale * Vec2(ShowDamageOffset, kRows[row]));
}

void UI3DHNormalAddUnit::OnInit() {
  GameSceneUIBase::OnInit();
  BindNumber("OwnTreatment", "Anim_ImageFont_Green", "Anim_ImageFont_World_Green");
}

void UI3DHNormalAddUnit::Place(const BattleUIParam* hit, float) {
  // Only x is scattered, between -60 and 60; y keeps its value. A plain text or a negative index
  // goes to the origin.
  if (!hit || hit->DamageIndex < 0) uiRoot->UIPosition({0, 0});
  else uiRoot->UIPosition({host::Random::Range(-60, 60), uiRoot->UIPosition().y});
}

void UI3DHNormalMechaDamage::OnInit() {
  GameSceneUIBase::OnInit();
  BindNumber("Root", "Anim_ImageFont_Orange", "Anim_ImageFont_World_Orange");
  Bind(gameImage, "Root:Image");
  Bind(uiAdvance, "Root:OwnTreatment");
  // Replaces the animation that BindNumber looked for on the widget itself: here the clips play on
  // Root.
  animation = uiRoot->GetComponent<host::Animation>();
  if (ShowDamageOffset >= 0) return;
  ShowDamageOffset = ReadOffset("BattleDamgeMecha_XOffset");
  // The offset replaces x in both positions, so the -50 they start with doesn't last; y stays -15
  // and 15.
  DamgeBirthPosition.x = DamgeBirthPosition2.x = float(ShowDamageOffset);
}

void UI3DHNormalMechaDamage::Place(const BattleUIParam* hit, float scale) {
  gameImage->Show(hit ? std::string_view(hit->Icon) : "");
  // Index 0 and a plain text take the first position, any other index the second. On the map an
  // offset of 50 gives (40, -12) and (40, 12).
  uiRoot->UIPosition(scale * (hit && hit->DamageIndex != 0 ? DamgeBirthPosition2 : DamgeBirthPosition));
}

}  // namespace SlgGame
