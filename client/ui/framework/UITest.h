/*
 * A fixture that runs the UI without the application's own loop. SetUp builds an event system and
 * a UI root with its camera and starts the timers; after that time moves only when a test calls
 * Run, directly or through a touch. TearDown takes it all down again and fails the test if the log
 * still holds lines.
 */
#pragma once
// For tests of screens: a screen of 800 by 600, templates made by hand, fingers that touch them, and the game's frames.
#include "engine/core/CountDownMod.h"
#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "engine/core/facade/Common.h"
#include "host/base/Clock.h"
#include "host/base/LogLines.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/GraphicRaycaster.h"
#include "host/canvas/Image.h"
#include "host/device/Screen.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/window/Input.h"
#include "ui/framework/Frame.h"
#include "ui/framework/FrameMgr.h"

namespace VlkGame {

class UITest : public testing::Test {
 protected:
  using GameObject = host::GameObject;
  using Vec2 = host::Vec2;

  // A fixture that overrides this calls it first, since the root and the managers must be there
  // before nodes are used. The last line runs one frame, so a test begins with a UI that has been
  // updated once.
  void SetUp() override {
    host::Clock::DriveByHand();
    host::Screen::Resize(800, 600);
    host::Input::Reset();
    GameObject::Create("events")->AddComponent<host::EventSystem>();
    GameObject* root = GameObject::Create("UI Root");
    camera = GameObject::Create("UICamera", root->transform())->AddComponent<host::Camera>();
    frames.ResetUIRootForScreen(root);
    TimerMod::Inst().Start();
    CountDownMod::Inst().Start();
    D::EnableError = true;
    Run(0);
  }
  // The screens go first, while the root and their templates still exist. RunDestroys carries out
  // what tests left to host::Destroy, and the log is read last, so that lines written during the
  // cleanup count too. A test that expects log lines has to take them itself.
  void TearDown() override {
    frames.Dispose();
    TimerMod::ClearAllAction();
    Facade::Common::External::NextFrameExecute = nullptr;
    for (GameObject* made : templates_) host::DestroyNow(made);
    host::Scene::UnloadAll();
    host::RunDestroys();
    D::EnableError = false;
    EXPECT_EQ(log.Take(), "");
  }

  // At least one frame, in the order of the application.
  void Run(float seconds, float frame = 1.0f / 32) {
    // Whole frames only, so time is rounded up: Run(0.1f) makes four frames of 1/32 s, 0.125 s in
    // all, and Run(0) makes one.
    do {
      // Taken out before it is called, so that an action it sets for the next frame isn't lost or
      // run in this one.
      std::exchange(Facade::Common::External::NextFrameExecute, nullptr)();
      if (TimerMod::Inst().Enable()) TimerMod::Inst().Update();
      CountDownMod::Inst().Update();
      frames.Update();
      frames.LateUpdate();
      host::Loop::Run(1, frame);
    } while ((seconds -= frame) > 0);
  }

  // A screen's template; nodes are added below it.
  GameObject* Template(const std::string& name, int sortingOrder) {
    GameObject* made = GameObject::CreateTemplate(name, new host::RectTransform);
    made->AddComponent<host::Canvas>()->SortingOrder(sortingOrder);
    made->AddComponent<host::GraphicRaycaster>();
    templates_.push_back(made);
    // Registered under its name, and kept in templates_ for TearDown to destroy.
    UI::RegisterInternalAsset(name, made);
    return made;
  }
  static GameObject* Node(GameObject* parent, const std::string& name, Vec2 size = {100, 100}, Vec2 position = {0, 0}) {
    GameObject* node = GameObject::CreateWith<host::RectTransform>(name, parent->transform());
    node->transform()->rectTransform()->SizeDelta(size);
    node->transform()->rectTransform()->AnchoredPosition(position);
    return node;
  }
  // One that fingers can touch.
  static GameObject* Panel(GameObject* parent, const std::string& name, Vec2 size = {100, 100}, Vec2 position = {0, 0}) {
    GameObject* node = Node(parent, name, size, position);
    // The image gives the raycaster something to hit.
    node->AddComponent<host::Image>();
    return node;
  }

  void Touch(host::TouchPhase phase, Vec2 at, int finger = 0) {
    host::Input::SendTouch(finger, phase, at);
    // A frame for each touch, so the start and end of a tap are seen in separate frames.
    Run(0);
  }
  void Tap(Vec2 at) {
    Touch(host::TouchPhase::Began, at);
    Touch(host::TouchPhase::Ended, at);
  }
  Vec2 Middle(const GameObject* node) {
    auto corners = node->transform()->rectTransform()->WorldCorners();
    // Corners 0 and 2 lie opposite each other, so half their sum is the middle: (300, 250) and
    // (400, 350) give (350, 300). The node has to be under a canvas, whose camera turns that into
    // screen coordinates.
    return host::RectTransform::WorldToScreen(node->transform()->rectTransform()->Canvas()->EventCamera(),
                                              (corners[0] + corners[2]) * 0.5f);
  }
  void Tap(const GameObject* node) { Tap(Middle(node)); }

  using UI = Facade::UI;
  // One instance for all tests, which is why TearDown disposes of its screens.
  FrameMgr& frames = FrameMgr::Inst();
  host::Camera* camera = nullptr;
  host::LogLines log;

 private:
  std::vector<GameObject*> templates_;
};

}  // namespace VlkGame
