/*
 * Warms up shaders behind a loading screen, loads the map, and then reports the frame rate, the
 * scale of the scene and the shadow distance. Update goes to WarmUp for as long as the loading
 * screen exists, so destroying that screen is what hands over to the reports. Close unloads the
 * map besides what was made from templates.
 */
#include "host/base/Format.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Text.h"
#include "host/draw/DrawStats.h"
#include "host/objects/Loop.h"
#include "render/quality/GraphicsSettingMod.h"
#include "render/quality/ShaderMod.h"
#include "sample/hotfix/looks/VillageShow.h"
#include "sample/hotfix/map/MapMod.h"

using host::DrawStats;

namespace SlgGame::Hotfix {
namespace {

// The map behind a loading screen that compiles its shaders; then what follows its camera.
class DistanceShow : public LooksShow {
 public:
  void Open() override { loading_ = MakeScreen("WarmUpScreen.prefab"); }

  void Update() override {
    if (loading_) return WarmUp();
    GraphicsSettingMod& graphics = GraphicsSettingMod::Inst();
    // Whole numbers, so that tiny changes don't repeat the message: a scale of 0.8 becomes 80.5
    // and is cut to 80.
    std::tuple shown(host::Loop::TargetFrameRate(), int(graphics.RenderScale() * 100 + 0.5f), int(graphics.ShadowDistance()));
    if (auto [rate, scale, shadows] = shown; std::exchange(shown_, shown) != shown)
      Say(Format("Drag and zoom: {0} frames a second, the scene at {1}%, shadows up to {2} metres", rate, scale, shadows));
  }

  void Close() override {
    LooksShow::Close();
    MapMod::Inst().Unload();
  }

 private:
  void WarmUp() {
    constexpr int kMapList = 0;
    constexpr host::Vec2 kShore{694, 439};
    int all = ShaderMod::Inst().GetTotalWarmUpCount(kMapList);
    // Returns after one call, so each frame can show progress: 30 of 120 puts the right end of the
    // bar at 0.25. A total of 0 skips this, and with it the division.
    if (warmed_ < all) {
      warmed_ = ShaderMod::Inst().WarmUp(kMapList, 0);
      loading_->transform()->Find("Bar/Done")->rectTransform()->AnchorMax({float(warmed_) / float(all), 1});
      return loading_->GetComponentInChildren<host::Text>()->text(
          Format("Shaders compiled: {0}", DrawStats::ShadersCompiled() - before_));
    }
    MapMod& map = MapMod::Inst();
    if (!map.IsLoaded()) {
      // If the map can't load, the loading screen goes at once and no camp is made.
      if (!map.Load(kShore)) return host::DestroyNow(loading_);
      Make("MapLooks.prefab")->transform()->Find("Camp")->Position({kShore.x, MapMod::Ground, kShore.y});
    }
    // Loaded isn't enough: the screen covers the map until it stands.
    if (map.Stands()) host::DestroyNow(loading_);
  }

  Ref<host::GameObject> loading_;
  // Taken when the show is constructed, so the text counts only the shaders compiled since.
  int warmed_ = 0, before_ = DrawStats::ShadersCompiled();
  std::tuple<int, int, int> shown_;
};

SHOWCASE("Distance", DistanceShow);

}  // namespace
}  // namespace SlgGame::Hotfix
