#pragma once
// What the canvas tests share: a screen of 800 by 600 with one overlay canvas, and frames that are run by hand.
#include "host/base/Clock.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/GraphicRaycaster.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Screen.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"

namespace host {

class CanvasTest : public testing::Test {
 protected:
  void SetUp() override {
    Clock::DriveByHand();
    Screen::Resize(800, 600);
    canvas = Node(nullptr)->gameObject()->AddComponent<Canvas>();
    canvas->gameObject()->AddComponent<GraphicRaycaster>();
    root = canvas->rectTransform();
  }
  void TearDown() override { Scene::UnloadAll(); }

  // In the middle of its parent unless said otherwise.
  static RectTransform* Node(Transform* parent, Vec2 size = {100, 100}, Vec2 position = {0, 0}) {
    auto* rect = GameObject::CreateWith<RectTransform>("node", parent)->transform()->rectTransform();
    rect->SizeDelta(size);
    rect->AnchoredPosition(position);
    return rect;
  }
  template <class T>
  static T* Add(Transform* parent, Vec2 size = {100, 100}, Vec2 position = {0, 0}) {
    return Node(parent, size, position)->gameObject()->AddComponent<T>();
  }

  Canvas* canvas = nullptr;
  RectTransform* root = nullptr;
};

}  // namespace host
