#pragma once
// Loads the world map by itself, without a server or map objects, and shows a panel over it. "UnloadTest" ends it.
#include <deque>
#include <mutex>

#include "diagnostics/SceneTools.h"
#include "host/base/Log.h"

namespace Velkin::BigSceneFx {
class BigSceneFx;
class Layer;
}  // namespace Velkin::BigSceneFx

namespace Velkin::BigSceneFx::Test {

class BigSceneTest : public SceneTool {
  DESCRIBE_AS("Velkin.BigSceneFx.Test.BigSceneTest", BigSceneTest, SceneTool)

 public:
  static Ref<BigSceneTest> Inst;
  static BigSceneFx* fx;
  static void Run();

  // A change of these two takes effect in the next frame.
  float CamearPitch = 50;
  int32_t TargetFrameRate = 200;
  bool ShowContentLog = false, ShowErrorLog = false, ShowCenterTerrainLog = false;
  // Follow the view position and the ground in the screen's middle, and end with the test.
  Ref<host::GameObject> viewportObject, screenCenterObject;

  void InitCamera();
  void LoadBigScene();
  bool IsLoaded() const { return _bigsceneLoaded; }
  void Unload();  // ends it, at any time
  void OnBigSceneLoaded();
  void OnBigSceneUnloaded();

  void LogCallback(const std::string& condition, const std::string& stackTrace, host::LogType type);  // any thread
  std::string GetErrorLog();
  std::string GetContentLogString();
  void GetContentInfo(const Layer& layer, std::string& sb);
  std::string GetCenterTerrainInfo();

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate | host::kLateUpdate; }
  void Awake() override;
  void Start() override;
  void Update() override;
  void LateUpdate() override;
  void OnGUI() override;
  void OnDestroy() override;

 private:
  void OnLoaded(const std::string& error);
  void WireTouches(bool on);
  void OnDrawGizmos();

  Ref<host::GameObject> uiRoot;
  bool _OverdrawRender = false, _bigsceneLoaded = false;
  std::pair<float, int32_t> applied_{CamearPitch, TargetFrameRate};
  std::mutex lock_;
  std::deque<std::string> _logList;
};

}  // namespace Velkin::BigSceneFx::Test
