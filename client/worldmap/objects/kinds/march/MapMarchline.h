#pragma once
#include "worldmap/objects/components/moving/MapObjMarchLineComponent.h"
#include "worldmap/objects/kinds/moving/MapSingle.h"

namespace SlgGame {

class MapMarchlineContent;
namespace Message {
class MapObjectMarchLine;
}

// The route of another player's march, which the server sends wherever it crosses the view. It hides while the march shows.
class MapMarchline : public MapSingle {
 public:
  static constexpr KindInfo Kind{
      .type = eMapObjType::MarchLine, .contentFlag = ContentFlags::FocusLod, .states = KindInfo::ModelAt(2, 3)};

  MapMarchline();
  MapMarchlineContent* Content() const;
  const std::vector<host::Vec3>& MarchLinePath() const { return _marchLineData->Path; }
  host::Vec3 MarchEndPoint() const { return _marchLineData->MarchEndPoint(); }
  // Its march knows better whose it is, and against whom.
  void SynMapMarchInfo(int64_t selfAlncId, int64_t targetAlncId);
  void HideBehindItsMarch();  // while that shows its model and its own line
  void TakeOverFromItsMarch();

  eMapObjType ObjType() const override { return Kind.type; }
  using MapSingle::LoadData;
  // Refuses the player's own, and those that don't concern him once the device has as many as it can take.
  bool LoadData(const Message::MapObject& msg) override;
  void OnRefreshEvent(uint64_t& mask) override;
  void CreateNode() override;
  void RemoveNode(bool destroyed) override;
  std::string GetDebugString(bool isDetail) const override { return {}; }

 private:
  void LoadLine(const Message::MapObjectMarchLine& line);
  void Redraw();

  MapObjPlayerInfoComponent* const _playerInfoData;
  MapObjMarchLineComponent* const _marchLineData;
  MapObjRelationComponent* const _relationData;
};

}  // namespace SlgGame
