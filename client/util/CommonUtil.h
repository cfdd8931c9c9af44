#pragma once
// Helpers of the whole game: texts and numbers (CommonUtil.cpp), device and player (CommonUtil_Device.cpp), the world
// map's grid and its ground plane (CommonUtil_Map.cpp), scene objects and scenes (CommonUtil_Scene.cpp), tints
// (CommonUtil_Color.cpp).
#include <cmath>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "host/base/Action.h"
#include "host/base/Format.h"
#include "host/base/Math.h"
#include "host/base/Type.h"
#include "util/EnumValues.h"

namespace host {
class GameObject;
class Material;
class ParticleSystem;
class Scene;
class Texture;
}  // namespace host
namespace VlkGame {
class GameTextComponent;
}

namespace SlgGame {

class CommonUtil {
 public:
  using Vec2 = host::Vec2;
  using Vec3 = host::Vec3;

  // "01:02:05"; from a day on, in the player's language, "1 d 01:02:05". With `bMSMode` "02:05", without the hours.
  static std::string FormatRemainTime(int64_t remainSeconds, bool bUseDay = true, bool bMSMode = false);
  static std::string FormatBytes(int64_t bytes);                                    // "1.5MB"
  static std::string ParseNumView(int64_t num) { return host::ToText(num, "N0"); }  // "1,234,567"
  static std::string PaserFightNum(std::string_view num);                           // in the tags of the battle font
  static int strToint(std::string_view str);                                        // -1 for none, with an error in the log
  // One number is x, two are x and z; any other count but three gives zero.
  static Vec3 ParseVector3(std::span<const float> values);
  static Vec3 ParseVector3(std::string_view str);
  // Round in a circle.
  template <class T>
  static T Next(T src) {
    return Neighbour(src, 1);
  }
  template <class T>
  static T Prev(T src) {
    return Neighbour(src, Utils::EnumValues<T>().size() - 1);
  }

  // MD5; "" where there is no such file or range. Without a count, all from the offset on.
  static std::string GetFileMD5(const std::string& filePath);
  static std::string GetStringMD5(std::string_view str);
  static std::string GetBufferMD5(std::span<const uint8_t> buffer, int offset = 0, int count = 0);

  // The same for as long as the game is installed.
  static const std::string& deviceCode();
  static constexpr std::string_view DEVICE_CODE = "DEVICE_CODE";  // the preference that keeps it
  static std::string IDFA() { return ""; }
  static const std::string& BundleVersion();
  static bool IsAndroidSimulator();
  static void GetScreenSize(int& w, int& h);
  static const std::string& GetLocalStoragePath();
  // What only the authoring tools can do: in the game the first throws std::logic_error, the second does nothing.
  [[noreturn]] static void OpenWithDefaultApp(const std::string& filePath);
  static void SaveToPng(host::Texture* tex, const std::string& directory, const std::string& name) {}
  // Set at login.
  static std::string PlayerAccount;
  static int64_t PlayerCharacterId;
  static int PlayerServerId;
  // Start-up stores Utils::Thread::CurrentThreadID() here; before that no thread is the main one.
  static int EngineMainThread;
  static bool IsRunInMainThread();
  struct PlayerInfo {
    static int MainTaskId, MainTaskState;
    static void SetMainTaskInfo(int mainTaskId, int mainTaskState) {
      MainTaskId = mainTaskId;
      MainTaskState = mainTaskState;
    }
    static std::string GetPlayerInfo();  // for crash reports
  };

  // Writes the text letter by letter.
  static void DoTextTween(VlkGame::GameTextComponent* component, std::string value, float duration);
  static void DoTextTweenKill(VlkGame::GameTextComponent* component, bool complete = false);
  // Numbers don't run: this only ends what the text was doing.
  static void DoTextCounter(VlkGame::GameTextComponent* component, int64_t fromValue, int64_t endValue, float duration,
                            bool addThousandsSeparator = true) {
    DoTextTweenKill(component);
  }

  // The territory that a place belongs to; 0 for none.
  static int GetTerritoryIdByPos(const Vec3& pos);
  // The home base lies turned by an eighth of a circle.
  static Vec3 HomeGrid2WorldPosition(int x, int y, const Vec3& homePosition);
  static Vec3 RotateAround(const Vec3& center, const Vec3& axis, const Vec3& position, float angle);
  // To the middle of a cell for odd sizes, to a line of the grid for even ones.
  static void FixPositionToGrid(Vec3& worldPos, int width, int height);

  static void LimitPosInBounds2D(Vec3& pos, const Vec2& boundsMin, const Vec2& boundsMax);
  static void LimitPosInBounds2D(Vec3& pos, const Vec3& boundsMin, const Vec3& boundsMax);
  static void LimitPosInBounds3D(Vec3& pos, const Vec3& boundsMin, const Vec3& boundsMax);
  // The rectangle's y is z; edges included.
  static bool ContainsV3(const host::Rect& rect, const Vec3& pos) {
    return pos.x >= rect.x && pos.x <= rect.xMax() && pos.z >= rect.y && pos.z <= rect.yMax();
  }
  static Vec3 CalcRayEnterPos(const host::Ray& ray, float enter) { return ray.Point(enter); }
  static Vec3 CalcCameraPos(const Vec3& camForwadNormalized, const Vec3& viewPos, float dist) {
    return viewPos - camForwadNormalized * dist;
  }
  // Circles, and rectangles by their middle; touching counts.
  static bool IsCollide(const Vec3& aCenter, float aRadius, const Vec3& bCenter, float bRadius);
  static bool IsCollide(const Vec3& aCenter, float awidth, float aheight, const Vec3& bCenter, float bwidth, float bheight);
  static float Distance2D(const Vec3& a, const Vec3& b) { return std::hypot(a.x - b.x, a.z - b.z); }
  static bool IsNan(float x) { return std::isnan(x); }

  static int GetPixelIndex(int x, int y, int width) { return x + y * width; }
  static void CalcPosByKey(int index, int width, int& x, int& y) {
    x = index % width;
    y = index / width;
  }
  static bool IsPixelOutRange(int x, int y, int maxX, int maxY, int minX = 0, int minY = 0) {
    return x >= maxX || x < minX || y < minY || y >= maxY;
  }
  // In the first column of a table.
  static bool Contains1d(const std::vector<std::vector<int>>& array, int value);

  static void SetLayer(host::GameObject* go, int layer, bool recursion) { SetLayer(go, layer, 0, recursion); }
  // Objects whose layer number has one of the bits of `excludeLayerFlag` keep it; those below them don't.
  static void SetLayer(host::GameObject* go, int layer, int excludeLayerFlag, bool recursion);
  static bool Contains(const host::GameObject* root, const host::GameObject* child);
  enum class RenderingMode { Opaque, Cutout, Fade, Transparent };
  static void SetMaterialRenderingMode(host::Material* material, RenderingMode mode);
  // The colour that particles begin with. The two that take an object reach all below it, active or not.
  static void SetParticleSystemColor(host::ParticleSystem* ps, const host::Color& clr);
  static void SetParticleSystemColors(host::GameObject* go, const host::Color& clr);
  // Tints skinned figures, and holds their colour animations at that colour.
  static void SetGameObjectColor(host::GameObject* go, const host::Color& clr);

  // A failure is logged, and nobody called back.
  static void LoadSceneAsync(std::string name, bool additive = false, Func<void> callBack = {});
  static void UnloadSceneAsync(host::Scene* scene, const Func<void>& callBack);

 private:
  template <class T>
  static T Neighbour(T src, size_t steps) {
    constexpr auto values = Utils::EnumValues<T>();
    for (size_t i = 0; i < values.size(); ++i)
      if (values[i] == src) return values[(i + steps) % values.size()];
    throw std::invalid_argument(host::Format("{0} is not defined in {1}", src, host::FullName(typeid(T))));
  }
};

// The switch for profiling on phones; start-up reads it as off.
class ProfilerUtils {
 public:
  static constexpr std::string_view PrefsKey = "Zarn.EnableProfilerMobile";
  static bool EnableProfilerMobile() { return false; }
  static void EnableProfilerMobile(bool enable);
  static void BeginRecord() {}
  static void StopRecord() {}
};

}  // namespace SlgGame
