/*
 * Keeps numbered outlines and draws them as gizmos while the component is enabled. Text goes
 * through AddPointData into a flat array of three floats a point, and Draw walks the shared static
 * list and reads each point back with the first and third number swapped.
 */
#include "diagnostics/map/ConvexVolumesDraw.h"

#include "engine/core/D.h"
#include "host/base/Text.h"
#include "host/gui/Gizmos.h"

using namespace host;

REGISTER(ConvexVolumesDraw);

ConvexVolumesItem::ConvexVolumesItem(int32_t pointCount, int32_t pointType)
    : pointCount(pointCount), pointType(pointType), pointArray(size_t(std::max(pointCount, 0)) * 3) {
  // Such a volume is reported but still constructed; Draw passes over it.
  if (pointCount <= 2) VlkGame::D::Error("数据错误！");
}

void ConvexVolumesItem::AddPointData(std::string_view str, int32_t index) {
  if (str.empty()) return;
  std::vector<std::optional<float>> numbers;
  for (std::string_view word : Split(str, " "))
    if (!word.empty()) numbers.push_back(ParseNumber<float>(word));
  if (numbers.size() != 3 || std::ranges::count(numbers, std::optional<float>()) > 0)
    return VlkGame::D::Error("AddPointData error");
  // As size_t, -1 becomes huge, so one comparison turns away both ends.
  if (size_t(index) >= pointArray.size() / 3) return;
  for (size_t i = 0; i < 3; ++i) pointArray[size_t(index) * 3 + i] = *numbers[i];
}

void ConvexVolumesDraw::Draw() {
  for (const ConvexVolumesItem& volume : ConvexVolumesItemList) {
    size_t count = volume.pointArray.size() / 3;
    if (count < 3) continue;
    auto point = [&](size_t i) {
      return Vec3(volume.pointArray[i * 3 + 2], volume.pointArray[i * 3 + 1], volume.pointArray[i * 3]);
    };
    Vec3 center(0);
    for (size_t i = 0; i < count; ++i) {
      center += point(i) / float(count);
      // The modulo closes the outline: of four points, the last joins point 0.
      Gizmos::Line(point(i), point((i + 1) % count));
    }
    auto digit = [](const Vec3& place, int32_t number) { Gizmos::Icon(place, Format("Shuzi_{0}.png", number)); };
    // Type 42 shows a 4 at the centre and a 2 half a unit along x.
    if (volume.pointType >= 10) {
      digit(center, volume.pointType / 10);
      digit(center + Vec3(0.5f, 0, 0), volume.pointType % 10);
    } else if (volume.pointType > 0) {
      digit(center, volume.pointType);
    }
  }
}

void ConvexVolumesDraw::OnEnable() { Gizmos::Drawing() += {this, &ConvexVolumesDraw::Draw}; }
void ConvexVolumesDraw::OnDisable() { Gizmos::Drawing() -= {this, &ConvexVolumesDraw::Draw}; }
