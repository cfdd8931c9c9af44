/*
 * Computes a position and a scale for each head widget record. Execute first settles scale and
 * offset, by view distance or by camera height, then projects the shifted world point to the
 * screen and from there into the plane of the screens' camera. Run calls it for all records, in a
 * loop or in batches on several threads. Records and matrices are only read, and each index writes
 * its own two outputs, so the order doesn't matter.
 */
#include "ui/widgets/helpers/UI3DRefreshJob.h"

#include "host/entities/Jobs.h"

using host::Vec3;
using host::Vec4;

namespace {

constexpr int kBatch = 16, kLeastToFork = 16384;
constexpr float kFarBehind = -60, kUIDepth = 100;

}  // namespace

float UI3DRefreshJob::CaclOffsetAndScale(const SceneUICalculationData& data, Vec3& offset) const {
  // A view distance of 20 between 0 and 40 gives 0.5. Equal limits divide by zero, and the next
  // line brings the result back into 0 to 1.
  float t = (ViewDist - data.MinDises) / (data.MaxDises - data.MinDises);
  t = t < 1 ? std::max(t, 0.0f) : 1;  // also where it is no number
  offset = Vec3(data.OffsetXs, data.MinOffsetYs + t * (data.MaxOffsetYs - data.MinOffsetYs), data.OffsetZs) -
           data.FollowForward * data.Radiuses;
  return data.MinScaleSizes + t * (data.MaxScaleSizes - data.MinScaleSizes);
}

float UI3DRefreshJob::CaclUIScales(const SceneUICalculationData& data) const {
  float distance = std::abs(CamPosY - data.BaseYs), least = data.MinScales, most = data.MaxScales, scale;
  // Without both distances set, the ratio is used instead.
  if (data.MinDistances > 0 && data.MaxDistances != std::numeric_limits<float>::max()) {
    if (distance <= data.MinDistances) scale = most;
    else if (distance >= data.MaxDistances) scale = least;
    else scale = most - (distance - data.MinDistances) / (data.MaxDistances - data.MinDistances) * (most - least);
  } else {
    // At height 0 this is infinite or, with InitDistances 0, no number. Neither is less than the
    // upper limit, so both end there.
    scale = data.InitDistances / distance;
    scale = scale < most ? std::max(scale, least) : most;
  }
  return data.AutoCloses && (scale <= least || scale >= most) ? 0 : scale;
}

Vec3 UI3DRefreshJob::WorldToScreenPoint(const Vec3& world) const {
  Vec4 clip = WorldToViewMatrix * Vec4(world, 1);
  if (clip.w == 0) return Vec3(clip);
  // The absolute value keeps points behind the camera on their own side. z stays undivided, as the
  // check for points far behind needs it.
  return {(host::Vec2(clip) / std::abs(clip.w) + 1.0f) * 0.5f * host::Vec2(PixelWidth, PixelHeight), clip.z};
}

Vec3 UI3DRefreshJob::ScreenPointToWorldPointInRectangle(const Vec3& screen) const {
  if (screen.z < kFarBehind) return {0, -2000, kUIDepth};
  host::Vec2 flat = 2.0f * host::Vec2(screen) / host::Vec2(UIPixelWidth, UIPixelHeight) - 1.0f;
  // Column 2 is left out because the point's z is taken as 0. Column 3 belongs to its w of 1.
  Vec4 view = UICamProjInverseMatrix[0] * flat.x + UICamProjInverseMatrix[1] * flat.y + UICamProjInverseMatrix[3];
  return {host::Vec2(UICamToWorldMatrix * (view / view.w)), kUIDepth};
}

[[gnu::flatten]] void UI3DRefreshJob::Execute(int index) const {
  const SceneUICalculationData& data = CalculationDatas[size_t(index)];
  Vec3 offset = data.UIFollowOffset;
  // Must come before the projection, since CaclOffsetAndScale replaces the whole offset.
  float scale = data.ChangeRadiusOffsets ? CaclOffsetAndScale(data, offset) : CaclUIScales(data);
  Vec3 place = ScreenPointToWorldPointInRectangle(WorldToScreenPoint(data.UIWorldPositions + offset));
  TargetScales[size_t(index)] = {scale, scale, 1};
  TargetPoses[size_t(index)] = place;
}

void UI3DRefreshJob::Run() const {
  int count = int(CalculationDatas.size());
  // Checked before anything is written, as Execute doesn't test its index.
  if (std::min(TargetPoses.size(), TargetScales.size()) < size_t(count)) throw std::length_error("UI3DRefreshJob: too few outputs");
  if (count < kLeastToFork) {
    for (int i = 0; i < count; ++i) Execute(i);
    return;
  }
  // Rounded up, so that a remainder gets a batch: 20,001 records make 1251, the last with a single
  // one.
  host::entities::Jobs::ParallelFor((count + kBatch - 1) / kBatch, [&](int batch) {
    for (int i = batch * kBatch; i < std::min(count, (batch + 1) * kBatch); ++i) Execute(i);
  });
}
