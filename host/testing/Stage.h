#pragma once
// For tests that look at pictures: a camera that sees 16 units across and 8 up, 10 pixels each, with the origin in the middle.
#include <gtest/gtest.h>

#include "host/base/Clock.h"
#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "host/window/Window.h"

namespace host {

class Stage : public testing::Test {
 protected:
  Stage() {
    Clock::DriveByHand();
    Window::Open({.width = 160, .height = 80, .offScreen = true});
    camera = GameObject::Create("camera")->AddComponent<Camera>();
    camera->Orthographic(true);
    camera->OrthographicSize(4);
    camera->BackgroundColor({0, 0, 0, 1});
    camera->transform()->Position({0, 0, -10});
  }
  ~Stage() override {
    Scene::UnloadAll();
    for (const auto& thing : things) DestroyNow(thing);
    Window::Close();
    RunDestroys();
  }
  template <class T, class... Args>
  T* Make(Args... args) {
    return static_cast<T*>(things.emplace_back(new T(args...)).get());
  }
  // Of a quarter second each.
  void Frame(int count = 1) {
    for (int i = 0; i < count; ++i) {
      Clock::Advance(0.25f);
      Window::Frame();
    }
    picture = Graphics::Capture();
  }
  Color32 At(float x, float y) const { return picture.At(int(80 + x * 10), int(40 + y * 10)); }
  bool Shows(float x, float y) const { return At(x, y) != Color32{0, 0, 0, 255}; }

  Camera* camera;
  Picture picture;
  std::vector<Ref<Object>> things;
};

}  // namespace host
