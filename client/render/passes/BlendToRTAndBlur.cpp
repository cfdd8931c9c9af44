/*
 * Swaps the running scene for a still picture and back. Each update compares the wanted state with
 * the current state object; on a change the old one cleans up and a new one is made and entered.
 * The paused state takes its texture when constructed, draws the cameras into it on entry, and in
 * its next Update shows it and switches the scene camera off.
 */
#include "render/passes/BlendToRTAndBlur.h"

#include "facade/Cam.h"
#include "facade/UI.h"
#include "host/canvas/Canvas.h"
#include "host/device/Screen.h"
#include "host/objects/GameObject.h"
#include "ui/framework/FrameMgr.h"

using host::Camera;
using host::RenderTexture;
using Paused = BlendToRTAndBlur::PauseAndBlurState;

REGISTER(BlendToRTAndBlur);

Paused::PauseAndBlurState(Camera* camera, Camera* uiCamera, host::RawImage* fuzzyBackground)
    : camera(camera),
      uiCamera(uiCamera),
      fuzzyBackground(fuzzyBackground),
      rt(RenderTexture::Temporary({host::Screen::Width(), host::Screen::Height(), host::TextureFormat::R11G11B10, true})) {}

// The cameras get their targets back at once, so that no frame is drawn into the picture in place of the screen.
void Paused::OnStateEnter() {
  auto draw = [&](Camera& from) {
    Ref<RenderTexture> own = from.TargetTexture();
    from.TargetTexture(rt);
    from.Render();
    from.TargetTexture(own);
  };
  if (!rt) return;
  // Brings pending layout changes into the picture, which is taken before the canvases' regular
  // update.
  host::Canvas::ForceUpdateCanvases();
  // The scene comes first and the screens go on top of it.
  if (camera) draw(*camera);
  if (uiCamera && !uiCamera->IsOverlay()) draw(*uiCamera);
  startRender = true;
}

void Paused::Update() {
  // The flag is used up here, so the switch happens once per picture.
  if (!std::exchange(startRender, false)) return;
  if (camera) camera->Enabled(false);
  ShowBackground(true);
}

void Paused::OnStateLeave() {
  // Clearing rt below makes a second call harmless; Enter calls this, and then the destructor does
  // so again.
  if (!rt.Assigned()) return;
  if (camera) camera->Enabled(true);
  ShowBackground(false);
  RenderTexture::Release(std::exchange(rt, nullptr));
}

void Paused::ForceReStateEnter() {
  // The old picture must be off before the cameras draw, or it would end up in the new one.
  ShowBackground(false);
  OnStateEnter();
  Update();
}

void Paused::ShowBackground(bool show) {
  if (!fuzzyBackground) return;
  fuzzyBackground->gameObject()->SetActive(show);
  fuzzyBackground->Texture(show ? rt.get() : nullptr);
}

// `true` also finds an inactive image, as the background is while nothing is blurred.
void BlendToRTAndBlur::Awake() { fuzzyBackground = gameObject()->GetComponentInChildren<host::RawImage>(true); }

void BlendToRTAndBlur::Update() {
  // A state entered just now gets its first Update in the next frame.
  if (!FollowState()) currentState->Update();
}

void BlendToRTAndBlur::ImmediatelyStateChange(bool force) {
  // A state that was entered just now already has a new picture, so `force` matters just for one
  // that was there before.
  if (!FollowState() && force) currentState->ForceReStateEnter();
  currentState->Update();
}

bool BlendToRTAndBlur::FollowState() {
  const State wanted = gameObject()->IsOnShow() ? state : State::NormalRender;
  if (currentState->GetStateEnum() == wanted) return false;
  Enter(wanted);
  return true;
}

// Leaving comes first: it turns the camera on and hides the old background before the next state
// draws.
void BlendToRTAndBlur::Enter(State newState) {
  currentState->OnStateLeave();
  ChangeState(newState);
  currentState->OnStateEnter();
}

void BlendToRTAndBlur::OnScrrenInfoChange(int, int, host::ScreenOrientation) {
  if (currentState->GetStateEnum() != State::DisableAndBlur) return;
  // A whole new state, since the texture gets its size in the constructor.
  Enter(State::DisableAndBlur);
  currentState->Update();
}

void BlendToRTAndBlur::OnEnable() { SlgGame::Facade::UI::OnScrrenInfoChange += {this, &BlendToRTAndBlur::OnScrrenInfoChange}; }

void BlendToRTAndBlur::OnDisable() {
  SlgGame::Facade::UI::OnScrrenInfoChange -= {this, &BlendToRTAndBlur::OnScrrenInfoChange};
  // No OnStateLeave is needed here, as the old state's destructor calls it.
  ChangeState(State::NormalRender);
}

void BlendToRTAndBlur::ChangeState(State newState) {
  using SlgGame::Facade::Cam;
  if (newState == State::NormalRender) currentState = std::make_unique<NormalRenderState>();
  if (newState != State::DisableAndBlur) return;
  Camera* main = Cam::GetMainCamera ? Cam::GetMainCamera() : Camera::Main();
  currentState = std::make_unique<Paused>(main, VlkGame::FrameMgr::Inst().UICamera(), fuzzyBackground);
}
