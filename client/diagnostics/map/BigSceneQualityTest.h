#pragma once
// Sweeps the loaded world map tile by tile and measures what it costs at map levels 2 and 3. Leaves two tables, two heat maps
// and pictures of the worst tiles in BigSceneCheckLog/<date and time> of the local storage. Destroying it ends a sweep unreported.
#include "diagnostics/SceneTools.h"
#include "diagnostics/map/OverdrawUtils.h"

namespace Velkin::BigSceneFx::Test {

class BigSceneQualityTest : public SceneTool {
  DESCRIBE_AS("Velkin.BigSceneFx.Test.BigSceneQualityTest", BigSceneQualityTest, SceneTool)

 public:
  struct RenderingStats {
    int32_t trangles = 0, verts = 0, batches = 0, savedByBatching = 0, setPassCalls = 0, shadowCasters = 0;
  };
  struct TileResult {
    glm::ivec2 tilePos{0};
    RenderingStats lod2Stats, lod3Stats;
    OverdrawUtils::Stats overdrawStats;  // at level 2
    int32_t Lod2FPS = 0, Lod3FPS = 0;
  };

  static constexpr int32_t TILE_COUNT = 18, TRANGLES_WARNING_COUNT = 150'000, TRANGLES_ERROR_COUNT = 200'000;

  void StartCheck();  // during a sweep, begins anew
  bool IsChecking() const { return checking_; }
  const std::string& SaveFolder() const { return folder_; }

  static float GetLodDist(int32_t lod);
  static host::Vec3 DefaultCameraRotation();
  static bool IsOvdrdrawBad(const OverdrawUtils::Stats& stats);
  const std::vector<host::Color>& GetColorBlockByTrangles(int32_t trangles);  // until the next call

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
  void OnGUI() override;

 private:
  void StartCheckTile(glm::ivec2 tilePos);
  void Look(int32_t lod);
  void CheckTile();
  void EndCheck();
  void Report(int32_t lod);

  bool checking_ = false;
  int32_t frames_ = 0, lod_ = 2;
  std::vector<TileResult> results_;  // the last is being measured
  std::string folder_;
  std::vector<host::Color> block_;
};

}  // namespace Velkin::BigSceneFx::Test
