#pragma once
#include "worldmap/view/components/GameObj_Command.h"
#include "worldmap/view/visuals/components/FSM.h"

namespace Velkin::BigSceneFx::View {

class MapLodFSMParam;

// Reloads a loaded visual even where the name is the same.
class LoadNewResCmd : public GameObj_Command<LoadNewResCmd> {
 public:
  std::string NewResName;
  void Execute(IGameObj& obj) override;
  void Release() override { GameObj_Command::Release(this); }
};

class VisibleCmd : public GameObj_Command<VisibleCmd> {
 public:
  bool Visible = false;
  void Execute(IGameObj& obj) override;
  void Release() override { GameObj_Command::Release(this); }
};

class RenderVisible : public GameObj_Command<RenderVisible> {
 public:
  bool Visible = false;
  void Execute(IGameObj& obj) override;
  void Release() override { GameObj_Command::Release(this); }
};

class MapLodFSMState : public FSMState<IGameObj> {
 public:
  std::vector<IGameObj_Command*> EnterCommandList, ExitCommandList;

  void OnEnter(FSMState*, bool) override { Run(EnterCommandList); }
  void OnExit(FSMState*) override { Run(ExitCommandList); }
  void OnDestroy() override;

 private:
  void Run(const std::vector<IGameObj_Command*>& commands) const;
};

// Changes a visual with the map's level of detail: each level that its record names is a state. Other levels change nothing.
class MapLodFSM : public FSM {
  DESCRIBE_AS("Velkin.BigSceneFx.View.MapLodFSM", MapLodFSM, FSM)

 public:
  // Takes the record over. The states are built at the next load, before the render starts on its resource.
  void SetParam(MapLodFSMParam* param);
  bool BuildState(const MapLodFSMParam& param);
  void OnMapLodChange(int32_t lod);

  void Start() override { DebugLog = true; }
  void OnLoad() override;
  void OnDestroy(bool isReload) override;
  void OnEnterCacheState() override { _cached = true; }
  void OnExitCacheState() override;

 private:
  void DropStates();

  MapLodFSMParam* _lodParam = nullptr;
  bool _built = false, _hasStates = false, _subscribed = false, _cached = false;
  int32_t _missedLod = 0;  // while it was in the cache
};

}  // namespace Velkin::BigSceneFx::View
