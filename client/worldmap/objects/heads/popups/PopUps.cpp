/*
 * Writes the plain numbers of a battle. One class serves nearly all of them: a Look says which
 * node holds the text and how the number is dressed, OnInit binds that node and OnRefresh writes
 * the string and plays the tween. The kill streak has its own class, because its flash must be
 * switched off by a timer.
 */
#include "worldmap/objects/heads/popups/PopUps.h"

#include "engine/core/TimerMod.h"
#include "facade/LangMain.h"
#include "ui/framework/controls/GameLabel.h"
#include "ui/framework/media/GameUIEffect.h"
#include "util/text/StringUtils.h"

using VlkGame::TimerMod;

namespace SlgGame {
namespace {

constexpr float kLeastScale = 0.8f, kMostScale = 1.5f, kFlashSeconds = 0.5f;

}  // namespace

void UI3DPopUp::OnInit() {
  GameSceneUIBase::OnInit();
  AutoClose = false;
  if (!look_.anyScale) ScaleBetween(kLeastScale, kMostScale);
  // An optional node may be missing from the template; OnRefresh then skips the text and only
  // plays the tween.
  if (look_.optional) {
    text_ = TryMake<VlkGame::GameLabel>(look_.node);
  } else if (look_.glyphs) {
    Ptr<VlkGame::GameRichText> rich;
    Bind(rich, look_.node);
    text_ = rich;
  } else {
    Bind(text_, look_.node);
  }
}

void UI3DPopUp::OnRefresh(uint64_t dataDirtyMask) {
  GameSceneUIBase::OnRefresh(dataDirtyMask);
  const auto* value = std::any_cast<std::string>(&Parameter);
  // A parameter of another type leaves the text as it was and plays nothing.
  if (!value) return;
  if (text_) {
    // Glyphs win over a key, and a key over the sign: "120" becomes ":g1:g2:g0" with ":g", or
    // "+120" with the sign alone.
    text_->Text(look_.glyphs ? Utils::ImageFontUtils::ToImageFontText(*value, look_.glyphs)
                : look_.key  ? Facade::LangMain::Get(look_.key, std::array{host::FormatArg(*value)})
                             : look_.sign + *value);
  }
  PlayTweenDirect(Style::Once);
}

void UI3DSingleKillSteak::OnInit() {
  GameSceneUIBase::OnInit();
  ScaleBetween(kLeastScale, kMostScale);
  Bind(_TxtTips, "TxtTips");
  Bind(_effectNode, "EffectNode");
  _effectNode->PrefabName("UI_3DKillStreak_001.prefab");
  HideEffect();
}

void UI3DSingleKillSteak::OnRefresh(uint64_t) {
  const auto* value = std::any_cast<std::string>(&Parameter);
  if (!value || !_TxtTips) return;
  _TxtTips->Text(Facade::LangMain::Get("battle_kill_streak") + *value);
  PlayTweenDirect(Style::ControlShow);
  _effectNode->Visible(true);
  TimerMod::SetTimeout({this, &UI3DSingleKillSteak::HideEffect}, kFlashSeconds);
}

void UI3DSingleKillSteak::OnHide() {
  // Without this the timeout could fire after the widget was hidden and cut short the flash of its
  // next use. The flash is then ended by hand, as the timer no longer will.
  TimerMod::RemoveTimeaction({this, &UI3DSingleKillSteak::HideEffect});
  HideEffect();
  GameSceneUIBase::OnHide();
}

void UI3DSingleKillSteak::HideEffect() {
  if (_effectNode) _effectNode->Visible(false);
}

}  // namespace SlgGame
