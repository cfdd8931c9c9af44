/*
 * Merges server data into a stored mark and keeps its text, key and new flag consistent. Fields
 * missing from a message keep their values, so a partial update is enough.
 */
#include "worldmap/objects/marks/MapMarkInfo.h"

#include "config/tables/TableMap_Mark.h"
#include "host/base/Numbers.h"
#include "localization/Lang.h"
#include "messages/game/features.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/marks/MapAssistData.h"
#include "worldmap/objects/marks/MapAssistMod.h"

namespace SlgGame {

void MapMarkInfo::Recv(const Message::MapMarkerMsg& marker) {
  if (marker.HasMarkerId()) MarkerId = marker.MarkerId();
  if (marker.HasServerId()) ServerId = marker.ServerId();
  if (marker.HasCfgId()) CfgId = marker.CfgId();
  if (marker.HasContent()) Content = marker.Content();
  if (marker.HasPos()) Pos = MapUtils::MsgMapPosToClientPosV2(marker.Pos());
  if (marker.HasDefaultContent()) UseDefaultContent = marker.DefaultContent();
  // Follows CfgId and UseDefaultContent, which Localize reads, and Content, which it overwrites.
  if (marker.DefaultContent()) Localize();
  if (marker.HasPlayerName()) PlayerName = marker.PlayerName();
  if (marker.HasMarkTime()) MakeTime = marker.MarkTime();
  if (marker.HasVersion()) Version = marker.Version();
  if (marker.HasMapConfId()) MapConfId = marker.MapConfId();
  // Comes last because it is built from three fields that may just have changed.
  OnlyId = MapAssistData::GenID(MarkerId, ServerId, MapConfId);
}

void MapMarkInfo::Localize() {
  // Without a config row the present text stays.
  if (UseDefaultContent && Config()) Content = Lang::Get(Config()->LangName);
}

const TableMain::TableMap_Mark* MapMarkInfo::Config() const { return TableMain::TableMap_Mark::Get(CfgId); }

bool MapMarkInfo::CheckPos(float x, float y) const {
  // Compares whole coordinates, as GetMarkKey does: 3.2 matches 3.9 but not 4.0.
  return host::Truncate(x) == host::Truncate(Pos.x) && host::Truncate(y) == host::Truncate(Pos.y);
}

void MapMarkInfo::NewMark(bool isNew) {
  // The recalculation scans the stored alliance marks, so a mark must be on the shelf before it is
  // flagged.
  if (std::exchange(_newMark, isNew) != isNew) MapAssistMod::Inst().CalcAlncMarkRedPoint();
}

void MapMarkInfo::SetNewMark(bool newMark, bool check) {
  if (MapMarkType != eMapMarkType::AlncMark) return;
  if (check) NewMark(newMark);
  else _newMark = newMark;
}

}  // namespace SlgGame
