#pragma once
// What the audio manager holds, in red over the game. Without a manager they show nothing.
#include "diagnostics/SceneTools.h"

namespace Velkin::Criware {

// A row for each cue sheet, and below them a button that frees those which nothing uses.
class CueSheetUsageDisplay : public SceneTool {
  DESCRIBE_AS("Velkin.Criware.CueSheetUsageDisplay", CueSheetUsageDisplay, SceneTool)

 public:
  static std::vector<std::string> Rows();
  static host::Rect ButtonPlace();

 protected:
  void OnGUI() override;
};

// One row for the pool of sources, above those of the cue sheets.
class PoolUsageDisplay : public SceneTool {
  DESCRIBE_AS("Velkin.Criware.PoolUsageDisplay", PoolUsageDisplay, SceneTool)

 public:
  static std::string Row();

 protected:
  void OnGUI() override;
};

}  // namespace Velkin::Criware
