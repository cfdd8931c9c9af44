/*
 * Folds panels by playing one of two tweens of the same kind. Choose decides which of them unfolds
 * and reads the present state; Fold then stops one and plays the other. Expanded holds the state
 * aimed for, not the one reached, and changes as soon as a tween starts. Until a direction has
 * been set, folding does nothing.
 */
#include "ui/framework/controls/GamePanelExpander.h"

#include "engine/core/D.h"
#include "ui/widgets/tween/TweenLook.h"
#include "ui/widgets/tween/TweenPlace.h"
#include "ui/widgets/tween/TweenSize.h"
#include "ui/widgets/tween/VkGUITools.h"

namespace VlkGame {

template <class Tween, class Value>
bool FoldingPanel::Choose(Value value, bool larger) {
  if (expandAnim || !gameObject) return false;
  auto tweens = gameObject->GetComponents<Tween>();
  if (tweens.size() < 2) {
    D::Error("[{0}] {1} lacks its two tweens", host::ShortName(typeid(*this)), gameObject->Name());
    return false;
  }
  // With tweens starting at x 300 and 0, Left takes the one from 300 for unfolding and Right the
  // one from 0.
  bool first = larger ? value(*tweens[0]) >= value(*tweens[1]) : value(*tweens[0]) < value(*tweens[1]);
  expandAnim = tweens[first ? 0 : 1];
  collapseAnim = tweens[first ? 1 : 0];
  auto& expand = static_cast<Tween&>(*expandAnim);
  // Unfolded means that the panel isn't where the unfolding tween starts.
  Expanded = expand.value() != expand.from;
  return true;
}

void FoldingPanel::Fold(bool expand) {
  if (!expandAnim || !collapseAnim) return;
  // Shown before the tween plays, as a panel folded with AutoHide is hidden.
  if (expand && ShowsToUnfold()) Visible(true);
  Expanded = expand;
  (expand ? collapseAnim : expandAnim)->Enabled(false);
  VkGUI::UITweener& tween = expand ? *expandAnim : *collapseAnim;
  VkGUI::VkGUITools::JoinIn(tween);
  tween.PlayForward();  // from where it is, also when it is told so in mid-way, or twice
}

void GamePanelExpander::Direction(PanelExpandDirection direction) {
  int axis = direction == PanelExpandDirection::Left || direction == PanelExpandDirection::Right ? 0 : 1;
  bool larger = direction == PanelExpandDirection::Left || direction == PanelExpandDirection::Down;
  // Choose succeeds only once, so Collapsed is added once.
  if (Choose<VkGUI::TweenPosition>([axis](VkGUI::TweenPosition& tween) { return tween.from[axis]; }, larger))
    collapseAnim->AddOnFinished({this, &GamePanelExpander::Collapsed});
}
void GamePanelExpander::Collapsed() {
  // Expanded is asked again, as the panel may have been told to unfold meanwhile.
  if (AutoHide && !Expanded) Visible(false);
}
void GamePanelExpander::SetExpaned(bool expanded) {
  if (!expandAnim) return;
  auto& expand = static_cast<VkGUI::TweenPosition&>(*expandAnim);
  // Both stop first, or a running tween would move the panel away from the place set here.
  expandAnim->Enabled(false);
  collapseAnim->Enabled(false);
  expand.value(expanded ? expand.to : expand.from);
  if (expanded || AutoHide) Visible(expanded);
  Expanded = expanded;
}

void GamePanelAplha::AlphaShowWay(PanelExpandAlpha way) {
  Choose<VkGUI::TweenAlpha>([](VkGUI::TweenAlpha& tween) { return tween.from; }, way == PanelExpandAlpha::ReduceApha);
}
void GamePanelTweenWidth::Direction(PanelExpandWidth direction) {
  if (!Choose<VkGUI::TweenWidth>([](VkGUI::TweenWidth& tween) { return tween.from; }, direction == PanelExpandWidth::ReduceWidth))
    return;
  Expanded = Widget() && Widget()->Size().x > float(static_cast<VkGUI::TweenWidth&>(*expandAnim).from);
}
void GamePanelTweenRotation::Direction(PanelExpandRotation direction) {
  if (!Choose<VkGUI::TweenRotation>([](VkGUI::TweenRotation& tween) { return tween.from.z; },
                                    direction == PanelExpandRotation::RightRotation))
    return;
  float turned = gameObject->transform()->LocalEulerAngles().z - static_cast<VkGUI::TweenRotation&>(*expandAnim).from.z;
  // Angles a full turn apart are the same: -90 may read as 270, the difference of 360 leaves 0,
  // and the panel counts as folded. The margin takes up rounding.
  Expanded = std::abs(std::remainder(turned, 360.0f)) > 0.01f;
}

}  // namespace VlkGame
