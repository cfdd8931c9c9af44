/*
 * Places 5,000 widgets on a UI plane from their points in the world, once with UI3DRefreshJob and
 * once with a plain loop. The loop reads its matrices and sizes from the job, so both work on the
 * same input and write to the same arrays.
 */
#include <glm/gtc/matrix_transform.hpp>

#include "benchmarks/Bench.h"
#include "ui/widgets/helpers/UI3DRefreshJob.h"

using namespace host;

RATIO("placing 5,000 head widgets / a plain GLM loop", 1.1) {
  std::vector<SceneUICalculationData> widgets(5000);
  // Rows of 70 along x: widget 75 stands at (5, 0, 1).
  for (size_t i = 0; i < widgets.size(); ++i)
    widgets[i] = {.UIWorldPositions = {i % 70, 0, i / 70},
                  .UIFollowOffset = {0, 2, 0},
                  .InitDistances = 40,
                  .MinScales = 0.5f,
                  .MaxScales = 2};
  std::vector<Vec3> places(widgets.size()), scales(widgets.size());
  UI3DRefreshJob job{.WorldToViewMatrix = glm::perspective(1.0f, 1.7f, 1.0f, 500.0f) *
                                          glm::lookAt(Vec3(35, 50, -20), Vec3(35, 0, 35), Vec3(0, 1, 0)),
                     .PixelWidth = 1280,
                     .PixelHeight = 720,
                     .UICamProjInverseMatrix = glm::inverse(glm::ortho(-9.0f, 9.0f, -5.0f, 5.0f, 0.0f, 200.0f)),
                     .UIPixelWidth = 1280,
                     .UIPixelHeight = 720,
                     .CamPosY = 50,
                     .CalculationDatas = widgets,
                     .TargetPoses = places,
                     .TargetScales = scales};
  bench::Keep(job);
  bench.Ours([&] { job.Run(); });
  bench.Theirs([&] {
    for (size_t i = 0; i < widgets.size(); ++i) {
      const SceneUICalculationData& one = widgets[i];
      // Nearer means larger, within bounds: with BaseYs at 0 this is 40 / 50 = 0.8, between 0.5
      // and 2.
      float scale = glm::clamp(one.InitDistances / std::abs(job.CamPosY - one.BaseYs), one.MinScales, one.MaxScales);
      Vec4 clip = job.WorldToViewMatrix * Vec4(one.UIWorldPositions + one.UIFollowOffset, 1);
      // From clip space to pixels: 0.5 across becomes 960 of 1280. The absolute w keeps points
      // behind the camera from being mirrored.
      Vec2 screen = (Vec2(clip) / std::abs(clip.w) + 1.0f) * 0.5f * Vec2(job.PixelWidth, job.PixelHeight);
      // And back to -1 to 1 for the UI camera, where 960 of 1280 is 0.5 again.
      Vec4 view = job.UICamProjInverseMatrix * Vec4(2.0f * screen / Vec2(job.UIPixelWidth, job.UIPixelHeight) - 1.0f, 0, 1);
      places[i] = Vec3(Vec2(job.UICamToWorldMatrix * (view / view.w)), 100);
      scales[i] = {scale, scale, 1};
    }
    bench::Keep(places);
  });
}
