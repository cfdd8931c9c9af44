#pragma once
// What a screen does to all that lies behind it.
#include "host/canvas/Image.h"
#include "host/draw/Texture.h"

namespace host {
enum class ScreenOrientation;
class TemporalBlur;
class Volume;
}  // namespace host

// Dims it with a black image behind the node's other children, and counts the open screens that cover everything.
class UIEffectBlack : public host::Component {
  DESCRIBE(UIEffectBlack, host::Component)

 public:
  bool Transparent = false;  // half black
  bool IsFullScreenUI = true;
  std::string rootName;  // how the names of those screens begin; or the node's

  static bool IsActiveState();
  void Fields(host::FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void ShowBackdrop();
  void OnScrrenInfoChange(int /*width*/, int /*height*/, host::ScreenOrientation) { ShowBackdrop(); }
  bool IsOfItsKind(const std::string& frame);
  void OnOpenFrame(const std::string& frame);
  void OnCloseFrame(const std::string& frame);

  Ref<host::Image> _blackImg;
};

// Older templates carry it. The blur is SlgGame::UIBlur's.
class UIEffectBlur : public host::Component {
  DESCRIBE(UIEffectBlur, host::Component)

 public:
  static inline int AutoReleaseCount = 0;  // for the owner

  static void release() {}
};

namespace SlgGame {

// Blurs the main camera's picture, from MakeBlur until it is disabled or its screen closes. That camera needs a volume on its
// object. Of several at a time the last one shows.
class UIBlur : public host::Component {
  DESCRIBE(UIBlur, host::Component)

 public:
  // See host::TemporalBlur.
  Ref<host::Texture> TextureMask;
  float Intensity = 1.05f;
  int DownSampleTimes = 0;
  float BluredRange = 1.1f, MixeDegree = 0.156f;
  float AnimationTime = 0.4f;  // real seconds in which it comes

  void MakeBlur();
  void RecoverBlur();
  static void ForceRemoveBlur();  // whoever made it
  void UpdateBlur(float intensity, float range, float mix);
  void InitMinValue();  // where the fade begins
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate | host::kOnlyOnShow; }
  void Update() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroyed() override {
    Component::OnDestroyed();
    RecoverBlur();
  }

 private:
  host::TemporalBlur* Blur() const;
  bool IsLast() const;
  void Show();
  void OnCameraChanged(host::Camera*);
  static void FitMask(host::TemporalBlur& blur);

  Ref<host::Volume> volume_;  // of the camera whose picture it blurs
  float _minIntensity = 1.05f, _minBluredRange = 1.1f, _minMixeDegree = 0.156f;
  struct {
    float intensity = 0, range = 0, mix = 0;
  } now_;
  double _startTime = 0;
  bool _blurAnimming = false;
};

}  // namespace SlgGame
