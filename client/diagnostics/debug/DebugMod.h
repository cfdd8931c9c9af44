#pragma once
// The tools of debug mode; in any other it doesn't exist. Keeps the log for log screens, fills the slots of Facade::ZDebug once
// the modules have started, opens the GM screen for three fingers held down, and draws shapes into the world. Main thread only.
#include "diagnostics/debug/LogCache.h"
#include "host/base/Math.h"
#include "host/objects/Component.h"

namespace SlgGame {

class GameObjectRes;
namespace Message {
class MessageBase;
}

class DebugMod : public host::Component {
  DESCRIBE_AS("SlgGame.DebugMod", DebugMod, host::Component)

 public:
  using Color = host::Color;
  using Vec3 = host::Vec3;
  using Text = const std::string&;

  struct IDrawDebugArea {
    explicit IDrawDebugArea(Text name) : name(name) {}
    virtual ~IDrawDebugArea() = default;
    virtual void Draw() = 0;
    virtual void Destroy() {}

    std::string name;
  };
  struct GizmosRect : IDrawDebugArea {
    explicit GizmosRect(Text name, Color color = {}, Vec3 center = Vec3(0), Vec3 size = Vec3(0))
        : IDrawDebugArea(name), color(color), center(center), size(size) {}
    void Draw() override;

    Color color;
    Vec3 center, size;
  };
  struct GizmosSphere : IDrawDebugArea {
    explicit GizmosSphere(Text name, Color color = {}, Vec3 center = Vec3(0), float radius = 0)
        : IDrawDebugArea(name), color(color), center(center), radius(radius) {}
    void Draw() override;

    Color color;
    Vec3 center;
    float radius;
  };
  struct GizmosRay : IDrawDebugArea {
    explicit GizmosRay(Text name, Color color = {}, host::Ray ray = {}, float length = 100)
        : IDrawDebugArea(name), color(color), ray(ray), length(length) {}
    void Draw() override;

    Color color;
    host::Ray ray;
    float length;
  };
  struct GizmosLine : IDrawDebugArea {
    explicit GizmosLine(Text name, Color color = {}, Vec3 pointA = Vec3(0), Vec3 pointB = Vec3(0))
        : IDrawDebugArea(name), color(color), pointA(pointA), pointB(pointB) {}
    void Draw() override;

    Color color;
    Vec3 pointA, pointB;
  };
  // Stretches an instance of a template of 10 by 10 units over a rectangle of the ground.
  struct GameObjectRectDrawer : IDrawDebugArea {
    explicit GameObjectRectDrawer(Text name, host::Rect rect = {}, float height = 0, Color color = {}, Text templateName = {},
                                  host::Transform* parent = nullptr);
    ~GameObjectRectDrawer() override;
    void Draw() override;
    void Destroy() override;

    Ref<host::Transform> parent;
    Color color;
    host::Rect rect;
    std::string templateName;
    float height;

   private:
    void OnLoaded();
    std::unique_ptr<GameObjectRes> res_;
  };

  static constexpr const char *UIDebugPrefab = "UI-Debug.prefab", *UIFPSPrefab = "UI-DebugFPS.prefab";

  static DebugMod* Inst();

  std::string FullDebugShowKey = "FullDebugShowKey";
  bool IsDisableUIMode = false;  // the game's screens are off; a button in the upper left corner brings them back
  bool AutoPopupErrorLog = false;
  int32_t DelayMS = 0, ClientDelayMS = 0;
  LogCache logCache;

  bool FullDebugShow() const { return _fullDebugShow; }
  void FullDebugShow(bool show);  // switches the in-game console, too
  void ShowFPS(bool isShow);
  // To be called every frame: true when the fifth loop in a row has been drawn.
  bool isGestureDone();

  // Drawn until they are cleared. A name holds one shape of each kind.
  void DrawGizmos(Text name, const host::Rect& rect, Color color, float height);
  void DrawGizmos(Text name, Vec3 center, float radius, Color color);
  void DrawGizmos(Text name, Color color, const host::Ray& ray, float length);
  void DrawGizmos(Text name, Color color, Vec3 lineStart, Vec3 lineEnd);
  void ClearGizmos(Text name);
  // Drawn once.
  void DrawSphereTemp(Color color, Vec3 position, float radius);
  void DrawAABBTemp(Vec3 center, Vec3 size, Color color);
  void DrawGameObjectRect(Text name, const host::Rect& rect, float height, Color color);
  void ClearGameObjectRect();

  void OnModulesStart();
  void OnDrawGizmos();

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Awake() override;
  void Start() override;
  void Update() override;
  void OnDestroy() override;

 private:
  struct TempDrawInfo_Sphere {
    Color color;
    Vec3 position;
    float radius;
  };
  struct TempDrawInfo_AABB {
    Color color;
    Vec3 center, size;
  };

  template <class Shape>
  void Keep(Shape shape);
  void OnGUI();
  void FeedGesture();

  bool _fullDebugShow = true, _startTiming = false, _showsButton = false;
  float _countTiming = 0;
  std::vector<host::Vec2> gestureDetector;
  int gestureCount = 0;
  std::vector<std::unique_ptr<IDrawDebugArea>> _gizmosDrawList, _debugGameObjectList;
  std::vector<TempDrawInfo_Sphere> _tempDrawSphereList;
  std::vector<TempDrawInfo_AABB> _tempDrawAABBList;
  Ref<host::GameObject> _debugAreaParent;
};

// Asks for the full data of all that a reply of simple map data lists.
struct DebugRequestMapData {
  static void OnSetRetSimpleMapData(const Message::MessageBase& reply);
  static void ReqDetailObjData(const std::vector<int64_t>& ids, int32_t serial);
};

}  // namespace SlgGame
