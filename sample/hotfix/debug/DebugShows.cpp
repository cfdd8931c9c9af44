// The developers' tools that want a scene to themselves.
#include "diagnostics/debug/DebugMod.h"
#include "diagnostics/map/BigSceneTest.h"
#include "diagnostics/tools/GrassDemo.h"
#include "diagnostics/tools/TweenTest.h"
#include "facade/Assets.h"
#include "facade/ZDebug.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Light.h"
#include "host/objects/GameObject.h"
#include "sample/hotfix/map/MapTouch.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/facade/UI.h"
#include "ui/framework/media/GameCriVideo.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/view/camera/SlgCamera.h"

using host::GameObject;
using VlkGame::Facade::UI;

namespace SlgGame::Hotfix {
namespace {

constexpr char kLogin[] = "UI-Login.prefab", kTweens[] = "UI-Tweens.prefab", kMovie[] = "UI-Movie.prefab";

// Both prefabs need no wiring to controls, so one class serves them.
class PlainUI : public VlkGame::UILogicBase {};
REGISTER_UI(kLogin, PlainUI);
REGISTER_UI(kTweens, PlainUI);

// Something for the recorder of loads to hear of.
class MovieUI : public VlkGame::UILogicBase {
 public:
  void OnInit() override {
    UILogicBase::OnInit();
    NeedUpdateByFrame = true;  // or the movie's end isn't heard of
    movie_ = Make<VlkGame::GameCriVideo>("Picture");
    movie_->SetMoviePath("front_camera.mp4");
  }
  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    // Assigned rather than added, so showing the screen again doesn't pile up handlers.
    movie_->OnPlayEnded = {this, [] { UI::HideUIAndDestroy(kMovie); }};
    movie_->Play();
  }

 private:
  Ptr<VlkGame::GameCriVideo> movie_;
};
REGISTER_UI(kMovie, MovieUI);

// For those who have no three fingers.
class GmShow : public Showcase {
 public:
  bool KeepsTown() const override { return true; }
  void Open() override {
    if (!Facade::ZDebug::IsDebug) return Say("Debug mode is off: put a file force_debug.txt into the data folder");
    Button("GM screen", {this, [] { Facade::ZDebug::ShowDebugUI(); }});
    Button("Movie", {this, [] { UI::ShowUI(kMovie); }});
  }
  void Close() override {
    Facade::ZDebug::HideDebugUI();
    UI::HideUIAndDestroy(kMovie);
  }
  // Closes one layer for each call, the movie before the GM screen, and tells whether there was
  // one. With both open, the first two calls give true and the third gives false.
  bool CloseDialog() override {
    if (UI::IsVisible(kMovie)) {
      UI::HideUIAndDestroy(kMovie);
      return true;
    }
    // Read before hiding, because afterwards the answer would be lost.
    const bool open = UI::IsVisible(DebugMod::UIDebugPrefab);
    if (open) Facade::ZDebug::HideDebugUI();
    return open;
  }
};
SHOWCASE("GM", GmShow);

// The test hides all screens while its panel shows; the way back must not go with them.
class MapAloneShow : public Showcase {
 public:
  void Open() override {
    sun_ = GameObject::Create("Sun");
    sun_->transform()->EulerAngles({43, 52, 0});
    sun_->AddComponent<host::Light>();
    // Looked up before the test runs, since the test switches this root off and Update needs it to
    // switch it on again.
    screens_ = GameObject::Find("UI Root");
    Velkin::BigSceneFx::Test::BigSceneTest::Run();
    MapTouch::Inst().WireWheel(true);
  }
  void Update() override {
    // Polls for the moment when the test has hidden the screens. Only then are they restored and
    // the way back moved, so other frames cost one check.
    if (screens_->ActiveSelf()) return;
    screens_->SetActive(true);
    PutBack(kClearOfPanel);
  }
  void Close() override {
    using Velkin::BigSceneFx::Test::BigSceneTest;
    PutBack(kUsual);
    MapTouch::Inst().WireWheel(false);
    if (BigSceneTest::Inst) BigSceneTest::Inst->Unload();
    BigSceneTest::fx->Camera->UnBindCamera(true);
    UI::HideUIAndDestroy(kLogin);
    host::Destroy(sun_);
  }

 private:
  static constexpr host::Vec2 kUsual{0, 1}, kClearOfPanel{1, 0};  // corners of the screen

  // Uses the corner as anchor and pivot alike, so the button hangs from that corner of its parent.
  // The caption shows only in the usual place.
  static void PutBack(host::Vec2 corner) {
    if (!Frame()) return;
    Frame()->Find("Caption")->gameObject()->SetActive(corner == kUsual);
    host::RectTransform* back = Frame()->Find("Back")->rectTransform();
    back->AnchorMin(corner);
    back->AnchorMax(corner);
    back->Pivot(corner);
    // Gives a margin of 24 that points inwards from either corner: {0, 1} yields (24, -24), and
    // {1, 0} yields (-24, 24).
    back->AnchoredPosition(24.0f - 48.0f * corner);
  }

  Ref<GameObject> sun_, screens_;
};
SHOWCASE("Map alone", MapAloneShow);

class MeadowShow : public Showcase {
 public:
  void Open() override {
    meadow_ = static_cast<GameObject*>(Facade::Assets::InstantiateSync("Meadow.prefab"));
    // The screen opens before the buttons are made, since "Replay tweens" is bound to the
    // component on its root.
    auto* tweens = UI::ShowUI(kTweens, {}, {}, false)->Root()->GetComponent<TweenTest>();
    Choose(true);
    Button("Fire", {this, [this] { Choose(true); }});
    Button("Wind", {this, [this] { Choose(false); }});
    Button("Replay tweens", {tweens, &TweenTest::playTweens});
  }
  void Close() override {
    // Removes the effect copies that clicks have left behind. The loop ends only when Find sees no
    // more of them, hence DestroyNow: an object that lingered until the end of the frame would be
    // found again and again.
    for (const char* effect : {"eff_scene_ranshao_01", "eff_scene_chuicao_01"})
      while (GameObject* left = GameObject::Find(Format("/{0}(Clone)", effect))) host::DestroyNow(left);
    host::Destroy(meadow_);
    UI::HideUIAndDestroy(kTweens);
  }

 private:
  // Both components answer to a right click, so just one of them is enabled at a time.
  void Choose(bool fire) {
    meadow_->GetComponentInChildren<GrassDemoScript::TestClick>()->Enabled(fire);
    meadow_->GetComponentInChildren<GrassDemoScript::TestBlowed>()->Enabled(!fire);
    Say(fire ? "A right click fells the trees and burns the grass" : "A right click blows the grass away");
  }

  Ref<GameObject> meadow_;
};
SHOWCASE("Meadow", MeadowShow);

}  // namespace
}  // namespace SlgGame::Hotfix
