#pragma once
// Owns the head widgets: makes and pools them, and in the late pass puts each over what it follows.
//
//   std::shared_ptr<UI3DBuff> buff;
//   GameSceneUIMod::CreateOrRefresh(buff, "UI-3DBuff.prefab", point, text, eUI3DType::Dynamic, dirty, -1);
//   GameSceneUIMod::Free(buff);
//
// Nothing appears below a root before a screen has handed it in with InitUIRoot.
#include <array>
#include <deque>
#include <map>
#include <unordered_map>

#include "engine/core/VlkModule.h"
#include "host/device/Screen.h"
#include "ui/widgets/helpers/UI3DRefreshJob.h"
#include "worldmap/objects/heads/GameSceneUIBase.h"
#include "worldmap/objects/heads/UI3DRootInfo.h"

namespace SlgGame {

class GameSceneUIMod : public VlkGame::VlkModule {
 public:
  using Vec3 = host::Vec3;
  using Entity = host::entities::Entity;
  using Widget = std::shared_ptr<GameSceneUIBase>;

  // A class of widgets, for tables. A pooled widget keeps its first template: one template to a pool.
  struct WidgetClass {
    std::string pool;
    Widget (*create)();
  };
  template <class T>
  static const WidgetClass& ClassOf() {
    static const WidgetClass made{host::ShortName(typeid(T)), []() -> Widget { return GameSceneUIBase::New<T>(); }};
    return made;
  }
  // The larger value comes first.
  struct IdWithSortValueDesc {
    int id = 0;
    float value = 0;
    int CompareTo(const IdWithSortValueDesc& other) const { return (value < other.value) - (value > other.value); }
    bool operator<(const IdWithSortValueDesc& other) const { return CompareTo(other) < 0; }
  };
  struct Containers {
    std::deque<UI3DRootContainer> list;
    size_t firstOpen = 0;
  };
  static constexpr size_t kRoots = size_t(eUI3DType::Num);

  static GameSceneUIMod& Inst();
  static bool ShowDebugObjId;
  static Action<const std::string&> OnCloseUI, OnOpenUI;  // with the template's name
  static float InvisiblePlaneDistance;
  static bool IsCameraChanged;  // as of the last late pass

  // By the type of the root; the first of each is empty. Lists are in no order.
  std::array<std::unique_ptr<UI3DRootInfo>, kRoots> UI3DRootConfigs;
  std::map<eUI3DType, std::unordered_map<std::string, Containers>> UI3DRootContainerDict;
  std::array<std::vector<Widget>, kRoots> UpdateFollowList;
  std::array<std::vector<Ref<host::Transform>>, kRoots> SortList;  // for whoever sorts by depth
  std::vector<Widget> UpdateList, LateUpdateList;

  void InitUIRoot(eUI3DType type, host::Transform* root, VlkGame::UILogicBase* logic);
  void SetUIRootActive(eUI3DType type, bool active);
  UI3DRootInfo* GetUIRootInfo(eUI3DType type) const {
    return size_t(type) < kRoots ? UI3DRootConfigs[size_t(type)].get() : nullptr;
  }
  UI3DRootContainer& CreateOrGetUIRootContainer(UI3DRootInfo& rootInfo, const std::string& resName, int canvasOrder);

  // None, with an error in the log, without that root. A new widget shows when its template has come; one from the pool
  // waits for OnShow.
  Widget Add3DUI(const WidgetClass& of, const std::string& resName, eUI3DType type, std::any param, int canvasOrder);
  template <class T>
  std::shared_ptr<T> Add3DUI(const std::string& resName, eUI3DType type, std::any param, int canvasOrder = -1) {
    return std::dynamic_pointer_cast<T>(Add3DUI(ClassOf<T>(), resName, type, std::move(param), canvasOrder));
  }
  Widget Add3DUIForHotfix(const std::string& resName, eUI3DType type, std::any param, const Func<Widget>& createFunc,
                          const std::string& ui3dName, int canvasOrder = -1);
  template <class T>
  static std::shared_ptr<T> Create(const std::string& resName, eUI3DType type, std::any param, int canvasOrder = -1) {
    return Inst().Add3DUI<T>(resName, type, std::move(param), canvasOrder);
  }

  // Makes the widget where `ui` is empty, and has it follow and show. Called with the class first, or for that of `ui`.
  static void CreateOrRefresh(const WidgetClass& of, Widget& ui, const std::string& resName, const Vec3& point, std::any param,
                              eUI3DType type, uint64_t dataDirty, int canvasOrder = -1);
  static void CreateOrRefresh(const WidgetClass& of, Widget& ui, const std::string& resName, host::Transform* target,
                              std::any param, bool smooth, eUI3DType type, uint64_t dataDirty, int canvasOrder = -1,
                              const Vec3& offset = Vec3(0));
  static void CreateOrRefresh(const WidgetClass& of, Widget& ui, const std::string& resName, Entity entity, std::any param,
                              bool smooth, eUI3DType type, uint64_t dataDirty, int canvasOrder = -1, const Vec3& offset = Vec3(0));
  template <class T, class... Args>
  static void CreateOrRefresh(std::shared_ptr<T>& ui, const std::string& resName, Args&&... args) {
    Widget widget = ui;
    CreateOrRefresh(ClassOf<T>(), widget, resName, std::forward<Args>(args)...);
    ui = std::dynamic_pointer_cast<T>(widget);
  }

  void Free(GameSceneUIBase* ui);
  template <class T>
  static void Free(std::shared_ptr<T>& ui) {
    Inst().Free(std::exchange(ui, nullptr).get());
  }
  Widget AllocFromPool(const std::string& poolName);
  void RemoveFromFreeWaitDisactiveList(GameSceneUIBase* ui);

  void Event_OnViewLodChanged(int viewLod);
  void Event_OnLanguageChanged();

  void Start() override;
  void Update() override;
  void LateUpdate() override;
  void Dispose() override;
  void OnStateChange() override;
  bool NeedUpdate() const override { return true; }

 protected:
  bool EnableInCurrentState() const override;

 private:
  static constexpr float CHECK_FREEUI_DISACTIVE_INTERVAL = 0.5f, FREEUI_DISACTIVE_TIME = 5, CHECK_ScreenInfo_INTERVAL = 0.2f;
  static constexpr int MAXFREEUIDISACTIVECOUNTPERFRAME = 20;
  // First in, first out, and no memory comes or goes while widgets go round.
  struct Pool {
    std::vector<Widget> widgets;
    size_t next = 0;
  };

  GameSceneUIMod();
  UI3DRootInfo* RootFor(const char* caller, eUI3DType type) const;
  Widget Enlist(const WidgetClass& of, const std::string& resName, eUI3DType type, std::any param, int canvasOrder);
  void Enlist(const Widget& ui, UI3DRootInfo& root, const std::string& resName, std::any param, int canvasOrder);
  template <class Aim>
  static void Present(const WidgetClass& of, Widget& ui, const std::string& resName, std::any param, eUI3DType type,
                      uint64_t dataDirty, int canvasOrder, Aim aim);
  static bool InHome();
  static bool TakesPart(const GameSceneUIBase& ui);
  void DeactivateFreed();
  void CheckScreen();
  bool HasMoved(const host::Transform& camera, int lod, float viewDist);
  void PlaceQueued(UI3DRefreshJob& job);
  template <class Tell>
  void TellShown(Tell tell);

  std::unordered_map<std::string, Pool> _uiPool;
  std::vector<Widget> _freeWaitDisactiveList;
  bool _isDisposed = false;
  std::vector<SceneUICalculationData> _calculationDatas;
  std::vector<host::Transform*> _calculationTransforms;
  std::vector<Vec3> targetPoses_, targetScales_;
  Vec3 _lastCameraPos{std::numeric_limits<float>::lowest()};
  host::Quat _lastCameraQuatertion{1, 0, 0, 0};
  int _lastLod = 0;
  float _lastViewDist = 0;
  double _lastCheckFreeUIDisactiveTime = 0, _lastCheckScreeninfo = 0;
  int screenWidth = 0, screenHeight = 0;
  host::ScreenOrientation orientation{};
};

}  // namespace SlgGame
