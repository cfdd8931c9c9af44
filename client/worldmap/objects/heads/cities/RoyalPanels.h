/*
 * Declares the labels of the royal city and its towers on a common base that adds the holder's
 * server to a city panel. The base turns a holder into a name and a side; the two panels below
 * supply the state of the war and what is visible at which distance.
 */
#pragma once
#include "worldmap/objects/heads/cities/CityPanel.h"

namespace SlgGame {

class MapObjRoyalCityInfoComponent;

// In the royal city's war, alliances of other servers can be holders too.
class RoyalPanel : public CityPanel {
 public:
  void OnInit() override;

 protected:
  static Side TextSide(int64_t allianceId, int32_t serverId);  // nobody's for another alliance of the player's server
  // Expects m_Service to be hidden already, since it only ever turns it on.
  void ShowHolder(int64_t allianceId, int32_t serverId, const std::string* nick);
  void HideAll() override;

 private:
  Node m_Service;
  Label m_TxtService;
};

class UI3DRoyalCityCenter : public RoyalPanel {
 public:
  static constexpr const char* kTemplate = "UI-3DRayolCityName.prefab";

  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  using War = MapObjRoyalCityInfoComponent;
  struct Progress {
    Bar bar;
    CountDown time;
  };

  void HideAll() override;
  void ShowOpenCity(const MapCity& city) override;
  void OnViewDist(bool far, float distance) override;
  void CountTo(int64_t end, const char* key);
  void ShowOccupation(const War& war);

  Node m_Occupy, m_State;
  Label m_TxtUnion;
  Progress green_, blue_, red_;  // for the player's alliance, his server, and all others
  Image m_Img, m_Lod4Img, m_ImgTime;
  CountDown m_TxtOccupy;
  // Both are in seconds and stay 0 if the table has no row for them.
  int64_t m_MaxSecond = 0, _startTime = 0;
  // What the state allows; OnViewDist still hides the blocks from afar.
  bool _isOccupyVisible = false, _isStateVisible = false;
};

class UI3DRoyalCityTowerCenter : public RoyalPanel {
 public:
  static constexpr const char* kTemplate = "UI-3DRoyalCityPylon.prefab";

  void OnInit() override;

 private:
  void HideAll() override;
  void ShowOpenCity(const MapCity& city) override;
  void OnViewDist(bool far, float) override;

  Node m_Content, m_StateArea;
  CountDown m_TxtTime;
  bool _isVisible = false;
};

}  // namespace SlgGame
