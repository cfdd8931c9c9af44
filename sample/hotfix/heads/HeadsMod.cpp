/*
 * Connects the map's hooks for head widgets to OwnHeads, and keeps the screen with their roots
 * open while the player is in a world. Start sets the hooks and Dispose empties them. In between,
 * the map holds each OwnHeads as a proxy it knows nothing about, and hands it back with every
 * call. A change of state shows or hides HeadRootsUI, which registers its nodes as roots with
 * GameSceneUIMod. Update then switches those roots as the player goes home or leaves.
 */
#include "sample/hotfix/heads/HeadsMod.h"

#include "facade/Common.h"
#include "facade/Territory.h"
#include "facade/UI.h"
#include "game/GameState.h"
#include "host/base/Format.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/TextTags.h"
#include "messages/game/map_objects.h"
#include "sample/hotfix/heads/OwnHeads.h"
#include "sample/hotfix/map/News.h"
#include "ui/framework/CameraUtils.h"
#include "ui/framework/FrameMgr.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameCountDown.h"
#include "ui/framework/facade/UI.h"
#include "util/EnumValues.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/heads/popups/BattleUIMod.h"
#include "worldmap/objects/hooks/MapMainFix.h"

using VlkGame::FrameMgr;

namespace SlgGame::Hotfix {
namespace {

constexpr int64_t kCrown = 99;

// The cast isn't checked, so the proxy must be one that the ShowOrRefreshHeadUI hook has made, and
// not null.
OwnHeads& Of(const MapMainFix::HeadUI& proxy) { return *static_cast<OwnHeads*>(proxy.get()); }
std::string ServerName(int32_t id) { return host::Format("#{0}", id); }

// Holds one node for each configured root. Showing and hiding works through the camera's layers,
// because the nodes that stand in the world are no longer children of this screen.
class HeadRootsUI : public VlkGame::UILogicBase {
 public:
  void OnInit() override {
    UILogicBase::OnInit();
    for (const auto& root : GameSceneUIMod::Inst().UI3DRootConfigs) {
      if (!root) continue;
      // The prefab must have a child with the exact name of the enum value, as the result is used
      // without a check.
      GameObject* node = FindChild(Utils::EnumName(root->type));
      if (root->worldPosToUIPos) PutInWorld(*node, root->layer);
      GameSceneUIMod::Inst().InitUIRoot(root->type, node->transform(), this);
      // Gathers one bit for each layer, so a root on layer 5 adds 32. See needs them all together.
      layers_ |= 1u << root->layer;
    }
  }
  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    See(true);
  }
  void OnHide() override {
    UILogicBase::OnHide();
    See(false);
  }
  void Dispose() override {
    UILogicBase::Dispose();
    // These nodes hang under the camera and wouldn't go with the screen, so they are destroyed one
    // by one.
    for (const auto& node : inWorld_) host::Destroy(node);
  }

 private:
  void See(bool see) {
    // Changes only the bits of the roots. With layers_ at 0x20, hiding turns a mask of 0x27 into
    // 0x07 and showing brings 0x27 back.
    if (host::Camera* camera = FrameMgr::Inst().uiCamera)
      camera->CullingMask((camera->CullingMask() & ~layers_) | (see ? layers_ : 0));
  }

  // Only an outermost canvas can stand in the world: it leaves the screen for a place before the camera.
  void PutInWorld(GameObject& node, int layer) {
    host::Camera* camera = FrameMgr::Inst().uiCamera;
    node.transform()->Parent(camera->transform(), false);
    node.Layer(layer);
    auto* canvas = node.GetComponent<host::Canvas>();
    canvas->RenderMode(host::RenderMode::WorldSpace);
    canvas->WorldCamera(camera);
    // An orthographic camera sees twice its size in height, so this scale fits 1080 canvas units
    // to the view. A size of 5.4 gives 0.01.
    node.transform()->LocalPose({0, 0, 10}, {1, 0, 0, 0}, host::Vec3(2 * camera->OrthographicSize() / 1080));
    inWorld_.emplace_back(&node);
  }

  unsigned layers_ = 0;
  std::vector<Ref<GameObject>> inWorld_;
};
REGISTER_UI(HeadsMod::ScreenName, HeadRootsUI);

}  // namespace

HeadsMod& HeadsMod::Inst() {
  static HeadsMod inst;
  return inst;
}

void HeadsMod::Start() {
  MapMainFix::ShowOrRefreshHeadUI = [](int32_t type, host::GameObject* follow, ObjectDataBase* object,
                                       const MapMainFix::HeadUI& old) {
    // An object without a proxy gets its first one here. It goes back to the map, which passes it
    // in as old the next time.
    MapMainFix::HeadUI proxy = old ? old : std::make_shared<OwnHeads>();
    Of(proxy).Show(EHeadUIType(type), follow, object);
    return proxy;
  };
  MapMainFix::HideHeadUI = [](const MapMainFix::HeadUI& proxy, int32_t type) { Of(proxy).Hide(EHeadUIType(type)); };
  MapMainFix::FreeHeadUI = [](const MapMainFix::HeadUI& proxy) { Of(proxy).Free(); };
  MapMainFix::HeadUIRefresh = [](const MapMainFix::HeadUI& proxy, uint64_t dirty) { Of(proxy).Refresh(dirty); };
  // The new level isn't needed: the widgets ask for the present one themselves when they are drawn
  // again.
  MapMainFix::HeadUILodChanged = [](const MapMainFix::HeadUI& proxy, int32_t) { Of(proxy).Refresh(GameSceneUIBase::kAllDirty); };
  // Shields and extra damage come only by the second form.
  MapMainFix::PopUp3DHead = [](ObjectDataBase*, int32_t type, const host::Vec3& place, const std::string& text, int32_t turn) {
    BattleUIMod::Inst().PopUp3DHead(eUI3DType::Dynamic, EHeadUIType(type), place, text, turn, 0, 0.4f);
  };
  Facade::Common::FromIdGetServerName = Facade::Territory::GetServerName = ServerName;
  // Cities that haven't opened belong to the crown.
  Facade::UI::GetOccupyMapCityStyleData = [](int64_t) { return std::optional(Facade::UI::CityHolder{kCrown, "CRW"}); };
  Facade::Territory::OnViewDeclareAllianceClick = [](const Facade::Territory::Declarations& all, host::RectTransform*) {
    std::string tags;
    // Each tag brings its own leading space, so ABC and XYZ become " [ABC] [XYZ]".
    for (const auto* one : all) tags += host::Format(" [{0}]", host::AsWritten(std::string(one->AllianceNick())));
    News::Say("news_war", tags);
  };
  // What keeps to the screen stays above the buttons, and over its monster as long as that is in view.
  CameraUtils::BattleRatio = 0.1f;
  CameraUtils::MobileThreshold.x = 0.05f;
  using Time = VlkGame::GameCountDown;
  // Colons after hours and minutes and nothing after seconds make the countdown read like a clock.
  Time::DAYSTRING = "d";
  Time::HOURSTRING = Time::MINUTESTRING = ":";
  Time::SECONDSTRING = "";
}

void HeadsMod::Dispose() {
  MapMainFix::ShowOrRefreshHeadUI = nullptr;
  MapMainFix::HideHeadUI = nullptr;
  MapMainFix::FreeHeadUI = nullptr;
  MapMainFix::HeadUIRefresh = nullptr;
  MapMainFix::HeadUILodChanged = nullptr;
  MapMainFix::PopUp3DHead = nullptr;
  Facade::Common::FromIdGetServerName = Facade::Territory::GetServerName = nullptr;
  Facade::UI::GetOccupyMapCityStyleData = nullptr;
  Facade::Territory::OnViewDeclareAllianceClick = nullptr;
  // Forgets the open screen, so that the next change of state within a world shows it again.
  open_ = false;
}

void HeadsMod::OnStateChange() {
  int state = GameState::CurrentState();
  bool inWorld = state >= GameState::LOGIN && state <= GameState::RECONNECT;  // so the roots are there before any map is
  // Acts only when the answer changes. Going from one state to another within the range finds true
  // already stored and returns.
  if (std::exchange(open_, inWorld) == inWorld) return;
  // At once: the first objects may come sooner than a screen loads.
  if (inWorld) VlkGame::Facade::UI::ShowUI(ScreenName, {}, {}, false);
  else VlkGame::Facade::UI::HideUI(ScreenName);
}

// The client only stops placing the widgets of the other side.
void HeadsMod::Update() {
  bool atHome = GameState::HomeState() == EHomeState::InHome;
  // A root is active when its side matches the player's: one meant for the map has activeInHome
  // false, so it shows when atHome is false too. Roots that ignore the home state are left alone.
  for (const auto& root : GameSceneUIMod::Inst().UI3DRootConfigs)
    if (root && !root->ignoreHomeState) GameSceneUIMod::Inst().SetUIRootActive(root->type, root->activeInHome == atHome);
}

}  // namespace SlgGame::Hotfix
