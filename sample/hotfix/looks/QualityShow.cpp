/*
 * Lets the player try quality levels, frame rates, lighting, fog and an overdraw view on the
 * village. Each button changes one thing and then sets the caption, which falls back to the
 * current quality when something is switched off. The quality and the frame rate are set in
 * QualityMod, so this show doesn't undo them when it closes.
 */
#include "host/base/Format.h"
#include "host/draw/Camera.h"
#include "render/camera/InnerCityFogController.h"
#include "render/quality/QualityMod.h"
#include "sample/hotfix/looks/VillageShow.h"

using host::Vec2;

namespace SlgGame::Hotfix {
namespace {

constexpr int kBlocks = 32;  // across the fog, two metres each
// In blocks, not metres. The half lies between columns 15 and 16, so the circles around it are
// even on both sides.
constexpr Vec2 kHall{15.5f, 16};

// Lists the blocks whose coordinates lie no farther than radius from the hall, the edge included.
// For 2.5, row 16 gives columns 13 to 18.
std::vector<Vec2> BlocksWithin(float radius) {
  std::vector<Vec2> blocks;
  // One counter walks the grid row by row: 37 is column 5 of row 1.
  for (int i = 0; i < kBlocks * kBlocks; ++i)
    if (Vec2 block(i % kBlocks, i / kBlocks); glm::distance(block, kHall) <= radius) blocks.push_back(block);
  return blocks;
}

// The player's settings, and what a scene can be lit and fogged with.
class QualityShow : public VillageShow {
 public:
  void Open() override {
    using enum QualityLevel;
    VillageShow::Open();
    for (QualityLevel level : {Low, Medium, High, VeryHigh}) Button(NameOf(level), {this, [=, this] { Choose(level); }});
    Button("Frame rate", {this, &QualityShow::NextFrameRate});
    Button("Unlock", {this, &QualityShow::Unlock});
    Switch("House", "Warm", "Each house brings its own lightmap");
    Switch("Dusk fog", "Dusk", "Fog fills the low ground");
    Button("Role light", {this, &QualityShow::LightRoles});
    Switch("Regions", "Regions", "A tool with its own controls");
    Button("Overdraw", {this, &QualityShow::Overdraw});
    // Sets the level that is already there, for the sake of its caption.
    Choose(QualityMod::Inst().Level());
  }

 private:
  // The callback keeps part and caption as bare pointers, so they must outlive the button, as
  // literals do.
  void Switch(const char* label, const char* part, const char* caption) {
    Button(label, {this, [=, this] { Tell(Toggle(part), caption); }});
  }

  void LightRoles() {
    const bool on = Toggle("RoleLight");
    // The object sets a global shader keyword that hiding it doesn't take back.
    if (!on) EndRoleLight();
    Tell(on, "Figures have a light of their own");
  }

  void Choose(QualityLevel level) {
    QualityMod::Inst().Level(level);
    Tell(false, "");
  }

  // Of what is switched on; otherwise of the quality.
  void Tell(bool on, const std::string& caption) { Say(on ? caption : "Quality: " + NameOf(QualityMod::Inst().Level())); }

  void NextFrameRate() {
    QualityMod& quality = QualityMod::Inst();
    // The levels count from 1 and the table from 0, so the number of the current level is the
    // index of the next one. At High the remainder is 0, which leads back to level 1.
    int index = int(quality.FPS()) % int(FPSLevel::High);
    quality.FPS(FPSLevel(index + 1));
    Say(Format("{0} frames a second while you play", quality.qualityConfig->FPSLevel[size_t(index)]));
  }

  // Locks the land, opens more of it, then all.
  void Unlock() {
    InnerCityFogController& fog = *InnerCityFogController::GetInst();
    // The counter is raised after it is read: the presses go 0, 1, 2 and then lock the land again.
    switch (unlocked_++ % 3) {
      case 0:
        fog.InitAndClear(kBlocks, kBlocks, BlocksWithin(2.5f), 8);
        Part("Fog")->SetActive(true);
        return Say("Only the hall is unlocked");
      // The same centre as in the first step, with a radius of 7 instead of 2.5, so the new area
      // contains the old one.
      case 1: fog.DetectArea(kHall, BlocksWithin(7), true); return Say("The fog dissolves outwards");
      default: fog.ClearAllFog(kHall, true); return Say("All the land is open");
    }
  }

  void Overdraw() {
    constexpr int kOverdrawRenderer = 2;
    host::Camera& camera = *host::Camera::Main();
    // The index of the camera is itself the switch: a negative one means that the view is off.
    camera.RendererIndex(camera.RendererIndex() < 0 ? kOverdrawRenderer : -1);
    Tell(camera.RendererIndex() == kOverdrawRenderer, "The brighter a pixel, the more often it is drawn");
  }

  int unlocked_ = 0;
};

SHOWCASE("Quality", QualityShow);

}  // namespace
}  // namespace SlgGame::Hotfix
