#pragma once
#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/base/Format.h"
#include "host/device/Preferences.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/phone/Phone.h"
#include "host/testing/TempFolder.h"
#include "platform/BrevonSDKAgent.h"

// A phone of its own for each test, and everything that the game keeps of one made anew.
struct PlatformTest : testing::Test {
  PlatformTest() {
    host::Folders::PersistentData(folder / "");
    host::Preferences::Reload();
    host::Clock::DriveByHand();
    BrevonSDKAgent::_activity.clear();
    BrevonSDKAgent::bInitialized = false;
  }
  ~PlatformTest() override {
    host::Application::Quitting()();
    host::Scene::UnloadAll();
    host::Clock::DriveByItself();
  }

  // Until the game has heard all that the SDK said so far.
  void Hear() {
    phone.Settle();
    host::Loop::Run(1);
  }
  // From now on `calls` tells of each call of the method.
  void Watch(const std::string& method, std::string answer = "") {
    phone.On(method, [=, this](const host::JavaArgs& args) {
      calls += method;
      for (auto& arg : args) {
        calls += " ";
        if (auto* text = std::get_if<std::string>(&arg)) calls += *text;
        if (auto* number = std::get_if<int32_t>(&arg)) calls += std::to_string(*number);
      }
      calls += "\n";
      return answer;
    });
  }

  host::TempFolder folder;
  host::Phone phone;
  std::string calls;
};
