#pragma once
#include <string>

#include "host/base/Math.h"

namespace SlgGame {

namespace Message {
class MapMarkerMsg;
}
namespace TableMain {
struct TableMap_Mark;
}

enum class eMapMarkType : int32_t { None, BookMark, AlncMark };
enum class eMarkPopupShowType : int32_t { Common, Alnc1v1 };

// A bookmark of the player's, or a mark of his alliance.
class MapMarkInfo {
 public:
  MapMarkInfo(int64_t id, eMapMarkType type) : MarkerId(id), MapMarkType(type) {}

  int64_t MarkerId;
  int64_t OnlyId = 0;  // see MapAssistData::GenID
  eMapMarkType MapMarkType;
  int32_t ServerId = 0;
  std::string MapConfId;
  int64_t Version = 0;
  int32_t CfgId = 0;
  std::string Content;
  bool UseDefaultContent = false;
  host::Vec2 Pos{0};  // x and z
  std::string PlayerName;
  int64_t MakeTime = 0;
  bool isChecked = false;  // for screens

  // Takes what the marker has, and keeps the rest.
  void Recv(const Message::MapMarkerMsg& marker);
  void Localize();  // a text that its kind brings along
  const TableMain::TableMap_Mark* Config() const;
  // Whether it lies in the same whole unit.
  bool CheckPos(float x, float y) const;
  bool CheckPos(const host::Vec3& pos) const { return CheckPos(pos.x, pos.z); }

  // The player hasn't seen it yet. A change reaches the red point, or only with `check`.
  bool NewMark() const { return _newMark; }
  void NewMark(bool isNew);
  void SetNewMark(bool newMark, bool check);

 private:
  bool _newMark = false;
};

}  // namespace SlgGame
