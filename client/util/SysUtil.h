#pragma once
#include <atomic>
#include <cmath>
#include <cstdint>
#include <iosfwd>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "host/base/Math.h"
#include "util/math/MathUtil.h"

namespace host {
enum class Key : uint8_t;
class GameObject;
}  // namespace host
namespace VlkGame {
class GameUIComponent;
}

namespace Utils {

class SysUtil {
 public:
  // While it is on, assertions report and the debug drawing helpers draw.
  static std::atomic<bool> isDebug;
  static inline const std::vector<std::string> emptyStrArray;
  // A condition that doesn't hold is logged and stops in the debugger, where there is one.
  static void Assert(bool condition, std::string_view message);
  static void DebugBreak();

  // 32 hexadecimal digits.
  static std::string CreateGUID();

  // Both 0 for 0.
  static int MilliSecToFps(int64_t ms) { return int32_t(ms) ? 1000 / int32_t(ms) : 0; }
  static int FpsToMilliSec(int fps) { return fps ? 1000 / fps : 0; }
  // Ticks are 100 ns.
  static int64_t TickToMilliSec(int64_t ticks) { return ticks / 10'000; }
  static int64_t MilliSecToTick(int64_t ms) { return ms * 10'000; }
  static float MilliSecToSec(int64_t ms) { return float(ms) / 1000; }
  static int64_t SecToMilliSec(float seconds);

  static std::string GetAddr(std::string_view ip, int port);
  static std::string GetMD5Str(std::string_view text);
  static std::string GetMD5Str(std::istream& stream);

  // "  Foo-Bar Baz " as "foo_bar_baz": for names that people type in many ways.
  static std::string GetPureStr(std::string_view text);
  static bool StrPureEqual(std::string_view a, std::string_view b) { return GetPureStr(a) == GetPureStr(b); }
  static bool DetectEnterKeyInStr(std::string_view text) { return text.ends_with('\n'); }
  static std::string_view RmEnterKeyInStr(std::string_view text);
  // Without empty parts.
  static std::vector<std::string> SplitString(std::string_view text, std::string_view separator);

  // The windows and the input name keys alike.
  static host::Key TransKeyToKeyCode(host::Key key) { return key; }
  static host::Key TransKeyCodeToKey(host::Key code) { return code; }

  static bool IsEqual(float a, float b) { return std::abs(a - b) < 0.00001f; }
  static bool IsEqual(const host::Vec3& a, const host::Vec3& b) { return IsEqualXZ(a, b) && IsEqual(a.y, b.y); }
  static bool IsEqualXZ(const host::Vec3& a, const host::Vec3& b) { return IsEqual(a.x, b.x) && IsEqual(a.z, b.z); }
  // In the ground plane; zero where there is no way to go.
  static host::Vec3 MakeOrientation(const host::Vec3& target, const host::Vec3& from);
  static bool RaycastPlane(const host::Ray& ray, const host::Plane& plane, host::Vec3& position);
  static bool RaycastPlane(host::Vec3& position, const host::Vec3& from, const host::Vec3& direction, const host::Plane& plane) {
    return RaycastPlane({from, direction}, plane, position);
  }

  // Outlives scene loads.
  static host::GameObject* CreateEmptyGameObj(std::string_view name);

  // The least room that a layout gives the control; -1 leaves a side alone.
  static void SetUIWidthHeight(VlkGame::GameUIComponent* control, float width, float height);
  static void SetComUIWidthHeight(VlkGame::GameUIComponent* control, float width, float height);

  // The edges of a box, for one frame, while isDebug is on.
  static void DrawDebugBounds(const host::Bounds& box, const host::Mat4& matrix, const host::Color& color);
  static void DrawDebugDimension(MathUtil::BoundOriginType origin, const host::Vec3& dimension, const host::Vec3& position,
                                 const host::Color& color);

  // Looks at the first byte only; see ProtocolBuffersUtils for the full test.
  static bool IsCompressZip(std::span<const uint8_t> bytes) { return bytes.size() >= 2 && bytes[0] == 0x78; }
  // False and nothing for less than 2 bytes; throws for a broken stream.
  static bool UncompressZip(std::span<const uint8_t> bytes, std::vector<uint8_t>& result);
};

}  // namespace Utils
