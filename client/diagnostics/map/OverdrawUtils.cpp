/*
 * Renders the camera once into a small target with a renderer that adds a fixed red for each draw,
 * then turns each pixel's red back into a number of draws. Test does the rendering and leaves the
 * picture in tex2D, while Count needs only a picture and no camera.
 */
#include "diagnostics/map/OverdrawUtils.h"

#include "host/device/Screen.h"
#include "host/draw/Camera.h"
#include "host/draw/ColorSpace.h"
#include "host/draw/pipeline/PipelineAsset.h"

namespace Velkin::BigSceneFx::Test {

bool OverdrawUtils::Test(host::Camera* camera, Stats& stats) {
  if (!camera || std::ssize(host::PipelineAsset::Current().rendererDataList) <= kCountingRenderer) return false;
  // Keeps at least one pixel: 4 * 0.125 would otherwise be cut to 0.
  auto scaled = [](int pixels) { return std::max(int(float(pixels) * RenderScale), 1); };

  host::RenderTexture* target = host::RenderTexture::Temporary(scaled(host::Screen::Width()), scaled(host::Screen::Height()), true);
  camera->RendererIndex(kCountingRenderer);
  camera->TargetTexture(target);
  camera->Render();
  camera->TargetTexture(nullptr);
  camera->RendererIndex(kNormalRenderer);
  tex2D = target->Read();
  host::RenderTexture::Release(target);
  // Targets hold the plain sum; the picture is kept as screens show it.
  for (host::Color32& pixel : tex2D->pixels) {
    // Rounding up keeps a draw from being lost when Count converts the byte back.
    pixel.r = uint8_t(std::ceil(host::LinearToGamma(float(pixel.r) / 255) * 255));
    pixel.a = 255;
  }
  stats = Count(*tex2D);
  return true;
}

OverdrawUtils::Stats OverdrawUtils::Count(const host::Picture& picture) {
  Stats stats;
  float drawn = 0, draws = 0, again = 0, most = 0;
  for (host::Color32 pixel : picture.pixels) {
    // Red 70 is about 0.061 in linear terms; with the margin of 0.001, 0.062 / 0.03 is cut to 2.
    int times = int((GammaToLinear(float(pixel.r) / 255) + 0.001f) / OverdrawBaseColor);
    if (times == 0) continue;
    ++drawn;
    draws += float(times);
    again += times > 1;
    if (times > stats.PixelMaxDrawTimes) {
      stats.PixelMaxDrawTimes = times;
      // A new maximum starts its pixel count afresh.
      most = 0;
    }
    most += times == stats.PixelMaxDrawTimes;
  }
  // The divisions below need at least one drawn pixel, so an empty picture keeps its zeros.
  if (drawn == 0) return stats;
  stats.RealDrawRate = drawn / float(picture.pixels.size()) * 100;
  stats.MaxDrawAreaRatio = most / drawn * 100;
  stats.OverdrawRate = again / drawn * 100;
  stats.OverdrawScore = draws / drawn * 100;
  return stats;
}

float OverdrawUtils::GammaToLinear(float value) {
  return value <= 0.04045f ? value / 12.92f : value < 1 ? std::pow((value + 0.055f) / 1.055f, 2.4f) : std::pow(value, 2.2f);
}

}  // namespace Velkin::BigSceneFx::Test
