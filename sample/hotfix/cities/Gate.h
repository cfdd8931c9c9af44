#pragma once
#include "facade/Wiring.h"
#include "worldmap/objects/cities/buildings/CityBuildingBase.h"
#include "worldmap/objects/cities/buildings/CityBuildingContentBase.h"
#include "worldmap/objects/cities/buildings/MarchOpCompontent.h"

namespace SlgGame::Hotfix {

// A city's gate: it pulses when it is tapped, and shows its rings when a march is aimed at it.
class Gate : public CityBuildingBase {
 public:
  Gate(SlgGame::MapCity* city, int32_t row);
  ~Gate() override;
  eMapObjType ObjType() const override { return eMapObjType::City; }
  void Update();  // follows the city's picture, which comes and goes

 private:
  void Wire(Wiring wire);
  bool LiesUnder(int x, int y) const;
  void Tapped(int x, int y);
  void Aimed(int x, int y, bool letGo);
  void AimLost();

  CityBuildingContentBase picture_;
  Ref<host::GameObject> model_;
  MarchOpCompontent target_;
  bool aimedAt_ = false;
};

}  // namespace SlgGame::Hotfix
