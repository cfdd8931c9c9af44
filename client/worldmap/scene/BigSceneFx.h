#pragma once
#include <map>
#include <memory>
#include <string>

#include "engine/core/EngineModule.h"
#include "engine/core/VlkRoot.h"
#include "host/base/Action.h"

namespace host {
class Camera;
class Material;
}  // namespace host
namespace SlgGame {
class GameObjectRes;
}

namespace Velkin::BigSceneFx {

class Scene;
class SlgCamera;

// The engine's module for the world map: it owns the strategy camera and the scene, and drives both. Main thread only.
class BigSceneFx : public EngineModule {
  DESCRIBE_AS("Velkin.BigSceneFx.BigSceneFx", BigSceneFx, EngineModule)

 public:
  BigSceneFx();
  ~BigSceneFx() override;

  // Both are there once the engine has started, with or without a map.
  Scene* Active = nullptr;
  SlgCamera* Camera = nullptr;

  // The names of assets: "bigscenedata" (throws std::out_of_range without), and where there are such, "movecitydetourdata",
  // "heightdata" and "bigmap_out_tile_res_name" for what lies beyond the edge. Calls back before it returns: with an empty text,
  // or with what went wrong. The map stands still until Active->EnableUpdate is set.
  void LoadBigScene(const std::map<std::string, std::string>& config, const Func<void, const std::string&>& complete);
  void UnloadBigScene();
  void Clear();    // the map stays loaded
  void Dispose();  // for a restart of the game
  void SetMainCameraRendering(bool enable, int32_t cullingMask);

  SlgGame::GameObjectRes* GetBigSceneOuterResObj() const { return _outerResObj.get(); }
  host::Material* GetBigSceneWaterMaterial() const;  // none until what lies beyond the edge has loaded
  void OnGameQualityChanged();
  void OnBigSceneCameraChanged(host::Camera* camera);
  void OnGameOuterTileResLoaded();

  void Update() override;
  void LateUpdate() override;
  void OnDestroy() override;

 protected:
  void OnInitialize() override;

 private:
  void Wire(bool on);

  std::unique_ptr<SlgCamera> camera_;
  std::unique_ptr<Scene> scene_;
  std::unique_ptr<SlgGame::GameObjectRes> _outerResObj;
  Ref<host::Material> gameWaterMaterial;
};

struct BigSceneFxExtensions {
  static BigSceneFx* GetBigSceneFx(VlkRoot* root) { return root ? root->GetComponent<BigSceneFx>() : nullptr; }
};

// That of the engine's module; none before that has started.
Scene* ActiveScene();

}  // namespace Velkin::BigSceneFx
