#pragma once
#include <optional>
#include <string>

#include "host/draw/Picture.h"

namespace host {
class Camera;
}

namespace Velkin::BigSceneFx::Test {

// Counts how often each pixel of a camera's view is drawn, with the pipeline's renderer 3.
class OverdrawUtils {
 public:
  struct Stats {
    int32_t PixelMaxDrawTimes = 0;
    // In percent: of the drawn pixels, those drawn most often; of all, those drawn; of the drawn, those drawn again; draws a drawn pixel.
    float MaxDrawAreaRatio = 0, RealDrawRate = 0, OverdrawRate = 0, OverdrawScore = 0;
    void Clear() { *this = {}; }
  };

  static constexpr int kNormalRenderer = 1, kCountingRenderer = 3;
  static inline float RenderScale = 0.125f;
  static inline float OverdrawBaseColor = 0.03f;     // the linear red that one draw adds
  static inline std::optional<host::Picture> tex2D;  // of the last measurement

  // False, with `stats` untouched, where the pipeline has no such renderer.
  static bool Test(host::Camera* camera, Stats& stats);
  static Stats Count(const host::Picture& picture);
  static bool SaveOverdrawTexture(const std::string& filePath) { return tex2D && tex2D->SavePng(filePath); }
  static float GammaToLinear(float value);
};

}  // namespace Velkin::BigSceneFx::Test
