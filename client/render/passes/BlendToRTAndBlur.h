#pragma once
#include <memory>

#include "host/canvas/Image.h"
#include "host/draw/Camera.h"

namespace host {
enum class ScreenOrientation;
}

// For screens that cover everything: takes one picture of scene and screens, shows it on the raw image below it, whose material
// blurs it, and switches the main camera off.
class BlendToRTAndBlur : public host::Component {
  DESCRIBE(BlendToRTAndBlur, host::Component)

 public:
  enum class State { NormalRender, DisableAndBlur };

  class BlurState {
   public:
    virtual ~BlurState() = default;
    virtual State GetStateEnum() const = 0;
    virtual void OnStateLeave() {}
    virtual void Update() {}
    virtual void OnStateEnter() {}
    virtual void ForceReStateEnter() {}
  };

  class NormalRenderState : public BlurState {
   public:
    State GetStateEnum() const override { return State::NormalRender; }
  };

  class PauseAndBlurState : public BlurState {
   public:
    PauseAndBlurState(host::Camera* camera, host::Camera* uiCamera, host::RawImage* fuzzyBackground);
    ~PauseAndBlurState() override { PauseAndBlurState::OnStateLeave(); }
    State GetStateEnum() const override { return State::DisableAndBlur; }
    void OnStateLeave() override;
    void Update() override;
    void OnStateEnter() override;
    void ForceReStateEnter() override;

   private:
    void ShowBackground(bool show);

    Ref<host::Camera> camera, uiCamera;
    Ref<host::RawImage> fuzzyBackground;
    Ref<host::RenderTexture> rt;
    bool startRender = false;  // a picture waits to be shown
  };

  State state = State::NormalRender;  // counts from the next update on

  // Follows `state` at once; `force` takes a new picture where one shows already.
  void ImmediatelyStateChange(bool force);
  void ChangeState(State newState);

  void Fields(host::FieldList& f) override { f("state", state); }

 protected:
  unsigned Passes() const override { return host::kUpdate | host::kOnlyOnShow; }
  void Awake() override;
  void Update() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  bool FollowState();
  void Enter(State newState);
  void OnScrrenInfoChange(int width, int height, host::ScreenOrientation);  // the picture would be stretched

  std::unique_ptr<BlurState> currentState = std::make_unique<NormalRenderState>();
  Ref<host::RawImage> fuzzyBackground;
};
