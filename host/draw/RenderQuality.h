#pragma once
#include <cstdint>

namespace host {

// Enable: as each texture says. ForceEnable: at least 8 times, unless a texture says 0.
enum class AnisotropicFiltering { Disable, Enable, ForceEnable };

// What a quality tier trades for speed, beside the settings of the pipeline. Takes effect with the next drawing.
struct RenderQuality {
  static RenderQuality& Current();

  float resolutionScale = 1;         // of all that cameras draw on the screen, on top of the render scale; the window stays
  float lodBias = 1;                 // above 1, finer levels of detail stay longer
  int maximumShaderLod = INT32_MAX;  // shaders of a higher "lod" give way to their fallback
  int masterTextureLimit = 0;        // so many of the largest mips are left out
  AnisotropicFiltering anisotropicFiltering = AnisotropicFiltering::Enable;
  int skinWeights = 4;          // bones a vertex follows
  bool instancing = true;       // off: each instance is a draw of its own
  int vSyncCount = 0;           // refreshes of the screen that a frame lasts; 0: as long as Loop::TargetFrameRate says
  int renderFrameInterval = 1;  // only every so manyth frame is drawn; the game runs in all

  bool DrawsThisFrame() const;
  // Frames and pictures a second, as the settings aim for them.
  int FrameRate() const;
  int EffectiveRenderFrameRate() const;
};

}  // namespace host
