#pragma once
// The player's world: connects to its server and knows what lies where the player looks. It asks again when the view
// moves and every few seconds; what turns or ends in between, the server tells by itself. Main thread only.
#include <unordered_map>

#include "engine/core/VlkModule.h"
#include "facade/Message.h"
#include "host/base/Math.h"
#include "host/base/Ref.h"

namespace SlgGame::Message {
class MapObject;
}

namespace SlgGame::Hotfix {

struct WorldObject {
  enum Kind { Castle = 1, March = 2, Mine = 3 };  // as the server numbers them

  int64_t id = 0;
  int32_t version = 0;
  int32_t view = 0;  // the latest that had it
  Kind kind = Castle;
  std::string name;   // of a mine: what it gives
  std::string owner;  // none for what belongs to nobody
  int64_t lord = 0;   // the id of its owner's castle
  int row = 0;        // of a mine, in the config
  int level = 0;
  host::Vec2 place{0};  // map units; of a march, where it began

  // Marches only. The server's time in ms.
  host::Vec2 target{0};
  int64_t reach = 0, duration = 1;
  bool back = false;  // on the way home
};

class WorldMod : public VlkGame::VlkModule, public host::Tracked {
 public:
  static constexpr const char* ScreenName = "UI-World.prefab";
  enum class Link { None, Connecting, Connected, Lost };
  static WorldMod& Inst();

  void Enter(const std::string& server);
  void Leave();  // back to the servers
  // Either takes the place of the other.
  void ShowMap();
  void ShowTown();

  Action<const WorldObject&> Changed;  // or new
  Action<const WorldObject&> Gone;

  const std::string& Server() const { return server_; }
  Link State() const { return link_; }
  host::Vec2 Home() const { return home_; }
  int64_t HomeId() const { return homeId_; }
  const std::unordered_map<int64_t, WorldObject>& Objects() const { return objects_; }

  void Start() override;
  void Update() override;
  void Dispose() override;
  bool NeedUpdate() const override { return true; }

 private:
  using Message = Facade::Message::Object;
  void Connected();
  void Connecting() { link_ = Link::Connecting; }
  void Lost() { link_ = Link::Lost; }
  void Ask();
  void OnPong(const Message& message);
  void OnCastle(const Message& message);
  void OnView(const Message& message);
  void OnObjects(const Message& message);
  void OnChanged(const Message& message);
  void Keep(const SlgGame::Message::MapObject& object);
  void Forget();

  std::string server_;
  Link link_ = Link::None;
  host::Vec2 home_{0}, asked_{0};
  int64_t homeId_ = 0;
  int askedLevel_ = 0;
  float askedAt_ = 0;
  bool knowsHome_ = false;
  int32_t serial_ = 0;  // of the latest view
  std::unordered_map<int64_t, WorldObject> objects_;
};

}  // namespace SlgGame::Hotfix
