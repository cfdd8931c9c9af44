// The game's modules, in the order in which they start and run.
#include "app/CommonInputEventHandler.h"
#include "app/D2.h"
#include "app/GameInitMod.h"
#include "app/InputMod.h"
#include "app/LoadProgress.h"
#include "app/RestartMod.h"
#include "app/TimeMod.h"
#include "app/TimerModPasueBack.h"
#include "app/ZarnApplication.h"
#include "app/facade/Game.h"
#include "army/BattleMod.h"
#include "army/HomeAIMod.h"
#include "audio/GameAudioMod.h"
#include "audio/StoryMod.h"
#include "audio/TimelineAnimationMod.h"
#include "battle/BattleReplaceAotMod.h"
#include "battle/FakeMapObjMod.h"
#include "battle/HBattleMod.h"
#include "battle/HBattleSkillEffect.h"
#include "data/LocalStorageMod.h"
#include "diagnostics/MsgLogMod.h"
#include "engine/core/CountDownMod.h"
#include "engine/core/ModuleMgr.h"
#include "engine/core/TimerMod.h"
#include "host/base/Format.h"
#include "localization/LangMainMod.h"
#include "localization/TextMeshMod.h"
#include "net/MessageDispatch.h"
#include "net/NetMod.h"
#include "render/APMod.h"
#include "render/CameraMgr.h"
#include "render/EffectMgr.h"
#include "render/GraphicsSettingMod.h"
#include "render/QualityMod.h"
#include "render/ShaderMod.h"
#include "resources/pools/DynamicResMod.h"
#include "resources/preload/PreLoadMod.h"
#include "ui/framework/FrameMgr.h"
#include "worldmap/objects/BattleUIMod.h"
#include "worldmap/objects/CollapsibleAnimationMod.h"
#include "worldmap/objects/CollapsibleMod.h"
#include "worldmap/objects/GameSceneUIMod.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MarchLinePoolMod.h"
#include "worldmap/objects/TerritoryMod.h"
#include "worldmap/view/AmbientMgr.h"
#include "worldmap/view/AmbientTransition.h"
#include "worldmap/view/IGameObjMgr.h"
#include "worldmap/view/TimeOfDayMgr.h"

namespace SlgGame {

void ZarnApplication::LaunchModules() {
  D2::LogImportant("ZarnApplication.LaunchModules Begin");
  auto& modules = VlkGame::ModuleMgr::Inst();
  ownModules_.clear();
  auto add = [&](VlkGame::VlkModule& module) { modules.AddModule(&module); };
  auto make = [&]<class T>(std::unique_ptr<T> module) {
    modules.AddModule(module.get());
    ownModules_.push_back(std::move(module));
  };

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
  add(VlkGame::MessageDispatch::Instance());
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
  add(Velkin::BigSceneFx::View::IGameObjMgr::Inst());
  add(Collapsiable::CollapsibleMod::Inst());
  add(BattleMod::Inst());
  add(BattleUIMod::Inst());
  add(LangMainMod::Inst());
  add(LoadProgressHelper::Inst());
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
  make(std::make_unique<HBattleMod>());
  make(std::make_unique<HBattleSkillEffect>());
  make(std::make_unique<BattleReplaceAotMod>());
  make(std::make_unique<FakeMapObjMod>());

  modules.Start();
  Facade::Game::OnModuleMgrStart();
  D2::LogImportant(host::Format("ZarnApplication.LaunchModules End, ModuelCount={0}", modules.AllMods().size()));
}

}  // namespace SlgGame
