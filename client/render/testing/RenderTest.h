/*
 * Sets up and clears away the global state that drawing tests share. The constructor fixes clock,
 * screen size and logging; the test then builds objects and lets time run with Pass. The
 * destructor first removes the objects and then resets the globals. What Make creates is held by
 * the fixture, while objects from New and Add are not in its list.
 */
#pragma once
// For tests of what draws: a clock driven by hand, a log, and all settings as at the start afterwards.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/base/LogLines.h"
#include "host/device/Device.h"
#include "host/device/Screen.h"
#include "host/draw/RenderQuality.h"
#include "host/draw/Shader.h"
#include "host/draw/light/Environment.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"

// Vectors, to a thousandth.
MATCHER_P(Near, expected, "") { return glm::distance(arg, expected) < 1e-3f; }

class RenderTest : public testing::Test {
 protected:
  RenderTest() {
    host::Clock::DriveByHand();
    host::Screen::Resize(1280, 720);
    VlkGame::D::InitLogCallback(false, true, true, true);
  }
  ~RenderTest() override {
    // Objects go before the settings below are reset, because their handlers for disabling and
    // destruction may still use them.
    host::Scene::UnloadAll();
    for (const auto& thing : things_) host::DestroyNow(thing);
    host::RunDestroys();
    host::PipelineAsset::Use(nullptr);
    host::RenderQuality::Current() = {};
    host::Environment::Current() = {};
    host::Device::Current() = device_;
    host::Shader::Globals().Clear();
    host::Shader::GlobalKeywords() = {};
  }

  template <class T, class... Args>
  T* Make(Args... args) {
    // The list holds a reference, so the bare pointer stays good until the fixture ends.
    return static_cast<T*>(things_.emplace_back(new T(args...)).get());
  }
  static host::GameObject* New(host::Transform* parent = nullptr) { return host::GameObject::Create("thing", parent); }
  // On an object that wakes only when `setUp` is done.
  template <class T, class SetUp>
  static T* Add(SetUp setUp, host::GameObject* object = New()) {
    // Components such as VkQualitySetting read their fields in Awake, so the object must sleep
    // until these are set.
    object->SetActive(false);
    T* component = object->AddComponent<T>();
    setUp(*component);
    object->SetActive(true);
    return component;
  }
  // The time is split evenly: Pass(1, 4) runs four frames of 0.25 seconds. It needs at least one
  // frame.
  static void Pass(float seconds, int frames = 1) { host::Loop::Run(frames, seconds / float(frames)); }

  host::LogLines log;

 private:
  // Copied before the constructor's body runs, so it is the device as the test found it.
  host::Device device_ = host::Device::Current();
  std::vector<Ref<host::Object>> things_;
};
