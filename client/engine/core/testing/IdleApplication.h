/*
 * Stands in for the game where a test needs an IApplication: logs are dropped, frame callbacks
 * return at once, and Start hands back the engine's own root.
 */
#pragma once
#include "engine/core/VlkRoot.h"

namespace Velkin {

// Does nothing: a test overrides what it looks at.
struct IdleApplication : IApplication {
  void DoLog(const std::string&, const Texts&) override {}
  void DoLogWarning(const std::string&, const Texts&) override {}
  void DoLogError(const std::string&, const Texts&) override {}
  void OnEngineReady() override {}
  void Update() override {}
  void LateUpdate() override {}
  void FixedUpdate() override {}
  // Stays 0 whatever was set, because the setter below keeps nothing.
  int LastFPS() const override { return 0; }
  void LastFPS(int) override {}
  void OnApplicationQuit() override {}
  IVlkRoot* Start() override { return Vlk::Root(); }
};

}  // namespace Velkin
