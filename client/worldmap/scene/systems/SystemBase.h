#pragma once
#include <string>

#include "host/base/Ref.h"

namespace Velkin::BigSceneFx {

class Scene;
struct SceneInitParam;

enum class eUpdateMode : int32_t { No, PerFrame, Interval, Custom };

// Something that the map updates in the frames that its mode picks, with a late pass after each. Times are real seconds.
class IUpdateable : public host::Tracked {
 public:
  virtual ~IUpdateable() = default;

  eUpdateMode UpdateMode = eUpdateMode::PerFrame;
  bool ForceUpdateNextFrame = false;  // whatever the interval or CheckNeedUpdata say
  float UpdateInterval() const { return _updateInterval; }
  void UpdateInterval(float seconds) { _updateInterval = seconds; }

  void RunUpdate();
  void RunLateUpdate();

  virtual void Update() = 0;
  virtual void LateUpdate() {}
  // The condition of the custom mode.
  virtual bool CheckNeedUpdata(float lastUpdateTime) { return false; }

 private:
  float _updateInterval = 0.032f;
  double _lastUpdateTime = 0;
  bool _callLateUpdate = false;
};

// One of the map's systems. Each lives as long as the process, and is initialised and disposed with every map.
class SystemBase : public IUpdateable {
 public:
  const std::string& Name();  // that of its class, unless it was given one
  void Name(std::string name) { _name = std::move(name); }
  bool Enable() const { return _enable; }
  void Enable(bool enable);
  bool IsInitialized() const { return _initialized; }
  class Scene* Scene() const { return _scene; }

  void Update() override {}
  virtual void Initialize(class Scene* scene, const SceneInitParam& para) {
    _scene = scene;
    _initialized = true;
  }
  virtual void Clear() {}
  virtual void Dispose() { _initialized = false; }
  virtual void OnEnable() {}
  virtual void OnDisable() {}

 protected:
  std::string _name;
  bool _enable = true, _initialized = false;
  class Scene* _scene = nullptr;
};

}  // namespace Velkin::BigSceneFx
