/*
 * Sweeps the camera over a square of map tiles and records render statistics for each at LOD 2 and
 * LOD 3. StartCheck makes a result folder and begins the first tile; from then on Update drives
 * the sweep, waiting some frames, measuring with CheckTile and moving to the next level or tile.
 * The current tile is the last entry of results_, which Look and CheckTile both rely on. EndCheck
 * then writes a table and a heat map per level.
 */
#include "diagnostics/map/BigSceneQualityTest.h"

#include "app/GameMain.h"
#include "diagnostics/DatedLogFile.h"
#include "engine/core/D.h"
#include "host/base/Date.h"
#include "host/base/Files.h"
#include "host/base/Strings.h"
#include "host/device/Screen.h"
#include "host/gui/Gui.h"
#include "render/camera/CameraMgr.h"
#include "util/CommonUtil.h"
#include "util/screen/RenderStatsAgent.h"
#include "util/screen/ScreenCaptureUtil.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/MapLodProfiles.h"
#include "worldmap/view/camera/SlgCamera.h"

namespace Velkin::BigSceneFx::Test {

REGISTER(BigSceneQualityTest);

namespace {

constexpr int kTileSize = 100, kHeatMapSize = 1400, kSettlingFrames = 120, kMostBatches = 500;

// Integer arithmetic: tile {3, 1} has its centre at x 350, z 150.
Vec3 CenterOf(glm::ivec2 tile) { return {tile.x * kTileSize + kTileSize / 2, 105, tile.y * kTileSize + kTileSize / 2}; }

CameraControlComponent* Control() {
  auto* map = BigSceneFxExtensions::GetBigSceneFx(Vlk::Root());
  return map && map->Camera ? map->Camera->GetComponent<CameraControlComponent>() : nullptr;
}

}  // namespace

void BigSceneQualityTest::StartCheck() {
  if (!Control()) return VlkGame::D::Error("[BigSceneQualityTest.StartCheck] the world map has no camera");
  host::Date now = host::Date::Now();
  folder_ = Format("{0}/BigSceneCheckLog/{1:D4}_{2:D2}_{3:D2}_{4:D2}{5:D2}{6:D2}", SlgGame::CommonUtil::GetLocalStoragePath(),
                   now.year, now.month, now.day, now.hour, now.minute, now.second);
  std::filesystem::create_directories(folder_);
  checking_ = true;
  results_.clear();
  StartCheckTile({0, 0});
}

void BigSceneQualityTest::StartCheckTile(glm::ivec2 tilePos) {
  // Comes before Look, which reads the tile from the last result.
  results_.push_back({.tilePos = tilePos});
  Look(2);
  frames_ = 0;
}

void BigSceneQualityTest::Look(int32_t lod) {
  // Set even without a camera, since Update chooses its next step by it.
  lod_ = lod;
  if (auto* control = Control())
    control->ResetPos(CenterOf(results_.back().tilePos), GetLodDist(lod), host::FromEuler(DefaultCameraRotation()));
}

void BigSceneQualityTest::Update() {
  // frames_ isn't reset between the two levels, so the limit grows: LOD 2 is measured in frame 121
  // and LOD 3 in frame 241, 120 frames after the camera moved.
  if (!checking_ || ++frames_ <= kSettlingFrames * (lod_ - 1)) return;
  CheckTile();
  if (lod_ == 2) return Look(3);
  // The number of results is also the index of the next tile: 1 gives {1, 0}, and TILE_COUNT gives
  // {0, 1}.
  int next = int(results_.size());
  if (next == TILE_COUNT * TILE_COUNT) return EndCheck();
  StartCheckTile({next % TILE_COUNT, next / TILE_COUNT});
}

void BigSceneQualityTest::CheckTile() {
  TileResult& result = results_.back();
  RenderingStats& stats = lod_ == 2 ? result.lod2Stats : result.lod3Stats;
  int64_t triangles, vertices;
  int skins, animations;
  Utils::RenderStatsAgent::GetMeshStats(triangles, vertices, skins, animations);
  Utils::RenderStatsAgent::GetDrawStats(stats.batches, stats.savedByBatching, stats.setPassCalls, stats.shadowCasters);
  stats.trangles = int32_t(triangles);
  stats.verts = int32_t(vertices);
  (lod_ == 2 ? result.Lod2FPS : result.Lod3FPS) = SlgGame::GameMain::Inst() ? SlgGame::GameMain::Inst()->FPS() : 0;

  std::string tile = Format("{0}/tile_{1}_{2}_lod{3}", folder_, result.tilePos.x, result.tilePos.y, lod_);
  if (stats.trangles > TRANGLES_WARNING_COUNT || stats.batches > kMostBatches)
    Utils::ScreenCaptureUtil::CaptureScreenshot(Format("{0}_trangles{1}_batches{2}.png", tile, stats.trangles, stats.batches));
  // Overdraw is measured at LOD 2 alone, and Report adds its columns for that level alone.
  if (lod_ == 2 && OverdrawUtils::Test(SlgGame::CameraMgr::Inst().DefaultSceneCamera(), result.overdrawStats) &&
      IsOvdrdrawBad(result.overdrawStats))
    OverdrawUtils::SaveOverdrawTexture(tile + "_overdraw.png");
}

void BigSceneQualityTest::EndCheck() {
  // Cleared first, because Report can throw, and with it still set the next Update would measure
  // and report again.
  checking_ = false;
  Report(2);
  Report(3);
}

void BigSceneQualityTest::Report(int32_t lod) {
  std::string table(host::kByteOrderMark);
  table += "ID,TilePos,CenterPos,Verts,Trangles,Batches,SavedByBatching,setPassCalls,shadowCasters,FPS";
  table += lod == 2 ? ",MaxOverdraw,OverdrawRate\n" : "\n";
  host::Picture heat(kHeatMapSize, kHeatMapSize);
  for (int index = 0; const TileResult& result : results_) {
    const RenderingStats& stats = lod == 2 ? result.lod2Stats : result.lod3Stats;
    Vec3 center = CenterOf(result.tilePos);
    table += Format("{0},X={1}_Z={2},X={3:F0}_Y={4:F0}_Z={5:F0},{6},{7},{8},{9},{10},{11},{12}", index++, result.tilePos.x,
                    result.tilePos.y, center.x, center.y, center.z, stats.verts, stats.trangles, stats.batches,
                    stats.savedByBatching, stats.setPassCalls, stats.shadowCasters, lod == 2 ? result.Lod2FPS : result.Lod3FPS);
    table += lod == 2 ? Format(",{0},{1:F1}%\n", result.overdrawStats.PixelMaxDrawTimes, result.overdrawStats.OverdrawRate) : "\n";

    // The sweep reaches beyond the map.
    glm::ivec2 corner = result.tilePos * kTileSize;
    // One pixel stands for one map unit, so the picture holds 14 by 14 tiles. A tile at x 14 would
    // start at 1400, outside the picture; its table row has already been added.
    if (std::max(corner.x, corner.y) >= kHeatMapSize) continue;
    // The block has one colour throughout, so its first entry is enough.
    host::Color32 color = host::ToColor32(GetColorBlockByTrangles(stats.trangles)[0]);
    for (int y = 0; y < kTileSize; ++y) std::fill_n(&heat.At(corner.x, corner.y + y), kTileSize, color);
  }
  host::WriteFile(Format("{0}/bigscenequalitycheck_lod{1}.csv", folder_, lod), table);
  std::string path = Format("{0}/trangles_lod{1}.png", folder_, lod);
  if (!heat.SavePng(path)) throw std::runtime_error("Can't write to " + path);
}

void BigSceneQualityTest::OnGUI() {
  if (!checking_) return;
  host::Rect place{float(host::Screen::Width()) * 0.5f - 200, float(host::Screen::Height()) * 0.7f, 400, 80};
  host::Gui::Label(place, Format("正在检测地块{0}/324", results_.size()), {}, 36, host::Gui::Align::Middle);
}

float BigSceneQualityTest::GetLodDist(int32_t lod) {
  const MapLodProfiles* levels = MapLodProfiles::Default;
  if (!levels || lod < 1 || lod > 4) return 100;
  // LOD 1 uses the distance of LOD 2, and each result is one less than the profile's value.
  return (lod <= 2 ? levels->Lod2_RelativeDist : lod == 3 ? levels->Lod3_RelativeDist : levels->Lod4_RelativeDist) - 1;
}

Vec3 BigSceneQualityTest::DefaultCameraRotation() {
  return MapLodProfiles::Default ? MapLodProfiles::Default->CameraDefaultAngle : Vec3(50, 0, 0);
}

bool BigSceneQualityTest::IsOvdrdrawBad(const OverdrawUtils::Stats& stats) {
  int32_t most = stats.PixelMaxDrawTimes;
  // The more layers, the smaller the area that is tolerated: with a ratio of 8 and a rate of 20,
  // three layers pass and four don't.
  return most > 4 || (most == 3 && stats.MaxDrawAreaRatio > 10) || (most == 4 && stats.MaxDrawAreaRatio > 5) ||
         stats.OverdrawRate > 20;
}

const std::vector<host::Color>& BigSceneQualityTest::GetColorBlockByTrangles(int32_t trangles) {
  auto band = [&](Vec3 from, Vec3 to, float low, float width) {
    return glm::mix(from, to, std::clamp((float(trangles) - low) / width, 0.0f, 1.0f));
  };
  // Each range fades from one colour to another and is clamped at its ends: half the warning count
  // gives about {0.797, 0.990, 0.797}, and black is reached 100,000 above the error count.
  Vec3 color = trangles <= TRANGLES_WARNING_COUNT ? band(Vec3(1), {0.59375f, 0.98046875f, 0.59375f}, 0, TRANGLES_WARNING_COUNT)
               : trangles <= TRANGLES_ERROR_COUNT ? band({0.9375f, 0.5f, 0.5f}, {0.5f, 0, 0}, TRANGLES_WARNING_COUNT, 50'000)
                                                  : band({0.5f, 0, 0}, Vec3(0), TRANGLES_ERROR_COUNT, 100'000);
  // Returned by reference, so the next call overwrites what a caller still holds.
  block_.assign(kTileSize * kTileSize, {color.r, color.g, color.b, 1});
  return block_;
}

}  // namespace Velkin::BigSceneFx::Test
