#pragma once
// Opens the player's castle into his town as the camera comes down to it, and folds it as the camera leaves.
#include <map>

#include "engine/core/VlkModule.h"
#include "facade/Wiring.h"
#include "sample/hotfix/home/Builders.h"
#include "sample/hotfix/town/Townsfolk.h"
#include "worldmap/objects/home/eCollapsibleState.h"

namespace SlgGame::Hotfix {

class HomeMod : public VlkGame::VlkModule, public host::Tracked {
 public:
  static HomeMod& Inst();

  void Enter();  // from anywhere on the map
  // True in the town, where a tap on a house sends the builders.
  bool TakesTap(host::Vec2 point);
  // True on the ground that the half-open castle's town covers.
  bool Covers(const host::Vec3& ground) const;

  void Start() override;
  void Update() override;
  void Dispose() override;
  bool NeedUpdate() const override { return true; }

 private:
  using Root = Collapsiable::CollapsibleRoot;
  using State = Collapsiable::eCollapsibleState;

  void Wire(Wiring wire);
  void CheckTown(Root* root);
  void AskForPlan(Root* root);
  void Build(Root& root, std::string_view plan);
  IHomeBuildingModel* FindBuilding(int64_t id, bool isMine);
  void StateChanged(int64_t castle, State now, State before);
  void BeginMorph(bool goesIn);
  void SwitchHome(bool inside);
  void Descend();
  void Welcome();
  void Populate();
  void FollowCamera();
  void Grow();

  State state_ = State::Collapsed;
  bool goesIn_ = false;
  double sentOutUntil_ = 0;
  float distance_ = 0;  // of the camera, a frame ago
  std::map<int64_t, CollapsibleHomeBuildingImpl> buildings_;
  Builders builders_;
  Townsfolk folk_;
};

}  // namespace SlgGame::Hotfix
