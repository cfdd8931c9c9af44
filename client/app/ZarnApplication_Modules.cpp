// The game's modules, in the order in which they start and run.
#include "app/BridgeCode.h"
#include "app/GameInitMod.h"
#include "app/RestartMod.h"
#include "app/ZarnApplication.h"
#include "army/BattleMod.h"
#include "army/home/HomeAIMod.h"
#include "audio/game/GameAudioMod.h"
#include "audio/timeline/StoryMod.h"
#include "battle/frames/BattleReplaceAotMod.h"
#include "battle/frames/HBattleMod.h"
#include "battle/frames/HBattleSkillEffect.h"
#include "data/LocalStorageMod.h"
#include "diagnostics/messages/MsgLogMod.h"
#include "engine/core/CountDownMod.h"
#include "engine/core/ModuleMgr.h"
#include "engine/core/TimerMod.h"
#include "facade/Game.h"
#include "game/LoadProgress.h"
#include "game/TimeMod.h"
#include "game/TimerModPasueBack.h"
#include "game/input/CommonInputEventHandler.h"
#include "game/input/InputMod.h"
#include "host/base/Format.h"
#include "localization/LangMainMod.h"
#include "localization/TextMeshMod.h"
#include "net/MessageDispatch.h"
#include "net/NetMod.h"
#include "render/camera/CameraMgr.h"
#include "render/effects/EffectMgr.h"
#include "render/quality/APMod.h"
#include "render/quality/GraphicsSettingMod.h"
#include "render/quality/QualityMod.h"
#include "render/quality/ShaderMod.h"
#include "resources/pools/DynamicResMod.h"
#include "resources/preload/PreLoadMod.h"
#include "ui/framework/FrameMgr.h"
#include "util/D2.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/heads/lines/MarchLinePoolMod.h"
#include "worldmap/objects/heads/popups/BattleUIMod.h"
#include "worldmap/objects/home/CollapsibleMod.h"
#include "worldmap/objects/home/animation/CollapsibleAnimationMod.h"
#include "worldmap/objects/sync/FakeMapObjMod.h"
#include "worldmap/objects/territory/TerritoryMod.h"
#include "worldmap/objects/timelines/TimelineAnimationMod.h"
#include "worldmap/view/environment/AmbientMgr.h"
#include "worldmap/view/environment/AmbientTransition.h"
#include "worldmap/view/environment/TimeOfDayMgr.h"

namespace SlgGame {

// Registers everything first and starts it afterwards in one go. An exception goes up to
// InitResource, which logs it and shows the load error; the End entry is then absent from the log.
void ZarnApplication::LaunchModules() {
  D2::LogImportant("ZarnApplication.LaunchModules Begin");
  auto& modules = VlkGame::ModuleMgr::Inst();
  // Destroys the modules made for the launch before. The manager holds plain pointers to them, so
  // its list must be empty by now; OnEngineReady sees to that by going on only when AllMods is
  // empty.
  ownModules_.clear();
  // For modules that live elsewhere, as shared instances. The manager gets a plain pointer, and
  // ownModules_ doesn't know them, so they outlast a restart and whatever they keep has to be
  // reset by other means than destruction.
  auto add = [&](VlkGame::VlkModule& module) { modules.AddModule(&module); };
  // For modules that shall begin each launch with fresh state.
  auto make = [&](std::unique_ptr<VlkGame::VlkModule> module) {
    // The pointer is taken before the move empties `module`. It stays valid when the vector grows,
    // since that moves the unique_ptrs and not the modules.
    modules.AddModule(module.get());
    ownModules_.push_back(std::move(module));
  };

  // The order of these lines is behaviour, not taste: a new module belongs after those whose start
  // or update it builds on.
  make(std::make_unique<APMod>());
  add(MsgLogMod::Inst());
  add(QualityMod::Inst());
  add(TimeMod::Inst());
  add(VlkGame::FrameMgr::Inst());
  add(InputMod::Inst());
  add(VlkGame::CountDownMod::Inst());
  add(VlkGame::TimerMod::Inst());
  add(TimerModPasueBack::Inst());
  add(LocalStorageMod::Inst());
  add(DynamicResMod::Inst());
  // Before every module that listens to server messages: what a module registers earlier is lost without a word.
  add(VlkGame::MessageDispatch::Instance());
  // Stands after MessageDispatch and before NetMod, so it is started between the two.
  make(std::make_unique<GameInitMod>());
  add(VlkGame::NetMod::Instance());
  add(GraphicsSettingMod::Inst());
  add(ShaderMod::Inst());
  make(std::make_unique<CommonInputEventHandler>());
  add(CameraMgr::Inst());
  add(GameAudioMod::Inst());
  add(Velkin::BigSceneFx::AmbientTransition::Inst());
  add(Velkin::BigSceneFx::AmbientMgr::Inst());
  add(Velkin::BigSceneFx::TimeOfDayMgr::Inst());
  add(TerritoryMod::Inst());
  make(std::make_unique<TextMeshMod>());
  // Goes past add and make, so nothing that it brings is owned by ownModules_. Its place among
  // these lines still decides when its code runs.
  BridgeCode::AddAOTInternalModule();
  add(Collapsiable::CollapsibleMod::Inst());
  add(BattleMod::Inst());
  add(BattleUIMod::Inst());
  add(LangMainMod::Inst());
  add(LoadProgressHelper::Inst());
  // After NetMod: so the map asks for its surroundings in the frame that loads it. A frame later it would ask for the far
  // view that its camera begins with.
  add(MapModMain::Inst());
  add(Preload::PreLoadMod::Inst());
  add(Zarn::Effect::EffectMgr::Inst());
  add(GameSceneUIMod::Inst());
  add(Collapsiable::CollapsibleAnimationMod::Inst());
  add(HomeAIMod::Inst());
  add(RestartMod::Inst());
  add(MarchLinePoolMod::Inst());
  add(TimelineAnimationMod::Inst());
  add(StoryMod::Inst());
  add(HBattleMod::Inst());
  add(HBattleSkillEffect::Inst());
  add(BattleReplaceAotMod::Inst());
  add(FakeMapObjMod::Inst());

  // Only now, so that each module finds the whole list registered when its own start runs.
  modules.Start();
  // Handlers of this event can count on started modules. GameStartup comes later, from
  // InitResource, once this method has returned.
  Facade::Game::OnModuleMgrStart();
  // The manager's own count: the 39 modules passed to add and the four to make, and also those
  // registered by others.
  D2::LogImportant(host::Format("ZarnApplication.LaunchModules End, ModuelCount={0}", modules.AllMods().size()));
}

}  // namespace SlgGame
