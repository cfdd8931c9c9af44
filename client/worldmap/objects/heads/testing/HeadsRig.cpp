/*
 * Builds a small world in which head widgets can be made and looked at without real prefabs. The
 * constructor adds the parameters, camera and canvas roots, runs the modules, and then puts its
 * own hooks in front of the asset loader. A name given to Template is held back when it is asked
 * for, and Arrive builds the instance and calls back. The instances handed out stay in lent until
 * the release hook destroys them. The destructor frees the widgets first and binds the loader anew
 * last.
 */
#include "worldmap/objects/heads/testing/HeadsRig.h"

#include "engine/core/CountDownMod.h"
#include "facade/Assets.h"
#include "game/TimeMod.h"
#include "host/base/Text.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/Slider.h"
#include "host/canvas/Text.h"
#include "host/draw/Camera.h"
#include "resources/manager/StandardResourceManager.h"
#include "ui/framework/FrameMgr.h"
#include "ui/framework/controls/GameCountDown.h"
#include "ui/widgets/loading/LazyLoadImage.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/heads/popups/BattleUIMod.h"
#include "worldmap/scene/systems/ViewDistWatcher.h"

namespace SlgGame {
namespace {

constexpr char kPixel[] =
    "\211PNG\15\12\32\12\0\0\0\15IHDR\0\0\0\1\0\0\0\1\10\0\0\0\0\72\176\233U\0\0\0\12IDATx\234c\140\0\0\0\2\0\1H\257\244q\0\0\0\0IEND\256B\140\202";

ObjectsRig::Files WithSprite(ObjectsRig::Files files) {
  // The length is passed because the bytes contain zeros, at the first of which a plain C string
  // would end. The 1 taken off is the terminator that sizeof counts.
  files.emplace_back("builtin/EmptySprite.png", std::string(kPixel, sizeof kPixel - 1));
  return files;
}

}  // namespace

// The header writes the mask out as 64 set bits, so the build stops here if the widgets' own mask
// becomes another.
static_assert(HeadsRig::kAll == GameSceneUIBase::kAllDirty);

HeadsRig::HeadsRig(std::string_view rows, Files files)
    : KindsRig(WithSprite(std::move(files)), rows), heads(GameSceneUIMod::Inst()), numbers(BattleUIMod::Inst()) {
  VlkGame::GameCountDown::HOURSTRING = VlkGame::GameCountDown::MINUTESTRING = ":";
  VlkGame::GameCountDown::SECONDSTRING = "";
  int id = 6900;
  // Three prefixes with four keys each give twelve rows, with ids from 6901 to 6912, clear of the
  // 7000 below. The first is LODBuilding_MinScale with 0.3.
  for (const char* prefix : {"LODBuilding", "LODAlnc", "LODCommonIcon"})
    for (auto [key, value] : {std::pair{"MinScale", 0.3}, {"MaxScale", 1}, {"MinDistance", 12}, {"MaxDistance", 100}})
      Rows(Format(R"({{"Common_Params": [{{"id": {0}, "ParameterName": "{1}_{2}", "ParameterValue": "{3}"}}]}})", ++id, prefix, key,
                  value));
  Rows(R"({"Common_Params": [{"id": 7000, "ParameterName": "Map_Player_NamePos", "ParameterValue": "-1"}]})");

  uiCamera = GameObject::Create("UICamera")->AddComponent<host::Camera>();
  uiCamera->Orthographic(true);
  uiCamera->CullingMask(0);
  uiCamera->transform()->Position({0, 0, -100});
  VlkGame::FrameMgr::Inst().uiCamera = uiCamera;
  for (const auto& root : heads.UI3DRootConfigs) {
    if (!root) continue;
    auto* canvas = GameObject::CreateWith<host::RectTransform>("Root")->AddComponent<host::Canvas>();
    canvas->RenderMode(root->worldPosToUIPos ? host::RenderMode::WorldSpace : host::RenderMode::ScreenSpaceCamera);
    canvas->WorldCamera(uiCamera);
    root->active = true;
    heads.InitUIRoot(root->type, canvas->transform(), nullptr);
  }
  Run(VlkGame::CountDownMod::Inst());
  Run(heads);
  Run(numbers);

  // The former loader lives on in the capture and still serves names without a template. The name
  // is looked up at the moment of asking, so Template has to be called before the widget asks.
  Facade::Assets::GetInstanceAsset = [this, load = Facade::Assets::GetInstanceAsset](const std::string& name,
                                                                                     Facade::Assets::Got got, auto priority) {
    if (templates.contains(name)) waiting_.emplace_back(name, got);
    else load(name, got, priority);
  };
  // This hook shares ownership of the set instead of capturing the rig, so the set stays valid for
  // as long as the hook does. What Arrive didn't make goes to the former release.
  Facade::Assets::ReleaseInstanceAsset = [lent = lent, release = Facade::Assets::ReleaseInstanceAsset](const std::string& name,
                                                                                                       host::Object* instance) {
    if (lent->erase(instance)) host::Destroy(instance);
    else release(name, instance);
  };
  Frames();
}

// The widgets go while the hooks are still in place, so an instance released on the way is looked
// up in lent. Bind comes last for that reason.
HeadsRig::~HeadsRig() {
  set.Free();
  numbers.HideAllUI();
  // The loop never pops anything itself: it ends because Free takes the widget out of its list.
  for (const auto& list : heads.UpdateFollowList)
    while (!list.empty()) heads.Free(list.back().get());
  heads.Dispose();
  Facade::Assets::Bind(*resources);
}

void HeadsRig::Template(const std::string& name, std::string paths) {
  // The paths are captured by value, since the builder runs later, in Arrive. Paths share their
  // common steps: "a/b a/c" makes one a with two children.
  templates[name] = [paths](GameObject& root) {
    for (std::string_view path : host::Split(paths, " ")) {
      host::Transform* at = root.transform();
      for (std::string_view step : host::Split(path, "/")) {
        if (!at->Find(step)) {
          GameObject* node = GameObject::CreateWith<host::RectTransform>(step, at);
          node->AddComponent<VkGUI::LazyLoadImage>();
          node->AddComponent<host::Text>();
          node->AddComponent<host::Slider>();
        }
        at = at->Find(step);
      }
    }
  };
}

void HeadsRig::Arrive() {
  // The list is emptied before the first callback. A load that a callback asks for goes into the
  // fresh list and waits for the next Arrive, and the loop isn't disturbed.
  for (const auto& [name, got] : std::exchange(waiting_, {})) {
    GameObject* instance = GameObject::CreateWith<host::RectTransform>(name);
    templates[name](*instance);
    // It is noted before the callback, which may release the instance at once.
    lent->insert(instance);
    got(name, instance);
  }
}

void HeadsRig::FailingLoads(const std::function<void()>& ask) {
  // Within ask, names with a template fail too, and the null comes back inside the request itself.
  // Loads that were already waiting still come with the next Arrive.
  auto load = std::exchange(Facade::Assets::GetInstanceAsset,
                            [](const std::string& name, Facade::Assets::Got got, Facade::Assets::Priority) { got(name, nullptr); });
  ask();
  Facade::Assets::GetInstanceAsset = load;
}

HeadsRig::Widget HeadsRig::Head(EHeadUIType type, ObjectDataBase* object) {
  // The type is out of the set only while the widget is asked for; afterwards it is in, whether it
  // was before or not. Arrive then delivers all loads that wait, not just this widget's.
  MapMainUIProxyShared::HotFixImpUICom.erase(type);
  Widget ui = set.ShowOrRefreshHeadUI(type, target, object, true);
  MapMainUIProxyShared::HotFixImpUICom.insert(type);
  Arrive();
  return ui;
}

host::GameObject& HeadsRig::NodeOf(const Widget& ui, std::string_view id) {
  // The node has to exist, as the result of Find is dereferenced unchecked.
  return *GameSceneUIBase::Find(id, ui->gameObject, nullptr);
}

std::string HeadsRig::Look(const Widget& ui, std::string_view ids) {
  std::string look;
  for (std::string_view id : host::Split(ids, " ")) {
    const auto& text = PartOf<host::Text>(ui, id);
    const std::string& sprite = PartOf<VkGUI::LazyLoadImage>(ui, id).SpriteName();
    // A text hides the picture of the same node from the result. A hidden node, one with the text
    // 12 and a bare one give "|-|12|+", and the last line cuts off the leading bar.
    look += "|" + (!text.gameObject()->ActiveInHierarchy() ? "-"
                   : !text.text().empty()                  ? text.text()
                   : !sprite.empty()                       ? sprite
                                                           : "+");
  }
  return look.substr(1);
}

int HeadsRig::Watches() { return Velkin::BigSceneFx::ViewDistWatcher::Inst().TotalHandlerCount(); }

int32_t HeadsRig::In(int seconds) { return int32_t(TimeMod::Inst().GetServerTime()) + seconds; }

}  // namespace SlgGame
