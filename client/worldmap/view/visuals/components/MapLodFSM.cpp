/*
 * Turns a record of commands per map level into states, one for each level it names, and moves
 * between them as the level changes. OnLoad subscribes and builds, OnMapLodChange picks the state,
 * and the commands show, hide or load the visual anew. A command may thus start a load while its
 * own state is being entered, and the flags here allow for that.
 */
#include "worldmap/view/visuals/components/MapLodFSM.h"

#include "facade/BigScene.h"
#include "host/base/Format.h"
#include "worldmap/view/visuals/IGameObj.h"
#include "worldmap/view/visuals/MapLodFSMParam.h"

namespace Velkin::BigSceneFx::View {
namespace {

template <class Command>
Command* Showing(bool visible) {
  Command* command = Command::Get();
  command->Visible = visible;
  return command;
}

IGameObj_Command* MakeCommand(const MapLodFSMParam::CmdDescription& description) {
  using CmdType = MapLodFSMParam::CmdType;
  switch (description.cmdType) {
    // 1 shows; any other number hides.
    case CmdType::Visible: return Showing<VisibleCmd>(description.intParam == 1);
    case CmdType::RenderVisible: return Showing<RenderVisible>(description.intParam == 1);
    case CmdType::LoadNewRes: {
      LoadNewResCmd* command = LoadNewResCmd::Get();
      command->NewResName = description.strParam;
      return command;
    }
    case CmdType::CustomerAction: throw std::invalid_argument("BuildState: CustomerAction");
  }
  throw std::invalid_argument("BuildState: " + ToText(description.cmdType));
}

}  // namespace

void LoadNewResCmd::Execute(IGameObj& obj) {
  obj.ResName(NewResName);
  // Whoever waits for the load that this one replaces must still hear of it.
  obj.Load(obj.IsLoaded(), obj.IsLoading() ? obj.OnLoadResource() : nullptr);
}

void VisibleCmd::Execute(IGameObj& obj) { obj.Visible(Visible); }
void RenderVisible::Execute(IGameObj& obj) { obj.RenderVisible(Visible); }

// The size is read anew at each step: if a command destroys the visual, OnDestroy clears the list
// and the loop ends.
void MapLodFSMState::Run(const std::vector<IGameObj_Command*>& commands) const {
  for (size_t i = 0; i < commands.size(); ++i) commands[i]->Execute(*Owner);
}

void MapLodFSMState::OnDestroy() {
  for (auto* list : {&EnterCommandList, &ExitCommandList}) {
    for (IGameObj_Command* command : *list) command->Release();
    list->clear();
  }
}

// Takes over the release of param. The states are built from it at the next OnLoad, not here.
void MapLodFSM::SetParam(MapLodFSMParam* param) {
  if (param == _lodParam) return;
  if (_lodParam) _lodParam->Release();
  _lodParam = param;
  _built = false;
}

bool MapLodFSM::BuildState(const MapLodFSMParam& param) {
  int32_t startLod = Facade::Common::CurrentMapLod ? Facade::Common::CurrentMapLod() : 0;
  for (const auto& description : param.CmdDescriptionList) {
    // Several entries may share a level: the first makes the state, and the rest add their
    // commands to it in order. With no entry for the current level there is no start state.
    if (!FindState(description.lod)) AddState(std::make_shared<MapLodFSMState>(), description.lod, description.lod == startLod);
    if (auto* state = FindState<MapLodFSMState>(description.lod))
      (description.isEnter ? state->EnterCommandList : state->ExitCommandList).push_back(MakeCommand(description));
  }
  return true;
}

void MapLodFSM::OnLoad() {
  if (!std::exchange(_subscribed, true)) Facade::Common::OnMapLodChangd += {this, &MapLodFSM::OnMapLodChange};
  // The start state may begin another load from within this one.
  if (!_lodParam || std::exchange(_built, true)) return;
  if (_hasStates) DropStates();  // of the record before
  _hasStates = true;
  BuildState(*_lodParam);
  Init();
}

void MapLodFSM::OnMapLodChange(int32_t lod) {
  State* state = Enable() ? FindState(lod) : nullptr;
  // In the cache only the latest level with a state is kept: 1, 2, 3 in turn leads to a single
  // move to 3.
  if (state && _cached) _missedLod = lod;
  else if (state) Translate(state);
}

void MapLodFSM::OnExitCacheState() {
  _cached = false;
  if (State* missed = FindState(std::exchange(_missedLod, 0)); missed && missed != CurrentState()) Translate(missed);
}

void MapLodFSM::OnDestroy(bool isReload) {
  // A record that came since the last load is meant for the next.
  if (isReload && !_built) return;
  SetParam(nullptr);
  if (isReload) return;
  if (std::exchange(_subscribed, false)) Facade::Common::OnMapLodChangd -= {this, &MapLodFSM::OnMapLodChange};
  _cached = false;
  _missedLod = 0;
  Enable(false);
  DropStates();
}

void MapLodFSM::DropStates() {
  _hasStates = false;
  CurrentState(nullptr);  // its exit commands could load the visual again
  // Called by its class name, because the override here would call DropStates again.
  FSM::OnDestroy(false);
}

}  // namespace Velkin::BigSceneFx::View
