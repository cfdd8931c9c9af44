/*
 * Supplies the shared halves of two view states for a march drawn as one vehicle: one that can be
 * selected and tinted, and one that stands in as an icon. Subclasses of the first call Select and
 * RefreshColor, and its OnDisable undoes what those two set up.
 */
#pragma once
// The two states of a march that is one vehicle in its alliance's colour.
#include "worldmap/objects/kinds/moving/MarchSteps.h"

namespace SlgGame {

template <class CONTENT, class MAPOBJ>
class VehicleViewState : public ObjectViewState<CONTENT, MAPOBJ> {
 public:
  void OnDisable(CONTENT* owner) override {
    owner->ResProxy->ReleaseLine();
    owner->ResProxy->Hide3DUI({EHeadUIType::MarchSelected, EHeadUIType::Ctrl});
    // The exchange clears the flag as it reads it, so deselection is reported once, and not for a
    // march nobody had selected.
    if (std::exchange(_isSelect, false)) MarchSteps::ReportSelected(*owner->OBJ, false);
    MarchSteps::LeaveArmy(*owner->ResProxy);
    _color = {};  // as its next army comes
  }
  void OnRefresh3DUI(CONTENT* owner, uint64_t mask) override { owner->ResProxy->UIProxy->OnRefresh(mask); }

 protected:
  void Select(CONTENT* owner, bool isSelect, bool showMenu) {
    _isSelect = isSelect;
    owner->ResProxy->ShowOrHide3DUI(EHeadUIType::Ctrl, showMenu);
    owner->ResProxy->ShowOrHide3DUI(EHeadUIType::MarchSelected, isSelect);
    MarchSteps::ReportSelected(*owner->OBJ, isSelect);
  }
  void RefreshColor(MAPOBJ* march, uint64_t mask) {
    // The cheap mask test comes first; the tint is sent on only when Recolor also returns true.
    if ((mask & MarchSteps::ColorChanged) && MarchSteps::Recolor(_color, march->AllianceColor()))
      StrategyCenter::Color(march, _color);
  }

  bool _isSelect = false;

 private:
  host::Color _color;
};

template <class CONTENT, class MAPOBJ>
class VehicleIconState : public ObjectViewState<CONTENT, MAPOBJ> {
 public:
  void OnEnable(CONTENT* owner) override {
    if (owner->OBJ->IsMy()) owner->ResProxy->Show3DUI(EHeadUIType::LODArmy);
    MarchSteps::ShowOnlyOwn(*owner->ResProxy);
    this->OnRefresh(owner, DataRefreshedBitFlag::All);
  }
  void OnDisable(CONTENT* owner) override {
    if (owner->OBJ->IsMy()) owner->ResProxy->Hide3DUI({EHeadUIType::LODArmy});
  }
};

}  // namespace SlgGame
