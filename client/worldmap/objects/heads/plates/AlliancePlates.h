#pragma once
#include "worldmap/objects/heads/MapHeadWidget.h"
#include "worldmap/objects/heads/RowImage.h"

namespace SlgGame {

class AllianceFlagData;
class MapObjAllianceTrapComponent;
class UIAllianceFlagComponent;

// A name beside an alliance's banner.
class AlliancePlate : public MapHeadWidget {
 public:
  void OnShow(const std::any& param) override;
  void OnHide() override;

 protected:
  void ShowBanner(int64_t allianceId, const AllianceFlagData* banner);

  Node _group;
  Label _textName;
  Ptr<UIAllianceFlagComponent> _flagItem;
  Ref<ObjectDataBase> _objData;
};

// Over fortresses and resource points.
class UI3DAllianceName : public AlliancePlate {
 public:
  void OnInit() override;
  void OnRefresh(uint64_t dataDirtyMask) override;
};

// The tag alone, over flags and fortresses, with a mark while they are built.
class UI3DAllianceNameSmall : public AlliancePlate {
 public:
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  void RefreshBuildState();
  Image _buildIcon;
};

// Everybody sees a trap's name; its alliance also its state.
class UI3DAllianceTrapName : public MapHeadWidget {
 public:
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  void OnViewDist(bool far, float) override;
  void ShowState(const MapObjAllianceTrapComponent& trap, const std::string& name);

  Node nameRoot, trapContent, m_StateArea, m_NameArea;
  Label _Name_txt, m_txtState, m_txtName, m_txtPos;
  Ptr<RowImage> _imgLodIcon;
  CountDown m_txtTime;
  Ref<ObjectDataBase> _mapTrap;
};

}  // namespace SlgGame
