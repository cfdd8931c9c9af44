/*
 * Carries out the tools of the GM screen, which finds them as pairs of title and member function
 * in Tools and calls them on Inst. Tools that live in a scene object go through Switch: the first
 * use creates the object, the next destroys it, and the reference itself is the state. Recording
 * is a flag instead, which Update reads to feed the recorder at intervals. Start hooks into the
 * debug facade in debug mode only, and Dispose brings hidden screens back and removes the tools'
 * objects.
 */
#include "sample/hotfix/debug/GmMod.h"

#include "audio/manager/CriwareAudioManager.h"
#include "diagnostics/debug/AudioTester.h"
#include "diagnostics/debug/DebugMod.h"
#include "diagnostics/debug/PowerPanel.h"
#include "diagnostics/debug/PreEditGMBatch.h"
#include "diagnostics/debug/UIDebugFPSLogic.h"
#include "diagnostics/map/AStarView.h"
#include "diagnostics/map/BigSceneQualityTest.h"
#include "diagnostics/map/ConvexVolumesDraw.h"
#include "diagnostics/messages/MsgHandlerStatistics.h"
#include "diagnostics/messages/MsgLogMod.h"
#include "diagnostics/resources/RecordBundleInfoMgr.h"
#include "facade/Message.h"
#include "facade/ZDebug.h"
#include "host/assets/BuiltIn.h"
#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/base/Text.h"
#include "host/canvas/Font.h"
#include "host/gui/Gizmos.h"
#include "host/gui/Gui.h"
#include "host/objects/GameObject.h"
#include "host/physics/Collider.h"
#include "messages/game/basics.h"
#include "messages/game/map_sync.h"
#include "messages/game/marches.h"
#include "resources/DebugReport.h"
#include "resources/TheResources.h"
#include "resources/update/AdditionalResourceLogic.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/debug/MapObjDebug.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/army/MapArmy.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"

using host::GameObject;
using host::Vec3;
using SlgGame::Facade::ZDebug;

namespace SlgGame::Hotfix {
namespace {

void Say(const std::string& text) { host::Console::Write(host::LogType::Warning, "[GM] " + text); }

// Gives the new object, or none where the old one has gone instead.
GameObject* Switch(Ref<GameObject>& tool, const char* name) {
  if (tool) {
    host::Destroy(std::exchange(tool, nullptr));
    return nullptr;
  }
  return tool = GameObject::Create(name);
}

void AddPathGrid(GameObject& object, Vec3 corner) {
  constexpr int kCells = 24;
  object.Layer(AStarView::kNonBarrierLayer);
  // The box is one unit thick, so lowering it by half a unit brings its top to the height of the
  // corner.
  object.transform()->Position(corner - Vec3(0, 0.5f, 0));
  object.transform()->LocalScale({20, 1, 20});
  object.AddComponent<host::BoxCollider>();
  auto* grid = object.AddComponent<AStarView>();
  std::set<int32_t> marks;
  std::map<int32_t, float> kinds;
  // Leaves a free disc around cell (12, 12) and marks the rest. The distance is cut to a whole
  // number: (12, 15) gives 3 and stays free, (12, 16) gives 4 and is of kind 2, and (12, 19) gives
  // 7 and is of kind 1.
  for (int x = 0; x < kCells; ++x)
    for (int z = 0; z < kCells; ++z)
      if (int ring = int(std::hypot(x - 12, z - 12)); ring > 3) {
        marks.insert(AStarView::GridHash(x, z));
        kinds[AStarView::GridHash(x, z)] = ring < 7 ? 2 : 1;
      }
  grid->SetObstructions(kCells, kCells, marks, kinds);
  grid->startGridX = int(AStarView::World2Grid(corner).x);
  grid->startGridZ = int(AStarView::World2Grid(corner).y);
  host::Gizmos::Selected() = &object;
}

// Adds a regular pentagon of radius 2 around the middle, with corners at 0, 72, 144, 216 and 288
// degrees. The step is a whole-number division, so a count that doesn't divide 360 would leave the
// last side longer.
void AddVolume(Vec3 middle, int number) {
  constexpr int kCorners = 5;
  auto& volume = ConvexVolumesDraw::ConvexVolumesItemList.emplace_back(kCorners, number);
  for (int i = 0; i < kCorners; ++i) {
    Vec3 corner = middle + host::FromEuler({0, 360 / kCorners * i, 0}) * Vec3(0, 0, 2);
    // The text lists z before x, the reverse of the order in a Vec3.
    volume.AddPointData(Format("{0} {1} {2}", corner.z, corner.y, corner.x), i);
  }
}

}  // namespace

GmMod& GmMod::Inst() {
  static GmMod inst;
  return inst;
}

std::span<const GmMod::Tool> GmMod::Tools() {
  // Static, because the span returned must outlive the call: the screen's buttons keep references
  // to these entries.
  static constexpr Tool tools[] = {{"FPS", &GmMod::SwitchFps},           {"Power", &GmMod::SwitchPower},
                                   {"Sounds", &GmMod::SwitchSounds},     {"Message log", &GmMod::SwitchMessageLog},
                                   {"Handlers", &GmMod::ReportHandlers}, {"Record loads", &GmMod::SwitchRecord},
                                   {"Shapes", &GmMod::SwitchShapes},     {"Sweep the map", &GmMod::SwitchSweep},
                                   {"Hide screens", &GmMod::HideScreens}};
  return tools;
}

void GmMod::Start() {
  UpdateInterval(0.5f);
  if (!ZDebug::IsDebug) return;
  host::Gui::Fallback() = host::BuiltIn::Load<host::Font>("Fonts/Chinese");
  ZDebug::ExitUIDisableMode += {this, &GmMod::ShowScreens};
  UIDebugFPSLogic::GetDebugDownloadInfo = {this, [] {
                                             auto* optional = AdditionalResourceLogic::Instance;
                                             // An empty text stands both for no optional download
                                             // and for a finished one.
                                             if (!optional || optional->Completed()) return std::string();
                                             return Format("{0} of {1} bytes", optional->DownloadedSize(), optional->TotalSize());
                                           }};
}

void GmMod::Dispose() {
  ShowScreens();
  // Goes through the switch rather than just destroying the object, because the shapes also sit in
  // shared lists and in the map's objects. Turning off returns before the active scene is needed.
  if (shapes_) SwitchShapes();
  ZDebug::ExitUIDisableMode -= {this, &GmMod::ShowScreens};
  UIDebugFPSLogic::GetDebugDownloadInfo = nullptr;
  host::Destroy(sounds_);
  host::Destroy(sweep_);
  if (PowerPanel::IsShow()) PowerPanel::Hide();
  showsFps_ = records_ = false;
}

// The recorder hears of bundles and cue sheets only from here.
void GmMod::Update() {
  using namespace Velkin;
  // While recording, each pass hands over the whole report again, including bundles already named
  // in an earlier pass.
  if (!records_) return;
  for (auto& package : Resources::TheResources()->GetDebugReport().PackageDatas)
    for (auto& provider : package.ProviderInfos)
      for (auto& bundle : provider.DependBundleInfos) RecordBundleInfoMgr::AddLoadBundle(bundle.BundleName, package.PackageName);
  Criware::CriwareAudioManagerExtensions::CollectCueInfo(Criware::AudioManagerExtensions::GetAudioManager(Vlk::Root()));
}

// Runs the commands in their order. Only the first parameter of a command counts, and a command
// other than these two is passed over without a word.
void GmMod::Run(const PreEditGMBatch& batch) {
  Say(batch.ToString());
  for (const PreEditGMs& command : batch.cmdList) {
    std::string value = command.paraList.empty() ? "" : command.paraList[0].value;
    if (command.cmd == "timescale") {
      // A value that isn't a number, or none at all, restores normal speed: "0.5" gives 0.5, while
      // "fast" gives 1.
      host::Clock::TimeScale(host::ParseNumber<float>(value).value_or(1));
    } else if (command.cmd == "cue") {
      auto cue = Message::CSDoActionCallBack::New();
      cue->ParamsList({value});
      Facade::Message::PushMsg(cue);
    }
  }
}

void GmMod::SwitchFps() { (showsFps_ = !showsFps_) ? ZDebug::ShowFPS() : ZDebug::HideFPS(); }
void GmMod::SwitchPower() { PowerPanel::IsShow() ? PowerPanel::Hide() : PowerPanel::Show(); }

void GmMod::SwitchSounds() {
  if (GameObject* tool = Switch(sounds_, "AudioTester")) tool->AddComponent<AudioTester>()->audioId = 1;
}

void GmMod::SwitchMessageLog() {
  // Evaluated from the right: LogToFile is flipped, and its new value goes to IsOpen and to on.
  // The statistics and the log thus go on and off together, even if they differed before.
  bool on = MsgHandlerStatistics::Inst().IsOpen = MsgLogMod::Inst().LogToFile = !MsgLogMod::Inst().LogToFile;
  Say(on ? "Messages go to " + MsgLogMod::Inst().msgLogFilePath() : "Messages are no longer logged");
}

void GmMod::ReportHandlers() { Say(MsgHandlerStatistics::Inst().GetReport(true)); }

void GmMod::SwitchRecord() {
  using namespace Velkin::Criware;
  // records_ still holds the old state throughout this method and is flipped last, so the negation
  // here is the state to come.
  CriwareAudioManagerExtensions::SetCollectCueInfo(AudioManagerExtensions::GetAudioManager(Velkin::Vlk::Root()), !records_);
  if (!records_) {
    RecordBundleInfoMgr::BundleResPath(host::Folders::FilePath(host::Folders::PackagedAssets()));
    RecordBundleInfoMgr::StartRecord();
  } else {
    RecordBundleInfoMgr::PrintRecord();
    Say(Format("{0} loads of {1:F1} MB are in DumpSimpleInfo", RecordBundleInfoMgr::RecordInfoList.size(),
               RecordBundleInfoMgr::TotalSize));
  }
  records_ = !records_;
}

// Known both to AddProbe and to SwitchShapes, which removes the object by it. No other map object
// may bear this number, or it would be removed instead.
constexpr int64_t kProbe = 299'999;

// An army without soldiers, which shows only how the server sees it.
static void AddProbe(const Vec3& place) {
  using namespace Message;
  auto info = MarchInfo::New();
  info->BaseInfo(MarchBaseInfoMsg::New());
  info->BaseInfo()->PlayerInfo(MarchPlayerInfo::New());
  info->BaseInfo()->PlayerInfo()->ObjId(kProbe);
  info->BaseInfo()->PlayerInfo()->CurPos(MapUtils::ClientPosToMsgMapPos(place));
  auto seen = MarchDebugInfo::New();
  seen->Raduis(120);
  seen->Direction(60);
  seen->OutOfBattleDis(200);
  MapArmy* army = MapObjMgrMod::Inst().GetOrCreateMapArmy(*info);
  static_cast<MapMarchBattle*>(army)->LoadData(*seen);
  MapObjMgrMod::Inst().SerializeMapObject(army, MapObjMgrMod::RefreshListType::FrameEnd, MapObjMgrMod::kForever, true);
}

// Around what the map's camera looks at.
void GmMod::SwitchShapes() {
  // Everything is cleared on both ways, on and off, so drawings never pile up. Only then does
  // Switch decide: when the tool has just been destroyed, there is nothing left to do but return.
  DebugMod& debug = *DebugMod::Inst();
  debug.ClearGizmos("GM");
  debug.ClearGameObjectRect();
  MapObjDebug::ClearAll();
  ConvexVolumesDraw::ConvexVolumesItemList.clear();
  GameObject* tool = Switch(shapes_, "Shapes");
  // The pointer serves as a yes or no: true when the tool has just been created.
  MapMainFix::DebugConditionShowSCDebugArea = tool;
  MapObjMgrMod::Inst().RemoveMapObj(kProbe);
  if (!tool) return;
  Vec3 at = Velkin::BigSceneFx::ActiveScene()->currentKnow.ViewPos + Vec3(0, 0.2f, 0);
  debug.DrawGizmos("GM", at, 3, {1, 1, 0, 1});
  // A square of side 6 with the same middle as the shape before it: with at.x = 685 it reaches
  // from 682 to 688.
  debug.DrawGizmos("GM", host::Rect{at.x - 3, at.z - 3, 6, 6}, {0, 1, 1, 1}, at.y);
  debug.DrawGizmos("GM", {1, 0, 1, 1}, host::Ray{at, {0, 1, 0}}, 6);
  debug.DrawGameObjectRect("GM area", {at.x - 8, at.z + 1, 4, 3}, at.y, {1, 0.4f, 0, 0.5f});
  AddPathGrid(*tool, at + Vec3(4, 0, -3));
  AddVolume(at + Vec3(-6, 0.4f, -2), 23);
  tool->AddComponent<ConvexVolumesDraw>();
  AddProbe(at + Vec3(6, 0, 3));
  MapObjDebug::CreateSkill(3, 2.5f, 70, std::array{at + Vec3(0, 0, -5)});
}

void GmMod::SwitchSweep() {
  // Tested before Switch, so that no sweep object comes into being without a map.
  if (!Velkin::BigSceneFx::ActiveScene()->IsInitialized()) return Say("The sweep needs the world map");
  if (GameObject* tool = Switch(sweep_, "Sweep")) tool->AddComponent<Velkin::BigSceneFx::Test::BigSceneQualityTest>()->StartCheck();
}

void GmMod::HideScreens() {
  host::Destroy(std::exchange(sounds_, nullptr));  // its buttons lie over the one that brings them back
  // The root is remembered here for ShowScreens, which then has no need to search for an object
  // that is switched off.
  hiddenRoot_ = GameObject::Find("UI Root");
  hiddenRoot_->SetActive(false);
  DebugMod::Inst()->IsDisableUIMode = true;
}

void GmMod::ShowScreens() {
  // Reached from the debug facade's event as well as from Dispose. Emptying the reference makes a
  // further call do nothing, as does a call when no screens were hidden.
  if (GameObject* root = std::exchange(hiddenRoot_, nullptr)) root->SetActive(true);
}

}  // namespace SlgGame::Hotfix
