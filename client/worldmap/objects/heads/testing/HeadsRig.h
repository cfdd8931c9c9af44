#pragma once
// For tests and benchmarks of head widgets: a map with its modules, a root of each type, and templates that come when
// Arrive says so. Every node of a template can show a picture, a text and a bar.
#include "host/objects/GameObject.h"
#include "worldmap/objects/heads/MapMainUIProxyShared.h"
#include "worldmap/objects/testing/KindsRig.h"

namespace SlgGame {

class BattleUIMod;
class GameSceneUIMod;

class HeadsRig : public KindsRig {
 public:
  using GameObject = host::GameObject;
  using Widget = std::shared_ptr<GameSceneUIBase>;
  static constexpr uint64_t kAll = ~uint64_t(0);

  explicit HeadsRig(std::string_view rows = "{}", Files files = {});
  ~HeadsRig() override;

  // Its nodes by their paths, with blanks between.
  void Template(const std::string& name, std::string paths = "");
  void Arrive();
  // What is asked for meanwhile doesn't come.
  static void FailingLoads(const std::function<void()>& ask);
  // In a set of the test's own, loaded.
  Widget Head(EHeadUIType type, ObjectDataBase* object);

  template <class T>
  static T& PartOf(const Widget& ui, std::string_view id) {
    return *NodeOf(ui, id).GetComponent<T>();
  }
  static GameObject& NodeOf(const Widget& ui, std::string_view id);
  // For each of these nodes "-" while it is hidden, else its text, its picture or "+".
  static std::string Look(const Widget& ui, std::string_view ids);
  static int Watches();
  static int32_t In(int seconds);

  GameSceneUIMod& heads;
  BattleUIMod& numbers;
  MapMainUIProxyShared set;
  host::Camera* uiCamera = nullptr;
  GameObject* target = GameObject::Create("Target");
  std::map<std::string, std::function<void(GameObject&)>> templates;
  std::shared_ptr<std::set<host::Object*>> lent = std::make_shared<std::set<host::Object*>>();  // and not given back

 private:
  std::vector<std::pair<std::string, Func<void, const std::string&, host::Object*>>> waiting_;
};

}  // namespace SlgGame
