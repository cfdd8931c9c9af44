/*
 * Shows short-lived tips in a column and reuses their nodes. AddTip merely sets a flag; an Update
 * first ages the tips on show, then adds at most one, then moves the column up. A tip that
 * outlives MaxDuration hides itself, and its OnHideCallBack leads to CacheTip, which moves it from
 * _tipShowing to _tipCache and asks for a scroll. GetTip takes from that cache before it clones
 * the template found in Awake.
 */
#include "ui/widgets/effects/UIAwardTipsMgr.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/objects/Copies.h"
#include "ui/framework/UILogicBase.h"

using host::Clock;
using VlkGame::D;

namespace SlgGame {

REGISTER(UIAwardTipsMgr);

void UIAwardTip::OnShow(const std::any& param) {
  GameUIComponent::OnShow(param);
  _duration = 0;
  _isHiding = false;
}
void UIAwardTip::OnHide() {
  GameUIComponent::OnHide();
  _duration = 0;
  // The callback is emptied before it runs, so a second hide from inside it finds nothing to call.
  if (auto hidden = std::exchange(OnHideCallBack, nullptr)) hidden(this);
}
void UIAwardTip::OnUpdate() {
  GameUIComponent::OnUpdate();
  if (_isHiding || agedIn_ == Clock::FrameCount()) return;
  agedIn_ = Clock::FrameCount();
  _duration += Clock::DeltaTime();
  _isHiding = _duration > MaxDuration;
  if (_isHiding) Visible(false);
}

void UIAwardTipsMgr::Awake() {
  host::Transform* child = transform()->Find("Template");
  host::RectTransform* rect = child ? child->rectTransform() : nullptr;
  if (!rect) return D::Error("UIAwardTipsMgr::Awake 找不到 Template");
  _tipHeight = rect->Size().y * rect->LocalScale().y;
  _firstTipPos = rect->AnchoredPosition();
  _tipTemplate = rect->gameObject();
  _tipTemplate->SetActive(false);
}
void UIAwardTipsMgr::OnEnable() {
  _addCD = 0;
  _isNeedAddTip = _isNeedScrollTip = false;
}
void UIAwardTipsMgr::OnDisable() {
  while (!_tipShowing.empty()) CacheTip(_tipShowing.front().get());
}
// The copy has shown none yet.
void UIAwardTipsMgr::OnCopied(const host::Copies& copies) {
  // Tip nodes are children of this one, so they were copied too, but no list of the copy knows
  // them.
  auto drop = [&](const Tip& tip) { host::DestroyNow(copies.Of(tip->gameObject.get())); };
  std::ranges::for_each(_tipShowing, drop);
  std::ranges::for_each(_tipCache, drop);
}

void UIAwardTipsMgr::SetData(VlkGame::UILogicBase* uiLogic, Func<void, host::GameObject*> addTipCallBack) {
  _uiLogicBase = uiLogic;
  _addTipCallBack = std::move(addTipCallBack);
}

void UIAwardTipsMgr::Update() {
  if (!_tipTemplate) return;
  UpdateShowTip();
  TryAddTip();
  CalcShowTipPos();
}

void UIAwardTipsMgr::UpdateShowTip() {
  // One without a tween leaves the list at once.
  for (size_t i = 0; i < _tipShowing.size();) {
    // Holds the tip while its update may take it out of the list.
    Tip tip = _tipShowing[i];
    tip->OnUpdate();
    // Steps on only if the tip is still in its place. When A leaves [A, B] at 0, B slides to 0 and
    // i stays 0.
    i += i < _tipShowing.size() && _tipShowing[i] == tip;
  }
}

UIAwardTipsMgr::Tip UIAwardTipsMgr::GetTip() {
  if (!_tipCache.empty()) {
    Tip tip = std::move(_tipCache.front());
    _tipCache.pop_front();
    return tip;
  }
  if (!_tipTemplate) return nullptr;
  host::GameObject* node = host::GameObject::Instantiate(_tipTemplate, transform());
  node->transform()->LocalScale(host::Vec3(1));
  node->transform()->LocalPosition(host::Vec3(0));
  return _uiLogicBase ? _uiLogicBase->Make<UIAwardTip>(node) : VlkGame::GameUIComponent::Make<UIAwardTip>(node, nullptr, nullptr);
}

void UIAwardTipsMgr::TryAddTip() {
  // The frame that uses up the wait still returns. With frames of 0.1 s, 0.233 falls to 0.133,
  // 0.033 and -0.067, and the fourth update adds the tip.
  if (_addCD > 0) {
    _addCD -= Clock::DeltaTime();
    return;
  }
  Tip tip = _isNeedAddTip && _tipShowing.size() < TipsMaxCount ? GetTip() : nullptr;
  // A cached tip whose node is gone is dropped here, as GetTip has already taken it out; the
  // request stays for the next update.
  if (!tip || !tip->gameObject) return;
  tip->Visible(true);
  tip->AnchoredPosition(_tipShowing.empty() ? _firstTipPos : _tipShowing.back()->AnchoredPosition() - host::Vec2(0, _tipHeight));
  tip->OnHideCallBack = {this, &UIAwardTipsMgr::CacheTip};
  _tipShowing.push_back(tip);
  _addCD = AddInterval;
  // Cleared before the callback, which may ask for the next tip.
  _isNeedAddTip = false;
  host::Transform* node = tip->gameObject->transform();
  if (_addTipCallBack && node->ChildCount() > 0) _addTipCallBack(node->Child(0)->gameObject());
}

void UIAwardTipsMgr::CacheTip(UIAwardTip* tip) {
  auto showing = std::ranges::find(_tipShowing, tip, &Tip::get);
  if (showing == _tipShowing.end()) return D::Error("重复释放");
  _tipCache.push_back(*showing);
  _tipShowing.erase(showing);
  // Without this, hiding the tip below could lead back here, where it is no longer in the list.
  tip->OnHideCallBack = nullptr;
  tip->CachedVisible(false);
  tip->SetVisible(false);
  _isNeedScrollTip = true;
}

void UIAwardTipsMgr::CalcShowTipPos() {
  if (_tipShowing.empty()) _isNeedScrollTip = false;
  if (!_isNeedScrollTip) return;
  // The first tip leads and the others hang below it at full distance. One height takes
  // MoveDuration, so two tips gone at once take 0.334 s. If a lower tip goes, the first is already
  // at the top and the gap closes in one step.
  host::Vec2 place = _tipShowing[0]->AnchoredPosition();
  place.y += Clock::DeltaTime() * _tipHeight / MoveDuration;
  if (place.y >= _firstTipPos.y - 1e-6f) {
    place.y = _firstTipPos.y;
    _isNeedScrollTip = false;
  }
  for (const Tip& tip : _tipShowing) {
    tip->AnchoredPosition(place);
    place.y -= _tipHeight;
  }
}

}  // namespace SlgGame
