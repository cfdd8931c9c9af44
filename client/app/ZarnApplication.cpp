/*
 * Drives the game from the engine's start to its quit. Start builds the root with its components;
 * OnEngineReady then sets off a chain of unpacking, content update, patches, audio, modules and
 * the game's start-up. Part of that chain is a coroutine that can wait over many frames, so two
 * flags guard it: starting_ keeps a second run out, and _engineReady keeps Update away from the
 * modules until the content is there. A request to update again goes through RestartMod in a later
 * frame.
 */
#include "app/ZarnApplication.h"

#include "app/GameMain.h"
#include "app/HotFixPatches.h"
#include "app/RestartMod.h"
#include "audio/manager/CriwareAudioManager.h"
#include "engine/core/D.h"
#include "engine/core/ModuleMgr.h"
#include "engine/core/facade/Common.h"
#include "facade/Game.h"
#include "facade/UI.h"
#include "game/LayerConst.h"
#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/objects/GameObject.h"
#include "host/window/Input.h"
#include "platform/LogEventKey.h"
#include "platform/SDKUtils.h"
#include "resources/GameConfig.h"
#include "resources/manager/ResourceManagerExtensions.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/update/AdditionalResourceLogic.h"
#include "resources/update/DecompressHandler.h"
#include "resources/update/ResSyncLogic.h"
#include "scene/acts/VlkEntityActCache.h"
#include "scene/cameras/CameraShakeComponent.h"
#include "scene/scenes/SubSceneManager.h"
#include "scene/scenes/VlkSceneEntityContainer.h"
#include "ui/framework/facade/UI.h"
#include "ui/framework/media/GameCriVideo.h"
#include "util/D2.h"
#include "worldmap/scene/BigSceneFx.h"

using Velkin::Resources::Standard::ResourceManagerExtensions;
using Velkin::Resources::Standard::StandardResourceManager;
using VlkGame::D;
using VlkGame::ModuleMgr;
using VlkGame::Facade::Common;

namespace SlgGame {
namespace {

// The asset provider and the sync's local bundle info both get this name, so that they speak of
// the same map.
constexpr const char* kBundleMap = "bundlemap.map.txt";

void Trace(Analytics::LogEventKey key) { Facade::Game::TraceEventLog(key); }

}  // namespace

// Defined here because the header only declares VlkModule, while destroying the vector of
// unique_ptr needs the whole type.
ZarnApplication::ZarnApplication() = default;
ZarnApplication::~ZarnApplication() = default;

void ZarnApplication::DoLogError(const std::string& format, const Texts& param) {
  // Without arguments the text goes out as it is, so a message that happens to contain braces
  // isn't taken for a format.
  std::vector<host::FormatArg> args(param.begin(), param.end());
  D::Error(args.empty() ? format : host::FormatList(format, args));
}

Velkin::IVlkRoot* ZarnApplication::Start() {
  D2::LogImportant("IVlkRoot.Start");
  try {
    root = Velkin::Vlk::Root();
    // UpdateContent and CheckAudioResDownload look this component up on the root later.
    root->AddComponent<StandardResourceManager>();
    root->AddComponent<Velkin::Criware::CriwareAudioManager>();
    root->AddComponent<Velkin::BigSceneFx::BigSceneFx>();
    using Velkin::Common::Archetype;
    root->AddComponent<Velkin::Scenes::SubSceneManager>()->SetArchetypes(
        Archetype::Create(
            {&TypeOf<Velkin::Scenes::Entities::VlkSceneEntityContainer>(), &TypeOf<Velkin::Scenes::Act::VlkEntityActCache>()}),
        Archetype::Create({&TypeOf<Velkin::Camera::CameraShakeComponent>()}));
    root->Start(this);
    return root;
  } catch (...) {
    D2::LogImportant("IVlkRoot.Start Exception: " + host::ExceptionText(), host::LogType::Error);
    return nullptr;
  }
}

void ZarnApplication::OnEngineReady() {
  // True means that the video still holds the start up. With no handler set there is no video to
  // wait for, and the start goes on.
  if (Facade::Game::IsVideoBgPlayed && Facade::Game::IsVideoBgPlayed()) return;
  // One that ends while the game starts or plays has held nothing up.
  if (starting_ || !ModuleMgr::Inst().AllMods().empty()) return;
  // Stays set over all the waiting until InitResource ends, because the module list, the other
  // half of the test above, is still empty during that time.
  starting_ = true;
  D2::LogImportant("ZarnApplication.OnEngineReady");
  // Removing before adding keeps the handler registered once. A restart comes through here again,
  // and with two entries one request would call UpdateAgain twice.
  Facade::Game::QuiteGame2Rsync -= {this, &ZarnApplication::UpdateAgain};
  Facade::Game::QuiteGame2Rsync += {this, &ZarnApplication::UpdateAgain};
  DecompressPatch();
}

// The game asks for it while it runs. It has to go first: what is open and known of the old content would hide the new.
void ZarnApplication::UpdateAgain() {
  RestartMod::ShowLaunchScreen();
  // Put off to a later frame, so that the restart doesn't tear the modules down inside the very
  // call that asked for it.
  Common::External::NextFrameOnce(&RestartMod::TryInGameRestart);
}

void ZarnApplication::DecompressPatch() {
  GameMain::Inst()->resSync->Begin();
  // Nobody awaits the task that InitResource returns, so it has to catch and report its own
  // exceptions.
  DecompressHandler::DecompressPatchZip({this, [this] { InitResource(); }});
}

STTask<> ZarnApplication::InitResource() {
  // On a restart the flag is still set from the last launch; clearing it stops Update while the
  // content changes.
  _engineReady = false;
  try {
    co_await UpdateContent();
    GameMain::Inst()->resSync->ShowTips(ResSyncLogic::ResSyncTips::PRELOADING);
    ZarnThird::SDKUtils::Inst().SDKSendEventLog(ZarnThird::SDKUtils::AD_POINT_STARLOAD);
    // After the content update and before any module exists, so that modules start with the
    // patches in place.
    LoadPatch();

    InitAudio();
    using UI = VlkGame::Facade::UI::Externals;
    UI::LayerDefUI = UI::LayerOutUI = UI::LayerDefEffect = LayerConst::Layer_UI;
    // There is no co_await from here on, so no frame can come between setting the flag and the end
    // of the launch.
    InitializeEngine();
    Trace(Analytics::LogEventKey::launchModukesStart);
    LaunchModules();
    Trace(Analytics::LogEventKey::launchModukesComplete);
    Trace(Analytics::LogEventKey::gameStartUp);
    Facade::Game::GameStartup();
  } catch (...) {
    D2::LogImportant("ZarnApplication.OnEngineReady Exception: " + host::ExceptionText(), host::LogType::Exception);
    ResSyncLogic::LoadErrorShowTips();
  }
  // Reached after success and failure alike, so a failed start that left no modules behind can be
  // tried again through OnEngineReady.
  starting_ = false;
}

STTask<> ZarnApplication::UpdateContent() {
  std::string packaged = host::Folders::PackagedAssets();
  // Without packaged content there is nothing to register or update, and the start goes on with
  // the patches.
  if (packaged.empty()) co_return;
  auto* resources = root->GetComponent<StandardResourceManager>();
  if (GameConfig::IsAAB()) co_await ResourceManagerExtensions::AddLocalGoogleAssetProvider(resources, kBundleMap, 0);
  else co_await ResourceManagerExtensions::AddLocalAssetProvider(resources, packaged, kBundleMap, 0);
  D2::LogImportant("开始更新, isBundleEncrypt=False");
  ResSyncLogic& sync = *GameMain::Inst()->resSync;
  // The sync has to know the package's folder and map before CheckUpdate runs.
  sync.SetLocalBundleInfo(packaged, kBundleMap);
  co_await sync.CheckUpdate();
  D2::LogImportant("更新结束");
}

void ZarnApplication::UnloadPatch() { HotFixPatches::Unload(); }
void ZarnApplication::LoadPatch() { HotFixPatches::Load(); }

void ZarnApplication::InitializeEngine() {
  _engineReady = true;
  D2::LogImportant("ZarnApplication.InitializeEngine");
}

// Without the audio manager or the CRIWARE object this logs an error and returns; the launch goes
// on.
void ZarnApplication::InitAudio() {
  using namespace Velkin::Criware;
  IAudioManager* audio = AudioManagerExtensions::GetAudioManager(root);
  if (!audio) return D2::LogImportant("audioMgr Init Error!", host::LogType::Error);
  host::GameObject* object = host::GameObject::Find("CRIWARE");
  if (!object) return D2::LogImportant("audioMgr Error!, Please Add Criware Obj", host::LogType::Error);
  CriwareAudioManagerExtensions::InitializeCriware(audio, object, "Zarn.acf", "cuesheet.bin", CriwareAudioSettings::Default,
                                                   "DspBusSetting_0");
  CriwareAudioManagerExtensions::SetCheckResDownload(audio, &CheckAudioResDownload);
  // Films ask the same function as sounds, so both start missing downloads in one way.
  VlkGame::GameCriVideo::ResDownloadChecker = &CheckAudioResDownload;
}

// Of three bundles, a on the device, b being fetched and c neither, only c is handed to the
// download, and the answer is false because of b and c. It doesn't wait, so a caller has to ask
// again later. While IsBundleDownloadOk has no handler, everything counts as present.
bool ZarnApplication::CheckAudioResDownload(const std::unordered_set<std::string>& bundleNames) {
  auto& here = Facade::Game::IsBundleDownloadOk;
  auto* resources = Velkin::Vlk::Root()->GetComponent<StandardResourceManager>();
  bool complete = true;
  std::vector<std::string> missing;
  for (const std::string& name : bundleNames) {
    if (!here || here(name)) continue;
    complete = false;
    // Without a resource manager nobody can tell what is being fetched, so the bundle counts as
    // missing.
    if (!resources || !resources->BundleIsInDownLoad(name)) missing.push_back(name);
  }
  if (!missing.empty() && AdditionalResourceLogic::Instance) AdditionalResourceLogic::Instance->BeginDownload(&missing, true);
  return complete;
}

void ZarnApplication::Update() {
  if (!_engineReady) return;
  try {
    // Runs before the modules' turn, so that a deferred call such as the restart doesn't change
    // the module list while it is being walked. An exception here costs the rest of this frame,
    // but not the next one.
    Common::External::RunNextFrame();
    ModuleMgr::Inst().Update();
    CountFrame();
    using host::Input;
    // One button counts per frame, the lowest: if 0 and 1 go down together, 1 isn't reported. -1
    // means none.
    int button = Input::MouseButtonDown(0) ? 0 : Input::MouseButtonDown(1) ? 1 : Input::MouseButtonDown(2) ? 2 : -1;
    if (button >= 0) Facade::UI::OnMouseDown(button);
    if (button == 0) Facade::UI::OnPositionDown(Input::MousePosition().x, Input::MousePosition().y, 0);
  } catch (...) {
    D::Error("ZarnApplication Update" + host::ExceptionText());
  }
}

// Averages over windows of at least a second: 61 frames in 1.02 seconds give 59, as the fraction
// is cut off. Until a window is full, lastFPS keeps its value. lastFrameTime begins at 0, so the
// first call closes a huge window with 0 frames per second and starts the first real one.
void ZarnApplication::CountFrame() {
  ++frameCount;
  double now = double(host::Clock::UtcMilliseconds()) / 1000, passed = now - lastFrameTime;
  if (passed < 1) return;
  lastFPS = int(frameCount / passed);
  frameCount = 0;
  lastFrameTime = now;
}

void ZarnApplication::LateUpdate() { ModuleMgr::Inst().LateUpdate(); }
void ZarnApplication::FixedUpdate() { ModuleMgr::Inst().FixedUpdate(); }

void ZarnApplication::OnApplicationQuit() {
  try {
    ModuleMgr::Inst().Dispose();
  } catch (...) {
    D::Error(host::ExceptionText());
  }
  // No Update follows any more, so what was put off, also by the modules' disposal, runs now, even
  // if Dispose threw.
  Common::External::RunNextFrame();
}

}  // namespace SlgGame
