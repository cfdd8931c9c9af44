/*
 * Starts a puzzle level with its screen, steps its scheduler and takes both down again. Awake
 * makes the input component, Start hooks up the handlers and the board's view, and only then does
 * Init start the level, so that they are in place for its setup. Init takes a stored config or
 * else reads the asset, and starts nothing if neither is usable. Clear ends the level, while
 * OnDestroy also undoes the hooks made in Start.
 */
#include "puzzle/view/InitLinkGame.h"

#include "host/assets/TextAsset.h"
#include "host/base/Log.h"
#include "host/base/Strings.h"
#include "host/objects/GameObject.h"
#include "puzzle/basics/FrameSchedule.h"
#include "puzzle/basics/LinkGlobalConfig.h"
#include "puzzle/level/Events.h"
#include "puzzle/level/Level.h"
#include "puzzle/view/GeneralInput.h"
#include "resources/TheResources.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

Ref<InitLinkGame> ins;

// The type is a template argument, so each instance is a plain function that OnInitialize can
// take.
template <host::LogType kType>
void Write(const std::string& text) {
  host::Console::Write(kType, text);
}

}  // namespace

REGISTER(InitLinkGame);

InitLinkGame* InitLinkGame::GetInstance() { return ins; }

void InitLinkGame::Awake() {
  ins = this;
  generalInput = gameObject()->AddComponent<GeneralInput>();
}

void InitLinkGame::Start() {
  DisPlayEvents::OnPressUp += {this, &InitLinkGame::OnPressUp};
  DisPlayEvents::OnPressDown += {this, &InitLinkGame::OnPressDown};
  DisPlayEvents::OnMove += {this, &InitLinkGame::OnMove};
  LevelLogicDelegate::Inst().OnWaitStateExit += {this, &InitLinkGame::GiveUp};
  LevelLogicDelegate::Inst().OnLevelSetup += {this, &InitLinkGame::OnLevelSetup};
  displayLevel->Start();  // hears of a new level last: a chain ends on its own board
  lineRoot = host::GameObject::Find("UI Root/UI-Link/mask/root/lines");
  Init();
}

void InitLinkGame::Init() {
  LinkGlobalConfig::OnInitialize(ERuntimeMode::Client, &Write<host::LogType::Error>, &Write<host::LogType::Log>);
  Held<PBLevelSetting> setting = Events::GetConfig(loadLevel_);
  if (!setting) setting = ReadLevel(loadLevel_ && !loadLevel_->empty() ? *loadLevel_ : DefaultLevel);
  if (!setting) return;
  Events::AddConfig(loadLevel_, setting.get());
  // This copy keeps the old level alive, so a new one can't get its address and pass for it.
  const std::shared_ptr<Level> before = serverLevel;
  std::shared_ptr<Level> level = Events::StartLevel(setting.get(), uint32_t(levelSeed_), bounsTypes_);
  if (serverLevel == before) serverLevel = level;  // else somebody who heard of its start has put another in its place
}

Held<PBLevelSetting> InitLinkGame::ReadLevel(const std::string& asset) const {
  auto* resources = Velkin::Resources::TheResources();
  Held<PBLevelSetting> setting = PBLevelSetting::New();
  // Stands if the asset isn't found. Otherwise FaultOf or the exception replaces it, and an empty
  // text means the level can be built.
  std::string fault = "there is no such asset";
  if (auto* file = resources->HasAsset(asset) ? resources->GetAssetSync<host::TextAsset>(asset) : nullptr) {
    try {
      setting->MergeFrom(host::BytesOf(file->Bytes()));
      fault = Level::FaultOf(setting.get());
    } catch (const std::exception& error) {
      fault = error.what();
    }
    resources->ReleaseAsset(asset);
  }
  if (fault.empty()) return setting;
  D::Error("Level {0} can't be built: {1}", asset, fault);
  return nullptr;
}

void InitLinkGame::FixedUpdate() { FrameSchedule::Inst().FixedUpdate(); }

void InitLinkGame::Clear() {
  FrameSchedule::Inst().Clear();
  if (serverLevel) {
    serverLevel->Clear();
    serverLevel->Dispose();
  }
  isGuide = false;
}

void InitLinkGame::OnDestroy() {
  DisPlayEvents::OnPressUp -= {this, &InitLinkGame::OnPressUp};
  DisPlayEvents::OnPressDown -= {this, &InitLinkGame::OnPressDown};
  DisPlayEvents::OnMove -= {this, &InitLinkGame::OnMove};
  LevelLogicDelegate::Inst().OnWaitStateExit -= {this, &InitLinkGame::GiveUp};
  LevelLogicDelegate::Inst().OnLevelSetup -= {this, &InitLinkGame::OnLevelSetup};
  lineList.clear();
  Clear();
  // A screen that opened before this one was gone runs on the same scheduler.
  if (!ins || ins.get() == this) FrameSchedule::Inst(nullptr);
  displayLevel->OnDestroy();
  host::Destroy(generalInput);
}

void InitLinkGame::SetGuideChips(const PositionSet* positions) {
  isGuide = positions;
  if (positions) guidePos = *positions;
  // A guide of four cells asks for at least four chips; without a guide two are enough. guidePos
  // keeps its old cells then, so test isGuide first.
  minLinkCount = positions ? positions->size() : kMinLinkCount;
  displayLevel->SetGuideChips(positions);
}

void InitLinkGame::DisableInput() {
  // Locks the input but leaves the component enabled. Releases aren't told meanwhile, so a chain
  // in hand stays until GiveUp or a release after the lock.
  if (generalInput) generalInput->DefRound(true);
}

void InitLinkGame::EnabeInput() {
  if (generalInput) generalInput->DefRound(false);
}

}  // namespace Assets::AOTAssembly::Game::Link
