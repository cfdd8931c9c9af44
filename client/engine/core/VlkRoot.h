#pragma once
#include <string>
#include <vector>

#include "engine/core/EngineModule.h"
#include "engine/core/VlkContainer.h"

namespace Velkin {

class VlkRoot;
using IVlkRoot = VlkRoot;

// The application as the root sees it. The passes come once the engine is ready.
class IApplication {
 public:
  using Texts = std::vector<std::string>;
  virtual ~IApplication();  // the root forgets it

  virtual void DoLog(const std::string& format, const Texts& param) = 0;
  virtual void DoLogWarning(const std::string& format, const Texts& param) = 0;
  virtual void DoLogError(const std::string& format, const Texts& param) = 0;

  // Once a start, when every engine module is ready.
  virtual void OnEngineReady() = 0;
  virtual void Update() = 0;
  virtual void LateUpdate() = 0;
  virtual void FixedUpdate() = 0;
  virtual int LastFPS() const = 0;
  virtual void LastFPS(int fps) = 0;
  virtual void OnApplicationQuit() = 0;
  // Adds the engine modules to the root, starts it, and returns it; none where that failed.
  virtual IVlkRoot* Start() = 0;
};

// Drives the engine's modules, in the order in which they were added, and through them the application: add the
// modules, Start once, then the passes every frame, OnDestroy at quit. Reached as Vlk::Root().
class VlkRoot {
 public:
  static VlkRoot* Instance();

  VlkRoot& AddComponent(std::unique_ptr<EngineModule> module);
  template <class T>
  T* AddComponent() {
    return modules_.AddComponent<T>();
  }
  // By class or interface; it must be described (host/base/Type.h).
  template <class T>
  T* GetComponent() const {
    return modules_.GetComponent<T>();
  }

  // The calling thread is the main one from now on. An exception of a module ends the start and goes to the caller.
  void Start(IApplication* app);
  void Update();  // exceptions are logged, and end the pass
  void LateUpdate();
  void FixedUpdate();
  void OnDestroy();

  // The application writes them down. Once that is gone, at the end of the game, only errors are: to the console.
  void Log(const std::string& format, const IApplication::Texts& param = {}) {
    if (app_) app_->DoLog(format, param);
  }
  void LogWarning(const std::string& format, const IApplication::Texts& param = {}) {
    if (app_) app_->DoLogWarning(format, param);
  }
  void LogError(const std::string& format, const IApplication::Texts& param = {});

 private:
  friend class IApplication;
  VlkRoot() = default;
  bool AllReady() const;

  Common::VlkContainer<EngineModule> modules_;
  IApplication* app_ = nullptr;
  bool initializing_ = false, initialized_ = false;
};

struct Vlk {
  static VlkRoot* Root() { return VlkRoot::Instance(); }
};

}  // namespace Velkin

namespace VelkinImpl {
using Velkin::VlkRoot;
}
