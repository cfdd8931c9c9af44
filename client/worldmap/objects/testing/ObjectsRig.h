#pragma once
// For tests and benchmarks: a loaded map with MapModMain running on it, an empty config database, and in place of the
// connection a list of what was sent. The player is kPlayer on server 1, map "1"; the camera looks at kStart from 50.
//
//   auto mine = Record(300001, 2, 0);  mine->Mine(...);      the header is done; the place is counted from kStart
//   MapObjBase* obj = Show(mine);                           through a real view, until its content shows
//   Change(mine, eSMOCT_Del);
#include "facade/Message.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "worldmap/objects/model/MapObjBase.h"
#include "worldmap/view/testing/ViewRig.h"

namespace VlkGame {
class AbstractModule;
}

namespace SlgGame {

class MapModMain;
class MapObjMgrMod;
class PlayerBaseDataMain;

class ObjectsRig : public Velkin::BigSceneFx::ViewRig {
 public:
  template <class T>
  using Held = Message::Held<T>;
  using Records = std::vector<Held<Message::MapObject>>;
  static constexpr int64_t kPlayer = 100'001;

  // `rows` as for Rows: they are there before the map loads.
  explicit ObjectsRig(Files files = {}, std::string_view rows = "{}");
  ~ObjectsRig() override;

  // Starts another module, which then takes part in the frames.
  void Run(VlkGame::AbstractModule& other);
  // R"({"Map_Mark": [{"id": 1, "MarkType": 2}]})"
  static void Rows(std::string_view json);

  static Held<Message::MapObject> Record(int64_t id, float east = 0, float north = 0);

  void Recv(const Facade::Message::Object& message) { handlers_[int32_t(message->MessageID())](message); }
  // Sends a request for the view, and answers its serial.
  int32_t Ask();
  static Held<Message::SCRetSimpleMapData> SimpleReply(int32_t serial, const Records& records, int32_t messages = 1);
  static Held<Message::SCRetFullMapData> FullReply(int32_t serial, const Records& records, int32_t messages = 1);
  // A whole view that holds these. No frame passes.
  void View(const Records& records);
  // Those of earlier views go out of sight: show several together.
  void Show(const Records& records);
  MapObjBase* Show(const Held<Message::MapObject>& record);
  // Under the next version. One frame passes.
  void Change(const Held<Message::MapObject>& record, Message::SyncMapObjChangeType type = Message::eSMOCT_Update,
              Message::SyncMapObjReasonType reason = Message::eSMORT_None);
  // Until new nodes are culled and their contents shown. Models load later: wait with Until.
  void Settle();
  // 1 is map level 1, 30 and 50 level 2 (view levels 2 and 3), 200 level 3, 405 level 4.
  void Zoom(float distance);

  // Takes those of that class out of `sent`.
  template <class T>
  std::vector<Held<T>> Sent() {
    std::vector<Held<T>> found;
    std::erase_if(sent, [&](const auto& message) {
      auto copy = T::New();
      return copy->MessageID() == message.first && (found.emplace_back(copy)->MergeFrom(message.second), true);
    });
    return found;
  }

  MapModMain& module;
  MapObjMgrMod& registry;
  PlayerBaseDataMain& player;
  std::vector<std::pair<uint32_t, std::vector<uint8_t>>> sent;
  bool keepSent = true;

 protected:
  std::vector<VlkGame::AbstractModule*> modules_;

 private:
  struct Driver;

  std::map<int32_t, Action<const Facade::Message::Object&>> handlers_;
};

}  // namespace SlgGame
