/*
 * Makes the head widgets, hangs them under the root of their type and recycles them through pools
 * keyed by name. CreateOrRefresh runs through Present, which enlists a widget if the caller has
 * none, tells it what to follow, then loads, shows or refreshes it according to its state. Free
 * takes it off the working lists and returns it to its pool, and Update later deactivates those
 * that stay unused. Each widget stores its own index in the lists, so removal needs no search.
 * InitUIRoot has to assign a root before Add3DUI or CreateOrRefresh can add widgets of its type.
 */
#include "worldmap/objects/heads/GameSceneUIMod.h"

#include "engine/core/D.h"
#include "facade/Localize.h"
#include "facade/UI.h"
#include "game/GameState.h"
#include "host/base/Clock.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/GraphicRaycaster.h"
#include "ui/framework/UILogicBase.h"
#include "util/CommonUtil.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/heads/GameSceneUIUtils.h"

using host::Clock;
using host::Screen;
using VlkGame::D;

namespace SlgGame {
namespace {

using Widget = GameSceneUIMod::Widget;
using Index = int GameSceneUIBase::*;

// The member pointer picks which index field of the widget belongs to this list; list and field
// must be paired the same way in SwapRemove.
void Append(std::vector<Widget>& list, Index index, const Widget& ui) {
  (*ui).*index = int(list.size());
  list.push_back(ui);
}

// False where the widget isn't at its index. The caller holds the widget.
bool SwapRemove(std::vector<Widget>& list, Index index, GameSceneUIBase& ui) {
  // The order isn't kept: with A, B, C, D at 0 to 3, removing B puts D at 1 and writes 1 into D.
  // An index of -1 turns into a huge size_t and fails the test below. The widget's own index is -1
  // afterwards, whatever the outcome.
  auto at = size_t(std::exchange(ui.*index, -1));
  if (at >= list.size() || list[at].get() != &ui) return false;
  std::swap(list[at], list.back());
  list.pop_back();
  if (at < list.size()) (*list[at]).*index = int(at);
  return true;
}

Widget Named(Widget ui, const std::string& resName, const std::string& poolName, int layer) {
  // A factory may have made nothing; the null is passed on.
  if (ui) {
    ui->ResName = resName;
    ui->PoolName = poolName;
    ui->Layer = layer;
  }
  return ui;
}

std::string PathOf(const host::Transform* node) {
  return node->Parent() ? PathOf(node->Parent()) + "/" + node->Name() : node->Name();
}

}  // namespace

bool GameSceneUIMod::ShowDebugObjId = false, GameSceneUIMod::IsCameraChanged = false;
Action<const std::string&> GameSceneUIMod::OnCloseUI, GameSceneUIMod::OnOpenUI;
float GameSceneUIMod::InvisiblePlaneDistance = 10000;

GameSceneUIMod& GameSceneUIMod::Inst() {
  // Never deleted, so no destructor runs at exit and late calls still find the module.
  static auto* inst = new GameSceneUIMod;
  return *inst;
}

GameSceneUIMod::GameSceneUIMod() {
  using enum eUI3DType;
  const UI3DRootInfo roots[] = {
      {.type = Static, .layer = 9, .sortInterval = 1},
      {.type = LowDynamic, .layer = 9, .sortInterval = 0.2f},
      {.type = Dynamic, .layer = 9, .sortInterval = 0.05f},
      {.type = InCity, .layer = 24, .sortInterval = 0.05f, .activeInHome = true},
      {.type = InCityTop, .layer = 24, .sortInterval = 0.05f, .activeInHome = true},
      {.type = InCityBottom, .layer = 24, .sortInterval = 0.05f, .activeInHome = true},
      {.type = StoryUI, .layer = 27, .sortInterval = 0.05f, .activeInHome = true},
      {.type = CardBattleHP, .layer = 30, .sortInterval = 0.05f, .ignoreHomeState = true, .worldPosToUIPos = true},
      {.type = CardBattleHum,
       .layer = 30,
       .sortInterval = 0.05f,
       .ignoreHomeState = true,
       .worldPosToUIPos = true,
       .adjustUIPos = true},
  };
  // A type without an entry above keeps a null slot, which is why loops over the slots test for
  // null.
  for (const UI3DRootInfo& root : roots) UI3DRootConfigs[size_t(root.type)] = std::make_unique<UI3DRootInfo>(root);
}

void GameSceneUIMod::Start() {
  _isDisposed = false;
  _calculationDatas.reserve(1024);
  _calculationTransforms.reserve(1024);
  MapModMain::Inst().Event_OnViewLodChanged += {this, &GameSceneUIMod::Event_OnViewLodChanged};
  Facade::Localize::OnLangChanged += {this, &GameSceneUIMod::Event_OnLanguageChanged};
  screenWidth = Screen::Width();
  screenHeight = Screen::Height();
  orientation = Screen::Orientation();
  // Both checks in Update count from now, so neither runs before its interval has passed once.
  _lastCheckFreeUIDisactiveTime = _lastCheckScreeninfo = Clock::Time();
}

void GameSceneUIMod::Dispose() {
  MapModMain::Inst().Event_OnViewLodChanged -= {this, &GameSceneUIMod::Event_OnViewLodChanged};
  Facade::Localize::OnLangChanged -= {this, &GameSceneUIMod::Event_OnLanguageChanged};
  _calculationDatas = {};
  _calculationTransforms.clear();
  // Set before the pooled widgets go: if disposing one leads to Free, that disposes the widget
  // instead of pooling it again.
  _isDisposed = true;
  // The pool is moved out of the member first, so nothing that a Dispose sets off can change what
  // is being walked. Slots at the front may be null, because AllocFromPool moves widgets out and
  // erases the slots later.
  for (const auto& [name, pool] : std::exchange(_uiPool, {}))
    for (const Widget& ui : pool.widgets)
      if (ui) ui->Dispose();
  UI3DRootContainerDict.clear();
  for (auto& list : UpdateFollowList) list.clear();
  UpdateList.clear();
  LateUpdateList.clear();
  _freeWaitDisactiveList.clear();
  for (const auto& root : UI3DRootConfigs)
    if (root) root->active = true;  // whoever had switched one off is gone after a restart
  GameSceneUIUtils::Dispose();
}

bool GameSceneUIMod::EnableInCurrentState() const { return GameState::CurrentState() == GameState::NORMAL; }

void GameSceneUIMod::OnStateChange() {
  VlkModule::OnStateChange();
  if (GameState::CurrentState() == GameState::LOADING) GameSceneUIUtils::Init();
}

void GameSceneUIMod::InitUIRoot(eUI3DType type, host::Transform* root, VlkGame::UILogicBase* logic) {
  UI3DRootInfo* info = GetUIRootInfo(type);
  if (!info || !root) return D::Error("[GameSceneUIMod.InitUIRoot] invalid param: {0}", type);
  host::GameObject* node = root->gameObject();
  info->root = root;
  info->logic = logic;
  // SetUIRootActive may have been called before there was a root. It then only stored the flag,
  // which takes effect here.
  node->SetActive(info->active);
  info->canvas = node->GetComponentInParent<host::Canvas>();
  info->graphicRaycaster = node->GetComponentInParent<host::GraphicRaycaster>();
  if (info->canvas) info->srcPlaneDistance = info->canvas->PlaneDistance();
  else D::Error("[GameSceneUIMod.InitUIRoot] not found Canvas! type={0}, go={1}", Utils::EnumName(type), PathOf(root));
}

void GameSceneUIMod::SetUIRootActive(eUI3DType type, bool active) {
  // Tested ahead of the lookup, so that a value outside the table gets its own message, while a
  // type that merely lacks an entry returns silently below.
  if (size_t(type) >= kRoots) return D::Error("[GameSceneUIMod.SetUIRootActive] invalid param: {0}", type);
  UI3DRootInfo* info = GetUIRootInfo(type);
  if (!info || std::exchange(info->active, active) == active) return;
  // Back on, its widgets need fresh places. Switching off leaves a request that is still pending
  // untouched.
  info->forceUpdate |= active;
  if (info->canvas) info->canvas->Enabled(active);
  if (info->graphicRaycaster) info->graphicRaycaster->Enabled(active);
  if (!info->root) return;
  // Switching off hides the root by zero scale and a disabled canvas and leaves its node active.
  // SetActive(true) below is needed where InitUIRoot had deactivated the node.
  info->root->LocalScale(Vec3(active ? 1 : 0));
  if (!active) return;
  info->root->gameObject()->SetActive(true);
  // An outermost canvas scales itself, and must have done so before its widgets are placed.
  if (info->canvas && info->canvas->IsRootCanvas()) host::Canvas::ForceUpdateCanvases();
}

UI3DRootContainer& GameSceneUIMod::CreateOrGetUIRootContainer(UI3DRootInfo& rootInfo, const std::string& resName, int canvasOrder) {
  // Containers are grouped by root type and template name. Those before open are full or dead, so
  // the search resumes there and not at 0.
  auto& [list, open] = UI3DRootContainerDict[rootInfo.type][resName];
  // One that went with an earlier screen of roots is as good as full.
  while (open < list.size() && (list[open].IsFull() || !list[open].widget)) ++open;
  if (open == list.size()) {
    // canvasOrder counts only here; a container that still has room is returned with the order it
    // was made with.
    UI3DRootContainer& made = list.emplace_back(rootInfo, resName, canvasOrder);
    made.index_ = open;
    // The container holds the address of this counter, so the map's entry must not move in memory
    // while the container lives.
    made.firstOpen_ = &open;
  }
  return list[open];
}

UI3DRootInfo* GameSceneUIMod::RootFor(const char* caller, eUI3DType type) const {
  UI3DRootInfo* root = GetUIRootInfo(type);
  if (!root) D::Error("[GameSceneUIMod.{0}] GetUIRootInfo return null: {1}", caller, type);
  return root;
}

void GameSceneUIMod::Enlist(const Widget& ui, UI3DRootInfo& root, const std::string& resName, std::any param, int canvasOrder) {
  // Free picks the follow list by this type, so it must match the list the widget is appended to
  // below.
  ui->UI3DType = root.type;
  ui->IsFree = false;
  ui->Parameter = std::move(param);
  ui->LogicHandler = root.logic;
  ui->IsInHomeUI = root.activeInHome;
  ui->DisenableHomeState = root.ignoreHomeState;
  UI3DRootContainer& container = CreateOrGetUIRootContainer(root, resName, canvasOrder);
  container.AddChild(ui.get());
  ui->Parent = container.widget;
  Append(UpdateFollowList[size_t(root.type)], &GameSceneUIBase::UpdateFollowArrayIndex, ui);
  if (ui->NeedUpdate()) Append(UpdateList, &GameSceneUIBase::UpdateArrayIndex, ui);
  if (ui->NeedLateUpdate()) Append(LateUpdateList, &GameSceneUIBase::LateUpdateArrayIndex, ui);
  // A widget from the pool may still be waiting to be deactivated. If it stayed on that list, the
  // next Free would append it a second time and the index of its first place would be lost.
  RemoveFromFreeWaitDisactiveList(ui.get());
}

Widget GameSceneUIMod::Enlist(const WidgetClass& of, const std::string& resName, eUI3DType type, std::any param, int canvasOrder) {
  UI3DRootInfo* root = RootFor("Add3DUI", type);
  if (!root) return nullptr;
  if (!root->root) return D::Error("[GameSceneUIMod.Add3DUI] root not assign: {0}", Utils::EnumName(type)), nullptr;
  Widget ui = AllocFromPool(of.pool);
  if (!ui) ui = Named(of.create(), resName, of.pool, root->layer);
  Enlist(ui, *root, resName, std::move(param), canvasOrder);
  // A new widget already got this layer from Named. Only one from the pool that last stood under a
  // root of another layer, say 9 and now 24, has its nodes changed.
  bool otherLayer = std::exchange(ui->Layer, root->layer) != root->layer;
  if (host::GameObject* node = ui->gameObject) {
    if (node->transform()->Parent() != ui->Parent.get()) node->transform()->Parent(ui->Parent, false);
    if (otherLayer) CommonUtil::SetLayer(node, root->layer, true);
  }
  return ui;
}

Widget GameSceneUIMod::Add3DUI(const WidgetClass& of, const std::string& resName, eUI3DType type, std::any param, int canvasOrder) {
  Widget ui = Enlist(of, resName, type, std::move(param), canvasOrder);
  // Loading starts before the caller has the widget and can say what it follows; Present does it
  // the other way round.
  if (ui) ui->LoadRes();
  return ui;
}

Widget GameSceneUIMod::Add3DUIForHotfix(const std::string& resName, eUI3DType type, std::any param, const Func<Widget>& createFunc,
                                        const std::string& ui3dName, int canvasOrder) {
  UI3DRootInfo* root = RootFor("Add3DUIForHotfix", type);
  if (!root) return nullptr;
  Widget ui = AllocFromPool(ui3dName);
  if (!ui && createFunc) ui = Named(createFunc(), resName, ui3dName, root->layer);
  // Nothing in the pool, and no function to make one or none made.
  if (!ui) return nullptr;
  Enlist(ui, *root, resName, std::move(param), canvasOrder);
  ui->LoadRes();
  return ui;
}

template <class Aim>
void GameSceneUIMod::Present(const WidgetClass& of, Widget& ui, const std::string& resName, std::any param, eUI3DType type,
                             uint64_t dataDirty, int canvasOrder, Aim aim) {
  if (!ui) ui = Inst().Enlist(of, resName, type, {}, canvasOrder);
  // ui is the caller's own variable, which code run by the calls below may clear. This copy keeps
  // the widget alive to the end.
  Widget held = ui;
  if (!held) return;
  aim(*held);
  held->Parameter = std::move(param);
  switch (held->State) {
    case E3DUIState::None:
      // Only now: a template that is at hand shows at once, and must find what it follows. One that failed is tried again.
      held->LoadRes();
      break;
    case E3DUIState::Inited:
    case E3DUIState::Hide: held->ShowAndRefresh(dataDirty); break;
    case E3DUIState::Showing: held->OnRefresh(dataDirty); break;
    case E3DUIState::Disposed: break;
  }
}

void GameSceneUIMod::CreateOrRefresh(const WidgetClass& of, Widget& ui, const std::string& resName, const Vec3& point,
                                     std::any param, eUI3DType type, uint64_t dataDirty, int canvasOrder) {
  // Where a widget has both, a target wins over a point, so this form suits one that follows no
  // target.
  Present(of, ui, resName, std::move(param), type, dataDirty, canvasOrder,
          [&](GameSceneUIBase& widget) { widget.FollowPosition(point); });
}

void GameSceneUIMod::CreateOrRefresh(const WidgetClass& of, Widget& ui, const std::string& resName, host::Transform* target,
                                     std::any param, bool smooth, eUI3DType type, uint64_t dataDirty, int canvasOrder,
                                     const Vec3& offset) {
  Present(of, ui, resName, std::move(param), type, dataDirty, canvasOrder, [&](GameSceneUIBase& widget) {
    widget.FollowTarget(target);
    widget.FollowOffset = offset;
    widget.SmoothFollowTarget = smooth;
  });
}

void GameSceneUIMod::CreateOrRefresh(const WidgetClass& of, Widget& ui, const std::string& resName, Entity entity, std::any param,
                                     bool smooth, eUI3DType type, uint64_t dataDirty, int canvasOrder, const Vec3& offset) {
  Present(of, ui, resName, std::move(param), type, dataDirty, canvasOrder, [&](GameSceneUIBase& widget) {
    widget.FollowEntity = entity;
    widget.FollowOffset = offset;
    widget.SmoothFollowTarget = smooth;
  });
}

void GameSceneUIMod::Free(GameSceneUIBase* ui) {
  if (!ui) return;
  if (ui->IsFree)
    return D::Error("[GameSceneUIMod.Free] ui is freed! ResName={0}, Type={1} State={2}", ui->ResName, ui->PoolName,
                    Utils::EnumName(ui->State));
  // The pools are gone by now, so the widget is disposed at once, except while the game quits.
  if (_isDisposed) {
    if (GameState::CurrentState() != GameState::QUIT) ui->Dispose();
    return;
  }

  // The lists may hold the last references; this one keeps the widget alive until the pool takes
  // it.
  Widget held = std::static_pointer_cast<GameSceneUIBase>(ui->shared_from_this());
  // A type without a root falls back to list 0, which keeps the index within the array.
  auto& followers = UpdateFollowList[GetUIRootInfo(ui->UI3DType) ? size_t(ui->UI3DType) : 0];
  // The index is copied first because SwapRemove resets it, and the message needs the old value.
  if (int index = ui->UpdateFollowArrayIndex; !SwapRemove(followers, &GameSceneUIBase::UpdateFollowArrayIndex, *ui))
    D::Error("[GameSceneUIMod.Free] invalid UpdateArrayIndex: curIndex={0} type={1} listCount={2}", index,
             Utils::EnumName(ui->UI3DType), followers.size());
  SwapRemove(UpdateList, &GameSceneUIBase::UpdateArrayIndex, *ui);
  SwapRemove(LateUpdateList, &GameSceneUIBase::LateUpdateArrayIndex, *ui);
  // The pointer is cleared before the call, so the widget no longer names its group if Remove
  // comes back to it.
  if (auto* owner = std::exchange(ui->OwnerGroup, nullptr)) owner->Remove(ui);
  if (auto* container = std::exchange(ui->CanvasContainer, nullptr)) container->Remove(ui);

  ui->IsFree = true;  // already for who hears that it hides: twice in the pool, it would go to two owners
  // Hiding comes before ClearFollow and the reset of the parameter, so that OnHide still finds
  // what the widget followed and was given.
  if (ui->State == E3DUIState::Showing) ui->OnHide();
  // Takes back a running timer, which would otherwise free the widget under its next owner.
  ui->Duration(-1);
  ui->ClearFollow();
  ui->Parameter.reset();
  ui->FreeTime = Clock::Coarse(Clock::Time());
  // The node isn't deactivated yet, so a widget reused soon is spared being switched off and on.
  Append(_freeWaitDisactiveList, &GameSceneUIBase::FreeArrayIndex, held);
  _uiPool[ui->PoolName].widgets.push_back(std::move(held));
}

Widget GameSceneUIMod::AllocFromPool(const std::string& poolName) {
  auto found = _uiPool.find(poolName);
  if (found == _uiPool.end()) return nullptr;
  // The pool is a queue: widgets join at the back and leave at next, the longest unused first.
  auto& [widgets, next] = found->second;
  Widget ui;
  while (!ui && next < widgets.size()) {
    ui = std::move(widgets[next++]);
    // It may have gone with the screen of its root.
    if (ui->State != E3DUIState::None && !ui->gameObject) {
      // A widget in state None is kept even without a node, since its template hasn't been loaded
      // yet. One dropped here must leave the waiting list too, which would go on holding it.
      RemoveFromFreeWaitDisactiveList(ui.get());
      ui = nullptr;
    }
  }
  // Emptied slots are erased only once they make up half the vector: of 10 widgets, taking the
  // fifth erases 5 slots and sets next back to 0. That spares moving the rest on each call.
  if (2 * next >= widgets.size()) widgets.erase(widgets.begin(), widgets.begin() + std::ptrdiff_t(std::exchange(next, 0)));
  return ui;
}

void GameSceneUIMod::RemoveFromFreeWaitDisactiveList(GameSceneUIBase* ui) {
  if (ui) SwapRemove(_freeWaitDisactiveList, &GameSceneUIBase::FreeArrayIndex, *ui);
}

bool GameSceneUIMod::InHome() { return GameState::HomeState() == EHomeState::InHome; }

bool GameSceneUIMod::TakesPart(const GameSceneUIBase& ui) {
  // At home the widgets of home roots take part, elsewhere the others. Ignoring the home state
  // makes the right side false, so such a widget with IsInHomeUI false takes part in both.
  return ui.IsInHomeUI == (InHome() && !ui.DisenableHomeState) && ui.State == E3DUIState::Showing && ui.VisibleInHierarchy();
}

void GameSceneUIMod::Update() {
  // Walked by index with the size read anew, because OnUpdate may add or free widgets and
  // iterators wouldn't survive that.
  for (size_t i = 0; i < UpdateList.size(); ++i)
    if (TakesPart(*UpdateList[i])) UpdateList[i]->OnUpdate();
  DeactivateFreed();
  CheckScreen();
}

void GameSceneUIMod::DeactivateFreed() {
  double now = Clock::Time();
  if (now - _lastCheckFreeUIDisactiveTime <= CHECK_FREEUI_DISACTIVE_INTERVAL) return;
  _lastCheckFreeUIDisactiveTime = now;
  int count = 0;
  for (size_t i = 0; i < _freeWaitDisactiveList.size() && count <= MAXFREEUIDISACTIVECOUNTPERFRAME; ++i) {
    Widget ui = _freeWaitDisactiveList[i];
    if (!ui->IsFree || now - ui->FreeTime <= FREEUI_DISACTIVE_TIME) continue;
    RemoveFromFreeWaitDisactiveList(ui.get());
    // One that is already invisible leaves the list without counting towards the limit of this
    // pass.
    if (ui->Visible()) {
      ui->SetActive(false);
      ++count;
    }
  }
}

void GameSceneUIMod::CheckScreen() {
  if (Clock::Time() - _lastCheckScreeninfo <= CHECK_ScreenInfo_INTERVAL) return;
  _lastCheckScreeninfo = Clock::Time();
  // A tuple of references: assigning now to it below writes all three members.
  auto known = std::tie(screenWidth, screenHeight, orientation);
  std::tuple now{Screen::Width(), Screen::Height(), Screen::Orientation()};
  if (known == now) return;
  known = now;
  host::Canvas::ForceUpdateCanvases();  // they would take the new size only after the widgets have their places
  // Places worked out for the old size no longer fit, even where nothing followed has moved.
  for (const auto& root : UI3DRootConfigs)
    if (root) root->forceUpdate = true;
  Facade::UI::OnScrrenInfoChange(screenWidth, screenHeight, orientation);
}

template <class Tell>
void GameSceneUIMod::TellShown(Tell tell) {
  for (const auto& list : UpdateFollowList)
    for (const Widget& ui : std::vector(list))  // one that frees itself would move another to its place
      if (ui->State == E3DUIState::Showing) tell(*ui);
}

void GameSceneUIMod::Event_OnViewLodChanged(int viewLod) {
  // Widgets that are hidden, pooled or still loading don't hear of the new level.
  TellShown([&](GameSceneUIBase& ui) { ui.OnViewLodChanged(viewLod); });
}

void GameSceneUIMod::Event_OnLanguageChanged() {
  TellShown([](GameSceneUIBase& ui) { ui.OnLanguageChanged(); });
}

}  // namespace SlgGame
