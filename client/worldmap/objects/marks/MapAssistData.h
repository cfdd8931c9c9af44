#pragma once
// The marks on the map, as the server tells them. Changes are raised on Facade::MapAssist: bookmarks under their MarkerId,
// the alliance's marks under their OnlyId. A mark is gone after its deletion and after the next full list.
#include <map>
#include <memory>
#include <vector>

#include "worldmap/objects/marks/MapMarkInfo.h"
#include "worldmap/objects/player/ZarnDataBaseMain.h"

namespace SlgGame {

namespace Message {
class SCMapMarker;
}

class MapAssistData : public ZarnDataBaseMain {
 public:
  using Marks = std::vector<MapMarkInfo*>;
  using MarksById = std::map<int64_t, std::unique_ptr<MapMarkInfo>>;
  using MarksByPos = std::map<int32_t, MapMarkInfo*>;  // by GetMarkKey; of several the later
  enum Operation : int32_t { All = 1, Update, Add, Delete };

  static MapAssistData& Inst();

  static int64_t CurMoveCityVersion;  // of the mark at which the alliance musters
  static std::vector<std::string> MapConfigInexList;
  static int32_t MapConfigIDToInt(std::string_view mapConfig);
  static int64_t GenID(int64_t id, int32_t serverId, std::string_view mapConfig);
  // Exact for marker ids below 10,000.
  static void FromGenIDGetOtherInfo(int64_t genId, int32_t& serverId, std::string& mapConfig, int64_t& markerId);
  static int32_t GetMarkKey(int32_t x, int32_t y) { return int32_t(uint32_t(x) << 16) | y; }
  static int32_t GetMarkKey(host::Vec2 pos);

  int64_t LastUseTime = 0;  // of the last muster
  // At the last full list.
  std::string CurrentMapConfigId;
  int32_t CurrentServerId = 0;

  void Init() override;
  void Dispose() override;
  void Clear(int clearMode) override;
  void ClearBookMarkData() { ClearMarks(eMapMarkType::BookMark); }
  void ClearAlncData() { ClearMarks(eMapMarkType::AlncMark); }

  void Recv(const Message::SCMapMarker& message);
  void UpdateAlncTime(int64_t time) { LastUseTime = time; }
  void UpdateCurMoveCityVersion();
  void UpdateCurentCanshowMarkInfos();
  void OnLangChanged();
  void OnCrossServerOrSceneStateChg(int32_t serverId, const std::string& mapConfId, int32_t activityId);

  // Among those of the map that is shown. `markId` is -1 for none.
  MapMarkInfo* GetMarkInfo(const host::Vec3& pos, eMapMarkType type, int64_t& markId) const;
  MapMarkInfo* GetMarkInfoConfigID(int32_t configID, eMapMarkType type) const;
  int32_t GetBookMarkCount() const { return int32_t(book_.shown.size()); }
  int32_t GetAlncMarkCount() const { return int32_t(alliance_.shown.size()); }
  // Among all.
  MapMarkInfo* GetMarkInfoByMarkID(int64_t markId, eMapMarkType type) const;
  MapMarkInfo* GetMarkInfoByMarkMapID(int64_t markId, eMapMarkType type) const { return GetMarkInfoByMarkID(markId, type); }
  MapMarkInfo* MusterMark() const;

  const Marks& BookMarkInfos() const { return book_.all; }
  const Marks& CanShowBookMarkInfos() const { return book_.shown; }
  const MarksById& BookMarkDic() const { return book_.byId; }
  const MarksByPos& PosBookMarkDic() const { return book_.byPos; }
  const Marks& AlncMarkInfos() const { return alliance_.all; }
  const Marks& CanShowAlncMarkInfos() const { return alliance_.shown; }
  const MarksByPos& PosAlncMarkDic() const { return alliance_.byPos; }

 private:
  struct Shelf {
    Marks all, shown;
    MarksById byId;
    MarksByPos byPos;
    void Unplace(const MapMarkInfo* mark);
  };
  Shelf& ShelfOf(eMapMarkType type) { return type == eMapMarkType::AlncMark ? alliance_ : book_; }
  const Shelf& ShelfOf(eMapMarkType type) const { return type == eMapMarkType::AlncMark ? alliance_ : book_; }
  MapMarkInfo& Put(eMapMarkType type, int64_t key, const Message::MapMarkerMsg& marker, bool shown);
  void RecvAll(eMapMarkType type, const Message::SCMapMarker& message);
  void RecvOne(eMapMarkType type, const Message::SCMapMarker& message);
  void RecvDelete(eMapMarkType type, const Message::SCMapMarker& message);
  void ClearMarks(eMapMarkType type);

  Shelf book_, alliance_;
};

}  // namespace SlgGame
