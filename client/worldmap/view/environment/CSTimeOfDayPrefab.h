#pragma once
#include <vector>

#include "host/draw/Light.h"
#include "host/objects/GameObject.h"

namespace Velkin::BigSceneFx {

// Shows the objects of the time of day, and fades its lights in and out: the lamps of a castle.
class CSTimeOfDayPrefab : public host::Component {
  DESCRIBE_AS("CSTimeOfDayPrefab", CSTimeOfDayPrefab, host::Component)

 public:
  enum class ELightState : int32_t { Closed, Opened, Closing, Opening };

  class LightController {
   public:
    // Remembers range and colour as they are, and starts dark.
    explicit LightController(host::Light& light);
    void Open(float fadeTime);
    void Close(float fadeTime);
    void Update();
    void OnCopied(const host::Copies& copies) const;  // the copy remembers its own

   private:
    void Fade(ELightState state, float fadeTime);

    Ref<host::Light> mLight;
    float mOriRange, mSrcRange = 0;
    host::Color mOriColor, mSrcColor;
    float mFadeTime = 0, mFadeElapsedTime = 0;
    ELightState mState = ELightState::Closed;
  };

  struct TimeFrame {
    std::vector<Ref<host::GameObject>> Objects;
    std::vector<Ref<host::Light>> Lights;
    std::vector<LightController> mLightControllers;

    void Open(float fadeTime);
    void Close(float fadeTime);
    void SetObjectsVisible(bool b) const;
    void Fields(host::FieldList& f) {
      f("Objects", Objects);
      f("Lights", Lights);
    }
  };

  std::vector<TimeFrame> TimeFrames = std::vector<TimeFrame>(2);  // day, night
  float FadeInTime = 2, FadeOutTime = 1;
  bool ForceHide() const { return _ForceHide; }
  void ForceHide(bool hide);

  void Fields(host::FieldList& f) override {
    f("TimeFrames", TimeFrames);
    f("FadeInTime", FadeInTime);
    f("FadeOutTime", FadeOutTime);
  }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Awake() override;
  void OnEnable() override;
  void Update() override;
  void OnDisable() override;
  void OnCopied(const host::Copies& copies) override;

 private:
  void OnTimeOfDayChanged() { Show(true); }
  void Show(bool fade);

  bool _ForceHide = false;
};

}  // namespace Velkin::BigSceneFx
