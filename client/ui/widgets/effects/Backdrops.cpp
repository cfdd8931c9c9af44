/*
 * Puts a black image or a blur behind a screen. The black one is built or reused on enabling,
 * fitted again when the screen's size changes, and listens to frames opening and closing to keep a
 * shared set of names that IsActiveState reads. The blurs share the main camera's volume through a
 * list: MakeBlur appends, RecoverBlur removes and hands the volume to the one now last, and Update
 * moves the fade on. Only the last in the list writes its values to the volume.
 */
#include "ui/widgets/effects/Backdrops.h"

#include <set>

#include "engine/core/AtRestart.h"
#include "facade/Cam.h"
#include "facade/UI.h"
#include "host/base/Clock.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Screen.h"
#include "host/draw/Camera.h"
#include "host/draw/post/PostEffects.h"
#include "host/draw/post/Volume.h"
#include "host/objects/GameObject.h"
#include "ui/framework/facade/UI.h"

using host::Screen;
using host::Vec2;
using VlkGame::Facade::UI;

REGISTER(UIEffectBlack);
REGISTER(UIEffectBlur);

// By their names: one that is opened again on its way out has opened twice.
static std::set<std::string> openScreens;
static const VlkGame::AtRestart renew([] { openScreens.clear(); });  // those screens never closed

bool UIEffectBlack::IsActiveState() { return !openScreens.empty(); }
void UIEffectBlack::OnOpenFrame(const std::string& frame) {
  // A set of names, so two openings of one frame are undone by a single close, and closing a name
  // that is absent does nothing.
  if (IsOfItsKind(frame)) openScreens.insert(frame);
}
void UIEffectBlack::OnCloseFrame(const std::string& frame) { openScreens.erase(frame); }

void UIEffectBlack::OnEnable() {
  ShowBackdrop();
  SlgGame::Facade::UI::OnScrrenInfoChange += {this, &UIEffectBlack::OnScrrenInfoChange};
  if (!IsFullScreenUI) return;
  UI::OnOpenFrame += {this, &UIEffectBlack::OnOpenFrame};
  UI::OnCloseFrame += {this, &UIEffectBlack::OnCloseFrame};
}
void UIEffectBlack::OnDisable() {
  SlgGame::Facade::UI::OnScrrenInfoChange -= {this, &UIEffectBlack::OnScrrenInfoChange};
  // Removed whatever IsFullScreenUI says by now, since the flag is public and may have changed
  // after OnEnable.
  UI::OnOpenFrame -= {this, &UIEffectBlack::OnOpenFrame};
  UI::OnCloseFrame -= {this, &UIEffectBlack::OnCloseFrame};
}
void UIEffectBlack::OnDestroy() {
  if (_blackImg) host::Destroy(_blackImg->gameObject());
}

bool UIEffectBlack::IsOfItsKind(const std::string& frame) {
  // Without a given prefix the node's name at the first question is kept for good: "Shop" then
  // matches "Shop1" and "Shop2".
  if (rootName.empty()) rootName = Name();
  return frame.starts_with(rootName);
}

void UIEffectBlack::ShowBackdrop() {
  if (!_blackImg) {
    _blackImg = host::GameObject::CreateWith<host::RectTransform>("blackImage", transform())->AddComponent<host::Image>();
    _blackImg->Color({0, 0, 0, Transparent ? 0.5f : 0.82f});
  }
  _blackImg->gameObject()->SetActive(true);
  host::RectTransform* rect = _blackImg->rectTransform();
  rect->SetAsFirstSibling();
  rect->Anchors(Vec2(0.5f), Vec2(0.5f));
  rect->LocalPose(host::Vec3(0), host::Quat(1, 0, 0, 0), host::Vec3(1));
  // In the middle of the screen, wherever the node is and wherever the screens' camera stands.
  if (host::Canvas* canvas = rect->Canvas()) {
    host::RectTransform* all = canvas->RootCanvas()->rectTransform();
    // The root canvas's centre goes to world space and from there into this node's space, so a
    // node that sits 50 to the right gets an image at -50.
    host::Vec3 middle = transform()->InverseTransformPoint(all->TransformPoint({all->Rect().Center(), 0}));
    // A node scaled to zero has no usable inverse; the image then stays at the node's origin.
    if (std::isfinite(middle.x + middle.y)) rect->LocalPosition({middle.x, middle.y, 0});
  }

  Vec2 screen(Screen::Width(), Screen::Height());
  auto* scaler = gameObject()->GetComponentInParent<host::CanvasScaler>();
  Vec2 size = scaler ? scaler->ReferenceResolution() : screen;
  // Widens or heightens the reference size to the screen's shape, comparing by cross products. For
  // 1334 x 750 on a 2400 x 1080 screen, 1334 * 1080 is less than 2400 * 750, so the width becomes
  // floor(750 * 2400 / 1080) = 1666. On a 750 x 1334 screen the height grows to 2372 instead.
  if (size.x * screen.y < screen.x * size.y) size.x = std::floor(size.y * screen.x / screen.y);
  else if (size.x * screen.y > screen.x * size.y) size.y = std::floor(size.x * screen.y / screen.x);
  rect->SizeDelta(size);
}

void UIEffectBlack::Fields(host::FieldList& f) {
  f("Transparent", Transparent);
  f("IsFullScreenUI", IsFullScreenUI);
  f("rootName", rootName);
  f("blackImage", _blackImg);  // a clone goes on with its copy
}

namespace SlgGame {

REGISTER(UIBlur);

static host::Volume* MainVolume() {
  host::Camera* camera = Facade::Cam::GetMainCamera ? Facade::Cam::GetMainCamera() : nullptr;
  return camera ? camera->GetComponent<host::Volume>() : nullptr;
}

host::TemporalBlur* UIBlur::Blur() const { return volume_ ? volume_->Profile().Get<host::TemporalBlur>() : nullptr; }

static std::vector<Ref<UIBlur>> blurring;  // the last one's is on show
bool UIBlur::IsLast() const { return !blurring.empty() && blurring.back() == this; }

void UIBlur::OnEnable() { Facade::Cam::ChangeCameraState += {this, &UIBlur::OnCameraChanged}; }
void UIBlur::OnDisable() {
  Facade::Cam::ChangeCameraState -= {this, &UIBlur::OnCameraChanged};
  RecoverBlur();
}
// The light has changed, and the blur went with the camera's old effects.
void UIBlur::OnCameraChanged(host::Camera*) {
  if (IsLast()) Show();
}

void UIBlur::MakeBlur() {
  host::Volume* volume = MainVolume();
  if (!volume || !gameObject()->IsOnShow()) return;
  // It also takes out an entry from an earlier call, so a blur is in the list at most once.
  RecoverBlur();  // the main camera may be another one by now
  volume_ = volume;
  // The volume and the place in the list must both be set before UpdateBlur, which shows nothing
  // without them.
  blurring.push_back(this);
  _startTime = host::Clock::RealTime();
  _blurAnimming = AnimationTime > 0.01f;
  if (_blurAnimming) {
    InitMinValue();
    UpdateBlur(_minIntensity, _minBluredRange, _minMixeDegree);
  } else {
    UpdateBlur(Intensity, BluredRange, MixeDegree);
  }
}
void UIBlur::Show() {
  if (!volume_) return;
  // Add rather than Get, because a camera change can leave a profile that has no blur in it.
  host::TemporalBlur& blur = volume_->Profile().Add<host::TemporalBlur>();
  blur.active = true;
  blur.Mask.Value(TextureMask);
  FitMask(blur);
  blur.DownSampleTimes.Value(DownSampleTimes);
  blur.Intensity.Value(now_.intensity);
  blur.BluredRange.Value(now_.range);
  blur.MixeDegree.Value(now_.mix);
  blur.SetAllOverridesTo(true);
}
void UIBlur::FitMask(host::TemporalBlur& blur) {
  blur.MaskDesignWidth.Value(Screen::Width());
  blur.MaskDesignHeight.Value(Screen::Height());
}
void UIBlur::InitMinValue() {
  _minIntensity = 0;
  _minBluredRange = 1;
  _minMixeDegree = 0.01f;
}

void UIBlur::UpdateBlur(float intensity, float range, float mix) {
  // Remembered even while another blur is on top, so that RecoverBlur can bring this one back with
  // its current values.
  now_ = {intensity, range, mix};
  if (IsLast()) Show();
}

void UIBlur::Update() {
  host::TemporalBlur* blur = Blur();
  if (!blur || !blur->active) return;
  FitMask(*blur);  // a phone may be unfolded
  if (!_blurAnimming || AnimationTime <= 0) return;
  // With 0.4 seconds to run, 0.1 seconds in gives part 0.25: intensity 0.25 * 1.05 = 0.2625 and
  // range 1.025. The clamp makes a late frame land exactly on the final values.
  float part = std::clamp(float(host::Clock::RealTime() - _startTime) / AnimationTime, 0.0f, 1.0f);
  UpdateBlur(glm::mix(_minIntensity, Intensity, part), glm::mix(_minBluredRange, BluredRange, part),
             glm::mix(_minMixeDegree, MixeDegree, part));
  // Cleared only after the values for part 1 have been written.
  _blurAnimming = part < 1;
}

void UIBlur::RecoverBlur() {
  // Nothing to do unless it is in the list, which lets disabling, destruction and MakeBlur call
  // this in turn.
  if (!std::erase(blurring, this)) return;
  // Has to precede the reset of volume_, through which Blur() finds the effect. If another blur
  // remains, its Show switches the effect on again.
  if (Blur()) Blur()->active = false;
  volume_ = nullptr;
  if (!blurring.empty()) blurring.back()->Show();
}
void UIBlur::ForceRemoveBlur() {
  // The list is emptied first, and its owners lose their volume, so their Update stops and a later
  // RecoverBlur finds nothing to remove.
  for (const Ref<UIBlur>& one : std::exchange(blurring, {}))
    if (one) one->volume_ = nullptr;
  if (host::Volume* volume = MainVolume()) volume->Profile().Add<host::TemporalBlur>().active = false;
}

void UIBlur::Fields(host::FieldList& f) {
  f("TextureMask", TextureMask);
  f("Intensity", Intensity);
  f("DownSampleTimes", DownSampleTimes);
  f("BluredRange", BluredRange);
  f("MixeDegree", MixeDegree);
  f("AnimationTime", AnimationTime);
}

}  // namespace SlgGame
