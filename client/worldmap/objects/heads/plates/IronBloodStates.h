/*
 * Declares two plates that follow a castle, one with a picture for each state it is in and one
 * with a countdown. Both override the same four MapHeadWidget hooks, and both keep a Ref to the
 * castle as a member.
 */
#pragma once
// What has befallen a castle in the iron-blood event.
#include "worldmap/objects/heads/MapHeadWidget.h"

namespace VlkGame {
class GameUIContainer;
}

namespace SlgGame {

class MapCastle;

class UI3DIronBloodBuff : public MapHeadWidget {
 public:
  class BuffItem : public GameUIComponent {
   public:
    void OnInit() override;
    void SetData(std::string_view iconRes);

   private:
    Image _buffIcon;
  };

  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  Ptr<VlkGame::GameUIContainer> _buffContent;
  Ref<MapCastle> _mapCastle;
  // Holds bare pointers and no copies, so each string must outlive its entry here, as a literal
  // does.
  std::vector<const char*> _buffRes;
};

// How long its shield still holds.
class UI3DIronBloodStateTime : public MapHeadWidget {
 public:
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  CountDown _timeTxt;
  Node _timeArea;
  Ref<MapCastle> _mapCastle;
};

}  // namespace SlgGame
