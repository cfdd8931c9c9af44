#pragma once
#include <optional>
#include <vector>

#include "facade/Message.h"
#include "worldmap/objects/MapComponent.h"
#include "worldmap/objects/marks/MapMarkInfo.h"

namespace SlgGame {

// Talks to the server about marks, and keeps the red point of the alliance's.
class MapAssistMod : public MapComponent {
 public:
  static MapAssistMod& Inst();

  void Start() override { Wire(true); }
  void Dispose() override {
    Wire(false);
    _bookMarkCfgIdList.reset();  // a restart brings other rows
    cacheType.reset();
  }

  // The rows of Map_Mark that the player may choose from, and how many marks there may be.
  const std::vector<int32_t>& BookMarkCfgIdList();
  const std::vector<int32_t>& GetAlncMarkCfgIdList(eMarkPopupShowType type);
  int32_t BookMarkLimit() const;
  int32_t AlncMarkLimit() const;

  // Both only on a loaded map.
  void ReqInitData();
  void ReqAllMapMark(bool alliance);
  void ReqDeleteMapMark(int64_t markID, bool alliance);
  void ReqUpdateMapMark(int32_t cfgId, std::string_view content, const host::Vec3& pos, bool isUpdate, int64_t markID,
                        bool alliance);
  // False where the alliance has no mark to muster at.
  bool ReqMusterAlncMember();
  void OnSCMapMarker(const Facade::Message::Object& message);
  void OnSCMusterAlncMember(const Facade::Message::Object& message);

  bool AlncMarkRedPoint() const { return _alncMarkRedPoint; }
  void CalcAlncMarkRedPoint();
  void ClearAlncMarkRedPoint();

 private:
  void Wire(bool on);

  bool _alncMarkRedPoint = false;
  std::optional<std::vector<int32_t>> _bookMarkCfgIdList;
  std::vector<int32_t> _alncMarkCfgIdList;
  std::optional<eMarkPopupShowType> cacheType;  // of that list
};

}  // namespace SlgGame
